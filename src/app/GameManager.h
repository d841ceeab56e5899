#pragma once

#include "app/scenes/StoryAssets.h"
#include "app/update/AppPackage.h"
#include "app/update/HotUpdate.h"
#include "services/Base.h"

namespace drevan {

/// Brings the game's data to this machine and up to date. When the application ends it lets the scripts take their
/// leave.
class GameManager : public Manager {
public:
    static inline bool Initialize = false;     ///< the data folder is ready for use
    static inline bool FontInitialize = false; ///< and so are the typefaces

    // The steps of the start, each of which ends when it is done
    /// Finds out whether the server has something newer. People who need a newer program are told so.
    engine::Routine CompareVersions();
    /// Copies the files that come with the program, if need be, and fetches what is newer. What fails can be tried
    /// again.
    engine::Routine BringUpToDate();
    /// Loads what a story needs; with `noticeProgress` the loading bar shows it.
    void LoadStoryAsset(int startProgress, int endProgress, bool noticeProgress);
    void UnloadStoryAsset() { story.Unload(*ResManager()); }
    StoryAssets story;
    AppPackage appPackage{*this};

    // The same for scripts and the re-login: each goes on to the end, and then Initialize is set.
    void Init();
    void CheckVersionCallBack() { StartRoutine(ContinueWithVersion()); }
    void CheckExtractResource() { StartRoutine(BringUpToDate()); }
    void CheckUpdate() { StartRoutine(Update()); }
    void GetUpdateResInfo() { StartRoutine(FetchUpdate()); }
    void UpdateResource() { StartRoutine(FetchUpdate()); }
    /// Forgets the last update, before the next one.
    void Clear();

    void InitFont();
    /// The share of the typefaces that is there, from 0 to 1.
    void LoadFontCallBack(float loadPercent);

protected:
    void OnDestroy() override;

private:
    engine::Routine StartVersionStage();
    engine::Routine ContinueWithVersion();
    engine::Routine CheckApp();
    engine::Routine Update();
    engine::Routine FetchUpdate();
    void OnResourceInited(bool isHotUpdate);

    HotUpdate hotUpdate{*this};
};

} // namespace drevan
