#pragma once

#include <string>

namespace drevan {

/// A language that a device can be set to.
enum class SystemLanguage {
#define LANGUAGE(name, code) name,
#include "app/SystemLanguage.inc"
#undef LANGUAGE
    Unknown
};

SystemLanguage DeviceLanguage();
/// As the configuration names it, such as "en" or "zh-CN"; "en" for an unknown one.
std::string CodeOf(SystemLanguage language);
/// The one that the user has chosen, or else that of the device.
std::string ChosenLanguage();

} // namespace drevan
