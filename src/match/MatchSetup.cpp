// Set pieces, restarts and what comes in from outside between two batches of ticks.

#include "data/MatchData.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "match/StoryMatchDirector.h"

namespace drevan {

// Announces the set piece to scripts, abilities and the outbox, then suggests a first aim for the
// kinds that have one.
void Match::BeginSetPiece(SetPieceType kind)
{
    state.setPieceType = kind;
    state.isSetPieceRunning = true;
    NotifyScripts(ScriptEvent::kSetPieceBegun);
    events.Dispatch({.trigger = SkillTrigger::SetPiece});
    outbox.Send(SetPieceBegun{});
    if (kind == SetPieceType::Corner) outbox.Send(StickFixed{true});

    const IntVector3 spot = ball.CurrentPos();
    IntVector3 aim;
    if (kind == SetPieceType::FreeKick || kind == SetPieceType::Penalty) {
        // OwnGoalVector is scaled by 10000, so dividing by -10000 gives the centre of the opposite
        // goal, the one that the taker attacks.
        const IntVector3 goal = BallOwner()->GetTeam().OwnGoalVector() * GameDefines::pitchHalfWL / -10000;
        aim = (goal - spot).Flat().NormalizedOr({});
    } else if (kind == SetPieceType::Corner) {
        // Points from the corner into the pitch, three times as far along y as along x: a corner
        // at positive x and y gives (-5, -15) before normalizing.
        const SVector3 inward{-5 * FixMath::SignNonZeroL(spot.x), -15 * FixMath::SignNonZeroL(spot.y), 0};
        aim = IntVector3::FromSVector3(inward.GetNormalized());
    }
    // A zero aim means that there's no direction to suggest, as at a kick-off or throw-in.
    if (aim != IntVector3()) outbox.Send(FirstAim{BallOwner()->TeamIndex(), aim});
    if (std::exchange(inputs.recordsNextSetPiece, false)) outbox.Send(RecorderCalled{RecorderCalled::For::Recording});
}

// The kind stays in setPieceType, which lets the last line release the stick that BeginSetPiece
// fixed for a corner.
void Match::EndSetPiece()
{
    state.isSetPieceRunning = false;
    state.lastRestartTime = state.simTime;
    NotifyScripts(ScriptEvent::kSetPieceOver);
    if (state.setPieceType == SetPieceType::Corner) outbox.Send(StickFixed{false});
}

// Forgets everything that belongs to the current passage of play. It leaves state.ballOwner alone,
// so ResetForRecording chooses a new owner afterwards.
void Match::ResetSituation(IntVector3 ballPosition)
{
    state.forcedBallOwner = state.assistCandidate = state.goalScorer = state.previousBallOwner = kNobody;
    state.isGoalScored = state.goalDetected = false;
    // Counts all perceptions so far as dropped, without resetting the running count.
    state.perceptionsDropped = state.perceptionCount;
    state.lastTouchTeamByIntent = {-1, -1, -1, -1};
    state.lastTouchTeamIndex = state.possessingSide = state.attackingSide = -1;
    state.territoryWindow.Clear();
    // The sum has to be cleared together with its window, or later averages would include values
    // that are gone.
    state.territorySum = state.pressureMeter = 0;
    state.lastRestartTime = 0;
    state.ballPosition = {};

    ball.ResetSituation(ballPosition);
    for (const auto& team : teams)
        team->ResetState(ballPosition);
    data.ResetSituation();
    events.ResetTickPhase();

    state.saveCredit = {};
    state.timeSinceGoal = 0;
    StopSlowMotion();
}

bool Match::IsStoppedExceptThrowIn() const
{
    return !IsOpenPlay() && referee.State().setPieceType != SetPieceType::ThrowIn;
}

// True only strictly between one second after the stop and the restart: with a stop at 5000 and a
// restart at 9000, from 6001 to 8999.
bool Match::IsAwaitingRestart() const
{
    const RefereeState& restart = referee.State();
    const bool hasCard = restart.foul.level == 2 || restart.foul.level == 3;
    return !state.isBallInPlay && restart.active && hasCard && restart.stopTime + 1000 < state.simTime &&
           state.simTime < restart.resumeTime;
}

// Both teams let go of their users first, so calling this again replaces the old assignment
// instead of adding to it.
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
    if (!inputs.devices[device].appliedManualControl) teams[side]->ReleaseUserControl(false); // the computer has it
}

