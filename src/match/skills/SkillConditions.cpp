// The conditions that events of abilities can have, one row for each.

#include "animation/HumanoidAnimation.h"
#include "data/BitMask.h"
#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "match/skills/SkillContext.h"
#include "match/skills/SkillUtil.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

using enum SkillCondition;
using SkillUtil::At, SkillUtil::From;
using Context = ConditionContext;

bool Always(const Context&) { return true; }
bool Never(const Context&) { return false; }
/// Runs a test of the ability's player. False if there is none.
template <bool (*test)(const Context&, const MatchPlayer& owner)>
bool Owned(const Context& c)
{
    return c.owner && test(c, *c.owner);
}

/// Returns whether at least `wanted` players were found. If 0 are wanted, there must be none.
bool IsEnough(size_t found, int32_t wanted) { return wanted == 0 ? found == 0 : static_cast<int64_t>(found) >= wanted; }

// The ability and the time

/// Returns whether the player's stamina is within the limits of the ability.
bool IsRageEnoughFor(const Context& c, const MatchPlayer& owner)
{
    const auto& [least, leastShare, mostShare] = c.Profile().rageRequire;
    const SFix percent = owner.StaminaPercent(), most = owner.MaxStamina();
    return !SkillUtil::IsWeak(owner) && percent >= least && percent >= most * leastShare && percent <= most * mostShare;
}

int64_t SinceActivation(const Context& c) { return static_cast<int64_t>(c.Now() - c.state.activationTime); }

bool IsInTime(const Context& c)
{
    const SkillEventRun& run = c.run;
    const bool isPaced = run.LastFireTime == 0 || static_cast<int64_t>(c.Now() - run.LastFireTime) >= c.Value(0);
    return isPaced && static_cast<int64_t>(run.LastFireTime - run.FirstFireTime) < c.event.KeepTime;
}

bool HasPlayed(const Context& c)
{
    constexpr int32_t kShownSeconds = 5400;
    return static_cast<int64_t>(c.Now()) >=
           c.Value(0) * static_cast<int64_t>(GameDefines::kSecondHalfTime) / kShownSeconds;
}

bool IsNotSilent(const Context&, const MatchPlayer& owner)
{
    return owner.GetPlayerData().GetStat(PlayerStat::Silent, false) <= 0;
}

bool IsLucky(const Context& c)
{
    SFix chance = SFix::FromRatio(c.Value(0), 100);
    if (const int32_t property = c.Value(1)) {
        if (!c.owner) return false;
        const int32_t excess = SFix::ToInt(c.owner->GetPropertyValue(property, false) * 100 - 90); // over 90
        chance += SFix::Atan(SFix::FromRatio(excess, 50)) * c.Value(2) / 100;
    }
    const SFix luck = SFix::Random(0, 1);
    return luck <= chance;
}

// The ball and the score

bool IsInDistance(const Context& c, const MatchPlayer& owner)
{
    const MatchPlayer* holder = c.match.BallOwner();
    if (!holder || holder == &owner) return false;
    const bool isNear = SkillUtil::IsWithinDistance(owner, *holder, c.Value(1));
    return c.Value(0) == 1 ? isNear : c.Value(0) == 2 && !isNear;
}

bool CheckBallOwner(const Context& c, const MatchPlayer& owner)
{
    constexpr int64_t kNear = 20000;
    const bool hasBall = c.match.BallOwner() == &owner;
    const bool fits = c.Value(0) == 1 ? hasBall : c.Value(0) == 2 && !hasBall;
    return fits && IntVector3::Distance(owner.Position(), c.match.ball.CurrentPos()) <= kNear;
}

bool IsAtBallDistance(const Context& c, const MatchPlayer& owner)
{
    const int64_t distance = IntVector3::Distance(owner.Position(), c.match.ball.CurrentPos().Flat());
    const int64_t limit = int64_t{c.Value(1)} * 10000;
    return c.Value(0) == 1 ? distance <= limit : c.Value(0) != 2 || distance >= limit;
}

