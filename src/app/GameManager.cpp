/*
 * Runs the part of the start-up that brings the data up to date, as a chain of routines.
 * CompareVersions asks the server, BringUpToDate installs packaged files and then either downloads
 * an update or skips that, and both ways end in OnResourceInited, which sets Initialize.
 * MainManager awaits the two public steps, while scripts enter the same chain at a step of their
 * choice.
 */
#include "app/GameManager.h"

#include "app/boot/BootCanvas.h"
#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/update/DataFolder.h"
#include "app/update/PackagedFiles.h"
#include "app/update/VersionManager.h"
#include "data/AppConst.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "script/Value.h"
#include "services/LoadingTexts.h"
#include "services/ResourceManager.h"
#include "services/Util.h"

namespace drevan {

GameManager* Base::GameManager() const { return facade().GetManager<drevan::GameManager>("GameManager"); }

void GameManager::Init() { StartRoutine(StartVersionStage()); }

engine::Routine GameManager::StartVersionStage()
{
    co_await CompareVersions();
    co_await BringUpToDate();
}

engine::Routine GameManager::CompareVersions()
{
    if (MainManager::Instance()->LoadEnd) BootCanvas::CreateIfMissing();
    if (!LoadResource::Instance()) co_return; // started straight into a match or screen: use the data that is there
    // Asks again after each answer until there is a network. An empty WebUrl skips both the wait
    // and the version check on the boot screen.
    while (!AppConst::WebUrl.empty() && !Util::NetAvailable())
        co_await LoadTipsView::Ask(LoadingTexts::Get("Tips1"));
    if (!AppConst::WebUrl.empty()) LoadResource::TryCall(&LoadResource::StartVersionCheck);
    // Shared with the callback, so an answer that arrives after StopRoutines has ended this
    // routine still has a valid flag to write to.
    const auto isKnown = std::make_shared<bool>(false);
    VersionManager()->CompareVersion([isKnown] { *isKnown = true; });
    co_await engine::Until([&] { return *isKnown; });
    co_await CheckApp();
}

engine::Routine GameManager::ContinueWithVersion()
{
    co_await CheckApp();
    co_await BringUpToDate();
}

/// Quits if the server's version of the data needs a newer program, after telling the user.
engine::Routine GameManager::CheckApp()
{
    if (VersionManager::GetDiffVersionType(AppConst::AppVersion, VersionManager()->RemoteVersion()) !=
        VersionDiffType::BigVersion)
        co_return;
    co_await LoadTipsView::Ask(LoadingTexts::Get("Tips2"));
    GetEngine().Quit();
    co_await engine::Until([] { return false; }); // the start-up must not continue while the program ends
}

engine::Routine GameManager::BringUpToDate()
{
    // The packaged files come first, so that UpdateIfNewer judges the data after they are
    // installed.
    if (DataFolder::IsBeingReplaced() || PackagedFiles::CheckIfNeedExtractRes(*VersionManager()))
        co_await PackagedFiles::OnExtractResource(*VersionManager());
    co_await UpdateIfNewer();
}

engine::Routine GameManager::UpdateIfNewer()
{
    // Relies on the order of the enumerators: HotVersion and each value above it lead to a
    // download.
    if (VersionManager()->DiffVersionType() >= VersionDiffType::HotVersion) {
        co_await FetchUpdate();
        co_return;
    }
    LoadResource::TryCall(&LoadResource::SetLoadStageSkip, LoadStage::CheckVersion);
    LoadResource::TryCall(&LoadResource::SetLoadStageSkip, LoadStage::Download);
    OnResourceInited(false);
}

engine::Routine GameManager::FetchUpdate()
{
    // Carries the message out of the handler, because co_await isn't allowed inside a catch block.
    std::string problem;
    try {
        co_await hotUpdate.Run();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    if (problem.empty()) {
        OnResourceInited(true);
        co_return;
    }
    co_await HotUpdate::OnUpdateFailed(problem);
    // A failed download starts over from the comparison. UpdateIfNewer may then call FetchUpdate
    // again, so each failure nests the routines deeper, until a download works or none is needed.
    co_await CompareVersions(); // by now the server may have a working version
    co_await UpdateIfNewer();
}

// Initialize is set last, as it tells others that the data can be used. The version is updated
// after a download only, not when the installed data were current.
void GameManager::OnResourceInited(bool isHotUpdate)
{
    ResManager()->Initialize();
    LoadResource::TryCall(&LoadResource::InitResProgress, 3.0f);
    // Both flags are static, so a second run skips the fonts unless Clear has reset them.
    if (!FontInitialize) InitFont();
    if (isHotUpdate) VersionManager()->UpdateVersion();
    appPackage.Clear();
    LoadResource::TryCall(&LoadResource::InitResProgress, 40.0f);
    Initialize = true;
}

void GameManager::InitFont()
{
    LoadResource::TryCall(&LoadResource::InitResProgress, 33.0f);
    FontInitialize = true;
}

void GameManager::LoadFontCallBack(float loadPercent)
{
    if (loadPercent >= 1) return InitFont();
    // Maps 0 to 1 onto the bar's range from 3 to 33: 0.5 gives 3 + 30 * 0.5 = 18. At 1, InitFont
    // reports the 33 itself.
    LoadResource::TryCall(&LoadResource::InitResProgress, 3 + 30 * loadPercent);
}

void GameManager::Clear()
{
    // Comes first, so that no running step can set the flags again after they are reset.
    StopRoutines();
    UnloadStoryAsset();
    Initialize = FontInitialize = false;
}

void GameManager::LoadStoryAsset(int startProgress, int endProgress, bool noticeProgress)
{
    // Captures by value, as the routine goes on after this method has returned.
    const auto report = [this, noticeProgress](float progress) {
        if (noticeProgress) LevelManager()->ExLoadResourceValue(progress);
    };
    StartRoutine(story.Load(*ResManager(), startProgress, endProgress, report));
}

void GameManager::OnDestroy()
{
    if (MainManager::Instance()->LoadEnd) { // otherwise the scripts don't run yet
        if (auto* network = NetManager()) network->Unload();
        Util::CallMethod("Game", "OnDestroy");
    }
    // The scripts are closed last, since their own OnDestroy is called just before.
    if (auto* scripts = LuaManager()) scripts->Close();
    Initialize = FontInitialize = false;
}

} // namespace drevan
