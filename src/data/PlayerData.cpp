/*
 * Computes a player's attributes from separate layers and keeps his stamina, cards and playing
 * time for a match. A script table fills the base values; formation and club bonuses, special
 * values and temporary buffs have arrays of their own, which the getters add up on each read.
 * Clearing a layer therefore undoes it without touching the base. The maximum stamina is a stored
 * result derived from Capacity, so CalculateFatigue has to run after that attribute changes.
 * Snapshots cover the inherited counters alone.
 */
#include "data/PlayerData.h"

#include "data/ConfigMgr.h"
#include "data/FormationEntry.h"
#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "data/ScriptFields.h"
#include "engine/Log.h"

#include <algorithm>
#include <cmath>

namespace drevan {

namespace {

/// Returns the index of an attribute in its array. Logs an error and returns -1 if there is no such attribute.
template <class Stat>
int IndexOf(Stat stat)
{
    const int index = static_cast<int>(stat);
    if (index >= 0 && index < static_cast<int>(Stat::Num)) [[likely]]
        return index;
    GameLog::Error("There is no attribute {}", index);
    return -1;
}

template <class Stats, class Stat>
SFix Read(const Stats& stats, Stat stat)
{
    const int index = IndexOf(stat);
    return index < 0 ? 0 : stats[index];
}
template <class Stats, class Stat>
void Write(Stats& stats, Stat stat, SFix value)
{
    const int index = IndexOf(stat);
    if (index >= 0) stats[index] = value;
}

/// Returns the factor by which the stored value of a green attribute exceeds the value that it stands for.
int32_t GreenScale(StatKind stat) { return PlayerData::IsPercentageStat(stat) ? 10000 : 100; }

/// Returns the share of a temporary bonus that remains if the player is injured.
SFix InjuryFactor(int32_t injuryState) { return injuryState == 1 ? SFix::kDotEight : SFix::kOne; }

} // namespace

PlayerData::PlayerData(int32_t id) : DatabaseID(id), RPPlayerID(-1) {}

PlayerData::PlayerData(int32_t id, int32_t, const script::Table&, const script::Table&) : DatabaseID(id), Number("1")
{
    PlayerState = PlayerStateKind::Normal;
}

PlayerData::PlayerData(const script::Table& data)
{
    const ScriptFields read(data, fmt::format("Player {}", data.Get<int32_t>("DatabaseID")));
    // Attribute 0 is None, so the lists from scripts start with attribute 1.
    read("whiteStats", std::span(whiteStats).subspan<1>());
    read("greenStats", std::span(greenStats).subspan<1>());
    read("teamBuffStats", std::span(teamBuffStats));
    read("DatabaseID", DatabaseID);
    read("LastName", LastName);
    read("ClubID", ClubID);
    read("PlayerGroup", PlayerGroup);
    read("Height", Height);
    read("CardBG", CardBG);
    read("BaseStat", BaseStat);
    read("Headnum", Headnum);
    // The same field is read twice, as a number and as text.
    read("Headnum", HeadMesh);
    read("BodyType", BodyType);
    read("SkinColor", Skincolor);
    read("FormationOrder", FormationOrder);
    read("HeadIcon", HeadIcon);
    read("HeadIconAtlas", HeadIconAtlas);
    read("RoleList", RoleList);
    read("SkillID", SkillID);
    read("SubSkillID", SubSkillID);
    read("InitTechID", InitTechID);
    read("RestrainTechID", RestrainTechID);
    read("Level", Level);
    read("PreYellowCards", PreYellowCards);
    read("InjuryState", InjuryState);
    read("Number", Number);
    read("PlayerDSP", std::span(PlayerDSP));
    read("PlayerStyle", PlayerStyle);
    read("RPPlayerID", RPPlayerID);
    read("AdaptValue", AdaptValue);
    read("Power", Power);
    read("BasicPower", BasicPower);
    read("Currole", Currole);
    read("CurroleName", CurroleName);
    read("TechSlotInfos", std::span(TechSlotInfos));
    CalculateFatigue();
}

SFix PlayerData::GetStat(PlayerStat stat, bool origValue) const
{
    const int index = IndexOf(stat);
    if (index < 0) return 0;
    // `origValue` leaves out just the temporary bonus; special and formation bonuses stay in. An
    // injury shrinks that temporary part alone: 70 + 5 + 2 with a bonus of 10 at a factor of 0.8
    // gives 85.
    const SFix value = whiteStats[index] + whiteSpecialStats[index] + whiteAddFormationStats[index];
    return origValue ? value : whiteAddStats[index] * InjuryFactor(InjuryState) + value;
}

void PlayerData::SetStat(PlayerStat stat, SFix value, bool origValue)
{
    const int index = IndexOf(stat);
    if (index < 0) return;
    (origValue ? whiteStats : whiteAddStats)[index] = value;
    // The special value is a difference from the old base and would distort the new one.
    if (origValue) whiteSpecialStats[index] = 0;
}

SFix PlayerData::GetGreenStat(StatKind stat, bool origValue) const
{
    const int index = IndexOf(stat);
    if (index < 0) return 0;
    // The base is stored scaled, while the bonuses are already in final units. A stored 7500 reads
    // as 75, or as 0.75 for a percentage.
    SFix value = greenStats[index] / GreenScale(stat);
    if (!origValue) value += greenAddStats[index] * InjuryFactor(InjuryState);
    return value + greenAddFormationStats[index];
}

void PlayerData::SetGreenStat(StatKind stat, SFix value, bool origValue)
{
    Write(origValue ? greenStats : greenAddStats, stat, value);
}

SFix PlayerData::GetWhiteAddStat(PlayerStat stat) const { return Read(whiteAddStats, stat); }
SFix PlayerData::GetGreenAddStat(StatKind stat) const { return Read(greenAddStats, stat); }
SFix PlayerData::GetFormationAddWhiteStat(PlayerStat stat) const { return Read(whiteAddFormationStats, stat); }
SFix PlayerData::GetFormationAddGreenStat(StatKind stat) const { return Read(greenAddFormationStats, stat); }

bool PlayerData::IsPercentageStat(StatKind stat)
{
    switch (stat) {
    case StatKind::HealMulti:
    case StatKind::CapacityAtk_combat:
    case StatKind::CapacityDef_combat:
    case StatKind::HealMulti_combat:
    case StatKind::GoalKeeperAllMulti: return true;
    default:
        // Both ranges rely on the order of StatKind: a value inserted between their ends becomes a
        // percentage, with a scale of 10000 instead of 100.
        return (stat >= StatKind::PassMulti && stat <= StatKind::CapacityDef) ||
               (stat >= StatKind::PlayerAllMulti && stat <= StatKind::BUFFDefenderDef);
    }
}

void PlayerData::SetSpecialStat(PlayerStat stat, SFix value)
{
    // Storing the difference makes base plus special equal the requested value: 75 over a base of
    // 60 stores 15. A second call replaces the first, and formation and temporary bonuses still
    // come on top.
    if (stat > PlayerStat::PropSize)
        Write(whiteSpecialStats, stat, value - Read(whiteStats, stat));
    else
        GameLog::Log("属性{0}不属于特殊属性", static_cast<int>(stat));
}

void PlayerData::ClearAddStat()
{
    whiteAddStats = {};
    greenAddStats = {};
}

// The bonuses accumulate until Reset clears them, so a second call for the same match would count
// them twice. A slot skill of 0 keeps the player's own.
void PlayerData::ActiveAddFormationValue(const FormationEntry& entry)
{
    if (entry.skillID != 0) SkillID = entry.skillID;
    if (!entry.addPropID) return;
    const size_t values = entry.addPropValue ? entry.addPropValue->size() : 0;
    for (size_t i = 0; i < entry.addPropID->size(); ++i) {
        const int32_t id = (*entry.addPropID)[i];
        // Properties before this one stay applied. A missing list of values has size 0 and so
        // stops at the first id.
        if (i >= values) {
            GameLog::Error("A slot of the formation has no value for property {}", id);
            return;
        }
        if (id < GameDefines::KGreenPropStartID)
            AddWhiteProperty(id, (*entry.addPropValue)[i]);
        else
            AddGreenProperty(id, (*entry.addPropValue)[i]);
    }
}

void PlayerData::AddWhiteProperty(int32_t id, int32_t value)
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* row = tables->GetPropertyListByID(id);
    if (!row) {
        engine::Log::Error("PropertyList 表不包含 id = {}", id);
        return;
    }
    const auto stat = static_cast<PlayerStat>(row->PropertyNum);
    // Type 1 is an absolute value in hundredths, so 250 adds 2.5. Otherwise it's a share of the
    // base in ten-thousandths: 500 on a base of 80 adds 4. Using whiteStats alone keeps bonuses
    // from compounding.
    const SFix bonus =
        row->PropertyType == 1 ? SFix::FromRatio(value, 100) : Read(whiteStats, stat) * SFix::FromRatio(value, 10000);
    Write(whiteAddFormationStats, stat, Read(whiteAddFormationStats, stat) + bonus);
}