bool IsBallFast(const Context& c)
{
    const int32_t metresPerSecond = c.match.skillConstants.table->Variables.FatigueDamageMinSpeed;
    return c.match.ball.GetMovementL().Length() >= int64_t{metresPerSecond} * 10000;
}

bool CheckMomentum(const Context& c)
{
    const int32_t mode = c.Value(0);
    if (c.Values().size() != 2) return mode == 1 || mode == 2;
    const SFix momentum = c.team.Momentum() * 10000;
    return mode == 1 ? momentum >= c.Value(1) : mode == 2 && momentum <= c.Value(1);
}

bool IsScore(const Context& c)
{
    const int32_t lead =
        c.match.data.GetGoalCount(c.team.TeamIndex()) - c.match.data.GetGoalCount(c.team.Opponent().TeamIndex());
    switch (c.Value(0)) {
    case 0: return lead == 0;
    case 1: return lead > 0;
    case 2: return lead < 0;
    default: return true;
    }
}

bool IsGoalOf(const Context& c)
{
    const int32_t scorer = c.match.ScoringTeamIndex(), own = c.team.TeamIndex();
    if (scorer == -1) return false;
    return c.Value(0) == 1 ? scorer == own : c.Value(0) != 2 || scorer != own;
}

bool HasScored(const Context& c, const MatchPlayer& owner)
{
    const uint64_t goal = owner.GetPlayerData().LastGoalTime;
    return c.Value(0) == 0 ? goal < c.state.activationTime : c.Value(0) == 1 && c.state.activationTime < goal;
}

// Places

bool IsInAreas(const Context& c, const MatchPlayer* player)
{
    return player && c.Value(0) != 0 && IsBitSet(c.condition.AreaMasks[c.team.OwnGoalSide() == 1], player->PitchArea());
}

bool IsPartnerInAreas(const Context& c, const MatchPlayer& owner) { return IsInAreas(c, c.team.BallPartner(&owner)); }

bool IsInHalf(const Context& c, const MatchPlayer& owner)
{
    const int64_t x = owner.Position().x * c.team.OwnGoalSide();
    return c.Value(0) == 1 ? x < 0 : c.Value(0) == 2 && x > 0;
}

bool ArePlayersInFront(const Context& c, const MatchPlayer& owner)
{
    PlayerList found;
    SkillUtil::CollectTargetsByRule(owner, found, c.Value(2), c.Values());
    return IsEnough(found.size(), c.Value(3));
}

bool ArePlayersInFrontOrBehind(const Context& c, const MatchPlayer& owner)
{
    PlayerList found;
    SkillUtil::CollectAreaTargets(owner, found, c.Value(3), c.Values());
    return IsEnough(found.size(), c.Value(4));
}

bool ArePlayersInHalf(const Context& c, const MatchPlayer& owner)
{
    PlayerList found;
    SkillUtil::GetPlayerInArea(owner, found, c.Value(0), static_cast<SkillTargetSide>(c.Value(1)));
    return IsEnough(found.size(), c.Value(2));
}

bool ArePlayersInRectangle(const Context& c, const MatchPlayer& owner)
{
    constexpr int32_t kInRectangle = 12;
    IntVector3 start, end;
    if (!SkillUtil::GetRectPointsByAreaParam(owner, c.Values(), start, end)) return false;
    PlayerList found;
    SkillUtil::FindTargets(owner, found, static_cast<SkillTargetSide>(c.Value(4)), kInRectangle,
                           SkillUtil::Parameters(c.Values()).first(4));
    return IsEnough(found.size(), c.Value(5));
}

/// Tests whether the player faces inward or outward, and how far he stands from the long axis of the pitch, as an angle
/// at its centre.
bool IsMoveDirection(const Context& c, const MatchPlayer& owner)
{
    const IntVector3 place = owner.Position();
    const int64_t outward = place.y * owner.FacingDirection().y;
    if ((c.Value(1) == 1 && outward > 0) || (c.Value(1) == 2 && outward < 0)) return false;
    const IntVector3 axis = place.x >= 1 ? IntVector3::AxisX : IntVector3::NegAxisX;
    SFix angle = SFix::Abs(IntVector3::SignedAngleXY(place, axis) * 180 / SFix::kPi);
    if (angle > 180) angle -= 180;
    return angle > c.Value(2) && angle < c.Value(3);
}

