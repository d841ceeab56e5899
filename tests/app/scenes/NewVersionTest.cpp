/*
 * Offers updates from a local server to a running game and follows it through the restart that
 * installs them. The first update has to replace the scripts and fetch only what has changed; the
 * second is broken and has to end in a box that lets the user try again. Both go through
 * installUpdate(), which shares the list of files with the test, so a file changed there is part
 * of the next offer.
 */
#include "app/boot/LoadTipsView.h"
#include "app/RealGame.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/update/UpdateServer.h"
#include "app/update/VersionManager.h"
#include "data/MatchSetting.h"
#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "script/State.h"
#include "services/MatchDataManager.h"
#include "stage/screen/Button.h"
#include "ui/panels/CmWaitView.h"

#include <gtest/gtest.h>

using namespace drevan;
namespace fs = std::filesystem;

TEST(NewVersion, IsInstalledWhileTheGameRuns)
{
    constexpr const char* kMain = "lua/lua64/lua.morva3d";
    engine::LogCapture log;
    RealGame game;
    // False as well while there are no scripts, as can happen during a restart.
    const auto runs = [&](const char* script) {
        auto* host = game.root->LuaManager();
        return host && host->GetState() && host->GetState()->Run(script, "test");
    };
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LoadEnd; }));
    // A mark in the current script state. If it is gone later, the scripts were really started
    // anew.
    ASSERT_TRUE(runs("Old = true"));

    std::map<std::string, std::string> files;
    const fs::path packaged = DREVAN_BUILD_DIR "/PackagedAssets";
    // The offer begins with exactly the files the game already has, so only those changed later
    // differ.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(packaged))
        if (entry.is_regular_file())
            files[fs::relative(entry.path(), packaged)] = engine::ReadFile(entry.path()).value_or("");
    for (const char* own : {"files.txt", "Version.txt"})
        files.erase(own);
    const auto old = engine::AssetPackage::Open(packaged / kMain);
    UpdateServer server;
    AppConst::WebUrl = server.server.Address("/");
    // Keeps the original main script and appends a line, so the game still starts and the new code
    // shows itself. It returns once the user has agreed to log in again, while the installation is
    // still to come.
    const auto installUpdate = [&](const char* version, const char* script) {
        engine::PackageWriter scripts;
        scripts.Add("Main.lua.bytes", old->Find("Main.lua.bytes").value() + script);
        files[kMain] = *scripts.Bytes();
        server.Offer(version, files);
        game.root->LevelManager()->LoadScene(EScene::SceneMain);
        ASSERT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InSceneMain(); }));
        game.root->LevelManager()->CheckVersion();
        MatchSetting::Instance().SetMatchTag(MatchTag::Gameing); // a match begins before the answer comes
        ASSERT_TRUE(game.RunUntil(
            [&] { return game.root->VersionManager()->DiffVersionType() == VersionDiffType::HotVersion; }));
        // The new version is known by now, but during a match it mustn't interrupt the user. Only
        // the second check, after the match, may show the message.
        game.engine.Frame(0.1);
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
        MatchSetting::Instance().SetMatchTag(MatchTag::Normal);
        game.root->LevelManager()->CheckVersion();
        ASSERT_TRUE(game.RunUntil([] { return CmWaitView::Instance()->Shown() == CmWaitView::Mode::Tips; }));
        game.engine.scene.Find("CmWaitPanel/Main/windows/n3")->GetComponent<stage::Button>()->Click(); // log in again
    };

    installUpdate("1.1", "\nNew = true\n");
    // The version alone isn't enough, as the scripts may still be loading.
    EXPECT_TRUE(game.RunUntil([&] { return game.root->VersionManager()->Version() == "1.1" && game.root->LoadEnd; }));
    EXPECT_TRUE(runs("assert(New and not Old)"));
    EXPECT_EQ(server.Requests("1/1.1/" + std::string(kMain)), 1);
    EXPECT_EQ(server.Requests("1/1.1/animations.morva3d"), 0); // hasn't changed

    // Makes sure that there is something to lose, or the last check would prove nothing.
    EXPECT_TRUE(game.root->MatchDataManager()->Content());
    files["animations.morva3d"] = "damaged";
    bool hasFailed = false;
    // Set before the update, because the restart begins as soon as the message is answered.
    game.root->onStarted = [&](bool isGood) { hasFailed = !isGood; };
    installUpdate("1.2", "\nerror('It is broken')\n");
    const engine::SceneObject* box = nullptr; // without it, the user would only see a loading bar that doesn't move
    ASSERT_TRUE(game.RunUntil([&] {
        // Looked up in each round, since the restart may remove the box and create another.
        box = LoadTipsView::Instance() ? LoadTipsView::Instance()->Object().Children()[0].get() : nullptr;
        return box && box->IsActive();
    }));
    box->Find("Win/BtnGroup/Btn_1")->GetComponent<stage::Button>()->Click();
    EXPECT_TRUE(game.RunUntil([&] { return hasFailed; }));
    EXPECT_TRUE(game.root->restarts);
    EXPECT_FALSE(game.root->MatchDataManager()->Content()) << "matches would go on with the old movements";
    AppConst::WebUrl.clear();
}
