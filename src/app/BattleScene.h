#pragma once

#include "driver/Launch.h"
#include "engine/Routine.h"
#include "ui/Base.h"

namespace drevan {

class MatchView;

/// Fills the scene of a match: who drives it, its picture, and what stands over that. Once all is there, the scripts
/// let it begin.
class BattleScene : public Base {
public:
    explicit BattleScene(const LaunchOptions& options) : options(options) {}

protected:
    void OnStart() override { StartRoutine(Load()); }
    void OnFrame() override;
    void OnDestroy() override;

private:
    engine::Routine Load();
    void AddScreen(MatchView& picture);

    const LaunchOptions options;
    Launch* launch = nullptr; ///< as soon as there is a match
    bool hasEnded = false;
};

} // namespace drevan
