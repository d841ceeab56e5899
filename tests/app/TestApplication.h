/*
 * Sets up and runs a complete application inside a folder of its own. The constructor fills
 * Util::DataPath() with tables, packages and a manifest and marks the data complete last; Start
 * then creates the main scene and steps the engine until the start-up reports its result. Tests go
 * on from there through `root` and `engine`, and call RunUntil to wait for something that takes
 * several frames.
 */
#pragma once

#include "app/GoodData.h"
#include "app/MainManager.h"
#include "app/scripts/LuaLoader.h"
#include "data/AppConst.h"
#include "data/ConfigBinaryWriter.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/PackageManifest.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "Folders.h"
#include "services/Util.h"
#include "stage/sound/AudioSource.h"

#include <filesystem>
#include <thread>

namespace drevan {

/// The whole application with data for a test: the demonstration tables, a text and the test's own scripts. Where the
/// application calls a script function that needn't do anything, tests put Lua's built-in function `type`.
struct TestApplication {
    explicit TestApplication(const std::string& mainScript)
    {
        ConfigMgr::Instance().Clear();
        engine.persistentFolder = folder.path;
        engine.settings.SetString("Scripts/Quorvel_TAVRIN_SystemLanguage", "en");
        engine::WriteFile(Util::DataPath() + "config/configdata.bin", Config::WriteConfigFile(*DemoTables()));
        SavePackage("localization.morva3d", "chinese.csv", "key,zh-CN,en\nHello,你好,Good day\n");
        for (const char* kits : {"teamshirtandlogohotfix.morva3d", "teamshirtandlogohotfixmatch.morva3d"})
            SavePackage(kits, "version.txt", "1");
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        for (const std::string package :
             {"canvas_common.morva3d", "sceneallab.morva3d"}) // for CmWaitView, which is always open
            std::filesystem::create_symlink(DREVAN_BUILD_DIR "/PackagedAssets/" + package, Util::DataPath() + package);
        // A script that sets Game gets a ShowLoginPanel that does nothing, unless it brings its
        // own. Without a Game table, the added line would index nil and fail.
        const bool hasGame = mainScript.find("Game = ") != std::string::npos;
        SaveScript("lua", "Main",
                   mainScript + (hasGame ? "\nGame.ShowLoginPanel = Game.ShowLoginPanel or function() end" : ""));
        engine::PackageWriter manifest;
        engine::PackageManifest().Write(manifest);
        manifest.Save(Util::DataPath() + "PackagedAssets");
        MarkComplete(Util::DataPath());
    }

    static void SavePackage(const std::string& file, const std::string& asset, const std::string& bytes)
    {
        engine::PackageWriter package;
        package.Add(asset, bytes);
        package.Save(Util::DataPath() + file);
    }
    static void SaveScript(const std::string& package, const std::string& name, const std::string& text)
    {
        // Package "lua" and name "Main" give the asset Main.lua.bytes in the file lua.morva3d
        // below LuaLoader::kFolder.
        SavePackage(std::string(LuaLoader::kFolder) + package + ".morva3d", name + ".lua.bytes", text);
    }

    /// Runs frames until the start-up is over. Returns whether it succeeded.
    bool Start()
    {
        std::optional<bool> started;
        root = &MainManager::CreateScene(engine.scene);
        root->onStarted = [&](bool good) { started = good; };
        RunUntil([&] { return started.has_value(); });
        return started.value_or(false);
    }
    void RunUntil(const std::function<bool()>& condition)
    {
        // Gives up silently after 10000 frames, which are 100 seconds of engine time, so callers
        // have to check the outcome themselves. The sleep gives other threads, such as that of a
        // TestServer, real time to work.
        for (int i = 0; i < 10000 && !condition(); ++i) {
            engine.Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // Declared before the engine so that the folder outlives it: members are destroyed in reverse
    // order.
    const TestFolder folder;
    engine::Engine engine;
    MainManager* root = nullptr;
};

} // namespace drevan
