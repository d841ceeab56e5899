/*
 * Parses a colour word of six or eight hexadecimal digits; anything else returns false.
 */
#include "stage/FieldText.h"

#include <charconv>

namespace drevan::stage {

bool TakeValue(FieldWords& words, engine::Colour& value)
{
    const std::string_view word = words.Take();
    if (!word.starts_with('#') || (word.size() != 7 && word.size() != 9)) return false;
    uint32_t number = 0;
    const char* end = word.data() + word.size();
    if (std::from_chars(word.data() + 1, end, number, 16).ptr != end) return false;
    const uint32_t alpha = word.size() == 9 ? number & 255 : 255;
    // "#ffd23f80" splits into 0xffd23f for the colour and 128 / 255, about 0.5, for alpha.
    value = engine::Colour::FromHex(word.size() == 9 ? number >> 8 : number);
    value.alpha = float(alpha) / 255;
    return true;
}

} // namespace drevan::stage
