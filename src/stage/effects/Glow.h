#pragma once

#include "engine/Colour.h"
#include "engine/Handle.h"
#include "stage/ImageEffect.h"
#include "stage/Material.h"
#include "stage/screen/TouchEvent.h"

#include <vector>

namespace drevan::stage {

/// Draws all objects with the tag "Glowable" in the colours in which they glow, and blurs the result. Needs a camera of
/// its own, which has to share the view of the camera with the GlowComposite.
class GlowPrePass : public ImageEffect {
public:
    static constexpr const char* kTag = "Glowable";

    /// Returns the instance whose glow is shown, or null.
    static GlowPrePass* Current() { return current.Get(); }

    const engine::Asset<Texture>& PrePassTexture() const { return prePassTexture; }
    const engine::Asset<Texture>& BlurredTexture() const { return blurredTexture; }

    void OnFrameDrawn(const DrawnFrame& frame) override;

    static void Describe(auto&) {}

protected:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    static inline engine::Handle<GlowPrePass> current;
    engine::Asset<Texture> prePassTexture, blurredTexture, halfBlurred;
    engine::Asset<Material> across, down; ///< each blurs in one direction
};

/// Adds the glow to the frames of its camera.
class GlowComposite : public ImageEffect {
public:
    float Intensity = 2;

    void OnFrameDrawn(const DrawnFrame& frame) override;

    static void Describe(auto& fields) { fields.Field("Intensity", &GlowComposite::Intensity); }

private:
    engine::Asset<Material> compositeMaterial = engine::Asset<Material>::Make("GlowComposite");
};

/// Makes its object glow while the mouse is over the object's Box.
class GlowObject : public engine::Component, public TouchHandler {
public:
    engine::Colour GlowColor;
    float LerpFactor = 10; ///< speed of colour changes: share of the remaining difference per second

    engine::Colour CurrentColor() const { return currentColor; }

    void OnEnter() override { targetColor = GlowColor; }
    void OnLeave() override { targetColor = {0, 0, 0}; }

    static void Describe(auto& fields)
    {
        fields.Field("GlowColor", &GlowObject::GlowColor).Field("LerpFactor", &GlowObject::LerpFactor);
    }

protected:
    void OnFrame() override;

private:
    engine::Colour currentColor{0, 0, 0, 0}, targetColor{0, 0, 0, 0};
};

} // namespace drevan::stage
