// Fouls, the advantage rule, and cards.

#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

/// Returns whether the point is in the penalty area at that end (1 or -1), and not just at its edge.
bool IsInPenaltyArea(const PitchSize& pitch, IntVector3 point, int32_t end)
{
    // The margin narrows the area at its sides and its front. Nothing limits x behind the goal
    // line, so a point beyond it still counts as inside.
    constexpr int64_t kMargin = 600;
    return std::abs(point.y) < pitch.penaltyAreaHeight / 2 - kMargin &&
           point.x * end > pitch.width / 2 - pitch.penaltyAreaWidth + kMargin;
}

/// Returns false once a third of the player's team is off the pitch. Otherwise there would soon be nobody left to play
/// against.
bool MayBeSentOff(const MatchPlayer& player)
{
    const MatchTeam& team = player.GetTeam();
    // Multiplied out to stay in whole numbers. With 11 players listed, 8 active ones give 24 > 22
    // and a card is possible, while 7 give 21 and it isn't.
    return team.CollectActivePlayers().size() * 3 > team.Players().size() * 2;
}

} // namespace

MatchPlayer* Referee::FoulOffender() const { return match.PlayerByIndex(state.foul.offender); }

// Overwrites the foul on record, so the last call wins. The spot is the victim's place, and the
// time is what UpdateAdvantage counts from. `advantageShown` isn't named here and so goes back to
// its default.
void Referee::RecordFoul(FoulRecord::Level level, MatchPlayer& offender, MatchPlayer& victim, bool advantage)
{
    state.foul = {.offender = offender.GetPlayerIndex(),
                  .victim = victim.GetPlayerIndex(),
                  .level = level,
                  .advantage = advantage,
                  .time = match.SimTime(),
                  .position = victim.Position(),
                  .whistled = false};
}

/// Returns how bad a sliding tackle is: worse the later it comes for the ball, and the more it comes from behind.
SFix Referee::TackleSeverity(const MatchPlayer& offender, const MatchPlayer& victim) const
{
    SFix late = 1;
    const AnimationPlan& plan = offender.CurrentPlan();
    if (plan.HasBallContact()) {
        const SFix share = SFix(std::abs(plan.contactFrame - plan.frame)) / plan.contactFrame;
        const int64_t missed = IntVector3::Distance(match.ball.CurrentPos(), plan.contactPosition);
        // With contact planned for frame 20, frame 5 gives a share of 0.75, which becomes about
        // 0.41. A ball 2500 from the planned contact point adds 0.5, half of the range. The clamp
        // keeps the first part between about 0.31 and 0.5.
        late = SFix::Pow(SFix::Clamp(share, 0.5_fix, 1), 0.7_fix) / 2 + FixMath::InverseLerpToSFix(missed, 0, 5000);
    }
    const SVector3 toVictim = (victim.Position().ToSVector3() - offender.Position().ToSVector3()).GetNormalized();
    // For a facing direction of length 1, this adds 1 if the offender comes from straight behind,
    // 0.5 from the side and 0 from the front.
    return late + (toVictim.Dot(victim.FacingDirection().ToSVector3()) / 2 + 0.5_fix);
}

void Referee::JudgeContact(MatchPlayer& victim, MatchPlayer& offender, int32_t contactLevel, int32_t injuryResult)
{
    constexpr int32_t kHurt = 2, kHeavy = 3, kMedium = 2;
    constexpr uint64_t kPlayedBallMs = 600;
    // While a penalty is being decided, HasKickedOff() is false. No other foul may replace the penalty, since only its
    // restart makes inputs count again.
    if (state.active || !match.HasKickedOff()) return;

    const PitchSize& pitch = match.constants.pitch;
    const bool areOpponents = offender.TeamIndex() != victim.TeamIndex();
    const bool inAttackedArea = IsInPenaltyArea(pitch, victim.Position(), victim.GetTeam().AttackSide());
    if (injuryResult == kHurt) RecordFoul(FoulRecord::Foul, offender, victim, false); // a bad injury is always a foul
    // Also true if the injury above has just been recorded, so such a slide isn't weighed again
    // and brings no card.
    const bool isJudged = state.foul.level != FoulRecord::None && state.foul.offender == offender.GetPlayerIndex();

    if (contactLevel == kHeavy && areOpponents && !isJudged && offender.CurrentAction() == PlayerAction::Sliding &&
        match.SimTime() - offender.LastTouchTime() > kPlayedBallMs)
    {
        const SFix severity = TackleSeverity(offender, victim);
        if (severity > 1) {
            const bool hasCards = match.constants.Has(MatchRule::FoulCard) && MayBeSentOff(offender);
            // The lines go from mild to severe, and a later one overrides. In the attacked area
            // 1.3 gives no foul, elsewhere a plain one; 1.7 gives yellow and 2.1 red, if cards are
            // possible at all.
            FoulRecord::Level level = severity < 1.4_fix && inAttackedArea ? FoulRecord::None : FoulRecord::Foul;
            if (hasCards && severity > 1.6_fix) level = FoulRecord::Yellow;
            if (hasCards && severity > 2) level = FoulRecord::Red;
            const bool ownsBall = match.BallOwner() == &victim;
            const bool isActive = &victim.GetTeam().ActivePlayer() == &victim;
            // Advantage is played if the victim doesn't have the ball, or if he isn't his team's
            // active player and the severity is at most 2.
            RecordFoul(level, offender, victim, !ownsBall || (!isActive && severity <= 2));
        }
    }

    const IntVector3 ball = match.ball.CurrentPos().Flat();
    const bool tackles =
        victim.CurrentAction() == PlayerAction::Interfere || victim.CurrentAction() == PlayerAction::Sliding;
    // The reverse case: the victim is the one who goes for the ball. His team gets the foul only
    // with enough momentum and the ball close by, and advantage is played first.
    if (contactLevel == kMedium && areOpponents && tackles && !inAttackedArea &&
        victim.GetTeam().Momentum() > 1.1_fix && IntVector3::Distance(victim.Position(), ball) < 20000)
        RecordFoul(FoulRecord::Foul, offender, victim, true);

    if (state.foul.level == FoulRecord::None) return;
    const int32_t ownEnd = match.PlayerByIndex(state.foul.victim)->GetTeam().OwnGoalSide();
    if (IsInPenaltyArea(pitch, state.foul.position, ownEnd)) state.foul.advantage = false;
}

