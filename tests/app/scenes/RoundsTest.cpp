/*
 * Drives the real game between menus, login and matches, and checks that these trips leave nothing
 * behind, change nothing in a match and open no connection without need. The level manager's calls
 * only start a change of scene, so the tests draw frames until the new scene is there. The
 * fixture's game is fresh for each test, but static settings and the counter of connections
 * outlive it, so the tests that use those set them themselves.
 */
#include "app/account/CountryCheck.h"
#include "app/account/GameSDKManager.h"
#include "app/boot/BootCanvas.h"
#include "app/MatchReport.h"
#include "app/RealGame.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "driver/TestWatcher.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "script/State.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/Graphics.h"

#include <gtest/gtest.h>

#include <dlfcn.h>
#include <malloc.h>
#include <sys/socket.h>

#include <atomic>
#include <map>
#include <tuple>

using namespace drevan;

// Atomic, because connections may be opened on other threads than the test's. It counts from the
// start of the program, so a test has to set it to 0 first.
static std::atomic<int> connections = 0;

/// Replaces the system's function in the whole test program, to count the connections.
extern "C" int connect(int socket, const sockaddr* address, socklen_t size)
{
    // A call of connect by its name would come back here and never end, so the next definition in
    // the search order of the libraries is looked up, once.
    static const auto next = reinterpret_cast<decltype(&connect)>(dlsym(RTLD_NEXT, "connect"));
    // Local sockets don't leave the machine and so don't count. Failed attempts do, as the count
    // rises before the system is asked.
    if (address->sa_family != AF_UNIX) ++connections;
    return next(socket, address, size);
}

namespace {

/// Goes from the menus into matches and back again.
class RoundsTest : public testing::Test {
protected:
    // A failed assertion leaves only this method: the calling test goes on, with the failure
    // recorded.
    void Play()
    {
        game.root->LevelManager()->ToMatch(0, 50, 7); // side, difficulty and seed
        ASSERT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InMatch(); }, kStep));
    }

    /// Returns the numbers of components, of listeners to frames, of open packages and of graphics objects.
    auto CountResources()
    {
        const engine::SceneObject& screen = *game.engine.scene.FindByTag("GuiCamera");
        script::State& scripts = *game.root->LuaManager()->GetState();
        scripts.Run("function Listeners() return #FrameEvent.handlers + #LateFrameEvent.handlers end", "test");
        // A tuple lets one comparison cover all the counts. MatchesLeakNothing reads the last one
        // by its index 4, so the order matters. If the script fails, -1 stands for its count.
        return std::tuple(screen.GetComponentsBelow<engine::Component>().size(),
                          game.root->Object().GetComponentsBelow<engine::Component>().size(),
                          scripts.Call<int>("Listeners").value_or(-1), game.root->ResManager()->Bundles().size(),
                          CountTextures());
    }
    int CountTextures()
    {
        auto& graphics = game.engine.Get<stage::Graphics>();
        // The picture itself isn't needed. It makes each count happen right after drawing, so that
        // two counts can be compared.
        graphics.TakePicture(64, 36);
        return graphics.ObjectCount();
    }

    static constexpr double kStep = 0.5; ///< seconds per frame, so long that loading bars nearly jump
    // Declared before the game, so it exists before the game starts and until the game is
    // destroyed.
    engine::LogCapture log;
    RealGame game;
};

// Two rounds let caches fill before the values to compare with are taken. After eight more rounds
// the counts have to be the same, since even one object left per match would add eight.
TEST_F(RoundsTest, MatchesLeakNothing)
{
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LoadEnd; }));
    size_t earlyMemory = 0;
    decltype(CountResources()) resources;
    for (int round = 1; round <= 10; ++round) {
        Play();
        // The tuple starts with zeros, so the first two rounds only check that a match has
        // graphics objects at all. From the third on, it must have more than the menus had after
        // round 2.
        EXPECT_GT(CountTextures(), std::get<4>(resources));
        game.root->LevelManager()->ToMenu();
        ASSERT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InSceneMain(); }, kStep));
        EXPECT_FALSE(Launch::Instance());
        // Captured lines take memory, too, and would look like a leak in the comparison at the
        // end.
        log.Clear();
        if (round == 2) {
            earlyMemory = mallinfo2().uordblks;
            resources = CountResources();
        }
    }
    EXPECT_EQ(CountResources(), resources);
    // Memory may grow by 2 percent, as the heap never looks quite the same: from 100 MB to 102 MB,
    // for example.
    EXPECT_LE(mallinfo2().uordblks, earlyMemory + earlyMemory / 50); // both are 0 under the sanitizers
}

