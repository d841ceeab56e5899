#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Picture.h"
#include "stage/Texture.h"

#include <cstdint>
#include <optional>
#include <string>

namespace drevan {

namespace engine {
class Engine;
}
namespace stage {
class Lettering;
}
struct PersonLook;
struct TeamKit;

/// What is painted on a team's kit for each player.
struct ShirtMarks {
    static ShirtMarks Of(engine::Engine& engine, const TeamKit& kit, std::string number);

    engine::Asset<stage::Texture> crest{}; ///< on the breast and the thigh
    std::string number{};
    engine::Colour numberColour{}, shortsNumberColour{};
};

/// Paints crest and numbers on a kit of any size. content/models/kits/Kit.svg shows where the kit's parts are.
void BakeShirt(engine::Picture& kit, const ShirtMarks& marks, stage::Lettering& lettering);
/// Paints the player's name on his back, and the captain's armband.
void PrintOwner(engine::Picture& kit, const PersonLook& owner, stage::Lettering& lettering);

/// Paints a stamp over a kit. `left` and `bottom` are the distances between their lower left corners in pixels.
/// Whatever lies beyond the kit's edge is left out. With a tint, only the stamp's opacity counts.
void StampImage(engine::Picture& kit, int left, int bottom, const engine::Picture& stamp,
                std::optional<engine::Colour> tint = {});

} // namespace drevan
