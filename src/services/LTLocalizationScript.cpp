/*
 * Makes the functions and names of LTLocalization available to scripts. languageName and
 * UiFileName are fields, the FILE_ names constants. UiFileName is read during Init, so a change
 * has to come before that.
 */
#include "script/Class.h"
#include "services/LTLocalization.h"

namespace drevan {

void RegisterLTLocalization(script::State& state)
{
    using Texts = LTLocalization;
    script::Class<Texts>(state, "LTLocalization")
        .Static("Init", &Texts::Init)
        .Static("SetLanguageNameByAppConst", &Texts::SetLanguageNameByAppConst)
        .Static("GetText", &Texts::GetText)
        .Static("Clear", &Texts::Clear)
        .StaticField("languageName", &Texts::languageName)
        .StaticField("UiFileName", &Texts::UiFileName)
        .Constant("FILE_Path", Texts::FILE_Path)
        .Constant("FILE_Name", Texts::FILE_Name)
        .Constant("FILE_NameLower", Texts::FILE_NameLower);
}

} // namespace drevan
