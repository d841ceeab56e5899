#pragma once

#include "engine/Colour.h"
#include "stage/Material.h"
#include "stage/Renderer.h"

namespace drevan::stage {

/// Blurs everything under its widget.
class Blur : public Renderer {
public:
    float reach = 16;      ///< how far each pixel spreads, in canvas units
    engine::Colour colour; ///< darkens or tints the blurred area

    void Draw(DrawList& list) override;

    static void Describe(auto& fields) { fields.Field("reach", &Blur::reach).Field("colour", &Blur::colour); }

private:
    Material material{"Blur"};
};

} // namespace drevan::stage
