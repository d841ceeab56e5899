/*
 * Makes the match data manager available to scripts as "Quorvel.MatchDataManager". Most entries
 * bind a method directly, while lambdas adapt those whose parameters or result need other
 * handling. Scripts look functions up by the strings, so a C++ method can be renamed freely as
 * long as its string stays the same.
 */
#include "script/Class.h"
#include "services/MatchDataManager.h"

namespace drevan {

void RegisterMatchDataManager(script::State& state)
{
    // GetMatchEndTeamStatistical is bound through a lambda because it is overloaded, and its plain
    // address would be ambiguous.
    script::Class<MatchDataManager>(state, "Quorvel.MatchDataManager")
        .Base<Manager>()
        .Property("MatchData", &MatchDataManager::MatchData)
        .Function("InitMatchData", &MatchDataManager::InitMatchData)
        .Function("UnloadData", &MatchDataManager::UnloadData)
        .Function("CheckTeamData", &MatchDataManager::CheckTeamData)
        .Function("GetMySideID", &MatchDataManager::GetMySideID)
        .Function("GetTeamData", &MatchDataManager::GetTeamData)
        .Function("GetTeamID", &MatchDataManager::GetTeamID)
        .Function("ChangeTeamID", &MatchDataManager::ChangeTeamID)
        .Function("ChangeTeamData", &MatchDataManager::ChangeTeamData)
        .Function("ChangeTeamShirt",
                  [](MatchDataManager& manager, const std::optional<std::vector<int32_t>>& pool, int32_t side) {
                      // Scripts may pass no pool. The optional catches that, and the team keeps
                      // the shirts it has.
                      if (pool) manager.ChangeTeamShirt(*pool, side);
                  })
        .Function("InitMatchTeamData", &MatchDataManager::InitMatchTeamData)
        .Function("SwitchPlayersIndex", &MatchDataManager::SwitchPlayersIndex)
        .Function("SwitchPlayers", &MatchDataManager::SwitchPlayers)
        .Function("ResetMatchData", &MatchDataManager::ResetMatchData)
        .Function("GetAllLineUpPlayerData",
                  [](const MatchDataManager& manager, int32_t side, bool) {
                      // If the side has no team, scripts get an empty list that they can loop over
                      // instead of a null value; GetTeamData has logged the error by then.
                      const auto team = manager.GetTeamData(side);
                      return team ? team->GetPlayers() : std::vector<std::shared_ptr<PlayerData>>();
                  })
        .Function("GetMatchEndTeamStatistical",
                  [](const MatchDataManager& manager) { return manager.GetMatchEndTeamStatistical(); })
        .Function("GetMatchActualTimeMs", &MatchDataManager::GetMatchActualTimeMs)
        .Function("GetFormatMatchTimeMs", &MatchDataManager::GetFormatMatchTimeMs)
        .Function("ResetDefaultTeamData", &MatchDataManager::ResetDefaultTeamData)
        .Function("GetBattleHeadAtlas", &MatchDataManager::GetBattleHeadAtlas)
        .Function("GetUserTeamName", &MatchDataManager::GetUserTeamName)
        .Function("GetTeamLogoUrl", &MatchDataManager::GetTeamLogoUrl)
        .Function("InitTeamColor", &MatchDataManager::InitTeamColor);
}

} // namespace drevan
