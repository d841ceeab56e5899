// A footballer's contests with others: duels, falls, injuries and cards.

#include "animation/HumanoidAnimation.h"
#include "data/TeamData.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

constexpr int64_t kDuelDistance = 20000;

} // namespace

int32_t MatchPlayer::ResolveContest(IntVector3 direction, int32_t level, MatchPlayer& opponent)
{
    constexpr uint64_t kBetweenRollsMs = 2000;
    RequestTrip(direction, level);
    // An opponent has a single chance to injure the player, until another opponent has had one or play restarts.
    const bool hasNoChance =
        opponent.index == state.lastContest.player || match.SimTime() - state.lastContest.time <= kBetweenRollsMs;
    if (level < 2 || hasNoChance || &opponent.team == &team) return 0;
    state.lastContest = {match.SimTime(), opponent.index};
    return TryInjure(opponent);
}

/// Returns 2 for a bad injury, and 1 for a slight one or none.
int32_t MatchPlayer::TryInjure(MatchPlayer& opponent)
{
    SFix chance = 0.04_fix;
    if (opponent.CurrentAction() == PlayerAction::Sliding) chance += 0.03_fix;
    const auto hurts = [](const SkillEventRecord& record) { return record.move == SkillMoveKind::hurt; };
    chance += 0.3_fix * erase_if(opponent.state.skillEventRecords, hurts);
    chance = SFix::Max(chance - GetStat(PlayerStat::PhyInvaliding) / 10, 0);
    const SFix luck = SFix::Random(0, 1);
    if (luck > chance) return 1;

    const SFix harm = SFix::Random(0, 10);
    const bool isBad = harm <= 1 || data.InjuryState == 1;
    data.SetInjuryState(1);
    state.injuryLeaveTime = match.SimTime() + 500;
    match.NotifyScripts(ScriptEvent::kInjury, data.DatabaseID, TeamIndex());
    match.outbox.Send(PlayerEvent{PlayerEventKind::MinorInjury, index, match.ShownClock()});
    return isBad ? 2 : 1;
}

void MatchPlayer::OnBodyCollision(MatchPlayer& other)
{
    match.events.Dispatch({.trigger = SkillTrigger::BodyCollision, .player = index, .other = other.index});
}

void MatchPlayer::GiveYellowCard(uint64_t sendOffTime)
{
    data.GiveYellowCard();
    team.GetTeamData().AddCards();
    state.sendOffTime = sendOffTime;
    match.NotifyScripts(ScriptEvent::kYellowCard, data.DatabaseID, TeamIndex());
}

void MatchPlayer::GiveRedCard(uint64_t leaveTime)
{
    data.GiveRedCard();
    team.GetTeamData().AddCards();
    state.sendOffTime = leaveTime;
    match.NotifyScripts(ScriptEvent::kRedCard, data.DatabaseID, TeamIndex());
}

bool MatchPlayer::IsHeaderAnim() const { return body.CurrentAnimation().properties.Has(ClipWord::header); }

MatchPlayer* MatchPlayer::NearestOpponent() const
{
    return AiEvaluator::NearestTeammate(team.Opponent(), Position(), false);
}

int64_t MatchPlayer::NearestOpponentDistance() const
{
    const MatchPlayer* opponent = NearestOpponent();
    return opponent ? IntVector3::Distance(Position(), opponent->Position()) : 1000000;
}

/// Returns the nearest opponent if he is close enough to contest the ball, otherwise null. With `needHeader`, he also
/// has to be heading it.
MatchPlayer* MatchPlayer::DuelOpponent(bool needHeader) const
{
    MatchPlayer* opponent = NearestOpponent();
    if (!opponent || IntVector3::Distance(Position(), opponent->Position()) > kDuelDistance) return nullptr;
    return needHeader && !opponent->IsHeaderAnim() ? nullptr : opponent;
}

