#include "match/players/PlayerEffects.h"

#include "data/MatchData.h"
#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

constexpr int32_t kHelpful = 1, kHarmful = 2; // values of BuffTpye
constexpr int32_t kShownSeconds = 5400;       // length of a match on the clock that users see

} // namespace

Match& PlayerEffects::GetMatch() const { return owner.GetMatch(); }

uint64_t PlayerEffects::Now() const { return GetMatch().PlayingTime(); }

void PlayerEffects::Tick()
{
    TickBuffs();
    TickLinks();
}

void PlayerEffects::AddBuff(int32_t id, const MatchPlayer& source, int32_t skill, SFix value)
{
    const BuffDefinition* buff = GetMatch().skillConstants.FindBuff(id);
    if (!buff || (buff->row->BuffTpye == kHarmful && Now() < state.immuneUntil)) return;
    if (!ReceiveBuff(*buff, source, skill, value)) return;
    const std::string& effect = buff->row->EffectPrefab;
    if (effect.empty() || effect == "0") return;
    const uint64_t end = FindBuff(id)->endTime;
    GetMatch().outbox.Send(EffectShown{.name = effect,
                                       .player = owner.GetPlayerIndex(),
                                       .ms = end == 0 ? 0 : static_cast<int32_t>(end - Now()),
                                       .owner = source.TeamIndex(),
                                       .turns = false});
}

void PlayerEffects::RemoveBuff(int32_t id)
{
    BuffRecord* record = FindBuff(id);
    if (!record) return;
    const BuffDefinition& buff = *GetMatch().skillConstants.FindBuff(id);
    // The effect of a buff that has run out fades. One that ends with a phase goes at once: no playing time passes
    // until the next phase, so it would still be visible there.
    const bool fades = record->phase == MatchPhase::PreMatch && IsBuffOver(*record, buff);
    state.buffs.erase(record);
    const std::string& effect = buff.row->EffectPrefab;
    if (effect.empty() || effect == "0") return;
    GetMatch().outbox.Send(EffectShown{
        .op = fades ? EffectRecordOp::Stop : EffectRecordOp::Delete, .name = effect, .player = owner.GetPlayerIndex()});
}

bool PlayerEffects::HasBuff(int32_t id) const { return const_cast<PlayerEffects*>(this)->FindBuff(id); }

BuffRecord* PlayerEffects::FindBuff(int32_t id)
{
    const auto found = std::ranges::find(state.buffs, id, &BuffRecord::buffId);
    return found == state.buffs.end() ? nullptr : found;
}

int32_t PlayerEffects::BuffCount(bool areHarmful) const
{
    return static_cast<int32_t>(std::ranges::count_if(state.buffs, [&](const BuffRecord& record) {
        const Config::PlayerBuffDefine& row = *GetMatch().skillConstants.FindBuff(record.buffId)->row;
        return row.BuffTpye == (areHarmful ? kHarmful : kHelpful) && row.MatchTime < kShownSeconds;
    }));
}

void PlayerEffects::CleanseAndImmunize(int32_t ms)
{
    const auto buffs = state.buffs;
    for (const BuffRecord& record : buffs)
        if (GetMatch().skillConstants.FindBuff(record.buffId)->row->BuffTpye == kHarmful) RemoveBuff(record.buffId);
    state.immuneUntil = Now() + std::max(ms, 0);
}

/// Adds a buff, or stacks it if the player already has it. Returns false if the buff is refused.
bool PlayerEffects::ReceiveBuff(const BuffDefinition& buff, const MatchPlayer& source, int32_t skill, SFix value)
{
    const Config::PlayerBuffDefine& row = *buff.row;
    if (BuffRecord* same = FindBuff(row.ID)) {
        if (row.BuffStack == 0) return false;
        StartBuff(*same, buff);
        same->stacks = std::min(same->stacks + 1, row.BuffStack);
        return true;
    }
    if (!MakeRoomInGroup(buff)) return false;
    if (state.buffs.IsFull()) {
        GameLog::Error("{} has too many buffs to receive buff {}", owner.GetPlayerData().LastName, row.ID);
        return false;
    }
    BuffRecord record = {.buffId = row.ID, .source = source.GetPlayerIndex(), .skillId = skill};
    StartBuff(record, buff);
    if (buff.isTransformed) {
        constexpr int32_t kOfSource = 1, kOfAbility = 3;
        const std::vector<int32_t>& transform = row.PropTransform;
        const MatchPlayer& whose = transform[0] == kOfSource ? source : owner;
        const SFix base = transform[0] == kOfAbility ? value / 100 : whose.GetPropertyValue(transform[1], false);
        record.transformedValue = SFix::ToInt(base * transform[2]);
    }
    state.buffs.push_back(record);
    return true;
}

