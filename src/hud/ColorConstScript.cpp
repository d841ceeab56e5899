/*
 * Lets scripts read and change the colours of ColorConst and call its GetColor.
 */
#include "hud/ColorConst.h"
#include "script/Class.h"

namespace drevan {

void RegisterColorConst(script::State& state)
{
    script::Class<ColorConst> colours(state, "ColorConst");
    // The lambdas keep the variable's address, so a read gives its current value and a script's
    // write changes the variable that C++ code uses.
    const auto add = [&]<class T>(const char* name, T* variable) {
        colours.StaticProperty(
            name, [variable] { return *variable; }, [variable](T value) { *variable = value; });
    };
#define COLOUR(name, hex)                                                                                              \
    add(#name, &ColorConst::name);                                                                                     \
    add(#name "X", &ColorConst::name##X);
    DREVAN_COLOURS(COLOUR)
#undef COLOUR
    add("LightBlack", &ColorConst::LightBlack);
    colours.Static("GetColor", &ColorConst::GetColor);
}

} // namespace drevan
