#pragma once

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/TestPackages.h"
#include "Folders.h"
#include "script/ScriptHost.h"
#include "script/State.h"
#include "services/LTLocalization.h"
#include "stage/screen/UiPackages.h"

#include <fmt/format.h>

namespace drevan {

void RegisterLTLocalization(script::State& state);

/// Loads the UI packages of the built game, so that tests can show the match screen without the application.
inline void AddScreenPackages(engine::Engine& engine)
{
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    auto& packages = engine.facade->AddManager<TestPackages>("ResourceManager");
    packages.folder = DREVAN_BUILD_DIR "/PackagedAssets/";
    RegisterLTLocalization(*script::ScriptHost::Current()->GetState());
    for (const char* name : {"common", "match", "menu", "crestatlasal"})
        engine.Get<stage::UiPackages>().Add(*packages.LoadAssetBundle(fmt::format("canvas_{}.morva3d", name)),
                                            fmt::format("{}_ui.bytes", name));
}

/// Sets the language of all texts: 1 Chinese, 2 English, 3 Korean.
inline void SetLanguage(int language)
{
    AppConst::DebugMode = false;
    AppConst::systemLanguageIndex = language;
    constexpr const char* kNames[] = {"", "uichinese.xml", "uienglish.xml", "uikorean.xml"};
    LTLocalization::UiFileName = kNames[language];
    LTLocalization::Init();
}

/// Prepares the settings for a kind of match, as the scripts do.
inline void PrepareMatch(script::State& state, std::string_view kind)
{
    state.Run(fmt::format("local kind = require('logic/MatchKinds')['{}'] "
                          "MatchModule.SetKinds(kind.types) MatchSetting.Instance:SetMatchDefine(0) "
                          "MatchSetting.Instance:SetMatchDefine(kind.define) "
                          "if kind.prepare then kind.prepare(MatchSetting.Instance) end",
                          kind),
              "test");
}

} // namespace drevan
