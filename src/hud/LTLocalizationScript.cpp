/*
 * Gives scripts access to the static texts under the class name "LTLocalization". Both properties
 * go through lambdas that read and write the C++ statics directly, so a language or file name set
 * by a script is the one C++ code sees, too.
 */
#include "hud/LTLocalization.h"
#include "script/Class.h"

namespace drevan {

void RegisterLTLocalization(script::State& state)
{
    using Texts = LTLocalization;
    script::Class<Texts>(state, "LTLocalization")
        .Static("Init", &Texts::Init)
        .Static("SetLanguageNameByAppConst", &Texts::SetLanguageNameByAppConst)
        .Static("GetText", &Texts::GetText)
        .Static("Clear", &Texts::Clear)
        .StaticProperty(
            "languageName", [] { return Texts::languageName; }, [](std::string name) { Texts::languageName = name; })
        .StaticProperty(
            "UiFileName", [] { return Texts::UiFileName; }, [](std::string name) { Texts::UiFileName = name; })
        .Constant("FILE_Path", Texts::FILE_Path)
        .Constant("FILE_Name", Texts::FILE_Name)
        .Constant("FILE_NameLower", Texts::FILE_NameLower);
}

} // namespace drevan
