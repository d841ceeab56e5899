// The tactic routines of a team, and the actions of its players that could be part of one.

#include "match/teams/TeamTacticRoutines.h"

#include "data/BitMask.h"
#include "data/ConfigTable.h"
#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

// Relies on the order of the enumeration: everything from ShortPass to Header counts as a pass,
// including the header itself.
bool IsPass(PlayerAction action) { return action >= PlayerAction::ShortPass && action <= PlayerAction::Header; }

} // namespace

// The team's routines

TeamTacticRoutines::TeamTacticRoutines(MatchTeam& team) : team(team), match(team.GetMatch())
{
    std::ranges::copy(team.GetTeamData().perks, perks.begin());
    // Kept from before the replacement, so that GetRoutineCooldownEnd can find a group by its old
    // number as well as by its new one.
    originalPerks = perks;
    ReplacePerks();
    // Zero marks an empty place. The index is passed on instead of the group's number because the
    // cooldowns are stored by place.
    for (size_t perk = 0; perk < perks.size(); ++perk)
        if (perks[perk] != 0) AddGroup(perk);
    // Higher routine IDs come first. The strategies are created afterwards, so they follow the
    // same order.
    std::ranges::stable_sort(slots, std::greater(), [](const TacticRoutineSlot& slot) { return slot.routine->ID; });
    for (TacticRoutineSlot& slot : slots)
        for (const int32_t id : slot.routine->StrategyID)
            if (id != 0) slot.strategies.push_back(&strategies.emplace_back(team, id));
}

std::vector<int32_t> TeamTacticRoutines::TeamBuffs() const
{
    const TeamData& data = team.GetTeamData();
    // The buffs of the match constants come before those of the coach. ReplacePerks lets the first
    // replacement win, so they take precedence over the coach's.
    std::vector<int32_t> buffs = match.constants.teamBuffs[team.TeamIndex()];
    const int32_t coach = data.onlineCoach[0];
    for (const auto& [number, routine] : data.CoachTacticRoutine) {
        if (coach == 0 || !routine || !routine->IsPerfectActived) continue;
        // The key joins coach and routine number: coach 12 with routine 3 gives 120003. Coach 0
        // means that there is none.
        const auto* row = match.skillConstants.table->GetCoachTacticRoutineByID(coach * 10000 + number);
        if (row && row->PerfectBuff > 0) buffs.push_back(row->PerfectBuff);
    }
    return buffs;
}

/// Replaces groups of routines as the team buffs say. If several buffs replace the same group, the first one wins.
void TeamTacticRoutines::ReplacePerks()
{
    std::map<int32_t, int32_t> substitutes;
    for (const int32_t id : TeamBuffs()) {
        const auto* buff = match.skillConstants.table->GetTeamBuffByID(id);
        if (!buff) {
            GameLog::Error("Team buff {} doesn't exist", id);
            continue;
        }
        const auto &groups = buff->TeamTacticRoutineGroupID, &replacements = buff->ChangeTeamTacticRoutineGroupID;
        // A buff without replacements simply has no effect on routines and is skipped silently.
        // Any other difference in length is reported, since the two lists are matched by position.
        if (groups.size() != replacements.size()) {
            if (!replacements.empty())
                GameLog::Error("Team buff {} needs a replacement for each of its groups of routines", id);
            continue;
        }
        for (size_t i = 0; i < groups.size(); ++i)
            if (!substitutes.emplace(groups[i], replacements[i]).second)
                GameLog::Error("Team buff {} can't replace group {}: it has already been replaced", id, groups[i]);
    }
    // Each perk is looked up once, so replacements don't chain: with 1 replaced by 2 and 2 by 3, a
    // perk of 1 becomes 2, not 3.
    for (int32_t& perk : perks)
        if (const auto found = substitutes.find(perk); found != substitutes.end()) perk = found->second;
}

// Adds the routines of the group at one place of the perks. A missing routine is reported and
// passed over, and the rest of the group is still added.
void TeamTacticRoutines::AddGroup(size_t perk)
{
    const auto& table = *match.skillConstants.table;
    const auto* group = table.GetTeamTacticRoutineGroupByID(perks[perk]);
    if (!group) return GameLog::Error("Group {} of routines doesn't exist", perks[perk]);
    for (const int32_t id : group->RoutineID) {
        const auto* routine = table.GetTeamTacticRoutineByID(id);
        if (!routine) {
            GameLog::Error("Group {} names routine {}, which doesn't exist", group->ID, id);
            continue;
        }
        // Pool and group are packed into one number: pool 2 and group 5 give 205. Different pairs
        // stay distinct as long as group numbers are between 0 and 99.
        AddRoutine({.routine = routine,
                    .groupId = group->ID,
                    .poolGroup = group->RoutinePool * 100 + group->Group,
                    .perk = perk,
                    .cooldown = std::max(group->CD, 0)});
    }
}

