#pragma once

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/TestFolder.h"
#include "Folders.h"
#include "script/TestScripts.h"
#include "services/AtlasManager.h"
#include "services/LTLocalization.h"
#include "services/ResourceManager.h"
#include "stage/Graphics.h"
#include "stage/screen/Pointer.h"
#include "ui/PanelManager.h"
#include "ui/UIManager.h"

namespace drevan {

/// The game's panels without the rest of the game: with its packages, its English texts, and scripts from the test.
struct PanelStage {
    PanelStage()
    {
        // The game's data folder (Util::DataPath), with the packages from the build.
        std::filesystem::create_directory(folder.path / "scripts");
        std::filesystem::create_directory_symlink(DREVAN_BUILD_DIR "/PackagedAssets", folder.path / "scripts/quorvel");
        engine.persistentFolder = folder.path;
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        AppConst::InitConfig();
        AppConst::systemLanguageIndex = 2;
        PanelManager::CreateScreen(engine.scene);
        engine::Facade& facade = *engine.facade;
        panels = &facade.AddManager<PanelManager>("PanelManager");
        scripts = &facade.AddManager<TestScripts>("LuaManager").state;
        facade.AddManager<ResourceManager>("ResourceManager").Initialize();
        manager = &facade.AddManager<UIManager>("UIManager");
        atlases = &facade.AddManager<AtlasManager>("AtalsManager");
        LTLocalization::Init();
        Frames(1);
    }
    ~PanelStage() { LTLocalization::Clear(); }

    void Frames(int count, double seconds = 1.0 / 30)
    {
        while (--count >= 0)
            engine.Frame(seconds);
    }
    void Wait(double seconds) { Frames(int(seconds * 30)); }
    engine::SceneObject* Find(std::string_view path) const { return engine.scene.FindByTag("GuiCamera")->Find(path); }
    /// Clicks an object as a user would.
    void Click(std::string_view path)
    {
        if (engine::SceneObject* object = Find(path)) engine.Get<stage::Pointer>().Click(*object);
    }
    /// Returns the screen as it looks now.
    engine::Picture Render(int width = 1280, int height = 720)
    {
        return engine.Get<stage::Graphics>().TakePicture(width, height).value_or(engine::Picture(width, height));
    }

    /// Draws the screen into a sheet of pictures with two columns, at the place with the given number. Each picture is
    /// half as wide as the sheet.
    void AddTo(engine::Picture& sheet, int number)
    {
        constexpr int kHeight = 360;
        const int width = sheet.Width() / 2;
        sheet.Paste(Render(width, kHeight), number % 2 * width, number / 2 * kHeight);
    }

    const TestFolder folder;
    engine::Engine engine;
    PanelManager* panels;
    UIManager* manager;
    AtlasManager* atlases;
    script::State* scripts;
};

} // namespace drevan
