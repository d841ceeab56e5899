#include "app/GameManager.h"

#include "app/LuaManager.h"
#include "app/update/PackagedFiles.h"
#include "app/update/VersionManager.h"
#include "app/scenes/LevelManager.h"
#include "driver/NetworkManager.h"
#include "script/Value.h"
#include "ui/ResourceManager.h"
#include "ui/Util.h"

namespace drevan {

GameManager* Base::GameManager() const { return facade().GetManager<drevan::GameManager>("GameManager"); }

engine::Routine GameManager::BringUpToDate()
{
    drevan::VersionManager& versions = *VersionManager();
    if (PackagedFiles::CheckIfNeedExtractRes(versions)) co_await PackagedFiles::OnExtractResource(versions);
    ResManager()->Initialize();
}

void GameManager::LoadStoryAsset(int startProgress, int endProgress, bool noticeProgress)
{
    const auto report = [this, noticeProgress](float progress) {
        if (noticeProgress) LevelManager()->ExLoadResourceValue(progress);
    };
    StartRoutine(story.Load(*ResManager(), startProgress, endProgress, report));
}

void GameManager::OnDestroy()
{
    if (auto* network = NetManager()) network->Unload();
    Util::CallMethod("Game", "OnDestroy");
    if (auto* scripts = LuaManager()) scripts->Close();
}

} // namespace drevan