// Players

/// Returns whether the player fits one of the pairs. The first number says who he has to be (1 the ability's owner, 2 a
/// team-mate, 3 an opponent), the second in which role.
bool IsInRole(const Context& c, SkillUtil::Parameters pairs, const MatchPlayer* player)
{
    constexpr int32_t kAnybody = 3, kKeeper = 9;
    if (!player) return false;
    const bool isOwnSide = &player->GetTeam() == &c.team;
    for (; pairs.size() >= 2; pairs = pairs.subspan(2)) {
        const int32_t role = pairs[1];
        const bool isOther = role == 1 || role == 11;
        if (pairs[0] == 1 && player == c.owner) return true;
        if (pairs[0] == 2 && isOwnSide && (role == kAnybody || (isOther && player != c.owner))) return true;
        if (pairs[0] != 3 || isOwnSide) continue;
        if (role == kAnybody || (role == 1 && c.match.BallOwner() == player)) return true;
        if (role == kKeeper && player->IsGoalkeeper()) return true;
    }
    return false;
}

bool HasBuffInRole(const Context& c)
{
    const MatchPlayer* player = c.Player();
    return player && player->Effects().HasBuff(c.Value(0)) && IsInRole(c, From(c.Values(), 1), player);
}

bool IsBehavior(const Context& c, int32_t code)
{
    using enum PlayerAction;
    const PlayerAction action = c.cause.action;
    const MatchPlayer* player = c.Player();
    const auto plays = [&](ClipWord word) {
        return player && player->Humanoid().CurrentAnimation().properties.Has(word);
    };
    const bool hasBall = player && c.match.BallOwner() == player;
    switch (code) {
    case 0: return true;
    case 1: return action == ShortPass;
    case 2: return action == HighPass;
    case 3: return action == CrossPass;
    case 4: return action != Shot && plays(ClipWord::head);
    case 5: return action == ThroughPass;
    case 7: return action == Shot && player && !plays(ClipWord::head);
    case 8: return action == Shot && plays(ClipWord::head);
    case 11: return hasBall && (action == Movement || action == BallControl);
    case 12: return hasBall && plays(ClipWord::sprint);
    case 13: return player && !hasBall && action == Movement;
    case 14: return !hasBall && plays(ClipWord::sprint);
    case 15: return plays(ClipWord::sprint);
    case 17: return action == Sliding;
    case 19: return action == Deflect;
    case 28: return action == SkillActive;
    default: return false;
    }
}

bool IsAnyBehavior(const Context& c)
{
    constexpr int32_t kPressure = 16; // can't be tested, and ends the list
    for (const int32_t code : c.Values()) {
        if (code == kPressure) return false;
        if (IsBehavior(c, code)) return true;
    }
    return false;
}

bool CheckController(const Context& c)
{
    const MatchPlayer* player = c.ability.ConditionPlayer();
    if (!player) return false;
    const bool hasUser = c.team.IsUserControlled(player->GetPlayerIndex());
    // While play is stopped, users control nobody, but the players of their teams don't count as the computer's.
    const bool isControlledByComputer = !hasUser && (c.match.IsBallInPlay() || !c.team.HasUserControl());
    return c.Value(0) == 0 ? hasUser : c.Value(0) != 1 || isControlledByComputer;
}

bool PlaysHisRole(const Context& c, const MatchPlayer& owner)
{
    const PlayerData& data = owner.GetPlayerData();
    const auto& roles = c.Values();
    return data.AdaptValue != c.match.skillConstants.table->Variables.unadaptRole_devalue &&
           (roles.empty() || std::ranges::find(roles, data.Currole) != roles.end());
}

bool Compares(int32_t mode, SFix value, SFix limit)
{
    return mode == 0 ? value == limit : mode == 1 ? value > limit : value < limit;
}

bool CheckStamina(const Context& c)
{
    const MatchPlayer* player = c.Value(0) != 0 ? c.Other() : c.owner;
    return player && Compares(c.Value(1), player->Stamina() / player->MaxStamina(), SFix::FromRatio(c.Value(2), 100));
}

