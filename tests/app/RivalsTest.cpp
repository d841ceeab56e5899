#include "app/MainManager.h"
#include "app/ShortGame.h"
#include "app/SmallProgram.h"
#include "driver/Launch.h"
#include "driver/TestWatcher.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "relay/MatchServer.h"
#include "script/Value.h"
#include "services/MatchDataManager.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/screen/Pointer.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <thread>

using namespace drevan;

namespace {

/// One of two users, in a process of their own. Records what they see, a word for each event.
class Rival {
public:
    Rival(const std::string& folder, int port, int side)
        : side(side), program({.folder = folder, .seed = 7, .host = "127.0.0.1", .port = port, .side = side})
    {
    }

    std::string Play()
    {
        // Both skip the replay of a goal, one before the other.
        WaitFor("replay", [this] { return launch() && launch()->HasRival() && launch()->IsShowingReplay(); });
        Run(15 + 45 * side);
        Click(*Find("playBack(Clone)")->Find("Bar/n3"));
        WaitFor("play", [this] { return IsShown("ScoreBoard_Small"); });
        WaitFor("chat", [this] { return IsShown("emoticon_Right"); });

        // One of them takes a time-out. Both resume the match, one later than the other.
        if (side == 1) Click(*Find("BtnPause"));
        WaitFor("time-out", [this] { return launch()->IsInSharedTimeout() && IsShown("GoOn"); });
        // Side 0 ends the match afterwards, so it waits for longer than side 1.
        const uint64_t targetTime = launch()->Clocks().simTime + (side == 0 ? 2000 : 1000);
        Run(30 + 60 * side);
        Click(*Find("GoOn"));
        WaitFor("resumed", [&] { return !IsShown("GoOn") && launch()->Clocks().simTime > targetTime; });

        if (side == 0) launch()->ForceMatchEnd();
        WaitFor("end", [this] { return launch()->IsOver(); });
        const auto& data = *MatchDataManager()->MatchData();
        return seen + fmt::format("{}:{}", data.GetGoalCount(0), data.GetGoalCount(1));
    }

private:
    static Launch* launch() { return Launch::Instance(); }
    static drevan::MatchDataManager* MatchDataManager() { return MainManager::Instance()->MatchDataManager(); }
    static engine::SceneObject* Find(const char* part)
    {
        const auto* screen = MatchPanelView::Instance();
        return screen ? screen->Object().FindBelow(part) : nullptr;
    }
    static bool IsShown(const char* part)
    {
        const engine::SceneObject* object = Find(part);
        return object && object->IsActive();
    }
    void Click(engine::SceneObject& button) { program.engine.Get<stage::Pointer>().Click(button); }
    void Run(int count)
    {
        while (count-- > 0)
            Frame();
    }
    void Frame()
    {
        if (!watcher && launch()) watcher.emplace(*launch(), BeginWithReplay);
        program.engine.Frame(1 / 30.0);
        if (++frames % 60 == 0) Util::CallMethod("Network", "CSSendEmoji", {side, 1, "2"});
        // Messages need real time to arrive, and connecting fails after a few seconds of game time.
        std::this_thread::sleep_for(std::chrono::milliseconds(launch() ? 2 : 20));
    }
    /// Lets the match begin just before the replay of a goal, for both users alike.
    static void BeginWithReplay(Match& match)
    {
        if (match.SimTime() > 0) return;
        MatchState& state = StateAccess::Of(match);
        state.isGoalScored = true;
        state.scoringTeamIndex = 0;
        state.timeSinceGoal = 1500;
        StateAccess::Of(match.referee).placeTime = 2000; // for the kick-off
    }
    void WaitFor(const char* what, const std::function<bool()>& condition)
    {
        constexpr int kMax = 5000; // frames
        for (int i = 0; i < kMax && !condition(); ++i)
            Frame();
        if (!condition()) throw std::runtime_error(fmt::format("{}and no {}", seen, what));
        seen += fmt::format("{} ", what);
    }

    const int side;
    int frames = 0;
    SmallProgram program;
    std::optional<TestWatcher> watcher;
    std::string seen;
};

} // namespace

/// Plays one of the rivals. The test below starts this in two processes, which end with the test.
TEST(RivalsTest, DISABLED_Play)
{
    const auto get = [](const char* name) { return std::string(getenv(name)); };
    fmt::print("\nseen: {}\n",
               Rival(get("RIVAL_FOLDER"), std::stoi(get("RIVAL_PORT")), std::stoi(get("RIVAL_SIDE"))).Play());
}

/// Two programs play in lockstep over real sockets.
TEST(RivalsTest, ChatPauseAndGiveUp)
{
    const std::array<ShortGame, 2> games;
    const MatchServer server;
    std::array<FILE*, 2> rivals{};
    for (const int side : {0, 1})
        rivals[side] = popen(
            fmt::format("exec setpriv --pdeathsig KILL env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX RIVAL_FOLDER={} "
                        "RIVAL_PORT={} RIVAL_SIDE={} \"{}/test_app\" "
                        "--gtest_also_run_disabled_tests --gtest_filter=RivalsTest.DISABLED_Play",
                        games[side].folder.path.string(), server.Port(), side, DREVAN_BUILD_DIR)
                .c_str(),
            "r");
    for (FILE* rival : rivals) {
        std::string output;
        for (char line[256]; fgets(line, sizeof line, rival);)
            output += line;
        pclose(rival);
        // Whoever gives up loses by 0:3, whatever the score was. Here that is side 0.
        EXPECT_NE(output.find("\nseen: replay play chat time-out resumed end 0:3\n"), std::string::npos) << output;
    }
}
