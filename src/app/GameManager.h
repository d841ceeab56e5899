#pragma once

#include "engine/Routine.h"
#include "app/update/StoryAssets.h"
#include "ui/Base.h"

namespace drevan {

/// Brings the game's data to this machine and up to date. When the application ends it lets the scripts take their
/// leave.
class GameManager : public Manager {
public:
    /// Ends when the data folder is ready for use.
    engine::Routine BringUpToDate();
    /// Loads what a story needs; with `noticeProgress` the loading bar shows it.
    void LoadStoryAsset(int startProgress, int endProgress, bool noticeProgress);
    void UnloadStoryAsset() { story.Unload(*ResManager()); }
    StoryAssets story;

protected:
    void OnDestroy() override;
};

} // namespace drevan
