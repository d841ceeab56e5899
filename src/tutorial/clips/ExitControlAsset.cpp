/*
 * Hands Launch a function that tells the scripts the result, then stops the match, then leaves the
 * screen.
 */
#include "tutorial/clips/ExitControlAsset.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"

namespace drevan {

void ExitControlAsset::OnStart(const Moment&)
{
    Launch* launch = Launch::Instance();
    if (!launch) return;
    launch->Do([launch](Match& match) {
        // If side 0 loses 1 to 3, the scripts get -2.
        if (const script::Function& callback = MatchSetting::Instance().Callback)
            callback.Call(match.GoalCount(0) - match.GoalCount(1));
        launch->ProcessNum = 0; // stops the match
        const auto* screen = MatchPanelView::Instance();
        if (screen && screen->onLeave) screen->onLeave();
    });
}

} // namespace drevan
