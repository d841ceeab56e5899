#pragma once

#include "engine/Component.h"

#include <string>

namespace drevan {

/// Stores the name of the program that removes the gamma correction from textures. Doesn't run it.
class TextureDeGamma : public engine::Component {
public:
    std::string Compute;

    static void Describe(auto& fields) { fields.Field("Compute", &TextureDeGamma::Compute); }
};

} // namespace drevan
