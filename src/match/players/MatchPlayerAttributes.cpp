// A footballer's attributes, as they count in the match.

#include "animation/AnimationDatabase.h"
#include "data/ConfigTable.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

bool IsPhysical(PlayerStat stat)
{
    switch (stat) {
    case PlayerStat::PhyShotPower:
    case PlayerStat::Phystrength:
    case PlayerStat::PhyAggres:
    case PlayerStat::PhyJump:
    case PlayerStat::PhyReaction:
    case PlayerStat::PhyAcceleration:
    case PlayerStat::PhyVelocity:
    case PlayerStat::PhyAgility:
    case PlayerStat::PhyBalance: return true;
    default: return false;
    }
}

/// Returns the share of an attribute that is left at the given share of stamina.
SFix FreshnessFactor(PlayerStat stat, SFix stamina)
{
    SFix factor = 1;
    // The last band that matches wins, so the result depends on the order of the table: it has to
    // run from high to low stamina for the lowest matching band to count. Above all bands the
    // factor stays 1.
    for (const GameDefines::FatigueBiasEntry& band : GameDefines::FatigueBias)
        if (stamina <= band.stamina) factor = IsPhysical(stat) ? band.physical : band.technical;
    return factor;
}

} // namespace

SFix MatchPlayer::GetStat(PlayerStat stat, SFix staminaOffset, bool raw) const
{
    const SFix value = data.GetStat(stat, false);
    if (raw || stat >= PlayerStat::PropSize) return value;
    const bool isLocal = team.IsLocalTeam();
    const SFix difficulty = match.GetDifficulty();
    SFix factor = 1;
    // Difficulty scales only teams that aren't local: 0.5 gives 0.6 + 0.2 = 0.8. Ball control and
    // velocity are kept within narrower limits, so difficulty 0 leaves them at 0.8 instead of 0.6.
    if (!isLocal) {
        factor = 0.6_fix + 0.4_fix * difficulty;
        if (stat == PlayerStat::TechBallControl || stat == PlayerStat::PhyVelocity)
            factor = SFix::Clamp(factor, 0.8_fix, 1.1_fix);
    }
    // The offset is in units of stamina, so it is added before the division turns the sum into a
    // share.
    const SFix stamina = (Stamina() + staminaOffset) / MaxStamina();
    // The goalkeeper's bonus multiplies the factor above and ends abruptly at half stamina. At
    // difficulty 0.5, a goalkeeper who isn't local gets 0.8 * 1.2 = 0.96.
    if (stamina > 0.5_fix && IsGoalkeeper()) {
        constexpr SFix kMax = 1.4_fix;
        factor *= isLocal ? kMax : SFix::Clamp(1 + 0.4_fix * difficulty, 1, kMax);
    }
    return value * (factor * FreshnessFactor(stat, stamina));
}

SFix MatchPlayer::GetPropertyValue(int32_t property, bool raw) const
{
    const auto* row = match.skillConstants.table->GetPropertyListByID(property);
    if (!row) {
        GameLog::Error("PropertyList 不包含 ID {}", property);
        return 0;
    }
    // Both branches read the player's data directly, so the adjustments that GetStat() makes for
    // stamina, difficulty and goalkeepers don't apply.
    return property < GameDefines::KGreenPropStartID ? data.GetStat(static_cast<PlayerStat>(row->PropertyNum), raw)
                                                     : data.GetGreenStat(static_cast<StatKind>(row->PropertyNum), raw);
}

SFix MatchPlayer::SpeedFactor() const
{
    const SFix factor = MatchPlayerBase::SpeedFactor();
    const int64_t speed = CurrentPlan().pathEndVelocity.Length();
    // What counts is the speed at the end of the current plan, not the present one. Only a sprint
    // with the ball in reach is slowed down.
    if (!state.hasBallInReach || AnimationDatabase::GaitOfSpeedKey(speed) != Gait::Sprint) return factor;
    // A dribbling value of 1 gives 0.92. The limit of 0.95 is reached at 1.25, so a sprint with
    // the ball stays slower than one without it.
    const SFix dribble = 0.8_fix + 0.12_fix * GetStat(PlayerStat::TechDribble);
    return factor * SFix::Clamp(dribble, 0, 0.95_fix);
}

SFix MatchPlayer::AgilityFactor() const
{
    if (IsGoalkeeper()) return 1;
    // An agility of 0.85 lies halfway between the limits and gives 0.9.
    const SFix agility = FixMath::InverseLerp(GetStat(PlayerStat::PhyAgility), 0.8_fix, 0.9_fix);
    return 0.8_fix + agility * 0.2_fix;
}

SFix MatchPlayer::StaminaFactor() const
{
    const SFix stamina = Stamina() / MaxStamina();
    // The active player of a local team without a user doesn't depend on the difficulty. At half
    // stamina he gets 0.8, the others 0.7 times the difficulty.
    if (team.IsLocalTeam() && !team.HasUserControl() && &team.ActivePlayer() == this)
        return stamina * 0.4_fix + 0.6_fix;
    return match.GetDifficulty() * (stamina * 0.6_fix + 0.4_fix);
}

bool MatchPlayer::IsInOwnPenaltyArea() const
{
    const IntVector3 position = Position();
    // The attack side mirrors x so that the own goal lies on the negative side for both teams.
    // There is no lower limit, so places behind the goal line count too.
    return std::abs(position.y) < GameDefines::boxHalfHL &&
           position.x * team.AttackSide() < GameDefines::boxWidthL - GameDefines::pitchHalfWL;
}

int64_t MatchPlayer::RecentAverageSpeed(int32_t seconds) const
{
    // This also keeps a negative number out of the unsigned comparison below.
    if (seconds <= 0) return 0;
    int64_t distance = 0;
    const auto& trail = state.trail;
    // Each pass adds one step of a second. With 10 positions and 3 seconds, i runs over 10, 9 and
    // 8. A shorter trail gives fewer steps, but the sum is still divided by all the seconds.
    for (size_t i = trail.size(); i > 1 && i + seconds > trail.size(); --i)
        distance += IntVector3::Distance(trail[i - 1], trail[i - 2]);
    return distance / seconds;
}

} // namespace drevan
