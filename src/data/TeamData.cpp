/*
 * Manages a team's data for a match, from the script table it is built from to the ratings at the
 * end. Line-up order ties the parts together: the player at index n has formation slot n, so
 * swapping two players in the list also swaps their positions. Events during the match update
 * counters and goal lists in the TeamDataLists base, which is all that snapshots save and restore.
 * Tactic, shirts, crest and title effect are looked up by id in the config tables. GameOver picks
 * the best player, and GiveMvp relies on the index it stores.
 */
#include "data/TeamData.h"

#include "data/ConfigMgr.h"
#include "data/GameplayUtil.h"
#include "data/MatchSetting.h"
#include "data/ScriptFields.h"
#include "data/TeamTacticParam.h"
#include "engine/Log.h"
#include "engine/Text.h"

#include <algorithm>

namespace drevan {

CoachData::CoachData(const script::Table& data)
    : DatabaseID(data.Get<int32_t>("DatabaseID")), SPTactic(data.Get<int32_t>("SPTactic"))
{
}

TeamData::TeamData() = default;

TeamData::TeamData(int32_t teamDatabaseID) : DatabaseID(teamDatabaseID)
{
    if (teamDatabaseID != 0) engine::Log::Info("init player chem show");
}

TeamData::TeamData(const script::Table& data)
{
    for (const auto& coach : data.Get<std::vector<script::Table>>("CoachData"))
        coachData.emplace_back(coach);
    for (const auto& player : data.Get<std::vector<script::Table>>("PlayerData"))
        playerData.push_back(std::make_shared<PlayerData>(player));

    // The id comes straight from the table because the DatabaseID member is only filled further
    // down.
    const ScriptFields read(data, fmt::format("Team {}", data.Get<int32_t>("DatabaseID")));
    // Wrapping the array in a span selects the overload for fixed sizes, which never writes past
    // the end. A shorter list leaves the remaining slots null, so code that uses a slot has to
    // check it.
    read("Formation", std::span(formation));
    read("perks", std::span(perks));
    read("onlineCoach", std::span(onlineCoach));
    read("Name", Name);
    read("DatabaseID", DatabaseID);
    read("Icon", Icon);
    read("LeaderDatabaseID", LeaderDatabaseID);
    read("PenaltyPlayerDatabaseID", PenaltyPlayerDatabaseID);
    read("FreeKickPlayerDatabaseID", FreeKickPlayerDatabaseID);
    read("LeftCornerPlayerDatabaseID", LeftCornerPlayerDatabaseID);
    read("RightCornerPlayerDatabaseID", RightCornerPlayerDatabaseID);
    read("TacticsType", std::span(tacticsType));
    // Has to follow the line above, since it looks up the tactic that was just read.
    InitTactics();
    read("wings", Wings);
    SetTeamShirtPool(data.Get<std::vector<int32_t>>("ShirtIDPool"));
    read("TeamPower", TeamPower);
    TeamPowerServerInGame = data.Get<int32_t>("TeamPowerServerInGame");
    read("ActivateClubTitle", ActivateClubTitle);
    read("CoachTacticRoutine", CoachTacticRoutine);
}

void TeamData::ChangeTactic(int32_t tactic)
{
    tacticsType[0] = tactic;
    InitTactics();
}

// Copies the values of the current tactic from its config row into the parameters. Values and
// names are matched by position, so the order of kTeamTacticParamNames has to agree with the order
// in the table. The table counts in ten-thousandths: 2500 becomes 0.25.
void TeamData::InitTactics()
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* row = tables->GetTeamTacticByID(TacticsType());
    constexpr size_t kCount = std::size(kTeamTacticParamNames);
    // Checked before anything is written, so a bad row leaves the previous parameters complete
    // instead of mixing two tactics. Surplus values in a row are ignored.
    if (!row || row->AIConfig.size() < kCount) {
        GameLog::Error("TeamTactic {} {}", TacticsType(), row ? "has too few values" : "doesn't exist");
        return;
    }
    for (size_t i = 0; i < kCount; ++i)
        tactics.Params.SetFix(kTeamTacticParamNames[i], SFix::FromRatio(row->AIConfig[i], 10000));
}

