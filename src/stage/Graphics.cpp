#include "stage/Graphics.h"

#include "engine/Engine.h"
#include "engine/OffscreenGl.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Drawing.h"
#include "stage/Light.h"
#include "stage/Renderer.h"
#include "stage/screen/Canvas.h"
#include "stage/Window.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace drevan::stage {

using engine::Vector3;

namespace {

Daylight DaylightOf(const Light& light)
{
    const auto vector = [](engine::Colour c) { return Vector3{c.red, c.green, c.blue}; };
    Daylight daylight;
    daylight.toSun = light.Object().transform.Rotation() * Vector3{0, 0, -1};
    daylight.toSun.y = std::max(daylight.toSun.y, 0.05f); // shadows have an end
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
    Close();
    window = newWindow;
}

void Graphics::Close()
{
    if (drawing) MakeCurrent();
    drawing.reset();
    offscreen.reset();
}

void Graphics::MakeCurrent() { window ? window->MakeCurrent() : offscreen->MakeCurrent(); }

bool Graphics::Open()
{
    if (!drawing) {
        if (!window && !(offscreen = engine::OffscreenGl::Create(1, 1))) return false;
        MakeCurrent();
        drawing = std::make_unique<Drawing>(engine.resources);
    }
    MakeCurrent();
    return true;
}

void Graphics::OnInput()
{
    if (!window) return;
    window->ReadInput(engine.input);
    std::tie(width, height) = window->Size();
}

void Graphics::OnDraw()
{
    ArrangeScreens();
    if (!window || !Open()) return;
    Draw();
    drawing->Show();
    window->Show();
}

std::optional<engine::Picture> Graphics::TakePicture(int pictureWidth, int pictureHeight)
{
    if (!Open()) return {};
    width = pictureWidth;
    height = pictureHeight;
    ArrangeScreens();
    Draw();
    return drawing->Read();
}

int Graphics::DrawCalls() const { return drawing ? drawing->DrawCalls() : 0; }

void Graphics::ArrangeScreens()
{
    ++picture;
    std::ranges::stable_sort(canvases, {}, [](const Canvas* canvas) {
        return std::pair(canvas->camera ? canvas->camera->order : std::numeric_limits<int>::max(), canvas->order);
    });
    for (Canvas* canvas : canvases)
        canvas->Arrange(width, height, picture);
}

void Graphics::Draw()
{
    drawing->Begin(width, height, engine.quality.antiAliasing);
    drawing->Clear({0, 0, 0});
    const Daylight daylight = lights.empty() ? Daylight() : DaylightOf(*lights.front());

    std::ranges::stable_sort(cameras, {}, &Camera::order);
    for (const Camera* camera : cameras) {
        DrawWorld(*camera, daylight);
        DrawScreens(camera, daylight);
    }
    DrawScreens(nullptr, daylight);
}

void Graphics::DrawWorld(const Camera& camera, const Daylight& daylight)
{
    if (camera.clears) drawing->Clear(camera.background);
    DrawList list(camera.GetView(width, height));
    for (Renderer* renderer : renderers)
        if (renderer->screenPicture != picture && camera.layers >> (renderer->Object().layer & 31) & 1)
            renderer->Draw(list);
    drawing->Draw(list, daylight, float(engine.clock.Time()));
}

void Graphics::DrawScreens(const Camera* camera, const Daylight& daylight)
{
    for (const Canvas* canvas : canvases) {
        if (canvas->camera.Get() != camera || !canvas->IsShown()) continue;
        drawing->ClearDepth();
        DrawList list(canvas->GetView(width, height));
        canvas->Draw(list);
        drawing->Draw(list, daylight, float(engine.clock.Time()));
    }
}

} // namespace drevan::stage
