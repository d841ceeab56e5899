#pragma once

#include "driver/Launch.h"
#include "engine/Routine.h"
#include "services/Base.h"

#include <functional>
#include <memory>

namespace drevan {

class MatchData;
class MatchView;
class TutorialProcess;

/// Fills the scene of a match: creates the match itself, the view that draws it, and the screen with the controls.
class BattleScene : public Base {
public:
    /// Builds the match over several frames and reports the progress, from 65 to 100 percent.
    engine::Routine InitGame(LaunchOptions options, std::function<void(float)> report);

protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    /// Returns the tutorial that the match follows, or null if there is none. If the tutorial has a team of its own,
    /// that replaces the user's team.
    std::shared_ptr<const TutorialProcess> ReadTutorial(int32_t mySide);
    void AddScreen(MatchView& view);

    std::shared_ptr<drevan::MatchData> data; ///< kept until the match ends, even if MatchDataManager drops it
    Launch* launch = nullptr;                ///< null until the match has been created
    bool hasEnded = false;
};

} // namespace drevan
