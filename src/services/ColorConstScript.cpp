/*
 * Gives scripts the colours, their texts and the search by name. LightBlack is added by hand
 * because it isn't in the list.
 */
#include "script/Class.h"
#include "services/ColorConst.h"

namespace drevan {

void RegisterColorConst(script::State& state)
{
    script::Class<ColorConst> colours(state, "ColorConst");
// Neighbouring literals are joined, so Green also yields the field name "GreenX".
#define COLOUR(name, hex)                                                                                              \
    colours.StaticField(#name, &ColorConst::name);                                                                     \
    colours.StaticField(#name "X", &ColorConst::name##X);
    DREVAN_COLOURS(COLOUR)
#undef COLOUR
    colours.StaticField("LightBlack", &ColorConst::LightBlack);
    colours.Static("GetColor", &ColorConst::GetColor);
}

} // namespace drevan
