/*
 * Lets a developer type a score and end the match with it, or only pass the result on to the
 * scripts. Each way first reads the fields and stops if a score isn't a number, then changes the
 * match's data inside `WithData`, which holds a running match first. `Finish` reports the end of
 * the match and then calls `ShowResult`, while a "MatchEnd" message leads straight to `End`. The
 * callbacks may run after the method that passed them has returned, so they capture copies of the
 * scores.
 */
#include "developer/SceneBattleDebug.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "script/Value.h"
#include "services/MatchDataManager.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/TextField.h"
#include "ui/Layout.h"

namespace drevan {

using stage::Button;
using stage::Label;
using stage::TextField;

// Looks up the panel's parts by their paths when it is constructed, so the panel's objects must
// exist by then.
struct SceneBattleDebug::Parts : Layout {
    explicit Parts(engine::SceneObject& object) : Layout(object) {}

    std::array<TextField*, 4> scores = GetRow<TextField, 4>("Socre");
    std::array<Label*, 2> sides = GetRow<Label, 2>("Side");
    std::array<TextField*, 3> tasks = {&Get<TextField>("GoalTask/Task1"), &Get<TextField>("GoalTask/Task2"),
                                       &Get<TextField>("GoalTask/Task3")};
    Button &finish = Get<Button>("MatchFinish"), &result = Get<Button>("MatchResult");
};

// `OnMessage` relies on this list: it takes any number for an end type without checking which
// message came.
SceneBattleDebug::SceneBattleDebug() { MessageList = {"MatchEnd"}; }
// Defined here because `unique_ptr` can only delete `Parts` where that type is complete.
SceneBattleDebug::~SceneBattleDebug() = default;

void SceneBattleDebug::OnStart()
{
    parts = std::make_unique<Parts>(Object());
    // With zeros in place, `ReadScores` succeeds even if nothing is typed.
    for (TextField* score : parts->scores)
        score->text = "0";
    parts->finish.onClick = [this] { Finish(); };
    parts->result.onClick = [this] { ShowResult(); };
    parts->result.Object().SetActive(false);
    Init(PanelType::SceneBattle);
    // Sides are 0 and 1, so `1 - mySide` is the other one.
    const int32_t mySide = MatchDataManager()->GetMySideID();
    parts->sides[mySide]->text = "我方";     // "own side"
    parts->sides[1 - mySide]->text = "敌方"; // "opponents"
}

void SceneBattleDebug::OnMessage(const engine::Message& message)
{
    // A message without a number is ignored.
    if (const auto type = ReadNumber(message)) End(MatchEndType(*type));
}

std::optional<std::array<int32_t, 4>> SceneBattleDebug::ReadScores() const
{
    std::array<int32_t, 4> scores{};
    for (size_t i = 0; i < scores.size(); ++i) {
        if (engine::ParseNumber(parts->scores[i]->text, scores[i])) continue;
        engine::Log::Error("\"{}\" isn't a whole number", parts->scores[i]->text);
        return {};
    }
    return scores;
}

// Runs the callback at once if there is no match or it is over, otherwise through `Launch::Do`. If
// there is no match data, the callback is dropped silently.
void SceneBattleDebug::WithData(std::function<void(MatchData&)> callback) const
{
    const auto useData = [data = MatchDataManager()->MatchData(), callback = std::move(callback)] {
        if (data) callback(*data);
    };
    Launch* launch = Launch::Instance();
    if (!launch || launch->IsOver()) return useData(); // there are no more hand-overs
    launch->Do([launch, useData](Match&) {
        // This has to come before the hold, which has no effect on a match in lockstep.
        launch->EndLockstep(); // a match against a rival can't be paused
        launch->Hold(true);
        useData();
    });
}

void SceneBattleDebug::End(MatchEndType type)
{
    const auto scores = ReadScores();
    if (!scores) return;
    MatchSetting::Instance().SetMatchEndType(type);
    WithData([score = *scores, type](MatchData& data) {
        for (const int32_t side : {0, 1})
            data.SetGoalCount(side, score[side]);
        // The first argument is false for a regular end and true for every other end type.
        Util::CallMethod("Network", "OnCSGameResult", {type != MatchEndType::MatchEnd, 1});
        if (!MatchSetting::Instance().IsChallenge) Util::CallMethod("Game", "OpenPanel", {std::string("Finish")});
    });
    // The hidden panel keeps its texts, which `ShowResult` still reads when `Finish` calls it
    // after this.
    Object().SetActive(false);
}

void SceneBattleDebug::Finish()
{
    const auto scores = ReadScores();
    if (!scores) return;
    // The last two numbers aren't needed here, but a structured binding must name all four.
    const auto [score0, score1, extra0, extra1] = *scores;
    const MatchSetting& setting = MatchSetting::Instance();
    WithData([goals = std::array{score0, score1}, isChampionShip = setting.IsChampionShip](MatchData& data) {
        constexpr uint64_t kMatchLength = 216000, kGoalInterval = 10000; // in ms
        // The order matters, since `GameOver` gets these as the numbers 0, 1 and 2. With a score
        // of 2:1, side 0 gets 0 and side 1 gets 1.
        enum Result { Won, Lost, Drawn };
        for (const int32_t side : {0, 1}) {
            const int32_t own = goals[side], other = goals[1 - side];
            data.GetTeamData(side)->GameOver(own > other ? Won : own < other ? Lost : Drawn, kMatchLength);
        }
        if (!isChampionShip) return;
        // Reports each goal as scored by the first player of the team, at intervals of ten
        // seconds: three goals get the times 10000, 20000 and 30000. A team without players
        // reports none.
        for (const int32_t side : {0, 1}) {
            const auto& players = data.GetTeamData(side)->GetPlayers();
            for (int32_t i = 1; i <= goals[side] && !players.empty(); ++i)
                Util::CallMethod("Network", "MatchGoalNotify",
                                 {side, players.front()->DatabaseID, side, i * int32_t(kGoalInterval)});
        }
    });
    // These two kinds of match report their end as an event, after the goals above. The others go
    // through `End`, which also sets the goal counts.
    if (setting.IsChampionShip || setting.IsFriendMatch) {
        WithData([](MatchData&) { // the event, then player, side, time in ms, and whether the match continues
            Util::CallMethod("Network", "MatchEventNotify", {ScriptEvent::kMatchOver, 0, 0, 300000, 0});
        });
    } else {
        End(MatchEndType::MatchEnd);
    }
    ShowResult();
}

void SceneBattleDebug::ShowResult()
{
    const auto scores = ReadScores();
    if (!scores) return;
    // The tasks are optional: unlike a score, a task that isn't a number doesn't stop the method.
    std::array<int32_t, 3> tasks{};
    for (size_t i = 0; i < tasks.size(); ++i)
        engine::ParseNumber(parts->tasks[i]->text, tasks[i]);

    WithData([score = *scores, tasks, mySide = MatchDataManager()->GetMySideID()](MatchData& data) {
        MatchSetting& setting = MatchSetting::Instance();
        setting.SetMatchEndType(MatchEndType::MatchEnd);
        for (const int32_t side : {0, 1})
            data.SetGoalCount(side, score[side]);
        if (setting.IsShowFinishOnRolePlayEnd) Util::CallMethod("Game", "OpenPanel", {std::string("Finish")});
        // Without a callback nobody waits for the result, but the goal counts are set by now.
        if (!setting.Callback) return;
        // The hero's rating and goals
        const bool hasHero = data.GetTeamData(mySide)->GetPlayerDataByDatabaseID(StoryMatchDefine::kHeroId, true);
        // Without a hero the rating is -1. A rating below 1 becomes 9, so the initial "0" gives 9,
        // while a 7 stays 7.
        const int32_t rating = !hasHero ? -1 : score[2] < 1 ? 9 : score[2];
        setting.Callback.Call(score[0], score[1], rating, hasHero ? score[3] : -1, tasks[0], tasks[1], tasks[2]);
    });
}

} // namespace drevan