void TeamData::SetTeamIconId(const std::string& id)
{
    if (!engine::ParseNumber(id, Icon)) GameLog::Error("{}: invalid crest id '{}'", Name, id);
}

void TeamData::SetTeamShirtPool(const std::vector<int32_t>& pool)
{
    if (pool.size() < 3) return;
    ShirtIDPool = pool;
    ShirtID = pool[0];
    SetTeamShirtData(ShirtID);
}

// Puts on a shirt and replaces the kit's types and colours together, the goalkeeper's included. An
// unknown id is logged and leaves all of them as they were.
void TeamData::SetTeamShirtData(int32_t shirtID)
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* row = tables->GetTeamShirtByID(shirtID);
    if (!row) {
        engine::Log::Error("TeamShirt 不包含 :{}", shirtID);
        return;
    }
    ShirtID = shirtID;
    Shirt = row->ShirtType;
    ShirtColor = GameplayUtil::ReverToColor(row->BaseColor);
    ShirtNoColor = GameplayUtil::ReverToColor(row->ShirtNoColor);
    ShortNoColor = GameplayUtil::ReverToColor(row->ShortNoColor);
    KeeperShirt = row->KeeperType;
    KeeperShirtNoColor = GameplayUtil::ReverToColor(row->KeeperNoColor);
    KeeperShortNoColor = GameplayUtil::ReverToColor(row->KeeperShortNoColor);
}

std::string TeamData::GetTeamLogo() const
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* picture = tables->GetUserPicByID(Icon);
    // A crest without a row in the table gets a default picture, so the address always names one.
    return "ui://CrestAtlasAl/" + (picture ? picture->Pic : "club_2113");
}

bool TeamData::CheckClubTitleActive(int32_t id) const
{
    return std::ranges::find(ActivateClubTitle, id) != ActivateClubTitle.end();
}

std::string TeamData::GetClubTitleEffect() const
{
    constexpr int32_t kTitlePage = 4;
    const auto tables = ConfigMgr::Instance().Table();
    const Config::ClubHonourDefine* highest = nullptr;
    for (const auto& honour : tables->ClubHonour) {
        if (honour.PageID != kTitlePage || !CheckClubTitleActive(honour.ID)) continue;
        // The highest ID wins, whatever the order of the table: if honours 401 and 403 are both
        // active on this page, the effect of 403 is returned.
        if (!highest || honour.ID > highest->ID) highest = &honour;
    }
    return highest ? highest->FXName : "";
}

const std::shared_ptr<FormationEntry>& TeamData::GetFormationEntry(int32_t slot) const
{
    // The method returns a reference, so the null pointer for invalid slots has to outlive the
    // call.
    static const std::shared_ptr<FormationEntry> kNone;
    if (slot >= 0 && slot < std::ssize(formation)) return formation[slot];
    GameLog::Error("teamData GetFormationEntry id{}不存在", slot);
    return kNone;
}

void TeamData::SetFormationEntry(int32_t slot, const FormationEntry& entry)
{
    if (slot >= 0 && slot < std::ssize(formation))
        formation[slot] = std::make_shared<FormationEntry>(entry);
    else
        GameLog::Error("{} has no slot {} in its formation", Name, slot);
}

// Players after the eleventh have no slot. That is normal, so unlike GetFormationEntry this logs
// nothing.
const FormationEntry* TeamData::SlotOf(size_t player) const
{
    return player < formation.size() ? formation[player].get() : nullptr;
}

std::shared_ptr<TeamData> TeamData::Copy() const
{
    // This duplicates only the pointers to players and slots. Without the loops below, a change to
    // a player of the copy would also change the original. The entries of CoachTacticRoutine
    // remain shared between both teams.
    auto copy = std::make_shared<TeamData>(*this);
    for (auto& player : copy->playerData)
        player = std::make_shared<PlayerData>(*player);
    for (auto& entry : copy->formation)
        if (entry) entry = std::make_shared<FormationEntry>(*entry);
    return copy;
}

