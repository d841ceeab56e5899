#include "hud/MatchPause.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "hud/ScoreBoard.h"
#include "match/Match.h"
#include "stage/screen/ButtonMenu.h"
#include "ui/LTLocalization.h"
#include "ui/ScreenParts.h"

#include <utility>

namespace drevan {

MatchPause::MatchPause(MatchPanelView& view) : MatchRegion(view, MatchRoot::Panels, "ui://Match/PauseMenu")
{
    const auto make = [](stage::Button& button, const char* text, std::function<void()> action) {
        button.title = LTLocalization::GetText(text);
        button.onClick = std::move(action);
    };
    make(goOn, "Menu_GoOn", [this] { Close(); });
    make(newMatch, "Menu_NewMatch", [&view] {
        if (view.onNewMatch) view.onNewMatch();
    });
    make(leave, "Menu_Leave", [&view] {
        if (view.onLeave) view.onLeave();
    });
    if (MatchSetting::Instance().IsOnline) { // nobody is there for another match, and the last button moves up
        engine::SceneObject &gone = newMatch.Object(), &last = leave.Object();
        const engine::Vector3 place = gone.transform.LocalPosition();
        window.size.y -= place.y - last.transform.LocalPosition().y;
        last.transform.SetLocalPosition(place);
        gone.SetActive(false);
    }
    window.Object().AddComponent<stage::ButtonMenu>();
    Watch();
}

void MatchPause::OnHandOver(Match& match)
{
    if (!Object().IsActive()) return;
    ShowScore(crests, score, match.data);
    clock.text = ShownClock(match).text;
}

void MatchPause::OnFrame()
{
    if (launch->Options().isWatched) return;
    const engine::Input& input = GetEngine().input;
    const bool hasLostFocus = std::exchange(hadFocus, input.hasFocus) && !input.hasFocus;
    const bool wantsMenu = input.WasPressed("Escape") || input.WasPressed("Pad start");
    if (Object().IsActive()) {
        if (wantsMenu || input.WasPressed("Pad b")) Close();
    } else if (wantsMenu || (hasLostFocus && !launch->HasRival()) || launch->IsPaused()) {
        Open();
    }
}

/// With a rival the match goes on behind it.
void MatchPause::Open()
{
    launch->Pause(true);
    title.text = LTLocalization::GetText(launch->HasRival() ? "Menu_LeaveOnline" : "Menu_Paused");
    Object().SetActive(true);
}

void MatchPause::Close()
{
    Object().SetActive(false);
    launch->Pause(false);
}

} // namespace drevan