/// Opening menus during a match mustn't affect its course.
TEST_F(RoundsTest, MenusDontAffectAMatch)
{
    game.engine.settings.SetInt("FirstMatch", 1); // no tutorial
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LoadEnd; }));
    // Each call plays with the same side, difficulty and seed, so two courses can differ only
    // through the menus.
    const auto play = [&](const std::vector<const char*>& menus) {
        std::map<uint64_t, uint64_t> values; // checksums by match time
        Play();
        // There is a Launch to watch only once Play has reached the match.
        const TestWatcher watcher(*Launch::Instance(),
                                  [&](const Match& match) { values[match.SimTime()] = match.CheckValue(); });
        // These are 6 seconds of 30 frames each. A menu opens at every 20th frame while there are
        // names left: with eight names at the frames 0, 20 and so on up to 140.
        for (size_t i = 0; i < 180; ++i) {
            const char* menu = i % 20 == 0 && i / 20 < menus.size() ? menus[i / 20] : nullptr;
            if (menu) Util::CallMethod("Game", "OpenPanel", {menu});
            game.engine.Frame(1 / 30.0);
        }
        game.root->LevelManager()->ToMenu();
        EXPECT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InSceneMain(); }, kStep));
        return values;
    };
    const auto alone = play({});
    // Two empty maps would be equal as well, so this makes sure that the watcher has seen most of
    // the 180 frames.
    EXPECT_GT(alone.size(), 150);
    EXPECT_EQ(play({"Squad", "Settings", "Match", "Cards", "Films", "Map", "Finish", "Pause"}), alone);
}

/// The line-up may lack players because the tables don't have the kind of match, or name only substitutes.
TEST_F(RoundsTest, NoMatchBeginsWithoutPlayers)
{
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LoadEnd; }));
    for (const std::vector<int32_t>& lineup : {std::vector<int32_t>(), {12}}) {
        log.Clear();
        game.root->LevelManager()->ToMatch(0, 50, 7);
        // Set after ToMatch but before the next frame, so that this line-up is in place when the
        // match is about to be created.
        MatchSetting::Instance().MatchPlayer2 = lineup;
        EXPECT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InSceneMain(); }, kStep));
        EXPECT_TRUE(log.Contains("Can't start a match"));
    }

    // The replaced function returns two sides that have no players, and the report has to fail
    // instead of simulating them.
    game.root->LuaManager()->GetState()->Run("function Game.MakeSquads() return {Side = 0}, {Side = 1} end", "test");
    EXPECT_FALSE(ReportMatches(*game.root->MatchDataManager(), 7, 1));
}

TEST_F(RoundsTest, ConnectsToNobodyWithoutAddresses)
{
    // Drops what earlier tests and the creation of this game may have added.
    connections = 0;
    // Without the agreement, errors aren't reported anyway, and the count of 0 would say nothing
    // about the missing address.
    game.engine.settings.SetInt(AppConst::SettingKey("AgreeAgreement"), 1);
    ASSERT_TRUE(game.RunUntil([&] { return game.root->LoadEnd; }));
    // The server information, the check of the country and the logged error are each an occasion
    // to contact a server. The match then gives them frames to do it in.
    Util::CallMethod("Network", "OnCSServerInfo", {0});
    game.root->StartRoutine(CheckCountry());
    engine::Log::Error("an error to report");
    Play();
    game.root->LevelManager()->ToMenu();
    EXPECT_TRUE(game.RunUntil([&] { return game.root->LevelManager()->InSceneMain(); }, kStep));
    EXPECT_EQ(connections, 0);
}

/// The phone may log the user out while the game is still starting.
TEST_F(RoundsTest, ALogoutDoesntStopTheStartUp)
{
    game.engine.settings.SetInt(AppConst::SettingKey("AgreeAgreement"), 1);
    BootCanvas::Create(game.engine.scene);
    // One result means that the scripts can already answer, while LoadEnd is still false. The
    // logout has to fall into this gap.
    ASSERT_TRUE(game.RunUntil([&] { return Util::CallMethod("Game", "IsTipsShowDeepBlock").size() == 1; }));
    ASSERT_FALSE(game.root->LoadEnd);
    game.root->GameSDKManager()->OnSDKLogOutCallBack();
    EXPECT_TRUE(game.RunUntil([&] { return game.root->LoadEnd && game.engine.scene.Find("MainPanel"); }));
}

/// This includes the frames in which a match is being created.
TEST_F(RoundsTest, CanReturnToTheLoginInAnyFrameOfAMatch)
{
    AppConst::LoginServerIP = "127.0.0.1"; // where no server answers
    const auto isAtLogin = [&] { return game.engine.scene.Find("Login") && !game.engine.scene.Find("Loading"); };
    ASSERT_TRUE(game.RunUntil(isAtLogin));
    // Each round lets one frame more pass before it returns to the login: none in the first, three
    // in the fourth. The loop ends with the first round that gets as far as the match, so no frame
    // of its creation is left out.
    for (int frames = 0; !game.root->LevelManager()->InMatch(); ++frames) {
        SCOPED_TRACE(frames);
        game.root->LevelManager()->ToMatch(0, 50, 7);
        for (int i = 0; i < frames && !game.root->LevelManager()->InMatch(); ++i)
            game.engine.Frame(kStep);
        // Leaves the match running, for the return from a finished match below.
        if (game.root->LevelManager()->InMatch()) break;
        game.root->LevelManager()->ToLogin();
        ASSERT_TRUE(game.RunUntil([&] { return isAtLogin() && !game.engine.scene.Find("Battle"); }, kStep));
        // A creation that wasn't really stopped could still bring up its scene a little later.
        for (int i = 0; i < 5; ++i)
            game.engine.Frame(kStep);
        ASSERT_TRUE(isAtLogin());
        ASSERT_EQ(game.root->LevelManager()->CurrentScene, EScene::Empty);
    }
    game.root->LevelManager()->ToLogin();
    EXPECT_TRUE(game.RunUntil(isAtLogin, kStep));
    // The address is static and would otherwise reach the tests that follow.
    AppConst::LoginServerIP.clear();
}

} // namespace
