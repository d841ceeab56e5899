// How the computer's players protect their goal: saves and clearances.

#include "data/ConfigTable.h"
#include "match/ai/AiController.h"
#include "match/ai/GoalkeeperBehaviour.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace {

/// How well a keeper saves a shot, depending on his stamina and on the share of it that the shot costs him. 1 is
/// normal.
SFix StaminaSaveFactor(SFix cost, SFix stamina)
{
    if (stamina <= 0.01_fix) return 0.6_fix;
    const bool isFresh = stamina >= 0.8_fix;
    if (cost >= 1.5_fix) return isFresh ? 0.8_fix : 0.6_fix;
    if (cost >= 0.6_fix) return isFresh ? 1.0_fix : stamina >= 0.5_fix ? 0.8_fix : 0.6_fix;
    const bool isHard = cost > 0.15_fix;
    if (isFresh) return isHard ? 1.1_fix : 1.3_fix;
    if (stamina < 0.25_fix) return isHard ? 0.6_fix : 0.8_fix;
    if (stamina < 0.6_fix) return isHard ? 0.8_fix : 1.0_fix;
    return isHard ? 1.0_fix : 1.15_fix;
}

} // namespace

/// Decides what the keeper does, and returns his course with the ball. If he doesn't have the ball, or a shot is
/// coming, also sets `run` to what he does instead.
Course AiController::KeeperDecision(ActionCandidateList& list, std::optional<Course>& run)
{
    const MatchPlayer& player = Player();
    const GoalkeeperBehaviour behaviour(*this);
    const bool ownsBall = match.BallOwner() == &player;
    state.rushingOut = behaviour.ShotOnGoal();
    if (state.rushingOut || !ownsBall) run = behaviour.ComputeMove();

    const SFix advantage = ReachAdvantage();
    if (!player.HasSoleBallReach() || advantage < 3.4_fix)
        AddDeflectCandidate(list, !state.rushingOut && advantage > 1.3_fix);
    if (ownsBall && player.BallReachTime() <= kPlayableMs && match.LastToucher() == &player)
        return ScoreOnBall(list, false);
    return {player.FacingDirection(), 0};
}

bool AiController::IsBallOutsideOwnBox() const
{
    const IntVector3 ball = match.ball.PredictL(160);
    return std::abs(ball.y) > GameDefines::boxHalfHL ||
           ball.x * Team().AttackSide() > GameDefines::boxWidthL - GameDefines::pitchHalfWL;
}

void AiController::AddDeflectCandidate(ActionCandidateList& list, bool holds) const
{
    MatchPlayer& player = Player();
    const int32_t side = Team().TeamIndex();
    const bool isBackPass = match.LastTouchTeamIndex() == side && match.LastToucher() != &player &&
                            match.LastTouchTeamOfIntent(TouchIntent::IntentionalKicked) == side;
    if (isBackPass || match.ForcedBallOwner() || IsBallOutsideOwnBox()) return;
    if (IntVector3::Distance(match.ball.PredictL(400), player.Position()) > 200000) return;
    if (!holds) Team().Routines().RecordDeflect(player);
    list.push_back({
        .action = PlayerAction::Deflect,
        .touchQuality = holds ? TouchQuality::HoldBall : SaveQuality(),
        .skillEvent = SkillEventFor(PlayerAction::Deflect),
    });
}

