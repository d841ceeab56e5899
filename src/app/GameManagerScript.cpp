#include "app/GameManager.h"
#include "script/Class.h"

namespace drevan {

void RegisterGameManager(script::State& state)
{
    script::Class<GameManager>(state, "Quorvel.GameManager")
        .Base<Manager>()
        .Function("LoadStoryAsset", &GameManager::LoadStoryAsset)
        .Function("UnloadStoryAsset", &GameManager::UnloadStoryAsset);
}

} // namespace drevan
