#pragma once

#include "engine/Colour.h"
#include "engine/Handle.h"
#include "stage/ImageEffect.h"
#include "stage/Material.h"
#include "stage/screen/Touching.h"

#include <vector>

namespace drevan::stage {

/// On a camera of its own, which sees only what has the tag "Glowable" and takes up the view of the one that shows the
/// glow: draws these things in the colours in which they glow, and blurs them.
class GlowPrePass : public ImageEffect {
public:
    static constexpr const char* kTag = "Glowable";

    /// The one whose glow is shown now, or null.
    static GlowPrePass* Current() { return current.Get(); }

    const engine::Asset<Texture>& PrePassTexture() const { return prePassTexture; }
    const engine::Asset<Texture>& BlurredTexture() const { return blurredTexture; }

    void OnPicture(const TakenPicture& picture) override;

    static void Describe(auto&) {}

protected:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    static inline engine::Handle<GlowPrePass> current;
    engine::Asset<Texture> prePassTexture, blurredTexture, halfBlurred;
    engine::Asset<Material> across, down; ///< blur in one direction each
};

/// Adds the glow to the picture of its camera.
class GlowComposite : public ImageEffect {
public:
    float Intensity = 2;

    void OnPicture(const TakenPicture& picture) override;

    static void Describe(auto& fields) { fields.Field("Intensity", &GlowComposite::Intensity); }

private:
    engine::Asset<Material> compositeMaterial = engine::Asset<Material>::Make("GlowComposite");
};

/// Glows while the mouse is over its object's Box.
class GlowObject : public engine::Component, public TouchHandler {
public:
    engine::Colour GlowColor;
    float LerpFactor = 10; ///< of the way to another colour, a second

    engine::Colour CurrentColor() const { return currentColor; }

    void OnEnter() override { Turn(GlowColor); }
    void OnLeave() override { Turn({0, 0, 0}); }

    static void Describe(auto& fields)
    {
        fields.Field("GlowColor", &GlowObject::GlowColor).Field("LerpFactor", &GlowObject::LerpFactor);
    }

protected:
    void OnFrame() override;

private:
    void Turn(engine::Colour colour);

    engine::Colour currentColor{0, 0, 0, 0}, targetColor{0, 0, 0, 0};
};

} // namespace drevan::stage
