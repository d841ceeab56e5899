/*
 * Sets up the values of a match and translates names, roles and animation types. The setup
 * functions write static members that the whole program shares, with most lengths stored twice, in
 * metres and in 0.1 mm. The lookups work on constant tables or plain arithmetic, and input without
 * an entry gets a fallback value instead of an error. GetMatchTimeByShowTime() connects the two
 * groups, because its result depends on the clock speed that CalculateMatchTime() set last.
 */
#include "data/GameDefines.h"

#include "data/ConfigVariables.h"
#include "data/PitchAreaMgr.h"
#include "math/FixMath.h"

#include <algorithm>

namespace drevan {

namespace {

struct RoleInfo {
    std::string_view name;
    // x is -1 at the player's own goal, and positive y is the left side: LB has y = 0.8 and RB has
    // -0.8.
    SVector3 position;
};

/// Indexed by role - 1.
constexpr RoleInfo kRoles[] = {
    {"GK", {-1, 0, 0}},
    {"CB", {-SFix::kDotNine, 0, 0}},
    {"LB", {-SFix::kDotSeven, SFix::kDotEight, 0}},
    {"RB", {-SFix::kDotSeven, -SFix::kDotEight, 0}},
    {"DM", {-SFix::kDotFour, 0, 0}},
    {"LM", {0, SFix::kDotEight, 0}},
    {"RM", {0, -SFix::kDotEight, 0}},
    {"CM", {0, 0, 0}},
    {"AM", {SFix::kDotThree, 0, 0}},
    {"LWF", {SFix::kDotSeven, SFix::kDotSeven, 0}},
    {"RWF", {SFix::kDotSeven, -SFix::kDotSeven, 0}},
    {"CF", {SFix::kDotEight, 0, 0}},
    {"ST", {SFix::kDotEight, 0, 0}},
};

// Checks the range before it uses the role as an index, and returns null for a role outside the
// table, so that each caller can choose its own fallback. The table needs a row for every role
// below Count, in the order of the enumeration.
const RoleInfo* FindRole(PlayerRole role)
{
    return role >= PlayerRole::GK && role < PlayerRole::Count ? &kRoles[static_cast<int>(role) - 1] : nullptr;
}

template <class T>
struct Named {
    std::string_view name;
    T value;
};

// Searches the table from the start for exactly this name, including upper and lower case. The
// caller can't tell a fallback from a match if the table also contains the fallback value.
template <class T, size_t kCount>
T FindNamed(const Named<T> (&table)[kCount], std::string_view name, T fallback)
{
    const auto* found = std::ranges::find(table, name, &Named<T>::name);
    return found == std::end(table) ? fallback : found->value;
}

// Found by name, so the order of the rows is free, unlike that of kRoles. The names don't always
// resemble the enumerators: Technical_Freekick gives TechKick.
constexpr Named<PlayerStat> kStats[] = {
    {"Technical_Shortpass", PlayerStat::TechShortPass},
    {"Technical_Highpass", PlayerStat::TechHighPass},
    {"Technical_Crossing", PlayerStat::TechCrossing},
    {"Technical_Freekick", PlayerStat::TechKick},
    {"Technical_Curve", PlayerStat::TechCurve},
    {"Technical_Shot", PlayerStat::TechShot},
    {"Technical_Longshot", PlayerStat::TechLongShot},
    {"Physical_Shotpower", PlayerStat::PhyShotPower},
    {"Mental_Positioning", PlayerStat::MentalPositioning},
    {"Technical_Penaltykick", PlayerStat::Techpenaltykick},
    {"Physical_Stamina", PlayerStat::PhyStamina},
    {"Physical_Strength", PlayerStat::Phystrength},
    {"Physical_Aggression", PlayerStat::PhyAggres},
    {"Physical_Jump", PlayerStat::PhyJump},
    {"Physical_Reaction", PlayerStat::PhyReaction},
    {"Technical_Standingtackle", PlayerStat::TechStandingTackle},
    {"Technical_Slidingtackle", PlayerStat::TechSlidingTackle},
    {"Technical_Marking", PlayerStat::TechMarking},
    {"Technical_Interceptions", PlayerStat::TechIntercept},
    {"Technical_Header", PlayerStat::TechHeader},
    {"Physical_Acceleration", PlayerStat::PhyAcceleration},
    {"Physical_Velocity", PlayerStat::PhyVelocity},
    {"Physical_Agility", PlayerStat::PhyAgility},
    {"Technical_Ballcontrol", PlayerStat::TechBallControl},
    {"Technical_Dribble", PlayerStat::TechDribble},
    {"Physical_Balance", PlayerStat::PhyBalance},
    {"Mental_Calmness", PlayerStat::MentalCalmness},
    {"Goalkeeper_Kicking", PlayerStat::KeeperKicking},
    {"Goalkeeper_Save", PlayerStat::KeeperSave},
    {"Goalkeeper_Assault", PlayerStat::KeeperAssault},
    {"Goalkeeper_Reflexes", PlayerStat::KeeperReflexes},
    {"Goalkeeper_Catch", PlayerStat::KeeperCatch},
    {"Player_Capacity", PlayerStat::Capacity},
    {"Mental_DefensivePositioning", PlayerStat::MentalDefensive},
    {"Mental_OffensivePositioning", PlayerStat::MentalOffensive},
    {"Mental_Workrate", PlayerStat::MentalWorkrate},
    {"Mental_Resilience", PlayerStat::MentalResilience},
    {"Mental_Determination", PlayerStat::MentalDetermination},
    {"Mental_Adaptability", PlayerStat::MentalAdaptability},
    {"Physical_Invaliding", PlayerStat::PhyInvaliding},
    {"Mental_Stability", PlayerStat::MentalStability},
    {"Mental_Excitement", PlayerStat::MentalExcitement},
    {"Mental_Disposition", PlayerStat::MentalDisposition},
    {"Special_ShotAngle", PlayerStat::SpecialShotAngle},
    {"Special_ShotHeight", PlayerStat::SpecialShotHeight},
    {"Special_TouchBallPower", PlayerStat::SpecialTouchballPower},
    {"Special_Curve", PlayerStat::SpecialCurve},
    {"Special_RageExpend", PlayerStat::SpecialRageExpend},
    {"Special_PassHeight", PlayerStat::SpecialPassHeight},
    {"Special_RageChange", PlayerStat::SpecialRageChange},
    {"Special_DribbleBias", PlayerStat::SpecialDribbleBias},
    {"Special_ShotBias", PlayerStat::SpecialShotBias},
    {"Special_AtkBias", PlayerStat::SpecialAtkBias},
    {"Special_CrossingTargetBias", PlayerStat::SpecialCrossingTargetBias},
    {"Special_ShortPassTargetBias", PlayerStat::SpecialShortPassTargetBias},
    {"Special_ThroughPassTargetBias", PlayerStat::SpecialThroughPassTargetBias},
    {"Special_HighPassTargetBias", PlayerStat::SpecialHighPassTargetBias},
};

// The whole name has to match, so "Pass" and "PassMulti" can't be confused although one begins
// with the other.
constexpr Named<StatKind> kGreenStats[] = {
    {"Pass", StatKind::Pass},
    {"Shot", StatKind::Shot},
    {"Body", StatKind::Body},
    {"Defence", StatKind::Defence},
    {"Dribble", StatKind::Dribble},
    {"Save", StatKind::Save},
    {"Assault", StatKind::Assault},
    {"Catch", StatKind::Catch},
    {"Capacity", StatKind::Capacity},
    {"PassMulti", StatKind::PassMulti},
    {"ShotMulti", StatKind::ShotMulti},
    {"BodyMulti", StatKind::BodyMulti},
    {"DefenceMulti", StatKind::DefenceMulti},
    {"DribbleMulti", StatKind::DribbleMulti},
    {"SaveMulti", StatKind::SaveMulti},
    {"AssaultMulti", StatKind::AssaultMulti},
    {"CatchMulti", StatKind::CatchMulti},
    {"CapacityMulti", StatKind::CapacityMulti},
    {"AllMulti", StatKind::AllMulti},
    {"CapacityAtk", StatKind::CapacityAtk},
    {"CapacityDef", StatKind::CapacityDef},
    {"AtkEXValue", StatKind::AtkEXValue},
    {"DefEXValue", StatKind::DefEXValue},
    {"HealMulti", StatKind::HealMulti},
    {"HealEXValue", StatKind::HealEXValue},
    {"AllValue", StatKind::AllValue},
    {"GoalKeeperAllValue", StatKind::GoalKeeperAllValue},
    {"GoalKeeperAllMulti", StatKind::GoalKeeperAllMulti},
    {"PlayerAllValue", StatKind::PlayerAllValue},
    {"PlayerAllMulti", StatKind::PlayerAllMulti},
};

} // namespace

// The order of the steps matters: the stamina factor and the ends of the periods use the lengths
// stored first, and the forced end uses the clock speed.
void GameDefines::CalculateMatchTime(const MatchTimes& times)
{
    kMatchTotalTimeSec = times.total;
    kMatchTimeSec = times.normal;
    kExtraTimeSec = times.total - times.normal;
    for (size_t i = 0; i < times.delayingTrigger.size(); ++i) {
        DelayingTriggerSec[i] = times.delayingTrigger[i];
        DelayingTriggerms[i] = times.delayingTrigger[i] * 1000;
    }

    // In longer matches stamina lasts longer, but not in full proportion to the length.
    FatigueTimeBias = SFix(kMatchTotalTimeSec) * SFix::FromRatio(1, 100);
    // The power is taken relative to a match of 400 s: that length gives (4 / 4)^0.6 * 4 = 4,
    // while 800 s gives 2^0.6 * 4, about 6.06 instead of 8. Stamina costs are divided by this
    // number.
    FatigueTimeBias = SFix::Pow(FatigueTimeBias * SFix::kOneFourth, SFix::kDotSix) * 4;

    // Half of a second is 500 ms. With 225 s of normal and 75 s of extra time, the periods end at
    // 112500, 225000, 262500 and 300000 ms.
    kFirstHalfTime = uint64_t(500) * kMatchTimeSec;
    kSecondHalfTime = 2 * kFirstHalfTime;
    kFirstExtraTime = kSecondHalfTime + uint64_t(500) * kExtraTimeSec;
    kSecondExtraTime = kSecondHalfTime + uint64_t(1000) * kExtraTimeSec;
    constexpr int32_t kShownSeconds = 90 * 60;
    // Without normal time the speed is 0, which GetMatchTimeByShowTime() checks before it divides.
    kMatchTimeSpeed = kMatchTimeSec == 0 ? 0 : kShownSeconds / kMatchTimeSec;
    // At a speed of 24, an end minute of 80 gives 80 * 60000 / 24 = 200000 ms.
    kForceEndTime = times.endMinute > 0 ? GetMatchTimeByShowTime(times.endMinute) : 0;
}

// Takes full lengths in 0.1 mm and stores each in both units, so that fixed-point and integer code
// agree: a width of 1060000 gives pitchHalfW = 53 and pitchHalfWL = 530000. Change both members of
// a pair together.
void GameDefines::SetPitchSize(const PitchSize& size)
{
    pitchHalfW = FixMath::Unscaled(size.width) / 2;
    pitchHalfH = FixMath::Unscaled(size.height) / 2;
    pitchHalfWL = size.width / 2;
    pitchHalfHL = size.height / 2;
    CriticalWidthL = size.criticalWidth;

    boxWidth = FixMath::Unscaled(size.penaltyAreaWidth);
    boxHalfH = FixMath::Unscaled(size.penaltyAreaHeight) / 2;
    boxWidthL = size.penaltyAreaWidth;
    boxHalfHL = size.penaltyAreaHeight / 2;
    penaltyMark = size.penaltyPoint;
    // Both positions lie at the goal with positive x and depend on the half width set above. A
    // half width of 530000 and a distance of 110000 put the mark at x = 420000.
    penaltyMarkPos = {pitchHalfWL - penaltyMark, 0, 0};
    goalLineCenterPos = {pitchHalfWL, 0, 0};

    goalDepth = FixMath::Unscaled(size.goalDepth);
    goalHeight = FixMath::Unscaled(size.goalHeight);
    goalHalfWidth = FixMath::Unscaled(size.goalWidth) / 2;
    goalDepthL = size.goalDepth;
    goalHeightL = size.goalHeight;
    goalHalfWidthL = size.goalWidth / 2;

    // The areas are scaled in whole metres, so the integer division drops any fraction.
    PitchAreaMgr::Rescale(size.width / 10000, size.height / 10000);
}

// The configuration holds whole numbers: tenths for the recovery and percentages for the rest. A
// FatigueRecovery of 25 becomes 2.5, and a FatigueSprintBias of 50 becomes 0.5, which doubles the
// cost of running because it is a divisor.
void GameDefines::InitFatigueFactor(const Config::Variables& variables)
{
    FatigueRecovery = SFix::FromRatio(variables.FatigueRecovery, 10);
    FatigueSkillDamBias = SFix::FromRatio(variables.FatigueSkillDamBias, 100);
    FatigueSkillRecBias = SFix::FromRatio(variables.FatigueSkillRecBias, 100);
    FatigueSprintBias = SFix::FromRatio(variables.FatigueSprintBias, 100);
    FatigueHasPossessionBias = SFix::FromRatio(variables.FatigueHasPossessionBias, 100);
}

void GameDefines::InitGameSetting()
{
    playerSkillActive = false;
    DefaultControls = 2;
}

// Returns 0 if the clock has no speed. The minute must not be negative, since the result is
// unsigned and would become huge.
uint64_t GameDefines::GetMatchTimeByShowTime(int32_t minutes)
{
    return kMatchTimeSpeed == 0 ? 0 : int64_t{minutes} * 60000 / kMatchTimeSpeed;
}

// Reverses the index used by FindRole(): "CB" is at index 1 and gives role 2.
PlayerRole GameDefines::GetRoleFromString(std::string_view name)
{
    const auto* found = std::ranges::find(kRoles, name, &RoleInfo::name);
    return found == std::end(kRoles) ? PlayerRole::CM : static_cast<PlayerRole>(found - kRoles + 1);
}

std::string_view GameDefines::GetRoleNameFromRole(PlayerRole role)
{
    const RoleInfo* info = FindRole(role);
    return info ? info->name : "CF";
}

std::string_view GameDefines::GetRoleName(PlayerRole role)
{
    const RoleInfo* info = FindRole(role);
    return info ? info->name : "undefined";
}

SVector3 GameDefines::GetDefaultRolePosition(PlayerRole role)
{
    const RoleInfo* info = FindRole(role);
    return info ? info->position : SVector3();
}

// MentalVision has no row in the table, so this result means that the name wasn't found.
PlayerStat GameDefines::GetStatFromString(std::string_view name)
{
    return FindNamed(kStats, name, PlayerStat::MentalVision);
}

// Here the fallback is also the value for the name "Pass", so a misspelt name silently counts as
// Pass.
StatKind GameDefines::GetGreenStatFromString(std::string_view name)
{
    return FindNamed(kGreenStats, name, StatKind::Pass);
}

// Adds one for each left-out value that the position has passed: 32 stays 32, 33 becomes 34, 47
// becomes 48 and 48 becomes 50. The values 33 and 49 are therefore never returned.
PlayerStat GameDefines::GetPlayerStat(int32_t position)
{
    return static_cast<PlayerStat>(position + (position >= 33) + (position > 47));
}

PlayerAction GameDefines::StringToFunctionType(AnimationTag type)
{
    switch (type) {
    case AnimationTag::trap: return PlayerAction::Trap;
    case AnimationTag::deflect: return PlayerAction::Deflect;
    case AnimationTag::interfere: return PlayerAction::Interfere;
    case AnimationTag::trip: return PlayerAction::Trip;
    case AnimationTag::shortpass: return PlayerAction::ShortPass;
    // This tag gives a through pass; high passes have the separate tag highpass.
    case AnimationTag::longpass: return PlayerAction::ThroughPass;
    case AnimationTag::shot: return PlayerAction::Shot;
    case AnimationTag::sliding: return PlayerAction::Sliding;
    case AnimationTag::movement: return PlayerAction::Movement;
    case AnimationTag::special: return PlayerAction::Special;
    case AnimationTag::ballcontrol: return PlayerAction::BallControl;
    case AnimationTag::highpass: return PlayerAction::HighPass;
    case AnimationTag::catchs: return PlayerAction::Catch;
    case AnimationTag::dash: return PlayerAction::Dash;
    case AnimationTag::charge: return PlayerAction::Charge;
    case AnimationTag::fakeshot: return PlayerAction::FakeShot;
    default: return PlayerAction::None;
    }
}

} // namespace drevan
