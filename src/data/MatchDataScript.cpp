/*
 * Makes the match statistics available to scripts. The registration first describes the small
 * damage record, then gives the match class its writable counters, its event methods, its getters
 * and its control of snapshots and of the end. Calls go straight to the match object or through
 * short lambdas, some of which supply defaults for arguments that a script leaves out or convert
 * numbers to enums. Damage can only be read here: ScoreOf builds a fresh record from the current
 * statistics on each request.
 */
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// The damage statistics of a match, under the names that scripts use.
struct ScoreMatchData {
    int32_t ModeKind = 0, HitCount = 0;
    SFix MaxDamage, TotalDamage;
    std::vector<int32_t> Result; ///< maximum damage, total damage, number of hits
};

// Used when a script calls SimGameData without a minute.
constexpr int32_t kFullTime = 90; // minutes

// Copies the numbers into a new record, so one that a script keeps doesn't change with later hits.
std::shared_ptr<ScoreMatchData> ScoreOf(const MatchData& data)
{
    const MatchStats& stats = data.State();
    // The list holds the damage rounded down, for instance 12.7 as 12, while MaxDamage and
    // TotalDamage keep the fraction.
    const std::vector<int32_t> result = {SFix::FloorToInt(stats.maxDamage), SFix::FloorToInt(stats.totalDamage),
                                         stats.hitCount};
    // The mode comes from the current settings and not from the match, so it follows a change of
    // the settings even after the hits were counted.
    const int32_t mode = MatchSetting::Instance().GetUnionScoreMatchSetting().first;
    return std::make_shared<ScoreMatchData>(
        ScoreMatchData{mode, stats.hitCount, stats.maxDamage, stats.totalDamage, result});
}

} // namespace