void PlayerData::AddGreenProperty(int32_t id, int32_t value)
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* row = tables->GetPropertyListCombatByID(id);
    if (!row) {
        engine::Log::Error("PropertyListCombat 表不包含 id = {}", id);
        return;
    }
    const auto stat = static_cast<StatKind>(row->PropertyNum);
    SFix bonus = SFix::FromRatio(value, row->PropertyType == 1 ? 100 : 10000);
    // AddType 2 makes the bonus relative to the base: a bonus of 0.05 on a stored 8000 with scale
    // 100 becomes 4.
    if (row->AddType == 2) bonus = bonus * Read(greenStats, stat) / GreenScale(stat);
    Write(greenAddFormationStats, stat, Read(greenAddFormationStats, stat) + bonus);
}

void PlayerData::ActiveAddSupportClubValue(int32_t supportClubID)
{
    const auto tables = ConfigMgr::Instance().Table();
    int32_t percent = tables->Variables.RealMatchClubBuff;
    if (supportClubID != ClubID) {
        const auto* own = tables->GetClubByID(ClubID);
        const auto* supported = tables->GetClubByID(supportClubID);
        if (!own || !supported) {
            engine::Log::Error("club 表不包含id{}", own ? supportClubID : ClubID);
            return;
        }
        percent = own->LeagueID == supported->LeagueID ? tables->Variables.RealMatchLeagueBuff : 0;
    }
    const SFix bonus = SFix::FromRatio(percent, 100);
    // This relies on the order of StatKind, with both ends included. At 5 percent, a stored 8000
    // with scale 100 adds 4 to any formation bonus.
    for (int i = static_cast<int>(StatKind::Pass); i <= static_cast<int>(StatKind::CapacityMulti); ++i)
        greenAddFormationStats[i] += greenStats[i] * bonus / GreenScale(static_cast<StatKind>(i));
}

