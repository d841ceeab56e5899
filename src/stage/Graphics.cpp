/*
 * Draws the scene and its canvases, into the window from OnDraw or into a picture from
 * TakePicture. Both lay out the canvases with ArrangeScreens, get a current OpenGL context from
 * Open and then call Draw. Draw goes through the cameras and for each draws the world, then the
 * canvases that belong to it; canvases without a camera come last. The Drawing depends on the
 * context it was made in, so Close destroys it before the window or offscreen context changes.
 */
#include "stage/Graphics.h"

#include "engine/Engine.h"
#include "engine/OffscreenGl.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Drawing.h"
#include "stage/ImageEffect.h"
#include "stage/Light.h"
#include "stage/Renderer.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/DebugScreen.h"
#include "stage/Window.h"

#include <algorithm>
#include <tuple>

namespace drevan::stage {

using engine::Vector3;

namespace {

/// Returns the camera on a light's object or above it, or null. Such a camera uses this light instead of the scene's.
const Camera* OwnerOf(const Light& light)
{
    for (const engine::SceneObject* object = &light.Object(); object; object = object->Parent())
        if (const auto* camera = object->GetComponent<Camera>()) return camera;
    return nullptr;
}

// Without a light, the defaults of Daylight apply.
Daylight DaylightOf(const Light* source)
{
    Daylight daylight;
    if (!source) return daylight;
    const Light& light = *source;
    const auto vector = [](engine::Colour c) { return Vector3{c.red, c.green, c.blue}; };
    // An unrotated light shines along +z, so the way back to the sun is -z.
    daylight.toSun = light.Object().transform.Rotation() * Vector3{0, 0, -1};
    daylight.toSun.y = std::max(daylight.toSun.y, 0.05f); // keeps shadows from becoming endless
    daylight.sun = vector(light.sun);
    daylight.sky = vector(light.sky);
    daylight.haze = vector(light.haze);
    daylight.hazePerMetre = light.hazePerKilometre / 1000;
    daylight.shadow = light.shadow;
    daylight.buildings = light.buildings;
    daylight.clouds = light.clouds;
    daylight.zenith = vector(light.zenith);
    daylight.wetness = light.wetness;
    daylight.grass = vector(light.grass);
    daylight.lamps = light.lamps;
    return daylight;
}

} // namespace

Graphics::Graphics(engine::Engine& engine) : engine(engine) {}
Graphics::~Graphics() { Close(); }

void Graphics::SetWindow(Window* newWindow)
{
    // This has to happen while window is still the old one, because Close makes that window's
    // context current.
    Close();
    window = newWindow;
}

void Graphics::Close()
{
    // The destructor of Drawing needs its context, so the offscreen context is released only after
    // it.
    if (drawing) MakeCurrent();
    drawing.reset();
    offscreen.reset();
}

void Graphics::MakeCurrent() { window ? window->MakeCurrent() : offscreen->MakeCurrent(); }

bool Graphics::Open()
{
    if (!drawing) {
        // If creation fails, drawing stays null and the next call tries again.
        if (!window && !(offscreen = engine::OffscreenGl::Create())) return false;
        MakeCurrent();
        drawing = std::make_unique<Drawing>(engine.resources);
    }
    MakeCurrent();
    return true;
}

void Graphics::OnInput()
{
    // Clearing here rather than after drawing lets pictures taken later in the same frame show
    // these meshes too.
    oneFrameMeshes.clear();
    if (!window) return;
    window->ReadInput(engine.input);
    std::tie(width, height) = window->Size();
}

void Graphics::OnDraw()
{
    engine.Get<DebugScreen>().ShowLabels();
    ArrangeScreens();
    if (!window || !window->IsVisible() || !Open()) return;
    Draw();
    drawing->Show();
    window->Show();
}

std::optional<engine::Picture> Graphics::TakePicture(int pictureWidth, int pictureHeight)
{
    if (!Open()) return {};
    // SizeFor falls back on these fields, so they are set before the canvases are arranged.
    width = pictureWidth;
    height = pictureHeight;
    ArrangeScreens();
    Draw();
    return drawing->Read();
}

const Camera* Graphics::FirstCamera() const
{
    const Camera* first = nullptr;
    // The strict comparison keeps the earlier of two cameras with equal order: with orders 2, 1, 1
    // the second camera wins.
    for (const Camera* camera : cameras)
        if (!camera->target && (!first || camera->order < first->order)) first = camera;
    return first;
}

int Graphics::DrawCalls() const { return drawing ? drawing->DrawCalls() : 0; }
int Graphics::ObjectCount() const { return drawing ? drawing->ObjectCount() : 0; }

void Graphics::ArrangeScreens()
{
    // DrawWorld skips renderers whose lastCanvasFrame equals this number, so it has to change
    // before the canvases are arranged.
    ++frameNumber;
    if (!std::ranges::is_sorted(canvases, {}, &Canvas::SortKey)) // the sort allocates memory
        std::ranges::stable_sort(canvases, {}, &Canvas::SortKey);
    for (Canvas* canvas : canvases) {
        const auto [targetWidth, targetHeight] = SizeFor(canvas->camera.Get());
        canvas->Arrange(targetWidth, targetHeight, frameNumber);
    }
}

void Graphics::Draw()
{
    // One smooth camera is enough to smooth the whole frame, and so is having no cameras at all,
    // when only canvases are drawn.
    const bool isSmooth = cameras.empty() || std::ranges::any_of(cameras, &Camera::isSmooth);
    drawing->Begin(width, height, isSmooth ? engine.quality.antiAliasing : 0);
    drawing->Clear({0, 0, 0});
    // Finds the first light that OwnerOf assigns to the camera. Null finds a light that is under
    // no camera, which serves as the scene's.
    const auto lightOf = [&](const Camera* camera) -> const Light* {
        const auto found = std::ranges::find(lights, camera, [](const Light* light) { return OwnerOf(*light); });
        return found == lights.end() ? nullptr : *found;
    };
    const Light* sun = lightOf(nullptr);

    // Cameras that draw into textures come first, since the others may show these textures.
    std::ranges::stable_sort(cameras, {},
                             [](const Camera* camera) { return std::pair(!camera->target, camera->order); });
    for (const Camera* camera : cameras) {
        const Light* own = lightOf(camera);
        drawing->DrawInto(camera->target.Get());
        DrawWorld(*camera, own ? own : sun);
        DrawScreens(camera, own ? own : sun);
    }
    // Canvases without a camera go into the frame itself, after every camera has drawn, so they
    // end up on top.
    drawing->DrawInto(nullptr);
    DrawScreens(nullptr, sun);
}

void Graphics::DrawWorld(const Camera& camera, const Light* light)
{
    const std::pair size = SizeFor(&camera);
    // Without a light, all bits are set and every layer counts as sunlit.
    const uint32_t sunlit = light ? light->layers : ~0u;
    // A camera that doesn't clear draws over the existing picture, so only clearing cameras switch
    // to a multisampled target.
    if (camera.isSmooth && camera.clears) drawing->UseMultisampling(engine.quality.antiAliasing);
    drawing->SetViewport(camera.viewport);
    camera.clears ? drawing->Clear(camera.background) : drawing->ClearDepth();

    DrawList list(camera.GetView(size.first, size.second));
    list.shader = camera.shader;
    list.quality = engine.quality;
    for (Renderer* renderer : renderers) {
        const engine::SceneObject& object = renderer->Object();
        if (renderer->lastCanvasFrame == frameNumber || !HasLayer(camera.layers, object.layer)) continue;
        // The flag belongs to the list, so it is set again for each renderer before that renderer
        // adds its items.
        list.isInSun = HasLayer(sunlit, object.layer);
        if (camera.onlyTag.empty() || camera.onlyTag == object.tag) renderer->Draw(list);
    }
    // These meshes have no tag, so a camera limited to one tag shows none of them.
    for (const OneFrameMesh& shown : oneFrameMeshes) {
        if (!shown.mesh || !shown.material || !HasLayer(camera.layers, shown.layer) || !camera.onlyTag.empty())
            continue;
        list.isInSun = HasLayer(sunlit, shown.layer);
        list.Add(*shown.mesh, *shown.material, std::span(&shown.at, 1));
    }
    if (camera.layers != 0) engine.Get<DebugScreen>().DrawLines(list);
    drawing->Draw(list, DaylightOf(light), engine.clock.Time());
    // The viewport would otherwise stay in force and squeeze the canvases drawn next into this
    // camera's part.
    drawing->SetViewport(Drawing::kWhole);
    drawing->Finish();

    // Effects run after Finish, when the samples are merged and the target's mipmaps are up to
    // date.
    const DrawnFrame frame(*drawing, camera.target.Get(), size);
    for (ImageEffect* effect : camera.Object().GetComponents<ImageEffect>())
        if (effect->IsEnabled()) effect->OnFrameDrawn(frame);
}

std::pair<int, int> Graphics::SizeFor(const Camera* camera) const
{
    return camera && camera->target ? camera->target->Size() : std::pair(width, height);
}

void Graphics::DrawScreens(const Camera* camera, const Light* light)
{
    const auto [targetWidth, targetHeight] = SizeFor(camera);
    for (const Canvas* canvas : canvases) {
        if (canvas->camera.Get() != camera || !canvas->IsShown()) continue;
        // A canvas outside the world has to cover what is drawn so far, whatever its depth; one
        // that stands in the world keeps the depth buffer.
        if (!canvas->StandsInWorld()) drawing->ClearDepth();
        DrawList list(canvas->GetView(targetWidth, targetHeight));
        list.quality = engine.quality;
        canvas->Draw(list);
        drawing->Draw(list, DaylightOf(light), engine.clock.Time());
    }
}

void Graphics::DrawOnce(engine::Asset<Mesh> mesh, engine::Asset<Material> material, const engine::Matrix& at, int layer)
{
    // Entries last until the next OnInput. A null mesh or material is accepted here and skipped in
    // DrawWorld.
    oneFrameMeshes.push_back({std::move(mesh), std::move(material), at, layer});
}

} // namespace drevan::stage
