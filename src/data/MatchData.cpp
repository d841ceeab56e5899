/*
 * Keeps the score sheet of a match and decides its result. Event methods check the side and then
 * change counters in `state`, the part that Rollback manages; teams, result and end record lie
 * outside it. GameOver turns the counters into a winner, has both teams finish, picks the side of
 * the best player and calls the script callback. SaveTeams has to run before the match if Reset is
 * to bring back the teams as they were.
 */
#include "data/MatchData.h"

#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "engine/Log.h"
#include "math/GameLog.h"
#include "script/ScriptHost.h"

namespace drevan {

MatchData::MatchData(int32_t homeTeamId, int32_t awayTeamId)
    : MatchData(std::make_shared<TeamData>(homeTeamId), std::make_shared<TeamData>(awayTeamId))
{
}

MatchData::MatchData(std::shared_ptr<TeamData> home, std::shared_ptr<TeamData> away)
    : teams{std::move(home), std::move(away)}
{
}

bool MatchData::IsSide(int32_t side)
{
    if (side == 0 || side == 1) return true;
    GameLog::Error("MatchData: there is no side {0}", side);
    return false;
}

void MatchData::SetTeamData(int32_t side, std::shared_ptr<TeamData> team)
{
    if (!IsSide(side) || !team) return;
    teams[side] = std::move(team);
    // The saved copy belongs to the replaced team, so it is dropped; otherwise Reset would bring
    // that team back.
    teamsBefore[side] = nullptr;
}

void MatchData::SaveTeams()
{
    for (int32_t side = 0; side < 2; ++side)
        teamsBefore[side] = teams[side]->Copy();
}

void MatchData::RestoreTeam(int32_t side)
{
    // Copy() runs before SetTeamData clears the saved copy. A second call without another
    // SaveTeams therefore does nothing.
    if (IsSide(side) && teamsBefore[side]) SetTeamData(side, teamsBefore[side]->Copy());
}

void MatchData::Count(MatchStats::BySide MatchStats::*counter, int32_t side, int32_t amount)
{
    if (IsSide(side)) (state.*counter)[side] += amount;
}

void MatchData::AddGoalCount(int32_t side)
{
    if (!IsSide(side)) return;
    ++state.goals[side];
    // The conceded goal is booked on the other team. SetGoalCount corrects only the score and
    // leaves this out.
    teams[1 - side]->AddLoseGoal();
}

void MatchData::SetGoalCount(int32_t side, int32_t goals)
{
    if (MatchSetting::Instance().IsChampionShip) engine::Log::Report("id = {} amount = {}", side, goals);
    Count(&MatchStats::goals, side, goals - GetGoalCount(side));
}

void MatchData::AddPassFails(int32_t side, PlayerData& player)
{
    Count(&MatchStats::passFails, side);
    player.AddPassFails();
}

void MatchData::AddOffSide(int32_t side)
{
    Count(&MatchStats::offsides, side);
    AddFoul(side);
}

void MatchData::AddFreeKickOrCorner(int32_t side, PlayerData& taker)
{
    if (IsSide(side)) teams[side]->AddFreeKickOrCorner(taker, state.freekicks[side], state.corners[side]);
}

void MatchData::AddPossessionTime_ms(int32_t side, uint64_t ms)
{
    if (IsSide(side)) state.possessionMs[side] += ms;
}

void MatchData::AddPossessionTime_10ms(int32_t side, bool touchedLast)
{
    constexpr SFix kStep = SFix::FromRatio(1, 100);
    constexpr SFix kMax = 60;
    constexpr uint64_t kMinRoundMs = 2000;
    constexpr int32_t kMaxMs = 100000;

    if (!IsSide(side)) return;
    const int32_t other = 1 - side;
    state.possessionMs[side] += 10;
    state.momentum = side == 0 ? SFix::Max(state.momentum - kStep, -kMax) : SFix::Min(state.momentum + kStep, kMax);
    // The difference is non-zero only in the first tick after the other side lost the ball,
    // because the mark is moved up right away. With 5300 ms of possession and a mark at 3000, the
    // spell of 2300 ms counts as a round.
    if (state.possessionMs[other] - state.roundMarkMs[other] >= kMinRoundMs) ++state.attackRounds[other];
    state.roundMarkMs[other] = state.possessionMs[other];

    // A positive value means that the other side held the ball until now, so both round counters
    // start again from zero.
    if (state.roundPossessionMs[other] > 0) {
        state.roundPossessionMs = {};
        state.roundTouchPossessionMs = {};
    }
    const auto addTick = [&](MatchStats::BySide& round) {
        // At the cap both values freeze together, so they stay opposite: 100000 and -100000.
        if (round[side] >= kMaxMs) return;
        round[side] += 10;
        round[other] -= 10;
    };
    addTick(state.roundPossessionMs);
    if (touchedLast) addTick(state.roundTouchPossessionMs);
}

bool MatchData::ShotForGoalJudge(int32_t side, bool onGoal)
{
    // Shots beyond the judged ones are still open. However many there are, they yield at most one
    // shot on target: with 5 shots and 3 judged, the count rises by 1.
    if (!IsSide(side) || state.shotsJudged[side] >= state.shots[side]) return false;
    if (onGoal) AddShotForGoal(side);
    state.shotsJudged = state.shots;
    return onGoal;
}

bool MatchData::AddScoreDamage(DamageCategory kind, SFix damage)
{
    // Indexed by the scoring mode - 1.
    static constexpr std::array kKinds = {DamageCategory::Shot, DamageCategory::Dribble, DamageCategory::Pass,
                                          DamageCategory::Dribble, DamageCategory::AllDamage};
    const size_t mode = MatchSetting::Instance().GetUnionScoreMatchSetting().first;
    // The range test comes first, because mode 0 would make the index wrap around. Mode 3 counts
    // passes only, and mode 5 only damage reported as AllDamage.
    if (mode < 1 || mode > kKinds.size() || kKinds[mode - 1] != kind) return false;
    state.maxDamage = SFix::Max(damage, state.maxDamage);
    state.totalDamage += damage;
    ++state.hitCount;
    return true;
}

int32_t MatchData::GetTeamPossessionPercent(int32_t side) const
{
    const uint64_t total = state.possessionMs[0] + state.possessionMs[1];
    if (total == 0) return 0;
    // Rounded down, so both sides can add up to 99: 1000 ms and 2000 ms give 33 and 66.
    return static_cast<int32_t>(static_cast<float>(state.possessionMs[side == 1]) * 100 / static_cast<float>(total));
}

void MatchData::SetMatchEndTime(uint32_t time, int32_t type)
{
    matchEndTimems = time;
    matchEndType = static_cast<MatchEndType>(type);
}

void MatchData::GameOver(int32_t side, MatchEndType type, uint64_t time)
{
    if (!IsSide(side)) return;
    end = {side, type, time};
    const bool lost = type == MatchEndType::MatchForceEnd || type == MatchEndType::MatchLoseEnd;
    const bool won = type == MatchEndType::MatchOppoForceEnd || type == MatchEndType::MatchOppoLoseEnd;
    // After an early end the score doesn't matter: the side that gave up or stayed away loses even
    // when it leads.
    if (lost || won)
        WinTeamID = won ? side : 1 - side;
    else
        WinTeamID = state.goals[0] == state.goals[1] ? 2 : state.goals[0] > state.goals[1] ? 0 : 1;

    // The result of a team is 0 if it won, 1 if it lost and 2 for a draw. After an early end the winner is rated first.
    const auto finish = [&](int32_t team) {
        teams[team]->GameOver(WinTeamID == 2 ? 2 : team == WinTeamID ? 0 : 1, time);
    };
    const int32_t first = lost || won ? WinTeamID : 0;
    finish(first);
    finish(1 - first);

    const TeamData &home = *teams[0], &away = *teams[1];
    // Equal scores are decided by the power, and a tie in both goes to side 0.
    const bool homeBest =
        home.MvpScore > away.MvpScore || (home.MvpScore == away.MvpScore && home.MvpPower >= away.MvpPower);
    MVPSideID = homeBest ? 0 : 1;
    teams[MVPSideID]->GiveMvp();
    if (SendResultToLua) ReportResult();
}

void MatchData::ReportResult() const
{
    const script::Function& callback = MatchSetting::Instance().Callback;
    if (!callback) return;
    engine::Log::Report("MatchSetting.Instance.Callback");
    const PlayerData* hero = teams[end.side]->GetPlayerDataByDatabaseID(StoryMatchDefine::kHeroId, false);
    const auto isDone = [this](size_t task) { return TasksDone[task] ? 1 : 0; };
    callback.Call(GetGoalCount(0), GetGoalCount(1), hero ? hero->Socre : -1, hero ? hero->GoalCount : -1, isDone(0),
                  isDone(1), isDone(2));
}

void MatchData::SimGameData(int32_t minute)
{
    const auto& story = MatchSetting::Instance().MatchBG;
    script::ScriptHost::Call("MatchModule.SimGameDataEx", {minute, story ? story->SkipType : -1});
}

void MatchData::ReGameOver()
{
    SendResultToLua = true;
    for (const auto& team : teams)
        team->ReSetMvp();
    GameOver(end.side, end.type, end.time);
}

void MatchData::Reset(bool newAwayTeam)
{
    if (newAwayTeam) {
        SetTeamData(1, std::make_shared<TeamData>(0));
    } else {
        for (const int32_t side : {0, 1})
            teamsBefore[side] ? RestoreTeam(side) : teams[side]->Reset();
    }
    state = {};
    ResetSnap();
    matchEndTimems = 0;
    SendResultToLua = true;
    TasksDone = {};
    WinTeamID = MVPSideID = -1;
    FakeTeamPossessionPercent = FakeTeamPassPercent = {0, 0};
}

void MatchData::ResetSituation()
{
    state.momentum = 0;
    state.roundPossessionMs = {};
    state.roundTouchPossessionMs = {};
}

void MatchData::ResetForRecording(int32_t side)
{
    if (!IsSide(side)) return;
    // The gap between possession and mark is exactly the minimum of 2000 ms, so the first tick of
    // the other side counts an attack round for this one.
    state.possessionMs[side] = 2000;
    state.roundMarkMs[side] = 0;
}

} // namespace drevan
