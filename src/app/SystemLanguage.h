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
/// Returns the language's code in the configuration, such as "en" or "zh-CN"; "en" for Unknown.
std::string CodeOf(SystemLanguage language);
/// Returns the code of the language that the user has chosen, or that of the device's language if there is none.
std::string ChosenLanguage();

} // namespace drevan