void PlayerData::CalculateFatigue()
{
    // Temporary buffs are left out, so they can't raise the maximum, but formation bonuses count.
    // A Capacity of 80 gives 8000, 4000 and 2000 for the whole, half and quarter.
    FatigueFactorInvMax = GetGreenStat(StatKind::Capacity, true);
    FatigueFactorInvHalfMaxEx = FatigueFactorInvMax * 50;
    FatigueFactorInvOneFourthMaxEx = FatigueFactorInvMax * 25;
    FatigueFactorInvMaxEx = FatigueFactorInvMax * 100;

    const bool isPlaying = MatchSetting::Instance().IsPlaying();
    // During play, stamina is cut to the maximum but not refilled: 70 stays 70 under a maximum of
    // 80 and drops to 60 under one of 60.
    FatigueFactorInv = isPlaying ? SFix::Min(FatigueFactorInv, FatigueFactorInvMax) : FatigueFactorInvMax;
}

int32_t PlayerData::GetMaxStamina() const
{
    // The result is in hundredths and rounded up, unlike GetFatigues: a maximum of 80.125 gives
    // 8013.
    return static_cast<int32_t>(std::ceil(SFix::ToFloat(FatigueFactorInvMaxEx)));
}

void PlayerData::GiveYellowCard()
{
    // A second yellow turns the counts from 1 yellow and 0 red into 0 and 1. SendOff isn't set
    // here; that takes a call of SendOffPlayer.
    if (YellowCards + 1 < 2) {
        ++YellowCards;
    } else {
        --YellowCards;
        ++RedCards;
    }
}

