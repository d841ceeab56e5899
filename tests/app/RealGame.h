#pragma once

#include "app/MainManager.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/TestFolder.h"
#include "Folders.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <thread>

namespace drevan {

/// The built game as a user would start it, but without a window.
struct RealGame {
    RealGame()
    {
        for (std::string* address : {&AppConst::WebUrl, &AppConst::LoginServerIP, &AppConst::LogServer,
                                     &AppConst::IpLookup, &AppConst::CountryLookup})
            address->clear(); // whatever addresses this build has
        std::filesystem::create_symlink(DREVAN_BUILD_DIR "/game/resources", folder.path / "resources");
        engine.persistentFolder = folder.path;
        engine.resources.AddFolder(folder.path / "resources");
        root = &MainManager::CreateScene(engine.scene);
    }

    /// Runs up to 1000 frames of the given length until the condition holds. Returns whether it does.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 0.1)
    {
        for (int i = 0; i < 1000 && !condition(); ++i) {
            engine.Frame(seconds);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }

    const TestFolder folder;
    engine::Engine engine;
    MainManager* root = nullptr;
};

} // namespace drevan
