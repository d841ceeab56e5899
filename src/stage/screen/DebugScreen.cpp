/*
 * Shows lines, labels and buttons that callers request again in each frame. Every request takes
 * the next item from a pool of children below one canvas, and OnInput hides the used ones and
 * starts over, so whatever isn't requested again disappears. ShowLabels feeds the labels of
 * Engine::debugDrawing through the same pool. DrawLines bypasses it and adds the world's lines
 * directly to a DrawList.
 */
#include "stage/screen/DebugScreen.h"

#include "engine/Engine.h"
#include "stage/DrawList.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Shape.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <limits>

namespace drevan::stage {

using engine::Colour;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

DebugScreen::DebugScreen(engine::Engine& engine) : engine(engine)
{
    engine.Get<Pointer>(); // created first, so that its OnInput still finds the buttons of the last frame
}

void DebugScreen::OnInput()
{
    // Items beyond `used` are hidden already. `screen` is null until something has been requested.
    for (size_t i = 0; screen && i < used; ++i)
        screen->Children()[i]->SetActive(false);
    used = 0;
}

SceneObject& DebugScreen::Next(const Rect& area)
{
    const auto& graphics = engine.Get<Graphics>();
    if (!screen) {
        screen = &engine.scene.Create("DebugScreen");
        screen->SurviveLoads();
        auto& canvas = screen->AddComponent<Canvas>();
        canvas.isDownward = true;
        canvas.order = std::numeric_limits<int>::max();
    }
    // Set with each request, so that one canvas unit stays one pixel after the window has changed
    // its size.
    screen->GetComponent<Canvas>()->design = {float(graphics.ScreenWidth()), float(graphics.ScreenHeight())};
    // The pool grows just when all items are taken. Each item has the components for every kind of
    // request, so a former button can become a line.
    if (used == screen->Children().size()) {
        SceneObject& made = engine.scene.Create("Item", &*screen);
        made.AddComponent<Widget>();
        made.AddComponent<Image>(engine::Asset<Sprite>(), Colour{0, 0, 0, 0.5f});
        made.AddComponent<Shape>();
        made.AddComponent<stage::Label>().size = 16;
    }
    // Taken in order of the calls, so later requests cover earlier ones.
    SceneObject& item = *screen->Children()[used++];
    item.SetActive(true);
    item.transform.SetLocalPosition({area.from.x, area.from.y, 0});
    item.GetComponent<Widget>()->size = area.Size();
    item.GetComponent<Widget>()->touchable = false;
    // Undoes what the last user of the item has set; Line, Label and Button then turn on what they
    // need.
    item.GetComponent<Image>()->SetEnabled(false);
    item.GetComponent<Shape>()->points.clear();
    item.GetComponent<stage::Label>()->text.clear();
    return item;
}

void DebugScreen::Line(Vector2 from, Vector2 to, Colour colour, float width)
{
    // An empty area puts the item at the origin, so the points can be given in pixels of the
    // screen.
    auto& shape = *Next({}).GetComponent<Shape>();
    shape.points = {from, to};
    shape.colours = {colour};
    shape.line = width;
}

void DebugScreen::Label(const Rect& area, std::string text)
{
    Next(area).GetComponent<stage::Label>()->text = std::move(text);
}

bool DebugScreen::Button(const Rect& area, std::string text)
{
    SceneObject& item = Next(area);
    item.GetComponent<Widget>()->touchable = true;
    item.GetComponent<Image>()->SetEnabled(true);
    item.GetComponent<stage::Label>()->text = std::move(text);
    const auto isInside = [&](Vector2 place) {
        // Touches count y from the bottom: on a screen 720 high, a touch at y = 700 is 20 below
        // the top.
        return area.Contains({place.x, float(engine.Get<Graphics>().ScreenHeight()) - place.y});
    };
    return std::ranges::any_of(engine.input.touches, [&](const engine::Touch& touch) {
        // Both ends must be inside, so sliding off the button before letting go cancels the click.
        return touch.phase == engine::Touch::Phase::Ended && isInside(touch.start) && isInside(touch.position);
    });
}

void DebugScreen::DrawLines(DrawList& list) const
{
    constexpr float kWidth = 1.5f; // in pixels
    const Vector3 eye = list.view.Eye();
    for (const auto& [from, to, colour] : engine.debugDrawing.lines) {
        // At right angles to both the line and the direction to the eye, so the flat strip faces
        // the viewer.
        const Vector3 side = Cross(to - from, eye - from).Normalized();
        Vertex vertices[4];
        for (int i = 0; i < 4; ++i) {
            const Vector3 end = i < 2 ? from : to;
            // Computed for each end, since the farther one needs more metres for the same pixels.
            // At 100 pixels per metre, half the width is 0.0075 metres.
            const float metres = kWidth / 2 / list.view.PixelsPerMetre((list.view.fromWorld * end).z);
            vertices[i].position = end + side * (i % 2 ? metres : -metres);
            vertices[i].colour = ToBytes(colour);
        }
        // Vertices 0 and 1 lie at `from`, 2 and 3 at `to`; the two triangles share the edge from 1
        // to 2.
        list.Add(Material::kPlain, vertices, std::array<uint32_t, 6>{0, 1, 2, 2, 1, 3}, from);
    }
}

void DebugScreen::ShowLabels()
{
    // Labels are stored with a width and height, while Rect takes two corners.
    for (const auto& [text, x, y, width, height] : engine.debugDrawing.labels)
        Label({{x, y}, {x + width, y + height}}, text);
}

} // namespace drevan::stage
