#include "data/AppConst.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// Tells scripts the properties of this build. The flags are those of the Android version on every machine.
struct LuaDefine {};

constexpr std::pair<const char*, bool> kFlags[] = {
    {"MORVA_EDITOR", false},
    {"MORVA_ANDROID", true},
    {"MORVA_IOS", false},
    {"MORVA_STANDALONE", false},
    {"TEST", false},
    {"OFC", false},
    {"GUID_LOGIN", false},
    {"CHOSE_SERVER", false},
    {"NONE_CHOSE_SERVER", false},
    {"ANDROID_FLIGHT_TEST", false},
    {"IOS_FLIGHT_TEST", false},
    {"POP_AGREEMENT", false},
    {"AUDITSERVER", false},
    // The sales channel
    {"CHANNEL_SDK", true},
    {"CHANNEL_OFFICIAL", false},
    {"CHANNEL_PARTNER", false},
    {"CHANNEL_CARRIER", false},
    {"CHANNEL_PRELOAD", false},
    {"CHANNEL_OVERSEAS", false},
    {"CHANNEL_BETA", false},
    {"CHANNEL_REVIEW", false},
    {"CHANNEL_EVENT", false},
};

} // namespace

void RegisterLuaDefine(script::State& state)
{
    script::Class<LuaDefine> defines(state, "Quorvel.LuaDefine");
    for (const auto& [name, value] : kFlags)
        defines.Static(name, [value = value] { return value; });
    defines.Static("GetSystemLanguage", [] { return AppConst::systemLanguage; });
}

} // namespace drevan