void TeamTacticRoutines::AddRoutine(const TacticRoutineSlot& slot)
{
    const Config::TeamTacticRoutineDefine& routine = *slot.routine;
    const std::vector<int32_t>& steps = routine.Step;
    const auto& sets = match.skillConstants.table->PlayfieldAreaDefine;
    // The fifth condition is the set of pitch areas in which the routine can be completed.
    const auto set =
        steps.size() < 5 ? sets.end() : std::ranges::find(sets, steps[4], &Config::PlayfieldAreaDefineDefine::ID);
    // Compares the addresses of the table rows, so a routine named by two groups belongs to the
    // group that was added first.
    const bool isKnown = std::ranges::any_of(slots, [&](const auto& other) { return other.routine == &routine; });
    if (set == sets.end() || isKnown || routine.PreStep.empty()) {
        GameLog::Error("Routine {} is ignored: it is listed twice, or has no area or no steps", routine.ID);
        return;
    }
    // These are indices, so the message adds one to name the step. The entries are only reported;
    // the routine is added all the same.
    for (const size_t unused : {2, 3, 9})
        if (unused < steps.size() && steps[unused] != 0)
            GameLog::Error("Routine {}: step {} has no effect", routine.ID, unused + 1);
    slots.push_back(slot);
    // The area list is turned into a bit mask once here. The set is known to exist, because
    // routines without one have been turned away above.
    slots.back().areas = ToBitMask(set->Area);
}

// Returns 0 for group 0 and for a group that the team doesn't have. If several places match, the
// first one counts.
uint64_t TeamTacticRoutines::GetRoutineCooldownEnd(int32_t group) const
{
    for (size_t i = 0; i < perks.size(); ++i)
        if (group != 0 && (perks[i] == group || originalPerks[i] == group)) return state.cooldownEnds[i];
    return 0;
}

// Actions of the players

namespace {

// Takes the areas and the role as they are at this moment. Without a receiver, the receiver's
// fields keep their defaults.
RoutineBehaviorRecord RecordOf(const MatchPlayer& player, PlayerAction action, BehaviorKind kind,
                               const MatchPlayer* receiver)
{
    RoutineBehaviorRecord record = {
        .player = player.GetPlayerIndex(), .area = player.PitchArea(), .action = action, .kind = kind};
    if (!receiver) return record;
    record.receiver = receiver->GetPlayerIndex();
    record.receiverArea = receiver->PitchArea();
    record.receiverRole = receiver->GetFormationEntry().roleId;
    return record;
}

} // namespace

void TeamTacticRoutines::AddToHistory(const RoutineBehaviorRecord& record)
{
    // The history holds one record per player, ordered by his latest action. His old record goes
    // first, because that may free the place which would otherwise cost another player the oldest
    // record.
    erase_if(state.history, [&](const auto& earlier) { return earlier.player == record.player; });
    if (state.history.IsFull()) state.history.erase(state.history.begin());
    state.history.push_back(record);
    state.historyChangedAt = match.PlayingTime();
}

// Notes the action in the key, which describes a single player, and leaves the history alone. A
// new player replaces the whole record and counts as a change; a repeat by the same player leaves
// historyChangedAt as it is.
void TeamTacticRoutines::SetKey(const MatchPlayer& player, PlayerAction action, BehaviorKind kind,
                                const MatchPlayer* receiver)
{
    state.pendingKind = kind;
    if (state.key.player == player.GetPlayerIndex()) { // the same player acts again, so the rest of the record stays
        state.key.area = player.PitchArea();
        state.key.kind = kind;
        state.key.action = action;
        return;
    }
    state.key = RecordOf(player, action, kind, receiver);
    state.historyChangedAt = match.PlayingTime();
}

void TeamTacticRoutines::SetKeyAndRemember(const MatchPlayer& player, PlayerAction action, BehaviorKind kind,
                                           const MatchPlayer* receiver)
{
    SetKey(player, action, kind, receiver);
    AddToHistory(RecordOf(player, action, kind, receiver));
}

// Fills the history during attacks, while RecordBallAction sets only the key then.
void TeamTacticRoutines::RecordPass(MatchPlayer& passer, PlayerAction action, MatchPlayer* receiver)
{
    if (slots.empty() || !IsPass(action) || !state.isAttacking) return;
    const auto isInOwnHalf = [&](const MatchPlayer& player) { return player.Position().x * team.OwnGoalSide() >= 0; };
    // A pass that stays in the team's own half is not remembered, but one that leaves it is. The
    // halfway line belongs to the own half here, and a pass without a receiver is judged by the
    // passer alone.
    if (isInOwnHalf(passer) && (!receiver || isInOwnHalf(*receiver))) return;
    AddToHistory(RecordOf(passer, action, BehaviorKind::Pass, receiver));
}

void TeamTacticRoutines::RecordDeflect(MatchPlayer& keeper)
{
    if (!state.isAttacking) SetKey(keeper, PlayerAction::Deflect, BehaviorKind::Deflect, nullptr);
}

