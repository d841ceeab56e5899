#include "hud/PauseMenu.h"

#include "data/MatchSetting.h"
#include "engine/Facade.h"
#include "hud/ScoreBoard.h"
#include "match/Match.h"
#include "stage/screen/ButtonMenu.h"
#include "ui/LTLocalization.h"
#include "ui/ScreenParts.h"

namespace drevan {

PauseMenu::PauseMenu(MatchPanelView& view) : Layout(view.Root(MatchRoot::Panels), "ui://Match/PauseMenu")
{
    const auto make = [](stage::Button& button, const char* text, std::function<void()> action) {
        button.title = LTLocalization::GetText(text);
        button.onClick = std::move(action);
    };
    make(goOn, "Menu_GoOn", [this] {
        Object().SetActive(false);
        engine::Facade::Instance().SendMessageCommand("MatchContinue");
    });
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
}

void PauseMenu::Open(const std::string& titleKey)
{
    title.text = LTLocalization::GetText(titleKey);
    Object().SetActive(true);
}

void PauseMenu::Fill(const Match& match)
{
    ShowScore(crests, score, match.data);
    clock.text = ShownClock(match).text;
}

} // namespace drevan