std::vector<int32_t> TeamData::GetRoleDefineIds(PlayerRoleDefine line) const
{
    std::vector<int32_t> slots;
    for (size_t i = 0; i < formation.size(); ++i)
        if (formation[i] && formation[i]->roleDefine == line) slots.push_back(static_cast<int32_t>(i));
    return slots;
}

// Works in rounds, because pushing one pair apart can bring other slots too close. It ends as soon
// as a round finds no close pair, or after ten rounds if the slots can't all be separated. The
// goalkeeper and empty slots neither push nor get pushed.
void TeamData::ChangePos()
{
    constexpr int kMaxRounds = 10;
    constexpr SFix kMinDistance = SFix::kHalf;
    const auto moves = [&](size_t slot) { return formation[slot] && formation[slot]->role != PlayerRole::GK; };

    for (int round = 0; round < kMaxRounds; ++round) {
        std::array<SVector3, 11> offsets;
        bool moved = false;
        for (size_t i = 0; i < formation.size(); ++i) {
            for (size_t j = i + 1; j < formation.size(); ++j) {
                if (!moves(i) || !moves(j)) continue;
                const SVector3 between = formation[i]->position - formation[j]->position;
                const SFix length = between.GetLength();
                if (length >= kMinDistance) continue;
                // The overlap is the missing share of the minimum distance, and each slot moves by
                // half of what is missing. At a distance of 0.3 the overlap is 1 - 0.3 / 0.5 =
                // 0.4, and each slot moves 0.5 * 0.4 * 0.5 = 0.1, which brings the pair to 0.5.
                const SFix overlap = SFix::kOne - length / kMinDistance;
                const SVector3 push = between.GetNormalized(SVector3::SV010) * kMinDistance * overlap * SFix::kHalf;
                // The pushes are only collected here and applied after the loops, so all pairs of
                // a round are measured from the same positions.
                offsets[i] += push;
                offsets[j] -= push;
                moved = true;
            }
        }
        if (!moved) return;
        for (size_t i = 0; i < formation.size(); ++i) {
            if (!formation[i]) continue;
            SVector3& position = formation[i]->position;
            position += offsets[i];
            // Keeps the slots within -1 to 1 on both axes. At the edge this can cancel part of a
            // push, which a later round then has to make up for.
            position.x = SFix::Clamp(position.x, -SFix::kOne, SFix::kOne);
            position.y = SFix::Clamp(position.y, -SFix::kOne, SFix::kOne);
        }
    }
}

PlayerData* TeamData::GetPlayerData(int32_t index) const
{
    if (index >= 0 && index < GetPlayerNum()) return playerData[index].get();
    GameLog::Error("{} has no player {}", Name, index);
    return nullptr;
}

PlayerData* TeamData::GetPlayerDataByDatabaseID(int32_t id, bool logError) const
{
    const auto found = std::ranges::find(playerData, id, &PlayerData::DatabaseID);
    if (found != playerData.end()) return found->get();
    if (logError) GameLog::Log("没有找到球员{0}", id);
    return nullptr;
}

// The comparison starts at 0 and is strict, so a player without power is never chosen, and of
// several equally strong players the first in the line-up wins.
PlayerData* TeamData::Strongest(auto&& fits) const
{
    PlayerData* strongest = nullptr;
    for (const auto& player : playerData)
        if (!player->SendOff && fits(*player) && player->Power > (strongest ? strongest->Power : 0))
            strongest = player.get();
    return strongest;
}

PlayerData* TeamData::GetMaxPowerPlayer(int32_t otherThanRole) const
{
    PlayerData* const strongest = Strongest([&](const PlayerData& player) { return player.Currole != otherThanRole; });
    // The fallback ignores both conditions: the first player is returned even if he has the
    // excluded role or was sent off. The result is null only for an empty list.
    return strongest || playerData.empty() ? strongest : playerData[0].get();
}