SFix MatchPlayer::StrengthDuelFactor(bool needHeader)
{
    const MatchPlayer* opponent = DuelOpponent(needHeader);
    if (!opponent) return 1;
    const SFix strength = GetStat(PlayerStat::Phystrength) - opponent->GetStat(PlayerStat::Phystrength);
    const bool isUnequal = strength < -0.2_fix || strength >= 0.2_fix;
    const SFix jumpWeight = isUnequal ? 0.6_fix : 0.8_fix;
    const SFix opponentJumpWeight = isUnequal ? SFix::kOne : 0.8_fix;

    const SFix heightAdvantage = (data.Height - opponent->data.Height) / 200;
    SFix factor = SFix::Clamp(heightAdvantage, -0.1_fix, 0.1_fix);
    const SFix skillAdvantage = GetStat(PlayerStat::TechHeader) + GetStat(PlayerStat::PhyJump) * jumpWeight -
                                opponent->GetStat(PlayerStat::TechHeader) -
                                opponent->GetStat(PlayerStat::PhyJump) * opponentJumpWeight;
    factor += SFix::Clamp(skillAdvantage, -0.2_fix, 0.2_fix) / 2;

    // Defenders close by help their team, and make it harder for the one that has played the ball.
    const bool isAttacker = match.LastTouchTeamIndex() == TeamIndex();
    const MatchTeam& defence = isAttacker ? team.Opponent() : team;
    const IntVector3 place = (isAttacker ? opponent : this)->Position();
    SFix support;
    for (const MatchPlayer* defender : AiEvaluator::NearestTeamPlayers(defence, place, 2, false, 50000, PlayerRole::GK))
        support += (defender->GetStat(PlayerStat::TechHeader) + defender->GetStat(PlayerStat::PhyJump)) / 12;
    support = SFix::Min(support, 0.4_fix);
    factor += isAttacker ? team.LastTouchQuality() - support : support - team.Opponent().LastTouchQuality();

    const bool headsLater =
        IsHeaderAnim() && opponent->IsHeaderAnim() && CurrentPlan().frame < opponent->CurrentPlan().frame;
    return factor + (headsLater ? -0.1_fix : 0.1_fix);
}

SFix MatchPlayer::ReceiveFactor()
{
    MatchPlayer* opponent = DuelOpponent(true);
    SFix& factor = state.receiveFactorBase;
    if (!opponent || factor > -1) return factor;
    SFix& opponentFactor = opponent->state.receiveFactorBase;
    if (opponentFactor > -1) return factor = 1 - opponentFactor;

    const SFix duel = StrengthDuelFactor(true);
    SFix luck = SFix::Random(0, 1);
    luck += BoxHandicap();
    factor = SFix::Clamp(luck - SFix::Clamp(duel, -0.3_fix, 0.3_fix) / 2, 0, 1);

    // The player who meets the ball clearly higher can't come off worse.
    constexpr int64_t kClearlyHigher = 2000;
    const int64_t lead = CurrentPlan().contactPosition.z - opponent->CurrentPlan().contactPosition.z;
    if (lead < -kClearlyHigher && factor < 0.5_fix) factor = 0.6_fix;
    if (lead > kClearlyHigher && factor > 0.5_fix) factor = 0.4_fix;
    opponentFactor = 1 - factor;
    return factor;
}

/// Returns what the place adds to the difficulty of a header: more in the opponents' penalty area, less in his own.
SFix MatchPlayer::BoxHandicap() const
{
    constexpr int64_t kLine = GameDefines::kLineHalfWL;
    const IntVector3 position = Position();
    if (std::abs(position.y) >= GameDefines::boxHalfHL - kLine) return 0;
    const int64_t boxEdge = GameDefines::pitchHalfWL - GameDefines::boxWidthL + kLine;
    const int64_t advance = position.x * team.AttackSide();
    return boxEdge < advance ? 0.25_fix : boxEdge < -advance ? -0.25_fix : SFix::kZero;
}

} // namespace drevan
