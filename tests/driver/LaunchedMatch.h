#pragma once

#include "data/MatchData.h"
#include "driver/Launch.h"
#include "driver/TestWatcher.h"
#include "engine/SceneObject.h"
#include "match/MatchContent.h"
#include "match/PosedMatch.h"

#include <memory>
#include <vector>

namespace drevan {

/// For tests in which a Launch runs the match.
class LaunchedMatch : public PosedMatch {
protected:
    ~LaunchedMatch() override
    {
        if (!Launch::Instance()) return;
        Launch::Instance()->Object().Destroy(); // its ticks use the data
        engine.Frame(0);
    }

    /// What the next match is made of; its data is `datas.back()`.
    MatchParts NewParts()
    {
        datas.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
        return {*datas.back(), DemoContent().animations, DemoContent().rig};
    }

    /// Each lets three ticks run.
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            engine.Frame(1 / 30.0);
    }

    std::vector<std::unique_ptr<MatchData>> datas;
};

} // namespace drevan