void PlayerData::CalculatePlayerMinutes(uint64_t matchEndTime)
{
    if (Minutes != 0 || ActiveMatchTimeStamp == 0) return;
    const uint64_t cameOn = ActiveMatchTimeStamp - 1;
    // The comparison keeps the unsigned difference from wrapping if the end precedes the start. A
    // stamp of 60001 and an end of 150000 give 90000 ms, which at a speed of 2 would be 180 s.
    const uint64_t played = matchEndTime > cameOn ? matchEndTime - cameOn : 0;
    Minutes = static_cast<uint32_t>(played * GameDefines::kMatchTimeSpeed / 1000);
}

int32_t PlayerData::CompareTo(const PlayerData& other) const
{
    if (FormationOrder != other.FormationOrder) return FormationOrder < other.FormationOrder ? -1 : 1;
    // The stronger player sorts first: a power of 80 against 90 gives 1.
    return (Power < other.Power) - (Power > other.Power);
}

// For example, 190 cm is shown as 12 / 1.5 + 178 = 186.
SFix PlayerData::ShownHeight() const { return (Height - kUsualHeight) / SFix::kOneAndHalf + kUsualHeight; }

int32_t PlayerData::GetLeagueID() const
{
    if (ClubID == -1) return -1;
    const auto tables = ConfigMgr::Instance().Table();
    const auto* club = tables->GetClubByID(ClubID);
    return club ? club->LeagueID : -1;
}

std::string PlayerData::GetHeadIcon() const
{
    return HeadIcon.empty() ? "" : fmt::format("ui://{}/{}", HeadIconAtlas, HeadIcon);
}

// Base attributes, Minutes, ActiveMatchTimeStamp and the snapshots stay, as does a SkillID taken
// from a formation slot. Formation bonuses go, so ActiveAddFormationValue has to run again.
void PlayerData::Reset()
{
    IsDirtyClass::Reset();
    ExcitedAddValue = 0;
    GoalCount = Passs = PassSuccess = 0;
    SendOff = false;
    SwitchState = FormationRole = 0;
    Shots = ShotsForGoal = Fouls = Offsides = Corners = Freekicks = 0;
    Assists = PassFails = Steals = Saves = SaveFails = LoseGoalCount = LoseGoalCountGK = 0;
    Socre = 0;
    MVP = false;
    ClearAddStat();
    whiteSpecialStats = {};
    whiteAddFormationStats = {};
    greenAddFormationStats = {};
    CalculateFatigue(); // last, since the maximum depends on the attributes
}

// This copies just the PlayerMatchCounters part of the player, and the cast below limits restoring
// in the same way. Maximum stamina, formation bonuses, score and MVP aren't rolled back.
void PlayerData::TakeSnap() { snaps.Push() = *this; }
void PlayerData::RestoreSnap(bool front) { static_cast<PlayerMatchCounters&>(*this) = snaps.Peek(front); }
void PlayerData::DiscardSnap(bool front) { snaps.Drop(front); }
void PlayerData::ResetSnap() { snaps.Clear(); }

} // namespace drevan
