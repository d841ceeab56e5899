/*
 * Maps the LANG variable to a SystemLanguage and that to a code, which is the default when the
 * settings hold no chosen language. The enum and kCodes are both built from SystemLanguage.inc, so
 * a value of the enum is also the index of its code.
 */
#include "app/SystemLanguage.h"

#include "data/AppConst.h"
#include "engine/Engine.h"

#include <array>
#include <cstdlib>

namespace drevan {

namespace {
constexpr std::array kCodes = {
#define LANGUAGE(name, code) code,
#include "app/SystemLanguage.inc"
#undef LANGUAGE
};
} // namespace

SystemLanguage DeviceLanguage()
{
    const char* locale = std::getenv("LANG"); // such as "ko_KR.UTF-8", or "C"
    const std::string_view language = std::string_view(locale ? locale : "").substr(0, 2);
    // Of codes with the same first two letters, the earliest in the list wins.
    for (size_t i = 0; i < kCodes.size(); ++i)
        if (std::string_view(kCodes[i]).substr(0, 2) == language) return SystemLanguage(i);
    return SystemLanguage::Unknown;
}

std::string CodeOf(SystemLanguage language)
{
    return language < SystemLanguage::Unknown ? kCodes[size_t(language)] : "en";
}

std::string ChosenLanguage()
{
    return engine::Engine::Current().settings.GetString(AppConst::SettingKey("SystemLanguage"),
                                                        CodeOf(DeviceLanguage()));
}

} // namespace drevan
