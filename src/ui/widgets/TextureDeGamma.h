#pragma once

#include "engine/Component.h"

#include <string>

namespace drevan {

/// Keeps the name of the program that takes the gamma out of textures. It runs nothing itself.
class TextureDeGamma : public engine::Component {
public:
    std::string Compute;

    static void Describe(auto& fields) { fields.Field("Compute", &TextureDeGamma::Compute); }
};

} // namespace drevan