// Tactic routines and other abilities

bool IsRoutineType(const Context& c)
{
    const RoutineActivation* routine = c.cause.routine;
    if (!routine) return false;
    const bool isOwn = routine->team == c.team.TeamIndex();
    const int32_t side = c.Value(0), pool = c.Value(1), group = c.Value(2);
    return (side == 0 ? isOwn : side != 1 || !isOwn) && (pool == 0 || pool == routine->poolGroup / 100) &&
           (group == 0 || group == routine->poolGroup % 100);
}

bool IsRoutinePlayer(const Context& c, const MatchPlayer& owner)
{
    const RoutineActivation* routine = c.cause.routine;
    if (!routine || routine->participants.empty()) return false;
    const auto end = routine->participants.end() - (c.Value(0) == 0); // without the player who completes it
    return std::find(routine->participants.begin(), end, owner.GetPlayerIndex()) != end;
}

bool IsRoutineFinisher(const Context& c, const MatchPlayer& owner)
{
    const RoutineActivation* routine = c.cause.routine;
    return routine && !routine->participants.empty() && routine->participants.back() == owner.GetPlayerIndex();
}

bool IsRoutineKind(const Context& c)
{
    return c.cause.routine && static_cast<int32_t>(c.cause.routine->kind) == c.Value(0);
}

bool HasRoutine(const Context& c)
{
    const auto fits = [&](const TacticRoutineSlot& slot) {
        const std::vector<int32_t>& steps = slot.routine->Step;
        const auto isAnyOr = [&](size_t i, int32_t value) { return c.Value(i) == 0 || c.Value(i) == value; };
        return steps.size() > 1 && isAnyOr(0, slot.poolGroup / 100) && isAnyOr(1, slot.poolGroup % 100) &&
               isAnyOr(2, steps[0]) && isAnyOr(3, steps[1]);
    };
    return std::ranges::any_of(c.team.Routines().Slots(), fits);
}

/// Returns whether the player's abilities have changed anybody's stamina by the given amount, or whether abilities have
/// changed his own.
bool IsRageChange(const Context& c, const MatchPlayer& owner)
{
    const int32_t who = c.Value(0);
    const bool isByOwner = c.Other() == &owner;
    if ((who == 0 && !isByOwner) || (who == 1 && isByOwner)) return false;
    return std::ranges::any_of(c.cause.changes, [&](const RageChange& change) {
        if (who != 0 && change.target != owner.GetPlayerIndex()) return false;
        const MatchPlayer* target = c.match.PlayerByIndex(change.target);
        const SFix size = c.Value(1) != 0 ? -change.change : change.change;
        return target && size > 0 &&
               Compares(c.Value(2), size / target->GetPlayerData().FatigueFactorInvMaxEx,
                        SFix::FromRatio(c.Value(3), 100));
    });
}

/// Returns whether the player is an opponent whose active skill has one of these restrainIds.
bool IsRestrained(const Context& c, const MatchPlayer* player, SkillUtil::Parameters ids)
{
    if (!player || &player->GetTeam() == &c.team || player->Skills().empty()) return false;
    const PlayerSkill& skill = player->Skills().front();
    return skill.IsActiveTimeRunning() && std::ranges::find(ids, skill.Profile().restrainId) != ids.end();
}

bool IsRestrainedNear(const Context& c, const MatchPlayer& owner)
{
    return std::ranges::any_of(c.team.Opponent().CollectActivePlayers(), [&](const MatchPlayer* opponent) {
        return SkillUtil::IsWithinDistance(owner, *opponent, c.Value(0)) &&
               IsRestrained(c, opponent, From(c.Values(), 1));
    });
}

bool HasSkillEnded(const Context& c)
{
    return c.cause.trigger == SkillTrigger::SkillEnd && (c.Value(2) == 0 || c.Value(2) == c.cause.skill) &&
           IsInRole(c, c.Values(), c.Other());
}

/// How many values a condition takes.
struct Count {
    size_t least, most;
};
constexpr Count kAny = {0, SIZE_MAX};
constexpr Count Exactly(size_t n) { return {n, n}; }
constexpr Count AtLeast(size_t n) { return {n, SIZE_MAX}; }

