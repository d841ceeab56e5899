/*
 * Keeps the colours in one macro list, which is expanded with a different meaning of COLOUR
 * wherever it is needed: here for the variables, elsewhere for the search by name and for the
 * script fields. A new line in the list therefore reaches all three. A colour and its text are
 * separate variables, so changing one leaves the other as it was.
 */
#pragma once

#include "engine/Colour.h"

#include <string>
#include <string_view>

namespace drevan {

/// The named colours of the screens. All except LightBlack also exist as texts of the form "rrggbb", whose names end
/// with an X. Scripts may change them.
struct ColorConst {
// Write each value as six hex digits without "0x", including leading zeros, because the same
// digits become both a number and a text.
#define DREVAN_COLOURS(COLOUR)                                                                                         \
    COLOUR(WhiteDim, 989898)                                                                                           \
    COLOUR(White, ffffff)                                                                                              \
    COLOUR(GreenDim, 336633)                                                                                           \
    COLOUR(Green, 33cc33)                                                                                              \
    COLOUR(BlueDim, 004c80)                                                                                            \
    COLOUR(Blue, 0099ff)                                                                                               \
    COLOUR(PurpleDim, 530080)                                                                                          \
    COLOUR(Purple, aa00ff)                                                                                             \
    COLOUR(YellowDim, 806e1a)                                                                                          \
    COLOUR(Yellow, ffdd33)                                                                                             \
    COLOUR(RedDim, 663333)                                                                                             \
    COLOUR(Red, cc3333)                                                                                                \
    COLOUR(OrangeDim, 804c1a)                                                                                          \
    COLOUR(Orange, ff9933)

// COLOUR(Green, 33cc33) declares Green from the number 0x33cc33 and GreenX as the text "33cc33".
#define COLOUR(name, hex)                                                                                              \
    static inline engine::Colour name = engine::Colour::FromHex(0x##hex);                                              \
    static inline std::string name##X = #hex;
    // COLOUR is defined only around this expansion, so that files which include this one can give
    // it their own meaning.
    DREVAN_COLOURS(COLOUR)
#undef COLOUR
    static inline engine::Colour LightBlack{0, 0, 0, 0.35f};

    /// Returns a colour by its name, in upper or lower case. An unknown name gives White.
    static engine::Colour GetColor(std::string_view name);
};

} // namespace drevan
