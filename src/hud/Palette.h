#pragma once

#include "engine/Colour.h"

/// The colours of the screens, for use in code. Prefabs repeat their hexadecimal values.
namespace drevan::Palette {

constexpr engine::Colour kNight = engine::Colour::FromHex(0x0b1d23), kChalk = engine::Colour::FromHex(0xf5f2e8),
                         kSun = engine::Colour::FromHex(0xffd23f), ///< marks the user and what is active
    kRose = engine::Colour::FromHex(0xee7ca6);

} // namespace drevan::Palette
