/*
 * Lays out the widgets below a canvas, builds the view through which they are seen and draws them.
 * Arrange walks down the tree and gives each Widget its area, derived from that of its parent, and
 * Draw later walks the same tree. Both leave out inactive objects and nested canvases, which
 * handle their own children. GetView relies on the `size` that Arrange has computed, so a layout
 * must come first.
 */
#include "stage/screen/Canvas.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/Graphics.h"
#include "stage/Renderer.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

#include <limits>

namespace drevan::stage {

using engine::SceneObject;
using engine::Vector2;

void Canvas::OnCreate()
{
    GetEngine().Get<Graphics>().canvases.push_back(this);
    // Gives `size` a value at once, for code that asks before the first frame.
    Arrange();
    GetEngine().Get<Pointer>(); // creates the Pointer if necessary, so that widgets can be touched
}
void Canvas::OnDestroy() { std::erase(GetEngine().Get<Graphics>().canvases, this); }

bool Canvas::IsShown() const
{
    const auto isOn = [](const engine::Component& component) {
        return component.IsEnabled() && component.Object().IsActive();
    };
    return isOn(*this) && (!camera || isOn(*camera));
}

std::pair<int, int> Canvas::SortKey() const
{
    // Compared by camera first: a canvas with camera order 2 and its own order 50 lies below one
    // without a camera and with order 0.
    return {camera ? camera->order : std::numeric_limits<int>::max(), order};
}

Canvas* Canvas::Of(const SceneObject& object)
{
    for (const SceneObject* at = &object; at; at = at->Parent())
        if (auto* canvas = at->GetComponent<Canvas>()) return canvas;
    return nullptr;
}

void Canvas::Arrange()
{
    const auto& graphics = GetEngine().Get<Graphics>();
    Arrange(graphics.ScreenWidth(), graphics.ScreenHeight(), -1); // belongs to no frame
}

void Canvas::Arrange(int pixelWidth, int pixelHeight, int64_t newFrameNumber)
{
    frameNumber = newFrameNumber;
    // The smaller ratio makes the whole `design` fit, and the other side gets extra room. A window
    // of 1920 by 1200 with the default design has a scale of 1.5 and a size of 1280 by 800.
    const float scale = std::min(float(pixelWidth) / design.x, float(pixelHeight) / design.y);
    size = Vector2{float(pixelWidth), float(pixelHeight)} * (1 / scale);
    const Rect all = isDownward ? Rect{{}, size} : Rect{size * -0.5f, size * 0.5f};
    for (const auto& child : Object().Children())
        Arrange(*child, all);
}

void Canvas::Arrange(SceneObject& object, const Rect& around)
{
    if (!object.IsActiveSelf() || object.GetComponent<Canvas>()) return;
    object.ForComponents<Renderer>([&](Renderer& renderer) { renderer.lastCanvasFrame = frameNumber; });
    // An object without a Widget hands its parent's rectangle on unchanged.
    Rect inside = around;
    if (auto* widget = object.GetComponent<Widget>()) {
        const Vector2 defaultAnchor = isDownward ? Vector2{0, 0} : Vector2{0.5f, 0.5f};
        const Vector2 anchor = widget->anchor.value_or(defaultAnchor), anchorTo = widget->anchorTo.value_or(anchor);
        const Vector2 pivot = widget->pivot.value_or((anchor + anchorTo) * 0.5f);
        // With equal anchors the size is absolute, otherwise it's added to the part of the parent
        // between them. In a parent from -100 to 100, anchors 0 and 1 with size -24 give a width
        // of 176, a base at 0 and an `inside` from -88 to 88, measured from the pivot.
        const Vector2 grown = widget->size + around.Size() * (anchorTo - anchor);
        const Vector2 base = around.At(anchor + (anchorTo - anchor) * pivot);
        object.transform.SetBase({base.x, base.y, 0});
        inside = {grown * pivot * -1, grown - grown * pivot};
        widget->area = inside;
        widget->isDownward = isDownward;
    }
    for (const auto& child : object.Children())
        Arrange(*child, inside);
}

View Canvas::GetView(int pixelWidth, int pixelHeight) const
{
    View view;
    view.isScreen = true;
    view.halfWidth = size.x / 2;
    view.halfHeight = size.y / 2;
    view.pixelWidth = pixelWidth;
    view.pixelHeight = pixelHeight;
    view.fromWorld = Object().transform.WorldMatrix().Inverse();
    // On a canvas of 1280 by 720, (0, 0) becomes (-640, 360) and (1280, 720) becomes (640, -360).
    if (isDownward) // flip y and move the origin to the top left corner
        view.fromWorld = engine::Matrix{.y = {0, -1, 0}, .origin = {-size.x / 2, size.y / 2, 0}} * view.fromWorld;
    if (!StandsInWorld()) {
        view.isFlat = true;
        // Widgets at z = 0 end up halfway between `near` and `far`.
        view.fromWorld.origin.z += size.y; // models may stand in front of the widgets or behind them
        view.near = 0;
        view.far = 2 * size.y;
        return view;
    }
    const View cameraView = camera->GetView(pixelWidth, pixelHeight);
    // In perspective, the camera's `halfHeight` applies at distance 1. With 0.5 there, a distance
    // of 2 and a canvas half height of 360, a metre is 360 units, so the canvas is 720 units away
    // and exactly fills the view.
    const float metre =
        view.halfHeight / (cameraView.halfHeight * (cameraView.isFlat ? 1 : distance)); // in canvas units
    view.isFlat = cameraView.isFlat;
    if (!view.isFlat) {
        view.halfWidth = cameraView.halfWidth;
        view.halfHeight = cameraView.halfHeight;
    }
    view.fromWorld.origin.z += distance * metre;
    // Scaled like the distance, so that depths on the canvas agree with those of the camera.
    view.near = cameraView.near * metre;
    view.far = cameraView.far * metre;
    return view;
}

void Canvas::Draw(DrawList& list) const
{
    for (const auto& child : Object().Children())
        Draw(*child, list);
}

void Canvas::Draw(const SceneObject& object, DrawList& list)
{
    if (!object.IsActiveSelf() || object.GetComponent<Canvas>()) return;
    const DrawList::Limits outer = list.limits;
    if (const auto* widget = object.GetComponent<Widget>()) {
        // Alphas multiply down the tree: 0.5 within 0.5 gives 0.25. A free widget ignores its
        // parents' alpha, which is why children are visited even where `alpha` is 0.
        list.limits.alpha = widget->alpha * (widget->isFree ? 1 : outer.alpha);
        if (widget->clips) list.Clip(object.transform.WorldMatrix(), widget->Area());
    }
    if (list.limits.alpha > 0)
        object.ForComponents<Renderer>([&](Renderer& renderer) {
            if (renderer.IsEnabled()) renderer.Draw(list);
        });
    for (const auto& child : object.Children())
        Draw(*child, list);
    // Restored so that this widget's limits don't affect its siblings.
    list.limits = outer;
}

} // namespace drevan::stage
