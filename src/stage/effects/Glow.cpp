/*
 * Draws a glow around tagged objects in two stages. GlowPrePass has its camera render them into a
 * texture and blurs a copy at half the size; GlowComposite then draws both textures over the frame
 * of its own camera. The two find each other through the static handle `current`, while GlowObject
 * fades the colour that the materials glow in.
 */
#include "stage/effects/Glow.h"

#include "engine/Engine.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/MeshRenderer.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Asset;

void GlowPrePass::OnEnable()
{
    current = this;
    across = Asset<Material>::Make("GlowBlur");
    down = Asset<Material>::Make("GlowBlur");
    // Sets up the textures and the camera at once, so that they are ready before the first frame
    // is drawn.
    OnLateFrame();
}

/// Resizes the textures along with the screen.
void GlowPrePass::OnLateFrame()
{
    const auto& graphics = GetEngine().Get<Graphics>();
    const std::pair size(graphics.ScreenWidth(), graphics.ScreenHeight());
    auto* camera = Object().GetComponent<Camera>();
    if (!camera || (prePassTexture && prePassTexture->Size() == size)) return;
    const int width = std::max(size.first / 2, 1), height = std::max(size.second / 2, 1);
    prePassTexture = Asset<Texture>::Make(size.first, size.second);
    blurredTexture = Asset<Texture>::Make(width, height);
    halfBlurred = Asset<Texture>::Make(width, height);
    constexpr float kTexels = 1.5f;
    // The offsets are shares of the texture's size: a screen 1920 pixels wide gives 1.5 / 960.
    across->Set("reach", {kTexels / float(width), 0});
    down->Set("reach", {0, kTexels / float(height)});
    across->texture = blurredTexture;
    down->texture = halfBlurred;

    camera->target = prePassTexture;
    camera->onlyTag = kTag;
    camera->shader = "GlowReplace";
    camera->background = {0, 0, 0, 0};
}

void GlowPrePass::OnFrameDrawn(const DrawnFrame& frame)
{
    constexpr int kPasses = 4;
    // Each pass reads one texture and writes the other, so the result is back in blurredTexture
    // after every round.
    frame.CopyTo(*blurredTexture);
    for (int i = 0; i < kPasses; ++i) {
        frame.Cover(*across, halfBlurred.Get());
        frame.Cover(*down, blurredTexture.Get());
    }
}

void GlowPrePass::OnDisable()
{
    if (current.Get() == this) current = {};
    // Must come before the textures are released, since the camera's target is compared with
    // prePassTexture.
    if (auto* camera = Object().GetComponent<Camera>(); camera && camera->target == prePassTexture) camera->target = {};
    prePassTexture = blurredTexture = halfBlurred = {};
}

void GlowComposite::OnFrameDrawn(const DrawnFrame& frame)
{
    const GlowPrePass* glow = GlowPrePass::Current();
    if (!glow || !glow->BlurredTexture()) return;
    compositeMaterial->texture = glow->BlurredTexture();
    compositeMaterial->textures = {{"prePass", glow->PrePassTexture()}};
    compositeMaterial->Set("intensity", {Intensity});
    frame.Cover(*compositeMaterial);
}

void GlowObject::OnFrame()
{
    if (currentColor == targetColor) return;
    // At 60 frames per second and a factor of 10, a sixth of the difference goes per frame. The
    // limit of 1 prevents overshooting in long frames.
    const float part = std::clamp(float(GetEngine().clock.FrameTime()) * LerpFactor, 0.0f, 1.0f);
    const auto mix = [&](float from, float to) {
        constexpr float kUnseen = 0.002f; // otherwise the colour would never quite reach its target
        return std::abs(to - from) < kUnseen ? to : std::lerp(from, to, part);
    };
    engine::Colour& now = currentColor;
    now = {mix(now.red, targetColor.red), mix(now.green, targetColor.green), mix(now.blue, targetColor.blue),
           mix(now.alpha, targetColor.alpha)};
    for (auto* renderer : Object().GetComponentsBelow<MeshRenderer>())
        for (size_t i = 0; i < renderer->materials.size(); ++i)
            renderer->Own(i).Set("glow", {now.red, now.green, now.blue, now.alpha});
}

} // namespace drevan::stage