/// Returns whether the buff's group has room for it. A full group gives up its least important buff, or in a tie the
/// oldest, for one that is at least as important. A group for a single buff only gives it up for a more important one.
bool PlayerEffects::MakeRoomInGroup(const BuffDefinition& buff)
{
    const Config::PlayerBuffDefine& row = *buff.row;
    const BuffRecord* victim = nullptr;
    int32_t members = 0, least = 0;
    for (const BuffRecord& record : state.buffs) {
        const Config::PlayerBuffDefine& other = *GetMatch().skillConstants.FindBuff(record.buffId)->row;
        if (other.BuffGroupID != row.BuffGroupID) continue;
        ++members;
        const bool isOlder = victim && other.BuffGroupPriority == least && record.startTime < victim->startTime;
        if (victim && other.BuffGroupPriority >= least && !isOlder) continue;
        victim = &record;
        least = other.BuffGroupPriority;
    }
    if (members == 0) return true;
    if (row.BuffGroupStack == 0) return false;
    if (members < row.BuffGroupStack) return true;
    const int32_t worth = row.BuffGroupPriority;
    if (row.BuffGroupStack == 1 ? members > 1 || worth <= least : worth < least) return false;
    RemoveBuff(victim->buffId);
    return true;
}

/// Sets how long the buff lasts: for some time, until the end of the phase, or for a number of attacks.
void PlayerEffects::StartBuff(BuffRecord& record, const BuffDefinition& buff) const
{
    constexpr int32_t kThisPhase = 45; // in place of a time in seconds of the shown clock
    const Config::PlayerBuffDefine& row = *buff.row;
    const Match& match = GetMatch();
    int64_t ms = 0;
    if (row.MatchTime == kThisPhase)
        record.phase = match.Period();
    else if (row.MatchTime != 0)
        ms = row.MatchTime * static_cast<int64_t>(GameDefines::kSecondHalfTime) / kShownSeconds;
    else
        ms = SkillUtil::GetKeepTime(owner, row.BuffPropTime);
    record.startTime = Now();
    record.endTime = ms > 0 ? Now() + ms : 0;
    const int32_t side = owner.TeamIndex();
    record.roundsAtStart = {match.data.GetAttackRounds(side), match.data.GetAttackRounds(1 - side)};
}

bool PlayerEffects::IsBuffOver(const BuffRecord& record, const BuffDefinition& buff) const
{
    const Match& match = GetMatch();
    if (record.endTime != 0 && Now() >= record.endTime) return true;
    if (record.phase != MatchPhase::PreMatch && record.phase != match.Period()) return true;
    const std::vector<int32_t>& limit = buff.row->BuffPropTurn;
    if (limit.size() != 2 || limit[0] < 1) return false;
    constexpr int32_t kAll = 1, kOwn = 2, kOther = 3;
    const int32_t side = owner.TeamIndex();
    const int32_t own = match.data.GetAttackRounds(side) - record.roundsAtStart[0];
    const int32_t other = match.data.GetAttackRounds(1 - side) - record.roundsAtStart[1];
    const int32_t passed = limit[0] == kAll     ? own + other
                           : limit[0] == kOwn   ? own
                           : limit[0] == kOther ? other
                                                : limit[1];
    return passed >= limit[1];
}

void PlayerEffects::ApplyBuff(const BuffRecord& record, const BuffDefinition& buff)
{
    PlayerData& data = owner.GetPlayerData();
    for (const BuffProperty& property : buff.properties) {
        const bool isTransformed = buff.isTransformed && &property == &buff.properties.front();
        SFix amount = SFix::FromRatio(isTransformed ? record.transformedValue : property.value, property.divisor);
        if (property.isGreen) {
            const auto stat = static_cast<StatKind>(property.stat);
            if (property.isFactor) amount *= data.GetGreenStat(stat, true);
            data.SetGreenStat(stat, data.GetGreenAddStat(stat) + record.stacks * amount, false);
        } else {
            const auto stat = static_cast<PlayerStat>(property.stat);
            if (property.isFactor) amount *= data.GetStat(stat, true);
            data.SetStat(stat, data.GetWhiteAddStat(stat) + record.stacks * amount, false);
        }
    }
}

/// Recalculates what all buffs together add to the player's attributes.
void PlayerEffects::TickBuffs()
{
    owner.GetPlayerData().ClearAddStat();
    const auto buffs = state.buffs;
    for (const BuffRecord& record : buffs) {
        if (record.startTime >= Now()) continue;
        const BuffDefinition& buff = *GetMatch().skillConstants.FindBuff(record.buffId);
        if (!IsBuffOver(record, buff))
            ApplyBuff(record, buff);
        else if (record.endTime != 0 && Now() >= record.endTime)
            state.buffs.erase(FindBuff(record.buffId)); // its visual effect ends by itself at the same time
        else
            RemoveBuff(record.buffId);
    }
}

} // namespace drevan
