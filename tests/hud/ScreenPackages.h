#pragma once

#include "Folders.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/TestPackages.h"
#include "stage/screen/UiPackages.h"
#include "ui/LTLocalization.h"

#include <fmt/format.h>

namespace drevan {

/// For screens that are shown without the application: the packages of the built game, with those of the match screen.
inline void AddScreenPackages(engine::Engine& engine)
{
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    auto& packages = engine.facade->AddManager<TestPackages>("ResourceManager");
    packages.folder = DREVAN_BUILD_DIR "/game/scripts/quorvel/";
    for (const char* name : {"common", "match"})
        engine.Get<stage::UiPackages>().Add(*packages.LoadAssetBundle(fmt::format("canvas_{}.morva3d", name)),
                                            fmt::format("{}_ui.bytes", name));
}

/// Has texts in a language, by its column: 1 Chinese, 2 English, 3 Korean.
inline void Speak(int language)
{
    AppConst::DebugMode = false;
    AppConst::systemLanguageIndex = language;
    LTLocalization::Init();
}

} // namespace drevan
