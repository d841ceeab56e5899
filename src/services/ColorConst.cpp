/*
 * Compares the lower-cased name with each entry of DREVAN_COLOURS; colours outside that list, such
 * as LightBlack, give White.
 */
#include "services/ColorConst.h"

#include "engine/Text.h"

namespace drevan {

engine::Colour ColorConst::GetColor(std::string_view name)
{
    const std::string lower = engine::ToLower(name);
#define COLOUR(name, hex)                                                                                              \
    if (lower == engine::ToLower(#name)) return name;
    DREVAN_COLOURS(COLOUR)
#undef COLOUR
    return White;
}

} // namespace drevan
