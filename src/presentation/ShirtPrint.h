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

/// What is painted on the kit of a team before anybody wears it.
struct ShirtMarks {
    static ShirtMarks Of(engine::Engine& engine, const TeamKit& kit, std::string number);

    engine::Asset<stage::Texture> crest{}; ///< on the breast and the thigh
    std::string number{};
    engine::Colour numberColour{}, shortsNumberColour{};
};

/// Crests and numbers follow the kit's size; content/models/kits/Kit.svg says where its parts are.
void BakeShirt(engine::Picture& kit, const ShirtMarks& marks, stage::Lettering& lettering);
/// The name on his back, and the captain's armband.
void PrintOwner(engine::Picture& kit, const PersonLook& owner, stage::Lettering& lettering);

/// Paints a picture over a kit. Its lower left corner comes to that place, counted from the kit's own; what lies beyond
/// the kit's edge is left out. With a tint only the opacity of the stamp counts.
void StampImage(engine::Picture& kit, int left, int bottom, const engine::Picture& stamp,
                std::optional<engine::Colour> tint = {});

} // namespace drevan
