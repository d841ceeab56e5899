#pragma once

#include "data/MatchData.h"
#include "driver/Launch.h"
#include "driver/TestWatcher.h"
#include "engine/SceneObject.h"
#include "match/PosedMatch.h"

#include <memory>
#include <vector>

namespace drevan {

/// The fixture for tests in which a Launch runs the match.
class LaunchedMatch : public PosedMatch {
protected:
    ~LaunchedMatch() override
    {
        if (!Launch::Instance()) return;
        Launch::Instance()->Object().Destroy(); // before the data, which its ticks use
        engine.Frame(0);
    }

    /// Returns the data for the next match.
    MatchData& NewData()
    {
        allData.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
        return *allData.back();
    }

    /// Runs frames of three ticks each.
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            engine.Frame(1 / 30.0);
    }

    std::vector<std::unique_ptr<MatchData>> allData;
};

} // namespace drevan
