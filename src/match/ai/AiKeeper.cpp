// How the computer's players protect their goal: saves, and kicks that only get the ball away.

#include "data/ConfigMgr.h"
#include "data/ConfigTable.h"
#include "match/ai/AiController.h"
#include "match/ai/GoalkeeperBehaviour.h"
#include "match/Match.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace {

/// How well a keeper of that freshness holds a shot that costs him that share of his stamina.
SFix StaminaSaveFactor(SFix cost, SFix stamina)
{
    const auto percent = [](int32_t n) { return SFix::FromRatio(n, 100); };
    if (stamina <= percent(1)) return percent(60);
    const bool isFresh = stamina >= percent(80);
    if (cost >= percent(150)) return isFresh ? percent(80) : percent(60);
    if (cost >= percent(60)) return isFresh ? percent(100) : stamina >= percent(50) ? percent(80) : percent(60);
    const bool isHard = cost > percent(15);
    if (isFresh) return isHard ? percent(110) : percent(130);
    if (stamina < percent(25)) return isHard ? percent(60) : percent(80);
    if (stamina < percent(60)) return isHard ? percent(80) : percent(100);
    return isHard ? percent(100) : percent(115);
}

} // namespace

/// What he does with the ball; his way when he doesn't own it or a shot comes.
Course AiController::KeeperDecision(ActionCandidateList& list, std::optional<Course>& way)
{
    const MatchPlayer& player = Player();
    const GoalkeeperBehaviour behaviour(*this);
    const bool ownsBall = match.BallOwner() == &player;
    state.rushingOut = behaviour.ShotOnGoal();
    if (state.rushingOut || !ownsBall) way = behaviour.ComputeMove();

    const SFix advantage = ReachAdvantage();
    if (!player.HasSoleBallReach() || advantage < SFix::FromRatio(34, 10))
        AddDeflectCandidate(list, !state.rushingOut && advantage > SFix::FromRatio(13, 10));
    if (ownsBall && player.BallReachTime() <= 999 && match.LastToucher() == &player) return ScoreOnBall(list, false);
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
    list.push_back({
        .action = PlayerAction::Deflect,
        .touchQuality = holds ? TouchQuality::HoldBall : SaveQuality(),
        .skillEvent = SkillEventFor(PlayerAction::Deflect),
    });
}

/// How a save will turn out.
TouchQuality AiController::SaveQuality() const
{
    const MatchPlayer& player = Player();
    Team().Routines().RecordDeflect(Player());
    const MatchPlayer* shooter = Opponent().LastToucher();
    if (!shooter) return TouchQuality::Normal;

    const IntVector3 place = player.Position().Flat();
    SFix along;
    const int64_t aside =
        FixSegment(match.ball.CurrentPos().Flat(), match.ball.PredictL(800).Flat()).ClosestPoint(place, along);
    const SFix speed = FixMath::Unscaled(match.ball.GetMovementL().Length());
    const SFix distance = FixMath::Unscaled(IntVector3::Distance(shooter->Position(), player.Position()));
    const SFix seconds = speed == 0 ? 1 : distance / speed;

    // What abilities have put into the shot, in percent of a stamina
    SFix damage;
    if (speed >= ConfigMgr::Instance().Table()->Variables.FatigueDamageMinSpeed) damage = Opponent().KeeperDamage();
    const bool isPenalty =
        match.GetSetPieceType() == SetPieceType::Penalty && match.LastRestartTime() == shooter->LastTouchTime();
    if (isPenalty) damage *= 2;
    const SFix cost = SFix::Abs(damage / player.GetPlayerData().FatigueFactorInvMaxEx);

    const SFix reach = FixMath::InverseLerp(seconds, SFix::kOneFourth, 1) * SFix::kDotNine +
                       player.GetStat(PlayerStat::PhyReaction) * SFix::kDotOne;
    const SFix placement = SFix::Max(1 - FixMath::InverseLerpToSFix(aside, 0, 35000), SFix::kDotThree);
    SFix quality = (SFix::FromRatio(35, 100) + reach * placement) *
                   StaminaSaveFactor(cost, player.Stamina() / player.MaxStamina());
    SFix least = SFix::FromRatio(46, 100);
    if (!Team().IsLocalTeam()) {
        const SFix ease = 1 - FixMath::InverseLerp(match.GetDifficulty(), SFix::kDotTwo, SFix::kDotSeven);
        least += ease * SFix::FromRatio(14, 100);
    }
    if (quality < least) return TouchQuality::Miss;

    // A harder shot than he can hold slips from his hands.
    const SFix force =
        shooter->GetStat(PlayerStat::PhyShotPower) - player.GetStat(PlayerStat::KeeperCatch, damage / 100);
    const SFix slip = SFix::Clamp(force, 0, SFix::kDotThree) * (1 - reach) * SFix::kDotTwo;
    quality -= SFix::Min(slip, SFix::FromRatio(5, 100));
    if (quality < least) return TouchQuality::BadTouch;
    const bool isClear = quality >= least + SFix::FromRatio(5, 100) || seconds >= SFix::FromRatio(35, 100);
    return isClear ? TouchQuality::Normal : TouchQuality::Touch;
}

SFix AiController::DangerAtHome(int64_t range) const
{
    return 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(Player().Position(), OwnGoal()), 20000, range);
}

/// Lets a central defender who is about to get the ball play it away.
void AiController::AddClearance(ActionCandidateList& list) const
{
    const MatchPlayer& player = Player();
    const bool isCentralDefender = player.GetFormationEntry().role == PlayerRole::CB;
    if (!isCentralDefender || match.BallOwner() == &player || player.BallReachTime() > 999) return;
    if (ReachAdvantage() < SFix::kDotNine + DangerAtHome(250000) * SFix::kDotEight) HeadOrClear(list);
}

/// Gets rid of a high ball: to a team-mate ahead, or just away.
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
    if (player.StrengthDuelFactor(false) > SFix::kDotFour) {
        for (const MatchPlayer* mate : Team().Players()) {
            if (!mate->IsActive() || mate == &player || isInBox(mate->Position())) continue;
            const IntVector3 way = mate->Position() - player.Position();
            if (SFix::Abs(IntVector3::SignedAngleXY(way, player.SnappedMoveDirection())) > SFix::kPiOver2) continue;
            if (way.SqrLength() >= least) continue;
            least = way.SqrLength();
            receiver = mate;
        }
    }
    if (receiver)
        PlayPass(list, *receiver, PlayerAction::ShortPass);
    else
        AddClearanceCandidates(list, SFix::kDotSeven);
}

} // namespace drevan
