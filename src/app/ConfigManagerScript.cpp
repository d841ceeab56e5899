/*
 * Lets scripts start loading the configuration and get its table; the steps in between stay
 * private to C++.
 */
#include "app/ConfigManager.h"
#include "data/ConfigTable.h"
#include "script/Class.h"

namespace drevan {

void RegisterConfigManager(script::State& state)
{
    script::Class<ConfigManager>(state, "Quorvel.ConfigManager")
        .Base<Manager>()
        .Function("LoadAsset", &ConfigManager::LoadAsset)
        .Function("GetTable", &ConfigManager::GetTable);
}

} // namespace drevan