int32_t TeamData::GetMaxPowerPlayer(PlayerRole, int32_t otherThanPlayer) const
{
    // Unlike the overload above, this doesn't fall back to the first player.
    const PlayerData* const strongest =
        Strongest([&](const PlayerData& player) { return player.DatabaseID != otherThanPlayer; });
    return strongest ? strongest->DatabaseID : 0;
}

void TeamData::SwitchPlayers(int32_t index1, int32_t type1, int32_t index2, int32_t type2)
{
    constexpr int32_t kLineUp = 1, kMoved = 2;
    const bool isListed1 = type1 == kLineUp, isListed2 = type2 == kLineUp;
    PlayerData* const player1 = isListed1 ? GetPlayerData(index1) : nullptr;
    PlayerData* const player2 = isListed2 ? GetPlayerData(index2) : nullptr;
    if (isListed1 && isListed2) {
        if (!player1 || !player2) return;
        // Only the pointers in the list change places, so player1 and player2 still refer to the
        // same players afterwards. As slots go by index, each takes over the other's position.
        std::swap(playerData[index1], playerData[index2]);
        player1->CleanTeamBuff();
        player2->CleanTeamBuff();
    } else if (PlayerData* const moved = player1 ? player1 : player2; moved && MatchSetting::Instance().HasMatch) {
        // Reached when exactly one index refers to this list and is valid. The list itself stays
        // as it is, and without a match nothing happens.
        moved->SetSwitchState(kMoved);
    }
}

void TeamData::SwapPlayers(int32_t databaseId1, int32_t databaseId2)
{
    const auto indexOf = [this](int32_t id) {
        // An unknown id yields the size of the list. GetPlayerData rejects that index and logs it,
        // so SwitchPlayers then changes nothing.
        return std::ranges::find(playerData, id, &PlayerData::DatabaseID) - playerData.begin();
    };
    SwitchPlayers(indexOf(databaseId1), 1, indexOf(databaseId2), 1);
}

const CoachData* TeamData::GetCoachData(int32_t coachID) const
{
    const auto found = std::ranges::find(coachData, coachID, &CoachData::DatabaseID);
    return found == coachData.end() ? nullptr : &*found;
}

void TeamData::AddGoal(int32_t playerID, const std::string& playerName, uint64_t time, int32_t minute, bool isOwnGoal)
{
    // The three lists grow together, so the same index in each of them describes the same goal.
    GoalPlayerID.push_back(playerID);
    GoalPlayName.push_back(isOwnGoal ? playerName + "(" + MatchSetting::Instance().links.getText("OwnGoal") + ")"
                                     : playerName);
    GoalTime.push_back(std::to_string(minute) + '"');
    LastGoalTime = time;
}

void TeamData::AddLoseGoal()
{
    for (size_t i = 0; i < playerData.size(); ++i) {
        const FormationEntry* slot = SlotOf(i);
        // A substitute without a slot counts as None and isn't charged with the goal. Defenders
        // and the goalkeeper are, and the goalkeeper also gets a failed save.
        const PlayerRoleDefine line = slot ? slot->roleDefine : PlayerRoleDefine::None;
        if (line == PlayerRoleDefine::Back || line == PlayerRoleDefine::GK) playerData[i]->AddLoseGoal();
        if (line == PlayerRoleDefine::GK) playerData[i]->AddSaveFails();
    }
}

void TeamData::AddFreeKickOrCorner(PlayerData& taker, int32_t matchFreeKicks, int32_t matchCorners)
{
    // Credits at most one event per call, free kicks first. If both totals have grown, corners
    // keeps its old value and the next call credits the corner. A total that jumps from 2 to 4
    // still gives a single credit.
    if (freekicks < matchFreeKicks) {
        taker.AddFreekicks(1);
        freekicks = matchFreeKicks;
    } else if (corners < matchCorners) {
        taker.AddCorners(1);
        corners = matchCorners;
    }
}

