/*
 * Makes team data usable from scripts: RegisterTeamData adds CoachData, TeamTactics and TeamData
 * to one script state, each through a chain of calls that ties a name to a C++ member. Scripts
 * find members by these strings alone, so a C++ member can be renamed freely, while a changed
 * string, even an oddly spelled one, breaks the scripts that use it. Where a C++ signature doesn't
 * suit a script call, a small lambda stands in between and converts missing values, lists or
 * pointers.
 */
#include "data/TeamData.h"
#include "script/Class.h"

namespace drevan {

void RegisterTeamData(script::State& state)
{
    // A coach can be made from a script table, but not without arguments. Its two fields are
    // read-only, so a script can't assign them on an existing coach.
    script::Class<CoachData>(state, "CoachData")
        .Constructor<script::Table>()
        .Function("CompareTo", &CoachData::CompareTo)
        .ReadOnlyField("DatabaseID", &CoachData::DatabaseID)
        .ReadOnlyField("SPTactic", &CoachData::SPTactic);
    // Only the type's name is registered here. With no constructor, function or field bound,
    // scripts can hold such an object and pass it on, but can't create one or look into it through
    // this binding.
    script::Class<TeamTactics>(state, "TeamTactics");

    using ByRole = PlayerData* (TeamData::*)(int32_t) const;
    using ByRoleAndPlayer = int32_t (TeamData::*)(PlayerRole, int32_t) const;
    // GetMaxPowerPlayer is overloaded, so its bare address would be ambiguous, and the two aliases
    // above select one overload each: ByRole takes a single number and returns a player,
    // ByRoleAndPlayer takes a role and a number and returns a number. Both go under the same
    // script name, which leaves the choice to the arguments of the call. If a signature changes in
    // TeamData, its alias has to change too, or the cast no longer compiles.
    script::Class<TeamData>(state, "TeamData")
        .Constructor<>()
        .Constructor<int32_t>()
        .Constructor<script::Table>()
        .Function("AddLoseGoal", &TeamData::AddLoseGoal)
        .Function("GetTactics", &TeamData::GetTactics)
        .Function("SetTeamName", &TeamData::SetTeamName)
        .Function("SetTeamShirtData", &TeamData::SetTeamShirtData)
        .Function("GetFormationEntry", &TeamData::GetFormationEntry)
        .Function("SetFormationEntry", &TeamData::SetFormationEntry)
        .Function("GetRoleDefineIds", &TeamData::GetRoleDefineIds)
        .Function("SwitchPlayers", &TeamData::SwitchPlayers)
        .Function("ChangeTactic", &TeamData::ChangeTactic)
        .Function("CheckClubTitleActive", &TeamData::CheckClubTitleActive)
        .Function("GetClubTitleEffect", &TeamData::GetClubTitleEffect)
        .Function("GetPlayerDataByDatabaseID", &TeamData::GetPlayerDataByDatabaseID)
        .Function("GetPauseApplyType", &TeamData::GetPauseApplyType)
        .Function("SetPauseApplyCount", &TeamData::SetPauseApplyCount)
        .Function("GetPauseApplyCount", &TeamData::GetPauseApplyCount)
        .Function("AddFreeKickOrCorner", &TeamData::AddFreeKickOrCorner)
        .Function("GameOver", &TeamData::GameOver)
        .Function("GiveMvp", &TeamData::GiveMvp)
        .Function("ReSetMvp", &TeamData::ReSetMvp)
        .Function("AddCards", &TeamData::AddCards)
        .Function("SetPauseApplyData", &TeamData::SetPauseApplyData)
        .Function("GetPlayerData", &TeamData::GetPlayerData)
        .Function("GetPlayerNum", &TeamData::GetPlayerNum)
        .Function("GetTeamLogo", &TeamData::GetTeamLogo)
        .Function("SetTeamIconId", &TeamData::SetTeamIconId)
        .Function("Reset", &TeamData::Reset)
        .Function("AddGoal", &TeamData::AddGoal)
        .Function("AddUseSkillTimes", &TeamData::AddUseSkillTimes)
        .Function("TakeSnap", &TeamData::TakeSnap)
        .Function("RestoreSnap", &TeamData::RestoreSnap)
        .Function("DiscardSnap", &TeamData::DiscardSnap)
        .Function("ResetSnap", &TeamData::ResetSnap)
        .Function("SetTeamShirtPool",
                  [](TeamData& team, std::optional<std::vector<int32_t>> pool) {
                      // A script may pass nil for the pool, which arrives as an empty optional and
                      // leaves the team's pool as it was. An empty table is different: it arrives
                      // as a list without entries and is passed on.
                      if (pool) team.SetTeamShirtPool(*pool);
                  })
        .Function("GetMaxPowerPlayer", static_cast<ByRole>(&TeamData::GetMaxPowerPlayer))
        .Function("GetMaxPowerPlayer", static_cast<ByRoleAndPlayer>(&TeamData::GetMaxPowerPlayer))
        .Function("GetAllLineUpPlayerData",
                  [](const TeamData& team, const script::Table& list, bool) {
                      // The result goes into the caller's table, after what is already there.
                      // Script tables count from 1, hence the increment before each use: with two
                      // entries in the list, the first player gets index 3, and with an empty list
                      // index 1.
                      int length = list.Length();
                      // Adds the players in the order of GetPlayers, without a filter or a check
                      // for duplicates, so a second call with the same table appends them all
                      // again.
                      for (const auto& player : team.GetPlayers())
                          list.Set(++length, player);
                  })
        .Function("GetCoachData",
                  [](const TeamData& team, int32_t id) {
                      // The pointer is null if the team has no coach for this id, so it must be
                      // tested before it's dereferenced.
                      const CoachData* coach = team.GetCoachData(id);
                      // The optional holds a copy of the coach. The script's object therefore
                      // stays valid whatever happens to the team, but doesn't show later changes
                      // to the team's own coach.
                      return coach ? std::optional(*coach) : std::nullopt;
                  })
        // These two do nothing, and are only kept for scripts.
        .Function("GetSwitchTimes", [](const TeamData&, int32_t, int32_t, int32_t, int32_t) { return 0; })
        .Function("GetSwtichPlayerMessage", [](const TeamData&, const script::Value&) {})
        .Property("PlayerData", &TeamData::GetPlayers)
        .Property("TacticsType", &TeamData::TacticsType)
        .Field("IsDirty", &TeamData::IsDirty)
        .Field("ShirtIDPool", &TeamData::ShirtIDPool)
        .Field("ShirtID", &TeamData::ShirtID)
        .Field("ShirtColor", &TeamData::ShirtColor)
        .Field("perks", &TeamData::perks)
        .Field("onlineCoach", &TeamData::onlineCoach)
        .Field("PauseApplyEffectTimems", &TeamData::PauseApplyEffectTimems)
        .Field("PauseApplyType", &TeamData::PauseApplyType)
        .Field("TeamPower", &TeamData::TeamPower)
        .ReadOnlyField("Name", &TeamData::Name)
        .ReadOnlyField("DatabaseID", &TeamData::DatabaseID)
        .ReadOnlyField("Icon", &TeamData::Icon)
        .ReadOnlyField("Shirt", &TeamData::Shirt)
        .ReadOnlyField("ShirtNoColor", &TeamData::ShirtNoColor)
        .ReadOnlyField("ShortNoColor", &TeamData::ShortNoColor)
        .ReadOnlyField("KeeperShirt", &TeamData::KeeperShirt)
        .ReadOnlyField("KeeperShirtNoColor", &TeamData::KeeperShirtNoColor)
        .ReadOnlyField("KeeperShortNoColor", &TeamData::KeeperShortNoColor)
        .ReadOnlyField("LeaderDatabaseID", &TeamData::LeaderDatabaseID)
        .ReadOnlyField("PenaltyPlayerDatabaseID", &TeamData::PenaltyPlayerDatabaseID)
        .ReadOnlyField("FreeKickPlayerDatabaseID", &TeamData::FreeKickPlayerDatabaseID)
        .ReadOnlyField("LeftCornerPlayerDatabaseID", &TeamData::LeftCornerPlayerDatabaseID)
        .ReadOnlyField("RightCornerPlayerDatabaseID", &TeamData::RightCornerPlayerDatabaseID)
        .ReadOnlyField("Wings", &TeamData::Wings)
        .ReadOnlyField("ActivateClubTitle", &TeamData::ActivateClubTitle)
        .ReadOnlyField("CoachTacticRoutine", &TeamData::CoachTacticRoutine)
        .ReadOnlyField("Cards", &TeamData::Cards)
        .ReadOnlyField("MvpScore", &TeamData::MvpScore)
        .ReadOnlyField("MvpPower", &TeamData::MvpPower)
        .ReadOnlyField("MvpType", &TeamData::MvpType)
        .ReadOnlyField("MvpIndex", &TeamData::MvpIndex)
        .ReadOnlyField("GoalPlayerID", &TeamData::GoalPlayerID)
        .ReadOnlyField("GoalPlayName", &TeamData::GoalPlayName)
        .ReadOnlyField("GoalTime", &TeamData::GoalTime)
        .ReadOnlyField("LastGoalTime", &TeamData::LastGoalTime)
        .ReadOnlyField("UseSkillTimes", &TeamData::UseSkillTimes);
}

} // namespace drevan
