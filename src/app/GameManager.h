#pragma once

#include "app/scenes/StoryAssets.h"
#include "app/update/AppPackage.h"
#include "app/update/HotUpdate.h"
#include "services/Base.h"

namespace drevan {

/// Installs the game's data on this machine and keeps it up to date. Also closes the network and the scripts when the
/// application ends.
class GameManager : public Manager {
public:
    static inline bool Initialize = false;     ///< the data folder is ready for use
    static inline bool FontInitialize = false; ///< the fonts are ready for use

    // Steps of the start-up
    /// Asks the update server for its version. Quits if that needs a newer program, after telling the user. Does
    /// nothing if the program was started straight into a match or screen.
    engine::Routine CompareVersions();
    /// Installs the packaged files if necessary, then downloads a newer version if there is one. The user can retry
    /// what fails.
    engine::Routine BringUpToDate();

    /// Loads the assets of a story. With `noticeProgress`, the loading bar shows the progress between the two
    /// percentages.
    void LoadStoryAsset(int startProgress, int endProgress, bool noticeProgress);
    void UnloadStoryAsset() { story.Unload(*ResManager()); }
    StoryAssets story;
    AppPackage appPackage{*this};

    // The same steps for scripts. Each also runs the steps after it, and sets Initialize at the end.
    void Init();
    void CheckVersionCallBack() { StartRoutine(ContinueWithVersion()); }
    void CheckExtractResource() { StartRoutine(BringUpToDate()); }
    void CheckUpdate() { StartRoutine(UpdateIfNewer()); }
    void GetUpdateResInfo() { StartRoutine(FetchUpdate()); }
    void UpdateResource() { StartRoutine(FetchUpdate()); }
    /// Resets the manager, so that the steps can run again.
    void Clear();

    /// Marks the fonts as ready. Nothing is loaded here.
    void InitFont();
    /// Reports the progress of loading the fonts, from 0 to 1.
    void LoadFontCallBack(float loadPercent);

protected:
    void OnDestroy() override;

private:
    engine::Routine StartVersionStage();
    engine::Routine ContinueWithVersion();
    engine::Routine CheckApp();
    engine::Routine UpdateIfNewer();
    engine::Routine FetchUpdate();
    void OnResourceInited(bool isHotUpdate);

    HotUpdate hotUpdate{*this};
};

} // namespace drevan