// Returns true only if it has stopped play, so callers then skip their own restart. Those that
// must stop play anyway clear the advantage first to force the decision.
bool Referee::WhistlePendingFoul()
{
    FoulRecord& foul = state.foul;
    if (foul.level == FoulRecord::None) return false;
    MatchPlayer &offender = *FoulOffender(), &victim = *match.PlayerByIndex(foul.victim);
    const int32_t end = victim.GetTeam().AttackSide();
    const bool isNearGoal = IsInPenaltyArea(match.constants.pitch, foul.position, end);
    const bool isPenalty = isNearGoal && match.constants.Has(MatchRule::Penalty);
    UpdateAdvantage(isNearGoal);
    // The level is read again because UpdateAdvantage may have dropped the foul. The record
    // outlives the whistle, so `whistled` keeps it from being blown twice.
    if (foul.level == FoulRecord::None || foul.advantage || foul.whistled) return false;

    match.outbox.Send(PlaySound{}); // whistle
    const int64_t mark = GameDefines::pitchHalfWL - GameDefines::penaltyMark;
    const IntVector3 spot = isPenalty ? IntVector3{mark * offender.GetTeam().OwnGoalSide(), 0, 0} : foul.position;
    const IntVector3 inside{FixMath::Clamp(spot.x, -GameDefines::pitchHalfWL, GameDefines::pitchHalfWL),
                            FixMath::Clamp(spot.y, -GameDefines::pitchHalfHL, GameDefines::pitchHalfHL), 0};
    // A card holds the placing of the teams back to 2000 ms. OfficialBehaviour needs this time to
    // bring the referee to the offender.
    Stop(isPenalty ? SetPieceType::Penalty : SetPieceType::FreeKick, victim.TeamIndex(), inside,
         foul.level >= FoulRecord::Yellow ? 2000 : 1000, 1000);
    if (!isPenalty) match.data.AddFreekicks(victim.TeamIndex());
    match.data.AddFoul(offender.TeamIndex());
    offender.GetPlayerData().AddFoul(1);
    if (foul.level >= FoulRecord::Yellow) ShowCard(foul, 1000);
    Announce(isPenalty ? "Game7" : "Game6");
    foul.whistled = true;
    return true;
}

void Referee::UpdateAdvantage(bool isNearGoal)
{
    constexpr uint64_t kPenaltyMs = 800, kMinMs = 600, kMaxMs = 3000;
    FoulRecord& foul = state.foul;
    if (!foul.advantage) return;
    const bool isPenalty = isNearGoal && match.constants.Has(MatchRule::Penalty);
    const uint64_t since = match.SimTime() - foul.time;
    const MatchTeam& victims = match.PlayerByIndex(foul.victim)->GetTeam();
    if (match.IsGoalScored() || (!isPenalty && since > kMaxMs)) {
        DropFoul(); // the team has used its advantage
        return;
    }
    // A penalty waits up to 800 ms for a goal, which would drop the foul. After that the flag
    // falls, and WhistlePendingFoul blows in the same call.
    if (isPenalty) {
        if (since > kPenaltyMs)
            foul.advantage = false;
        else
            match.SetKickedOff(false); // inputs don't count until the restart
    } else if (since > kMinMs && victims.Momentum() < 1) {
        foul.advantage = false;
    }
    if (foul.advantage && !foul.advantageShown && !isNearGoal) {
        match.outbox.Send(AdvantageShown{});
        foul.advantageShown = true;
    }
}

/// Drops the foul, but keeps its card for the next stoppage.
void Referee::DropFoul()
{
    if (state.foul.level >= FoulRecord::Yellow) state.pendingCards.push_back(state.foul);
    state.foul.offender = kNobody;
    state.foul.level = FoulRecord::None;
}

/// Shows the cards for fouls after which play went on. Goalkeepers get no card for these.
void Referee::ShowPendingCards()
{
    for (const FoulRecord& card : state.pendingCards) {
        if (!match.PlayerByIndex(card.offender)->IsGoalkeeper()) ShowCard(card, 40);
    }
    // RunStoppage calls this on each tick, so a card left in the list would be shown again.
    state.pendingCards.clear();
}

void Referee::ShowCard(const FoulRecord& card, uint64_t sendOffMs)
{
    MatchPlayer& offender = *match.PlayerByIndex(card.offender);
    const uint64_t sendOffTime = match.SimTime() + sendOffMs;
    PlayerEventKind kind = PlayerEventKind::RedCard;
    if (card.level == FoulRecord::Yellow) {
        offender.GiveYellowCard(sendOffTime);
        // Read after the yellow card has been given, since a second one shows up as a red card in
        // the player's data.
        const bool isSecond = offender.GetPlayerData().RedCards > 0;
        kind = isSecond ? PlayerEventKind::YellowToRed : PlayerEventKind::YellowCard;
    } else {
        offender.GiveRedCard(sendOffTime);
    }
    match.outbox.Send(PlayerEvent{kind, card.offender, match.ShownClock()});
}

} // namespace drevan