/// Decides how well a save succeeds.
TouchQuality AiController::SaveQuality() const
{
    const MatchPlayer& player = Player();
    const MatchPlayer* shooter = Opponent().LastToucher();
    if (!shooter) return TouchQuality::Normal;

    const IntVector3 place = player.Position().Flat();
    SFix along;
    const int64_t aside =
        FixSegment(match.ball.CurrentPos().Flat(), match.ball.PredictL(800).Flat()).ClosestPoint(place, along);
    const SFix speed = FixMath::Unscaled(match.ball.GetMovementL().Length());
    const SFix distance = FixMath::Unscaled(IntVector3::Distance(shooter->Position(), player.Position()));
    const SFix seconds = speed == 0 ? 1 : distance / speed;

    // The damage that abilities have added to the shot: a negative number of percentage points of stamina
    SFix damage;
    if (speed >= match.skillConstants.table->Variables.FatigueDamageMinSpeed)
        damage = Opponent().DamageToKeeper().Total();
    const bool isPenalty =
        match.GetSetPieceType() == SetPieceType::Penalty && match.LastRestartTime() == shooter->LastTouchTime();
    if (isPenalty) damage *= 2;
    const SFix cost = SFix::Abs(damage / player.GetPlayerData().FatigueFactorInvMaxEx);

    const SFix reach =
        FixMath::InverseLerp(seconds, 0.25_fix, 1) * 0.9_fix + player.GetStat(PlayerStat::PhyReaction) * 0.1_fix;
    const SFix placement = SFix::Max(1 - FixMath::InverseLerpToSFix(aside, 0, 35000), 0.3_fix);
    SFix quality = (0.35_fix + reach * placement) * StaminaSaveFactor(cost, player.Stamina() / player.MaxStamina());
    SFix least = 0.46_fix;
    if (!Team().IsLocalTeam()) {
        const SFix ease = 1 - FixMath::InverseLerp(match.GetDifficulty(), 0.2_fix, 0.7_fix);
        least += ease * 0.14_fix;
    }
    if (quality < least) return TouchQuality::Miss;

    // A shot that is too hard for the keeper slips from his hands.
    const SFix force =
        shooter->GetStat(PlayerStat::PhyShotPower) - player.GetStat(PlayerStat::KeeperCatch, damage / 100);
    const SFix slip = SFix::Clamp(force, 0, 0.3_fix) * (1 - reach) * 0.2_fix;
    quality -= SFix::Min(slip, 0.05_fix);
    if (quality < least) return TouchQuality::BadTouch;
    const bool isClean = quality >= least + 0.05_fix || seconds >= 0.35_fix;
    return isClean ? TouchQuality::Normal : TouchQuality::Touch;
}

SFix AiController::OwnGoalCloseness(int64_t range) const
{
    return 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(Player().Position(), OwnGoal()), 20000, range);
}

/// Lets a central defender clear a ball that he is about to reach.
void AiController::AddClearance(ActionCandidateList& list) const
{
    const MatchPlayer& player = Player();
    const bool isCentralDefender = player.OwnFormationEntry().role == PlayerRole::CB;
    if (!isCentralDefender || match.BallOwner() == &player || player.BallReachTime() > kPlayableMs) return;
    if (ReachAdvantage() < 0.9_fix + OwnGoalCloseness(250000) * 0.8_fix) HeadOrClear(list);
}

/// Clears a high ball: to a team-mate in front of the player, or just away from the goal.
void AiController::HeadOrClear(ActionCandidateList& list) const
{
    MatchPlayer& player = Player();
    if (BallSeen(static_cast<int32_t>(player.BallReachTime())).z <= 15000) return;
    const auto isInBox = [](IntVector3 point) {
        return std::abs(point.y) < GameDefines::boxHalfHL - GameDefines::kLineHalfWL &&
               std::abs(point.x) > GameDefines::pitchHalfWL - GameDefines::boxWidthL + GameDefines::kLineHalfWL;
    };
    const MatchPlayer* receiver = nullptr;
    int64_t least = INT64_MAX;
    if (player.StrengthDuelFactor(false) > 0.4_fix) {
        for (const MatchPlayer* mate : Team().Players()) {
            if (!mate->IsActive() || mate == &player || isInBox(mate->Position())) continue;
            const IntVector3 toMate = mate->Position() - player.Position();
            if (SFix::Abs(IntVector3::SignedAngleXY(toMate, player.SnappedMoveDirection())) > SFix::kPiOver2) continue;
            if (toMate.SqrLength() >= least) continue;
            least = toMate.SqrLength();
            receiver = mate;
        }
    }
    if (receiver)
        PlayPass(list, *receiver, PlayerAction::ShortPass);
    else
        AddClearanceCandidates(list, 0.7_fix);
}

} // namespace drevan
