/*
 * Applies the configured rules of a story match on each tick: how far the tasks are, whether the
 * match is won or lost, and whether the user may end it early. The rules look at goals, the lead,
 * the shown minute and whether the first attack is over. Tick works these out in a fixed order,
 * since the later checks read what the earlier ones have stored. Winning and losing exclude each
 * other, and whichever comes first stays. Results leave as messages in the match's outbox, which
 * are sent when something changes rather than on each tick.
 */
#include "match/StoryMatchDirector.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

#include <algorithm>

namespace drevan {

namespace {

constexpr int32_t kScorerTask = 90008; // counts the goals of a player whom the task names

// 1 means greater, 2 equal, and any other number less. So (1, 3, 2) is true, while (0, 2, 2) is
// false.
bool Compare(int32_t comparison, int32_t value, int32_t target)
{
    return comparison == 1 ? value > target : comparison == 2 ? value == target : value < target;
}

} // namespace

StoryMatchDirector::StoryMatchDirector(Match& match)
    : match(match), story(*match.constants.story),
      hero(match.UserTeam().GetTeamData().GetPlayerDataByDatabaseID(StoryMatchDefine::kHeroId, true)),
      startTime(match.PlayingTime())
{
    const TeamData& team = match.UserTeam().GetTeamData();
    for (const Config::RPMatchTaskDefine& define : story.Tasks) {
        StoryMatchTask& task = tasks.emplace_back(StoryMatchTask{define});
        // The first listed ID that is found in the user's team counts; the others are ignored.
        for (const int32_t id : define.ScorePlayer)
            if (!task.scorer) task.scorer = team.GetPlayerDataByDatabaseID(id, false);
        // The task stays in the list all the same, and its value is then 0.
        if (define.Parameter == kScorerTask && !define.ScorePlayer.empty() && !task.scorer)
            engine::Log::Error("比赛ID：{} 找不到任务90008指定的球员", story.ID);
    }
}

// Takes over only that the button is due; UpdateEndButton works out maySkip anew. The state is
// sent at once, because UpdateEndButton sends nothing until it changes.
void StoryMatchDirector::Continue(const StoryMatchDirector& lost)
{
    isEndButtonDue = lost.isEndButtonDue;
    ShowEndButton();
}

void StoryMatchDirector::Tick()
{
    const MatchPlayer* owner = match.BallOwner();
    // The first side to own the ball is the attacking side, and it stays so when the ball changes
    // hands.
    if (attackingSide < 0 && owner) attackingSide = owner->TeamIndex();
    // Must come before the two checks, which read it. CheckFinish runs before CheckFailure, so if
    // both rules apply on the same tick, the user wins.
    isAttackOver = IsAttackOver();
    RefreshTasks();
    CheckFinish();
    CheckFailure();
    UpdateEndButton();
}

int32_t StoryMatchDirector::UserGoals() const { return match.GoalCount(match.UserSide()); }
int32_t StoryMatchDirector::Lead() const { return UserGoals() - match.GoalCount(1 - match.UserSide()); }
int32_t StoryMatchDirector::HeroGoals() const { return hero ? hero->GoalCount : 0; }

/// True if the defending side clearly has the ball, or play was stopped for anything other than a free kick or corner
/// for the attacking side.
bool StoryMatchDirector::IsAttackOver() const
{
    if (attackingSide < 0 || match.PlayingTime() <= startTime) return false;
    const RefereeState& restart = match.referee.State();
    // If side 0 attacks, a corner for side 0 lets the attack go on, but a corner for side 1 or a
    // penalty for side 0 ends it.
    const bool attackContinues = restart.side == attackingSide && (restart.setPieceType == SetPieceType::FreeKick ||
                                                                   restart.setPieceType == SetPieceType::Corner);
    const bool isStopped = restart.active && !attackContinues;
    return isStopped || match.TeamAt(1 - attackingSide).Momentum() >= 1.1_fix;
}

// Tasks

int32_t StoryMatchDirector::ValueOf(const StoryMatchTask& task) const
{
    const int32_t user = match.UserSide();
    const MatchStats& stats = match.data.State();
    switch (task.define.Parameter) {
    case 90001: return Lead();
    case 90002: return match.GoalCount(1 - user);
    case 90003: return UserGoals();
    case 90004: return HeroGoals();
    case 90005: return match.UserTeam().GetTeamData().UseSkillTimes;
    case 90006: return stats.pass[user];
    case 90007: return stats.shots[user];
    case kScorerTask: return task.scorer ? task.scorer->GoalCount : 0;
    default: return 0;
    }
}

void StoryMatchDirector::RefreshTasks()
{
    // Done is worked out afresh on each tick, so a task can be lost again: "lead greater than 0"
    // is done at 1:0 and undone at 1:1.
    for (StoryMatchTask& task : tasks)
        task.Done = Compare(task.define.Type, ValueOf(task), task.define.Value);
}

// The end of the match. A rule is off if its list of parameters has the wrong length.

bool StoryMatchDirector::IsFinished() const
{
    const std::vector<int32_t>& parameters = story.FinishParameter;
    switch (story.FinishCondition) {
    case 1: return parameters.size() == 2 && Compare(parameters[0], Lead(), parameters[1]);
    case 2: return isAttackOver;
    case 3: return hero && parameters.size() == 2 && Compare(parameters[0], HeroGoals(), parameters[1]);
    default: return false;
    }
}

void StoryMatchDirector::CheckFinish()
{
    constexpr int32_t kCheerTicks = 150; // lets the user see the goal before the match ends
    // Has to stand before the return below, because isFinished is already set while the countdown
    // runs. Set to 150 on one tick, it ends the match 150 ticks later.
    if (ticksToEnd > 0 && --ticksToEnd == 0) EndMatch();
    if (isFinished || hasFailed || !IsFinished()) return;
    // From here on the win is fixed: a goal against the user during the countdown changes nothing,
    // and CheckFailure no longer acts.
    isFinished = true;
    if (story.FinishCondition == 2)
        EndMatch();
    else
        ticksToEnd = kCheerTicks;
}

/// Ends a role-play or qualifying match. Any other kind goes on until its normal end.
void StoryMatchDirector::EndMatch()
{
    if (match.constants.isRolePlay) {
        match.ClearBallInPlay();
        match.outbox.Send(StoryProgress{StoryProgress::Kind::Over});
    } else if (match.constants.isQualify) {
        match.NotifyScripts(ScriptEvent::kMatchOver);
        match.outbox.Send(MatchEnded{MatchEndType::MatchEnd});
    }
}

/// The parameters are the minute (not for condition 2), a comparison with its target, and whose goals are compared: 0
/// for the team's, 1 for the hero's.
bool StoryMatchDirector::IsFailed() const
{
    // With condition 1, {80, 0, 1, 0} fails from minute 80 if the team has fewer than 1 goal. With
    // condition 2, {0, 1, 1} fails once the attack is over and the hero has fewer than 1.
    const std::vector<int32_t>& parameters = story.BackParameter;
    // Reads the list without checking it, so the conditions below must test its size first.
    const auto isLate = [&] { return match.ShownMinute() >= parameters[0]; };
    const auto fails = [&](size_t first) {
        const int32_t counted = parameters[first + 2];
        const int32_t value = counted == 0 ? UserGoals() : counted == 1 ? HeroGoals() : 0;
        return Compare(parameters[first], value, parameters[first + 1]);
    };
    switch (story.BackCondition) {
    case 1: return parameters.size() == 4 && isLate() && fails(1);
    case 2: return parameters.size() == 3 && isAttackOver && fails(0);
    case 3: return parameters.size() == 4 && (isAttackOver || isLate()) && fails(1);
    default: return false;
    }
}

void StoryMatchDirector::CheckFailure()
{
    if (isFinished || hasFailed || !IsFailed()) return;
    // Makes the message go out once, and also keeps CheckFinish from declaring a win afterwards.
    hasFailed = true;
    match.outbox.Send(StoryProgress{StoryProgress::Kind::Failed});
}

// Skipping the rest

/// If SkipParameter has the wrong length, the button never appears, not even after SkipMatchSeconds.
void StoryMatchDirector::UpdateEndButton()
{
    const std::vector<int32_t>& parameters = story.SkipParameter;
    const bool isLong = GameDefines::ShownSeconds(match.ShownClock()) >= story.SkipMatchSeconds;
    bool canSkip = false;
    switch (story.SkipCondition) {
    case 1:
        if (parameters.size() != 2) return;
        canSkip = Compare(parameters[0], Lead(), parameters[1]);
        break;
    case 2:
        if (parameters.empty()) return;
        // Once the minute has been reached, maySkip keeps this true.
        canSkip = maySkip || match.ShownMinute() >= parameters[0];
        break;
    // Also true if there are no tasks at all.
    case 3: canSkip = std::ranges::all_of(tasks, &StoryMatchTask::Done); break;
    default: break;
    }
    // With both settings on, an enabled button stays enabled. Otherwise, under condition 1, it is
    // disabled or hidden again when the lead no longer satisfies the comparison.
    if (story.UseFunctionSkipMatch && story.TimeSkipMatchUnlocked) canSkip = canSkip || maySkip || isLong;
    const bool isDue = story.UseFunctionSkipMatch && (isEndButtonDue || isLong);
    if (canSkip == maySkip && isDue == isEndButtonDue) return;
    maySkip = canSkip;
    isEndButtonDue = isDue;
    ShowEndButton();
}

void StoryMatchDirector::ShowEndButton()
{
    match.outbox.Send(StoryProgress{StoryProgress::Kind::MayEnd, maySkip ? 2 : isEndButtonDue ? 1 : 0});
}

std::string StoryMatchDirector::SkipTip() const
{
    if (story.SkipCondition < 1) return "";
    std::string text = MatchSetting::Instance().links.getText("GSkip" + std::to_string(story.SkipCondition));
    const size_t place = text.find("{0}");
    // Only condition 1 has its target filled in: with SkipParameter {1, 2}, the first "{0}"
    // becomes "2". For other conditions the text stays as it is.
    if (story.SkipCondition == 1 && story.SkipParameter.size() > 1 && place != std::string::npos)
        text.replace(place, 3, std::to_string(story.SkipParameter[1]));
    return text;
}

} // namespace drevan
