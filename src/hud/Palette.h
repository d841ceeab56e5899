#pragma once

#include "engine/Colour.h"

/// The colours of the screens, for what code dyes; prefabs name them by their numbers.
namespace drevan::Palette {

constexpr engine::Colour kNight = engine::Colour::FromHex(0x0b1d23), kChalk = engine::Colour::FromHex(0xf5f2e8),
                         kSun = engine::Colour::FromHex(0xffd23f), ///< you, go on, on
    kRose = engine::Colour::FromHex(0xee7ca6);

} // namespace drevan::Palette