int32_t TeamData::GetPauseApplyCount()
{
    if (pauseApply < 1) return 0;
    // Clearing the request makes a second call return 0, so one request uses up one time-out, even
    // if pauseApply was above 1.
    pauseApply = 0;
    ++pauseApplysHistory;
    return 1;
}

int32_t TeamData::GetPauseApplyType(bool special) const
{
    // A pending request is reported before the limit is considered, so the answer is 2 even when
    // no time-outs are left.
    if (pauseApply > 0) return 2;
    return special || pauseApplysHistory < kMaxTimeouts;
}

void TeamData::UseUpTimeouts()
{
    pauseApply = 0;
    pauseApplysHistory = kMaxTimeouts;
}

void TeamData::SetPauseApplyData(uint64_t time, int32_t type)
{
    PauseApplyEffectTimems = time;
    PauseApplyType = type;
}

bool TeamData::TakeDueTimeout(uint64_t now)
{
    const uint64_t time = PauseApplyEffectTimems;
    // lastAnswerTime is restored by a rollback, but the answer itself isn't. With an answer for
    // 5000, a call at 4900 returns false, the first at 5000 returns true and later ones false.
    // After a rollback to 4900, the answer takes effect again at 5000.
    if (time == 0 || time == lastAnswerTime || time > now) return false;
    lastAnswerTime = time;
    return true;
}

void TeamData::GameOver(int32_t result, uint64_t matchEndTime)
{
    const auto tables = ConfigMgr::Instance().Table();
    MvpType = MvpIndex = MvpPower = 0;
    MvpScore = 0;
    for (size_t i = 0; i < playerData.size(); ++i) {
        PlayerData& player = *playerData[i];
        // The minutes are completed first, because the rating is calculated from the player's data
        // as it stands afterwards.
        player.CalculatePlayerMinutes(matchEndTime);
        const FormationEntry* slot = SlotOf(i);
        const float rating = GameplayUtil::CalculatePlayerRating(*tables, player, result,
                                                                 slot ? slot->roleDefine : PlayerRoleDefine::None);
        player.SetScore(rating);
        // Of two equal ratings the higher power wins: with 7.5 each, a power of 85 beats 80. If
        // the power is equal too, the earlier player stays.
        if (rating < MvpScore || (rating == MvpScore && player.Power <= MvpPower)) continue;
        MvpType = 1;
        MvpIndex = static_cast<int32_t>(i);
        MvpPower = player.Power;
        MvpScore = rating;
    }
}

void TeamData::GiveMvp()
{
    // The index is 0 when there are no players, so this check keeps an empty team from reading
    // past its list.
    if (MvpIndex < GetPlayerNum()) playerData[MvpIndex]->SetMvp();
}

void TeamData::ReSetMvp()
{
    if (MvpIndex < GetPlayerNum()) playerData[MvpIndex]->ResetMVP();
}

void TeamData::Reset()
{
    PauseApplyEffectTimems = lastAnswerTime = 0;
    PauseApplyType = pauseApply = pauseApplysHistory = 0;
    freekicks = corners = 0;
    MvpType = MvpIndex = MvpPower = 0;
    MvpScore = 0;
    TeamPowerServerInGame = -1;
    for (const auto& player : playerData)
        player->Reset();
    GoalPlayerID.clear();
    GoalPlayName.clear();
    GoalTime.clear();
    // Perks, coach routines and honours are dropped too, so the next match needs them supplied
    // again. Name, shirts, formation and tactic stay.
    perks = {};
    CoachTacticRoutine.clear();
    ActivateClubTitle.clear();
}

// The assignment takes only the TeamDataLists part of the team.
void TeamData::TakeSnap() { snaps.Push() = *this; }
// The cast limits the restore to the base class, so players, formation and the answer to a
// time-out request keep their present state.
void TeamData::RestoreSnap(bool front) { static_cast<TeamDataLists&>(*this) = snaps.Peek(front); }
void TeamData::DiscardSnap(bool front) { snaps.Drop(front); }
void TeamData::ResetSnap() { snaps.Clear(); }

} // namespace drevan
