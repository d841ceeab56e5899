/*
 * Fills the task list of a story match once, in the constructor, from the match settings, and then
 * copies the live progress into it at a hand-over. The failure notice is a separate layout, which
 * a story event shows and the start of a match hides.
 */
#include "hud/StoryTasks.h"

#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "match/Match.h"
#include "match/StoryMatchDirector.h"
#include "services/LTLocalization.h"

#include <algorithm>

namespace drevan {

StoryTasks::StoryTasks(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Always, "ui://Match/StoryTasks"),
      failure(view.Root(MatchRoot::Panels), "ui://Match/StoryFailed")
{
    view.belowScore.Add(Get<stage::Widget>());
    failure.Get<stage::Label>("Band/n33").text = LTLocalization::GetText("ChallengeFail");
    On<StoryProgress>([this](const StoryProgress& story, Match& match) {
        if (story.kind == StoryProgress::Kind::Failed && match.constants.isRolePlay) failure.Object().SetActive(true);
    });
    Watch();
    const auto story = MatchSetting::Instance().MatchBG;
    Object().SetActive(story && !story->Tasks.empty());
    // Without tasks the region stays hidden, and the code below may rely on story and Tasks[0].
    if (!Object().IsActiveSelf()) return;
    failure.Get<stage::Label>("Band/n34").text = LTLocalization::GetText(story->Tasks[0].Text);
    for (size_t i = 0; i < std::min(tasks.size(), story->Tasks.size()); ++i) {
        tasks[i].title.text = LTLocalization::GetText(story->Tasks[i].Text);
        tasks[i].title.Object().Parent()->SetActive(true);
    }
    constexpr float kTask = 46, kEdge = 22, kReward = 114;
    const float rows = static_cast<float>(std::min(tasks.size(), story->Tasks.size())) * kTask + kEdge;
    // Two tasks need 2 * 46 + 22 = 114, as much as the reward. A single one needs 68, which a
    // reward raises to 114.
    Get<stage::Widget>().size.y = std::max(rows, story->GoldTaskIcon > 0 ? kReward : 0);
    reward.Object().SetActive(story->GoldTaskIcon > 0);
    reward.Select(story->GoldTaskIcon - 1);
}

void StoryTasks::OnHandOver(Match& match)
{
    if (!match.StoryDirector()) return;
    const std::vector<StoryMatchTask>& live = match.StoryDirector()->Tasks();
    for (size_t i = 0; i < std::min(tasks.size(), live.size()); ++i)
        tasks[i].done.Select(live[i].Done ? 1 : 0);
    // Counts the whole list, including done tasks that have no row here.
    finishCount.text = fmt::format("x{}", std::ranges::count_if(live, &StoryMatchTask::Done));
}

} // namespace drevan
