#include "stage/Graphics.h"

#include "engine/Engine.h"
#include "engine/OffscreenGl.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Drawing.h"
#include "stage/Light.h"
#include "stage/Renderer.h"
#include "stage/Window.h"

#include <algorithm>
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

/// The screen itself, in units of its design: at least 1280 x 720 with the origin in the middle.
View ScreenView(int width, int height)
{
    const float scale = std::min(float(width) / 1280, float(height) / 720);
    View view;
    view.isScreen = view.isFlat = true;
    view.halfWidth = float(width) / scale / 2;
    view.halfHeight = float(height) / scale / 2;
    view.near = -1;
    view.far = 1;
    view.pixelWidth = width;
    view.pixelHeight = height;
    return view;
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
    if (!window || !Open()) return;
    Draw(width, height);
    drawing->Show();
    window->Show();
}

std::optional<engine::Picture> Graphics::TakePicture(int pictureWidth, int pictureHeight)
{
    if (!Open()) return {};
    Draw(pictureWidth, pictureHeight);
    return drawing->Read();
}

int Graphics::DrawCalls() const { return drawing ? drawing->DrawCalls() : 0; }

void Graphics::Draw(int newWidth, int newHeight)
{
    width = newWidth;
    height = newHeight;
    drawing->Begin(width, height, engine.quality.antiAliasing);
    drawing->Clear({0, 0, 0});
    const Daylight daylight = lights.empty() ? Daylight() : DaylightOf(*lights.front());

    std::ranges::stable_sort(cameras, {}, &Camera::order);
    for (const Camera* camera : cameras) {
        if (camera->clears) drawing->Clear(camera->background);
        Draw(camera->GetView(width, height), camera->layers, daylight);
    }
    Draw(ScreenView(width, height), ~0u, daylight);
}

void Graphics::Draw(const View& view, uint32_t layers, const Daylight& daylight)
{
    DrawList list(view);
    for (Renderer* renderer : renderers)
        if (layers >> (renderer->Object().layer & 31) & 1) renderer->Draw(list);
    drawing->Draw(list, daylight, float(engine.clock.Time()));
}

} // namespace drevan::stage
