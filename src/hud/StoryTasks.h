#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// The tasks of a story match with their progress, and the notice that the user has failed.
class StoryTasks : public MatchRegion {
public:
    explicit StoryTasks(MatchPanelView& view);

private:
    struct Task {
        stage::Pages& done;
        stage::Label& title;
    };

    void OnMatch(Match&) override { failure.Object().SetActive(false); }
    void OnHandOver(Match& match) override;
    Task GetTask(const std::string& name) { return {Get<stage::Pages>(name), Get<stage::Label>(name + "/title")}; }

    std::array<Task, 3> tasks{GetTask("n21"), GetTask("n22"), GetTask("n23")};
    stage::Pages& reward = Get<stage::Pages>("n25"); ///< icon of the reward, beside the count of completed tasks
    stage::Label& finishCount = Get<stage::Label>("n25/n31");
    Layout failure;
};

} // namespace drevan