struct Row {
    SkillCondition kind;
    Count count;
    bool (*holds)(const Context&);
};

// The comment of each row says what its values mean, in order.
constexpr Row kRows[] = {
    {None, kAny, Always},
    {IsRageEnough, Exactly(2), Owned<IsRageEnoughFor>}, // both unused: the RageRequire of the ability counts
    {IsReady, kAny, [](const Context& c) { return c.ability.BecomeReady(); }},
    {InArea, AtLeast(1), [](const Context& c) { return IsInAreas(c, c.Player()); }}, // numbers of pitch areas
    {ButtonActive, kAny, Always},
    {IsActive, kAny, [](const Context& c) { return c.ability.IsActiveTimeRunning(); }},
    {AtkDefState, AtLeast(1), CheckMomentum},                // 1 at least, 2 at most; the team's momentum in 1/10000
    {OwnBehavior, AtLeast(1), IsAnyBehavior},                // what the player does, by the codes in IsBehavior
    {OtherBehavior, AtLeast(1), IsAnyBehavior},              // what somebody else does, by the codes in IsBehavior
    {InDistance, Exactly(2), Owned<IsInDistance>},           // 1 within, 2 beyond; metres to the player with the ball
    {IsBallOwner, AtLeast(1), Owned<CheckBallOwner>},        // 1 has the ball, 2 doesn't; near the ball in both cases
    {PitchArea, AtLeast(1), Owned<IsInHalf>},                // 1 the opponents' half, 2 his own
    {PassTargetIsArea, AtLeast(1), Owned<IsPartnerInAreas>}, // numbers of pitch areas
    // ms since the activation
    {BeforeActiveTime, AtLeast(1), [](const Context& c) { return SinceActivation(c) <= c.Value(0); }},
    // ms since the activation
    {AfterActiveTime, AtLeast(1), [](const Context& c) { return SinceActivation(c) >= c.Value(0); }},
    // how often the event may fire
    {EventDoCount, AtLeast(1), [](const Context& c) { return c.run.FireCount < c.event.DoCountLimit; }},
    // pairs as in IsInRole
    {TouchBallRole, AtLeast(2), [](const Context& c) { return IsInRole(c, c.Values(), c.Player()); }},
    // number of the special move
    {AnimModifyID, AtLeast(1),
     [](const Context& c) { return SkillUtil::AnimationCommandBit(c.Value(0)) == c.cause.move; }},
    {PlayerInFront, Exactly(4), Owned<ArePlayersInFront>}, // metres, degrees, mode (CollectTargetsByRule), how many
    {MoveDirection, Exactly(4), Owned<IsMoveDirection>},   // unused; 1 inward, 2 outward; degrees from, to
    {ActiveStartTiming, Exactly(4), IsInTime},             // ms between two firings; then the duration (GetKeepTime)
    {IsGoal, AtLeast(1), Owned<HasScored>},                // 0 no goal of the player since the activation, 1 a goal
    {PlayerInArea, Exactly(3), Owned<ArePlayersInHalf>},   // half and side (GetPlayerInArea), how many
    {TriggerProbability, Exactly(3), IsLucky},             // percent; attribute and its weight, or 0
    {HeaderPosition, kAny, Always},
    {SilentCheck, kAny, Always},
    // four numbers of the rectangle (GetRectPointsByAreaParam), side, how many
    {PlayerInRectangle, Exactly(6), Owned<ArePlayersInRectangle>},
    {PlayerInBuff, Exactly(3), HasBuffInRole}, // buff, then a pair as in IsInRole
    {SpeciaScene, kAny, Always},
    // the count that the action EventFrameCount has set
    {EventFrameCount, Exactly(1), [](const Context& c) { return c.state.eventFrameCount == c.Value(0); }},
    {Controler, Exactly(1), CheckController}, // 0 controlled by a user, 1 by the computer
    {StartStrategy, Exactly(3), Never},
    {StrategyLevel, Exactly(4), Never},
    {GoalTeam, Exactly(1), IsGoalOf},                    // 1 the team has scored, 2 the opponents
    {PlayerPosition, kAny, Owned<PlaysHisRole>},         // roles that the player may have, or none for any role
    {BallDistance, Exactly(2), Owned<IsAtBallDistance>}, // 1 within, 2 beyond; metres
    {BallSpeed, kAny, IsBallFast},
    {MatchTime, AtLeast(1), HasPlayed}, // seconds that have been played, on the clock that users see
    // MatchPhase
    {HalfTime, AtLeast(1), [](const Context& c) { return static_cast<int32_t>(c.match.Period()) == c.Value(0); }},
    {IsBuff, AtLeast(1), [](const Context& c) { return c.owner && c.owner->Effects().HasBuff(c.Value(0)); }}, // buff
    // 1 behind the player; then as for PlayerInFront
    {GetPlayerInFrontOrBehind, Exactly(5), Owned<ArePlayersInFrontOrBehind>},
    {CheckRoutineType, AtLeast(3), IsRoutineType},              // 0 own team, 1 opponents; pool, group, 0 for any
    {IsRoutineComboPlayer, AtLeast(1), Owned<IsRoutinePlayer>}, // 0 leaves out the player who completes it
    {IsRoutineFinishPlayer, kAny, Owned<IsRoutineFinisher>},
    {CheckRoutineBehavior, AtLeast(1), IsRoutineKind}, // BehaviorKind
    {CheckFatigue, AtLeast(3), CheckStamina},          // 0 the owner, 1 the other; 0 equal, 1 above, 2 below; percent
    {CheckEquipedRoutine, AtLeast(4), HasRoutine},     // pool, group, first and second step; 0 for any
    // 0 a change by the owner, 1 of the owner by others, 2 of the owner by anybody; 0 gained, 1 lost; 0 equal, 1 above,
    // 2 below; percent
    {CheckRageChange, AtLeast(4), Owned<IsRageChange>},
    {Score, Exactly(1), IsScore}, // 0 level, 1 ahead, 2 behind
    {IsTeamGoal, kAny, [](const Context& c) { return c.team.GetTeamData().LastGoalTime >= c.state.activationTime; }},
    // restrainIds of the skills that it counters
    {RestrainTouchBall, AtLeast(1),
     [](const Context& c) { return IsRestrained(c, c.match.AssistCandidate(), c.Values()); }},
    // restrainIds of the skills that it counters
    {RestrainCollision, AtLeast(1), [](const Context& c) { return IsRestrained(c, c.Other(), c.Values()); }},
    {RestrainArea, AtLeast(2), Owned<IsRestrainedNear>}, // metres, then restrainIds of the skills that it counters
    {SkillID, AtLeast(3), HasSkillEnded},                // a pair as in IsInRole; skill, 0 for any
    {Silent, kAny, Owned<IsNotSilent>},                  // true if nothing blocks the player's abilities
};

/// Returns the numbers of the areas as seen from the other end of the pitch.
std::vector<int32_t> Mirrored(std::vector<int32_t> areas)
{
    for (int32_t& area : areas)
        area = PitchAreaMgr::SeenFrom(1, area);
    return areas;
}

} // namespace

std::string SkillConditions::Prepare(SkillConditionRecord& condition)
{
    const auto row = std::ranges::find(kRows, condition.Kind, &Row::kind);
    if (row == std::end(kRows)) return "has an unknown ID";
    const std::vector<int32_t>& values = condition.Values;
    if (values.size() < row->count.least || values.size() > row->count.most)
        return "has the wrong number of values for its ID";
    if (condition.Kind == TriggerProbability && values[1] != 0 &&
        !SkillUtil::AreIds({values[1]}, &Config::Table::PropertyList))
        return "names an attribute that doesn't exist";
    condition.Holds = row->holds;
    condition.AreaMasks = {ToBitMask(values), ToBitMask(Mirrored(values))};
    return "";
}

bool SkillConditions::AllHold(const SkillContext& context)
{
    return std::ranges::all_of(context.event.Conditions, [&](const SkillConditionRecord& condition) {
        return condition.Holds && condition.Holds({context, condition});
    });
}

} // namespace drevan
