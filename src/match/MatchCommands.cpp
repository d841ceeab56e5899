// Commands from the driver, which come between two batches of ticks.

#include "data/MatchData.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "match/StoryMatchDirector.h"

namespace drevan {

void Match::AttachUserInputs()
{
    for (const auto& team : teams)
        team->ReleaseUserControl(true);
    if (isLockstep) {
        AttachInputDevice(0, 1);
        AttachInputDevice(1, 2);
    } else {
        AttachInputDevice(userSide, 0);
    }
}

void Match::AttachInputDevice(int32_t side, int32_t device)
{
    teams[side]->AddUserControl(device, UserSlotColor::Blue);
    if (!inputs.devices[device].appliedManualControl) teams[side]->ReleaseUserControl(false); // the computer plays
}

bool Match::TryPauseAtHalfTime()
{
    if (state.shownClock >= GameDefines::kSecondHalfTime) return false;
    // Reading uses up a request, so both are always read, in the same order on both clients.
    const int32_t first = teams[0]->GetTeamData().GetPauseApplyCount();
    const int32_t second = teams[1]->GetTeamData().GetPauseApplyCount();
    if (first < 1 && second < 1) return false;
    // Online, the ticks pause as for a replay, so that both clients resume together.
    (isLockstep ? state.isPauseDue : isInLoneTimeout) = true;
    outbox.Send(TimeoutBegun{});
    NotifyScripts(ScriptEvent::kTimeoutBegun);
    return true;
}

/// The time-out began in place of the mask that covers the screen while the players are placed for the restart. If they
/// still have to be placed, shows the mask now.
void Match::EndLoneTimeout()
{
    const bool isPlacementDue = referee.State().taker == kNobody;
    if (std::exchange(isInLoneTimeout, false) && isPlacementDue)
        referee.ShowRestartMask(false, false, state.isGoalScored);
}

std::optional<MatchEndType> Match::CheckMatchEnd()
{
    const bool isDue = data.matchEndTimems != 0 && state.simTime >= data.matchEndTimems;
    if (!isDue || data.matchEndType == MatchEndType::MatchEnd) return std::nullopt;
    data.matchEndTimems = 0;
    return data.matchEndType;
}

void Match::GameOver(MatchEndType type)
{
    engine::Log::Report("GameOver");
    state.isGameOver = true;
    uint64_t time = state.shownClock;
    if (type == MatchEndType::MatchEnd) time = std::max(time, GameDefines::kSecondHalfTime); // at least 90 minutes
    if (storyDirector) {
        storyDirector->RefreshTasks();
        const std::vector<StoryMatchTask>& tasks = storyDirector->Tasks();
        for (size_t i = 0; i < std::min(tasks.size(), data.TasksDone.size()); ++i)
            data.TasksDone[i] = tasks[i].Done;
    }
    data.GameOver(userSide, type, time);
}

std::unique_ptr<Match> Match::RetryAfterDefeat()
{
    MatchConstants nextConstants = constants;
    nextConstants.seed = state.randomState;
    nextConstants.difficulty = DifficultyAfterDefeat();
    auto next = CreateNext(std::move(nextConstants));
    if (storyDirector) next->storyDirector->Continue(*storyDirector);
    return next;
}

std::unique_ptr<Match> Match::CreateForRecording(uint32_t seed, SFix difficulty)
{
    MatchConstants nextConstants = constants;
    nextConstants.seed = seed;
    nextConstants.difficulty = difficulty;
    nextConstants.skipsKickOff = true;
    const MatchStats stats = data.State();
    const std::array<TeamDataLists, 2> lists = {*data.GetTeamData(0), *data.GetTeamData(1)};
    auto next = CreateNext(std::move(nextConstants));
    StateAccess::Of(data) = stats;
    for (int32_t side = 0; side < 2; ++side)
        static_cast<TeamDataLists&>(*data.GetTeamData(side)) = lists[side];
    return next;
}

std::unique_ptr<Match> Match::CreateNext(MatchConstants nextConstants)
{
    data.Reset(false);
    nextConstants.isLockstep = isLockstep; // false if the rival has left
    auto next = std::make_unique<Match>(std::move(nextConstants), data, content);
    next->outbox.Cut(0); // the goals that a story starts with have already been reported
    return next;
}

int32_t Match::ResetForRecording(IntVector3 ballPosition, uint64_t time, int32_t owner)
{
    if (time > GameDefines::kFirstHalfTime)
        SetPeriod(MatchPhase::SecondHalf);
    else
        state.period = MatchPhase::FirstHalf;
    GoToTime(time);
    ResetSituation(ballPosition);
    for (const auto& team : teams)
        team->ResetForRecording();

    const PlayerList players = CollectActivePlayers();
    const auto named = std::ranges::find_if(
        players, [owner](const MatchPlayer* player) { return player->GetPlayerData().DatabaseID == owner; });
    const MatchPlayer* holder = named == players.end() ? players[0] : *named;
    state.ballOwner = holder->GetPlayerIndex();
    data.ResetForRecording(holder->TeamIndex());
    return holder->TeamIndex();
}

} // namespace drevan
