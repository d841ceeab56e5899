/*
 * Holds a colour as four floats, opaque white by default, with exact comparison.
 */
#pragma once

#include <cstdint>

namespace drevan::engine {

struct Colour {
    float red = 1;
    float green = 1;
    float blue = 1;
    float alpha = 1;

    /// Converts a colour written as 0xRRGGBB.
    static constexpr Colour FromHex(uint32_t rgb)
    {
        // 0xFF8000 gives red 1, green 128/255 and blue 0; alpha keeps its default of 1.
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
    }
    friend constexpr bool operator==(const Colour&, const Colour&) = default;
};

} // namespace drevan::engine