// A request from either side is enough. Returns true only if the pause has begun.
bool Match::TryPauseAtHalfTime()
{
    constexpr int32_t kHalfTimePause = 3;
    if (state.playingTime >= GameDefines::kSecondHalfTime) return false;
    // Both are read, and in one order, so that two clients use up the same requests.
    const int32_t first = teams[0]->GetTeamData().GetPauseApplyCount();
    const int32_t second = teams[1]->GetTeamData().GetPauseApplyCount();
    if (first < 1 && second < 1) return false;
    // With a rival both leave it as they leave a replay.
    (isLockstep ? state.isPauseDue : wantsPause) = true;
    outbox.Send(PauseShown{kHalfTimePause});
    NotifyScripts(ScriptEvent::kHalfTimePause);
    return true;
}

// An end time of 0 means that none is planned. Clearing it makes sure that an end is returned
// once; an end of type MatchEnd is never returned here and keeps its time.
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
    // Only a regular end raises the time; the other types report the clock as it stands.
    if (type == MatchEndType::MatchEnd) time = std::max(time, GameDefines::kSecondHalfTime); // a match lasts 90 minutes
    if (storyDirector) {
        storyDirector->RefreshTasks();
        const std::vector<StoryMatchTask>& tasks = storyDirector->Tasks();
        // The two lists may differ in length, so only the entries that both have are copied.
        for (size_t i = 0; i < std::min(tasks.size(), data.TasksDone.size()); ++i)
            data.TasksDone[i] = tasks[i].Done;
    }
    data.GameOver(userSide, type, time);
}

// The seed continues from the current random state, so the new attempt doesn't replay the random
// numbers of this match from its start.
std::unique_ptr<Match> Match::RetryAfterDefeat()
{
    MatchConstants again = constants;
    again.seed = state.randomState;
    again.difficulty = DifficultyAfterDefeat();
    auto next = Again(std::move(again));
    if (storyDirector) next->storyDirector->Continue(*storyDirector);
    return next;
}

// Starts a new match but keeps the statistics and team lists collected so far.
std::unique_ptr<Match> Match::BeginAnew(uint32_t seed, SFix difficulty)
{
    MatchConstants again = constants;
    again.seed = seed;
    again.difficulty = difficulty;
    again.skipsKickOff = true;
    // These have to be real copies, taken before Again resets the data that both matches share.
    // They're written back only after the new match is constructed, so they replace whatever its
    // construction left there.
    const MatchStats stats = data.State();
    const std::array<TeamDataLists, 2> lists = {*data.GetTeamData(0), *data.GetTeamData(1)};
    auto next = Again(std::move(again));
    StateAccess::Of(data) = stats;
    for (int32_t side = 0; side < 2; ++side)
        static_cast<TeamDataLists&>(*data.GetTeamData(side)) = lists[side];
    return next;
}

// The data is reset before the constructor runs, because the new match works on the same object
// from its first moment. The data, animations and rig are passed on by reference, so they must
// outlive the new match too.
std::unique_ptr<Match> Match::Again(MatchConstants again)
{
    data.Reset(false);
    auto next = std::make_unique<Match>(std::move(again), MatchParts{data, animations, rig});
    next->outbox.Cut(0); // the goals from before have been told
    return next;
}

// Returns the side that gets the ball. A time of exactly kFirstHalfTime still counts as the first
// half.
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
    // If no active player has the wanted DatabaseID, the first active player gets the ball.
    const MatchPlayer* holder = named == players.end() ? players[0] : *named;
    // Must come after ResetSituation, which clears the possession around it.
    state.ballOwner = holder->GetPlayerIndex();
    data.ResetForRecording(holder->TeamIndex());
    return holder->TeamIndex();
}

} // namespace drevan