void RegisterMatchData(script::State& state)
{
    // Makes a getter that returns one side's value of a counter.
    const auto get = [](auto MatchStats::*counter) {
        // The getter holds the member pointer by value, so it outlives this function. `auto` lets
        // it serve the 32-bit counters and the 64-bit possession times alike. A side other than 1
        // reads side 0, without the error that the event methods log.
        return [counter](const MatchData& data, int32_t side) { return (data.State().*counter)[side == 1]; };
    };
    script::Class<ScoreMatchData>(state, "ScoreMatchData")
        .ReadOnlyField("ModeKind", &ScoreMatchData::ModeKind)
        .ReadOnlyField("HitCount", &ScoreMatchData::HitCount)
        .ReadOnlyField("MaxDamage", &ScoreMatchData::MaxDamage)
        .ReadOnlyField("TotalDamage", &ScoreMatchData::TotalDamage)
        .ReadOnlyField("Result", &ScoreMatchData::Result);
    // Kept in a variable, because the loop below adds properties before the chain of functions
    // goes on.
    script::Class<MatchData> data(state, "MatchData");
    // Scripts may also write these counters, for matches that they simulate.
    constexpr std::pair<const char*, MatchStats::BySide MatchStats::*> kCounters[] = {
        {"shots", &MatchStats::shots},     {"shotsForGoal", &MatchStats::shotsForGoal},
        {"fouls", &MatchStats::fouls},     {"offsides", &MatchStats::offsides},
        {"corners", &MatchStats::corners}, {"freekicks", &MatchStats::freekicks},
    };
    // The lambdas copy the member pointer, because they run after the loop variables are gone.
    for (const auto& [name, counter] : kCounters)
        data.Property(
            name, [counter = counter](const MatchData& data) { return data.State().*counter; },
            [counter = counter](MatchData& data, MatchStats::BySide values) {
                // Replaces both sides at once: to raise only side 1 from {4, 2}, a script passes
                // {4, 3}. Unlike AddOffSide, writing the offsides this way adds no foul.
                StateAccess::Of(data).*counter = values;
            });
    // Scripts create a match from two team ids. Ready teams are put in afterwards through
    // SetTeamData, which ignores null and drops the saved copy of that side.
    data.Constructor<int32_t, int32_t>()
        .Function("GetTeamData", &MatchData::GetTeamData)
        .Function("SetTeamData", &MatchData::SetTeamData)
        .Function("AddGoalCount", &MatchData::AddGoalCount)
        .Function("SetGoalCount", &MatchData::SetGoalCount)
        .Function("AddAssists", &MatchData::AddAssists)
        .Function("AddPass", &MatchData::AddPass)
        .Function("AddPassSuccess", &MatchData::AddPassSuccess)
        .Function("AddPassFails", &MatchData::AddPassFails)
        .Function("AddSteals", &MatchData::AddSteals)
        .Function("AddShot", &MatchData::AddShot)
        .Function("AddShotForGoal", &MatchData::AddShotForGoal)
        .Function("AddFoul", &MatchData::AddFoul)
        .Function("AddOffSide", &MatchData::AddOffSide)
        .Function("AddCorners", &MatchData::AddCorners)
        .Function("AddFreekicks", &MatchData::AddFreekicks)
        .Function("AddFreeKickOrCorner", &MatchData::AddFreeKickOrCorner)
        .Function("AddPossessionTime_ms", &MatchData::AddPossessionTime_ms)
        .Function("ShotForGoalJudge", &MatchData::ShotForGoalJudge)
        .Function("GetGoalCount", &MatchData::GetGoalCount)
        .Function("GetPass", get(&MatchStats::pass))
        .Function("GetPassSuccess", get(&MatchStats::passSuccess))
        .Function("GetSteals", get(&MatchStats::steals))
        .Function("GetShots", get(&MatchStats::shots))
        .Function("GetShotForGoal", get(&MatchStats::shotsForGoal))
        .Function("GetFoul", get(&MatchStats::fouls))
        .Function("GetOffSide", get(&MatchStats::offsides))
        .Function("GetCorners", get(&MatchStats::corners))
        .Function("GetFreekicks", get(&MatchStats::freekicks))
        .Function("GetAttackRounds", get(&MatchStats::attackRounds))
        .Function("GetPossessionTime_ms", get(&MatchStats::possessionMs))
        .Function("GetRoundPossessionTime_ms", get(&MatchStats::roundPossessionMs))
        .Function("GetRoundTouchPossessionTime_ms", get(&MatchStats::roundTouchPossessionMs))
        .Function("GetPossessionFactor_60seconds", &MatchData::GetPossessionFactor_60seconds)
        .Function("GetTeamPossessionPercent", &MatchData::GetTeamPossessionPercent)
        .Function("AddPossessionTime_10ms",
                  [](MatchData& data, int32_t side, std::optional<bool> touchedLast) {
                      // Without the argument the tick counts as possession only: the momentum and
                      // the round value move, but the touch value doesn't rise.
                      data.AddPossessionTime_10ms(side, touchedLast.value_or(false));
                  })
        .Function("GetUnionScoreDamage", [](const MatchData& data) { return ScoreOf(data)->Result; })
        .Property("_scoreMatchData", ScoreOf)
        .Function("TakeSnap", [](MatchData& data) { data.TakeSnap(); })
        .Function("RestoreSnap", [](MatchData& data, bool front) { data.RestoreSnap(front); })
        .Function("DiscardSnap", [](MatchData& data, bool front) { data.DiscardSnap(front); })
        .Function("ResetSnap", [](MatchData& data) { data.ResetSnap(); })
        .Function("SetMatchEndTime", &MatchData::SetMatchEndTime)
        .Function("SetSendMGCallBack", [](MatchData& data, bool on) { data.SendResultToLua = on; })
        .Function(
            "SimGameData",
            [](const MatchData&, std::optional<int32_t> minute) { MatchData::SimGameData(minute.value_or(kFullTime)); })
        .Function("GameOver", [](MatchData& data, int32_t side, int32_t type,
                                 uint64_t time) { data.GameOver(side, static_cast<MatchEndType>(type), time); })
        .Function("ReGameOver", &MatchData::ReGameOver)
        .Function("ResetSituation", &MatchData::ResetSituation)
        .Function("ResetForRecording", &MatchData::ResetForRecording)
        .Function("Reset", &MatchData::Reset)
        .ReadOnlyField("WinTeamID", &MatchData::WinTeamID)
        .ReadOnlyField("MVPSideID", &MatchData::MVPSideID)
        .Field("matchEndTimems", &MatchData::matchEndTimems)
        .Field("matchEndType", &MatchData::matchEndType)
        .Field("FakeTeamPossessionPercent", &MatchData::FakeTeamPossessionPercent)
        .Field("FakeTeamPassPercent", &MatchData::FakeTeamPassPercent);
}

} // namespace drevan