// Goes into the history whether the team attacks or defends, and doesn't touch the key.
void TeamTacticRoutines::RecordSkillBehaviour(MatchPlayer& player, const AbilityProfile& skill, SFix value)
{
    if (slots.empty()) return;
    RoutineBehaviorRecord record = RecordOf(player, skill.actionKind, skill.behaviorKind, nullptr);
    record.skillId = skill.id;
    record.value = value;
    AddToHistory(record);
}

// While attacking, only the active player's passes, shots and ball control count, and they only
// set the key. While defending, tackles and interceptions by any player of the team go into both
// the key and the history.
void TeamTacticRoutines::RecordBallAction(MatchPlayer& player, PlayerAction action, MatchPlayer* target)
{
    using enum PlayerAction;
    if (slots.empty() || !match.IsOpenPlay()) return;
    const bool isActive = &team.ActivePlayer() == &player;
    if (state.isAttacking) {
        if (!isActive) return;
        if (IsPass(action)) SetKey(player, action, BehaviorKind::Pass, target);
        if (action == Shot || action == ChipShot) SetKey(player, action, BehaviorKind::Shot, target);
        if (action == BallControl) SetKey(player, action, BehaviorKind::Dribble, target);
        return;
    }
    // Several of the tests below can apply to one action. Each call replaces the player's earlier
    // record, so the last one decides: an active player who traps the ball near its holder is
    // noted first for a tackle, then for an interception, which stays.
    const auto remember = [&](BehaviorKind kind) { SetKeyAndRemember(player, action, kind, target); };
    if (isActive && IsNearBallOwner(player)) remember(BehaviorKind::Tackle);
    if (action == Interfere || action == Sliding || action == Charge) remember(BehaviorKind::Tackle);
    if (action == Trap || action == Header) remember(BehaviorKind::Intercept);
    if (isActive && HasCutOffPass(player)) remember(BehaviorKind::Intercept);
}

/// Returns whether somebody else has the ball close to the player.
bool TeamTacticRoutines::IsNearBallOwner(const MatchPlayer& player) const
{
    constexpr int64_t kNear = 50000;
    const MatchPlayer* holder = match.BallOwner();
    return holder && holder != &player && IntVector3::Distance(holder->Position(), player.Position()) < kNear;
}

// Holds when the last touch was a pass and the ball is now less than 3 m from the player.
bool TeamTacticRoutines::HasCutOffPass(const MatchPlayer& player) const
{
    constexpr int64_t kNear = 30000;
    const MatchPlayer* toucher = match.LastToucher();
    return toucher && IsPass(toucher->LastTouchAction()) &&
           IntVector3::Distance(match.ball.CurrentPos(), player.Position()) < kNear;
}

// Unlike ResetState, this keeps the buffs and the strategies, and it records the clearing as a
// change at the current time.
void TeamTacticRoutines::ClearHistory()
{
    state.history.clear();
    state.key = {};
    state.historyChangedAt = match.PlayingTime();
}

bool TeamTacticRoutines::IsInHistory(PlayerIndex player) const
{
    return std::ranges::find(state.history, player, &RoutineBehaviorRecord::player) != state.history.end();
}

// Buffs and resets

void TeamTacticRoutines::ApplyRoutineBuff(int32_t id, int32_t ms)
{
    const auto* row = match.skillConstants.table->GetTeamTacticRoutineBuffByID(id);
    if (!row) return;
    auto buff = std::ranges::find(state.buffs, id, &RoutineBuffRecord::buffId);
    if (buff == state.buffs.end()) {
        // A new buff is dropped when the list is full; one that is already in the list can still
        // be renewed.
        if (state.buffs.IsFull()) return;
        state.buffs.push_back({.buffId = id});
        buff = &state.buffs.back();
    }
    // A new entry passes through here as well and gets its first stack. Once AddMax is reached, a
    // repeat adds no more steps or counts and only renews the time below.
    if (buff->stacks < row->AddMax) {
        ++buff->stacks;
        buff->stepBonus += row->TeamTacticRoutineStep;
        buff->forceCount += row->StepForceCount;
        buff->consumeCount += row->StepConsumeCount;
    }
    // The new time replaces what was left, even if it is shorter. A negative time counts as zero,
    // so the buff ends at the current time.
    buff->duration = std::max(ms, 0);
    buff->endTime = match.PlayingTime() + buff->duration;
}

// Leaves the cooldowns in force; only ResetForRecording clears those too.
void TeamTacticRoutines::ResetState()
{
    state.history.clear();
    state.key = {};
    state.buffs.clear();
    state.historyChangedAt = 0;
    for (TeamStrategySkill& strategy : strategies)
        strategy.ResetSituation();
}

void TeamTacticRoutines::ResetForRecording()
{
    ResetState();
    state.cooldownEnds = {};
    for (TeamStrategySkill& strategy : strategies)
        strategy.ResetForRecording();
}

} // namespace drevan
