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

/// Fills the scene of a match: who drives it, its picture, and what stands over that.
class BattleScene : public Base {
public:
    /// Builds the match over several frames and reports the progress, from 65 to 100 percent.
    engine::Routine InitGame(LaunchOptions options, std::function<void(float)> report);

protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    /// The tutorial that the match follows, if there is one. Its team takes the place of the user's.
    std::shared_ptr<const TutorialProcess> ReadTutorial(int32_t mySide);
    void AddScreen(MatchView& picture);

    std::shared_ptr<drevan::MatchData> data; ///< the match plays with it, whoever drops it meanwhile
    Launch* launch = nullptr;                ///< as soon as there is a match
    bool hasEnded = false;
};

} // namespace drevan
