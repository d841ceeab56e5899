// Detects goals, and credits players with goals, assists and saves.

#include "data/GameplayUtil.h"
#include "data/MatchData.h"
#include "data/StoryMatchDefine.h"
#include "engine/Log.h"
#include "match/Match.h"

namespace drevan {

bool Match::GoalLineCrossed(int32_t end) const
{
    constexpr int64_t kNear = 10000, kAtLine = 600;
    if (std::abs(ball.PredictL(10).x) < GameDefines::pitchHalfWL - kNear) return false;
    const IntVector3 from = state.ballPosition, to = ball.PredictL(0);
    // y is 0 in the middle of the goal, so the ball was beside a post, by half the goal's width or more.
    const bool wasBesideGoal =
        std::abs(from.y) > constants.pitch.goalWidth && std::abs(from.x) > GameDefines::pitchHalfWL - kAtLine;
    if (wasBesideGoal) return false;

    // A path that starts exactly in the plane of the goal wouldn't intersect it, so it starts 0.1 mm earlier.
    const FixSegment path({from.x - end, from.y, from.z}, to);
    IntVector3 hit;
    for (const FixTriangle& half :
         GameplayUtil::GetGoalTriangles(end, constants.pitch.goalWidth, constants.pitch.goalHeight))
    {
        if (half.IntersectSegment(path, hit)) return true;
    }
    return false;
}

void Match::CheckGoal()
{
    const bool crossed[] = {GoalLineCrossed(teams[0]->OwnGoalSide()), GoalLineCrossed(teams[1]->OwnGoalSide())};
    if (!crossed[0] && !crossed[1]) return;
    state.goalDetected = true;
    if (GiveUpPrediction() || !state.isBallInPlay) return;
    // After a foul by the scoring side, the referee stops play once the ball is behind the line.
    const MatchPlayer* offender = referee.FoulLevel() == FoulRecord::None ? nullptr : referee.FoulOffender();
    if (offender && crossed[1 - offender->TeamIndex()]) return;

    for (int32_t conceding = 0; conceding < 2; ++conceding) {
        if (!crossed[conceding]) continue;
        state.scoringTeamIndex = 1 - conceding;
        data.AddGoalCount(state.scoringTeamIndex);
        state.isGoalScored = true;
        teams[state.scoringTeamIndex]->GetTeamAi().RefreshTacticParams();
        teams[state.scoringTeamIndex]->CountGoal();
    }
    if (constants.isChampionShip) CompareTallies();
    CreditGoal();
}

/// Detects a manipulated score: logs an error if the match data and the teams' own counts differ.
void Match::CompareTallies() const
{
    const int32_t own[] = {teams[0]->GoalCount(), teams[1]->GoalCount()};
    if (own[0] == GoalCount(0) && own[1] == GoalCount(1)) return;
    engine::Log::Error("GEC0={} gc0={} GEC1={} gc1={}", own[0], GoalCount(0), own[1], GoalCount(1));
}

void Match::CreditGoal()
{
    const int32_t side = state.scoringTeamIndex;
    const MatchTeam &scoring = *teams[side], &conceding = *teams[1 - side];
    const MatchPlayer* candidate = PlayerByIndex(state.assistCandidate);

    // It's an own goal unless the scoring side made the last deliberate kick or the last other deliberate touch. A
    // keeper who touches a shot on its way in hasn't scored an own goal.
    bool ownGoal = LastTouchTeamOfIntent(TouchIntent::IntentionalKicked) != side &&
                   LastTouchTeamOfIntent(TouchIntent::IntentionalNonkicked) != side;
    const MatchPlayer* defender = conceding.LastToucher();
    if (ownGoal && candidate && defender && defender->IsGoalkeeper()) ownGoal = candidate->TeamIndex() != side;

    MatchPlayer* scorer = ownGoal ? conceding.LastToucher() : scoring.LastToucher();
    PlayerIndex passer = kNobody;
    if (!ownGoal && candidate && candidate->TeamIndex() == side && candidate != scorer) {
        passer = state.assistCandidate;
        PlayerByIndex(passer)->RecordAssist();
    }
    if (!scorer) scorer = LastToucher();
    state.goalScorer = IndexOf(scorer);
    ownGoal = ownGoal || (scorer && scorer->TeamIndex() != side);

    if (scorer) {
        PlayerData& person = scorer->GetPlayerData();
        if (ownGoal)
            person.AddOwnGoalCount();
        else
            scorer->RecordGoal();
        teams[side]->GetTeamData().AddGoal(person.DatabaseID, person.LastName, state.playingTime, ShownMinute(),
                                           ownGoal);
    }
    outbox.Send(GoalScored{side, state.goalScorer, ownGoal, passer});
    if (constants.isPractice || constants.isFriendMatch) return;
    const int64_t id = scorer ? scorer->GetPlayerData().DatabaseID : -1;
    const int64_t team = scorer ? scorer->TeamIndex() : -1;
    outbox.Send(ScriptCall{"MatchGoalNotify", {side, id, team, static_cast<uint32_t>(state.simTime)}, 4});
}

void Match::CreditEarlierGoals()
{
    const StoryMatchDefine& story = *constants.story;
    for (const int32_t side : {userSide, 1 - userSide}) {
        const std::vector<int32_t>& scorers = side == userSide ? story.PCGoalScorer : story.NPCGoalScorer;
        const std::vector<int32_t>& minutes = side == userSide ? story.PCGoalTime : story.NPCGoalTime;
        const size_t goals = side < std::ssize(story.InitScore) ? std::max(story.InitScore[side], 0) : 0;
        for (size_t i = 0; i < goals; ++i) {
            data.AddGoalCount(side);
            if (i >= scorers.size() || i >= minutes.size()) continue;
            MatchPlayer* scorer = teams[side]->PlayerAtLineupNumber(scorers[i]);
            if (!scorer) {
                if (scorers[i] != 0) // 0 stands for an unnamed scorer
                    engine::Log::Warning("Number {} scored before the story match, but isn't in the line-up",
                                         scorers[i]);
                continue;
            }
            PlayerData& person = scorer->GetPlayerData();
            person.AddGoalCount(0); // one goal, at time 0: before this match
            teams[side]->GetTeamData().AddGoal(person.DatabaseID, person.LastName, state.playingTime, minutes[i],
                                               false);
            const auto time = static_cast<uint32_t>(state.simTime);
            outbox.Send(ScriptCall{"MatchGoalNotify", {side, person.DatabaseID, side, time}, 4, true});
        }
    }
}

int32_t Match::GoalCount(int32_t side) const { return data.GetGoalCount(side); }

void Match::StartSaveCredit(const MatchPlayer& shooter)
{
    state.saveCredit = {
        .shooter = shooter.GetPlayerIndex(), .shotTime = state.simTime, .shooterSide = shooter.TeamIndex()};
}

void Match::UpdateSaveCredit(const MatchPlayer* toucher, SetPieceType restart)
{
    constexpr uint64_t kHeldMs = 500;
    SaveCreditRecord& record = state.saveCredit;
    if (record.shooter == kNobody) return;
    const auto finish = [&](PlayerIndex keeper) {
        if (MatchPlayer* saver = PlayerByIndex(keeper)) saver->RecordSave();
        record = {};
    };

    if (restart != SetPieceType::None) {
        finish(restart == SetPieceType::KickOff ? kNobody : record.keeper); // a kick-off means that the shot went in
    } else if (toucher && toucher->IsGoalkeeper() && toucher->TeamIndex() != record.shooterSide) {
        const PlayerIndex keeper = toucher->GetPlayerIndex();
        if (keeper == state.forcedBallOwner) {
            finish(keeper);
        } else if (record.keeper == kNobody) {
            record.keeper = keeper;
            record.keeperTouchTime = state.simTime;
        }
    } else {
        const bool runOut = record.shotTime + SaveCreditRecord::kWindowMs < state.simTime;
        const bool isSaved = record.keeper != kNobody && record.keeperTouchTime + kHeldMs < state.simTime;
        if (toucher || runOut || isSaved) finish(record.keeper);
    }
}

} // namespace drevan
