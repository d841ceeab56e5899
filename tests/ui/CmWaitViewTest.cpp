/*
 * Checks the one panel that shows waiting, tips, windows and countdowns, and that also blocks
 * input. Tests reach it by direct calls or, through Send, by messages of the facade; they let
 * frames pass and then ask Shown, IsBlock or a label for the outcome. Reasons for waiting run out
 * after a time, whereas blocks stay until they are removed. As all of these share the panel, many
 * tests let one kind arrive while another is still there, and the random test mixes them.
 */
#include "ui/panels/CmWaitView.h"

#include "data/MatchEnums.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Log.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

#include <random>

using namespace drevan;
using Mode = CmWaitView::Mode;

namespace {

class CmWaitViewTest : public testing::Test, public PanelStage {
protected:
    CmWaitViewTest()
    {
        // Each name looked up in Game or Network yields a function that does nothing, so scripts
        // can call whatever they need there.
        scripts->Run("Game = setmetatable({}, {__index = function() return function() end end}) Network = Game",
                     "test");
        view = manager->Creat<CmWaitView>(UiPanelKind::CmWait);
    }
    void Send(const char* name, std::any body = {})
    {
        // The message is followed by a frame, so that the panel is up to date when Send returns.
        engine.facade->SendMessageCommand(name, std::move(body));
        Frames(1);
    }
    std::string TextOf(const char* path) const { return Find(path)->GetComponent<stage::Label>()->text; }

    CmWaitView* view;
};

} // namespace

TEST_F(CmWaitViewTest, WaitsWhileThereIsAReason)
{
    // A begins at 0 s and B at 1 s; B is removed at 2 s but stays behind A. At 4.9 s A still holds
    // the panel, at 5.1 s it has expired. The removal of B now takes effect, or B would go on
    // until 6 s.
    view->AddShowWait("A");
    Wait(1);
    view->AddShowWait("B");
    Wait(1);
    view->RemoveShowWait("B"); // only takes effect once B is the oldest reason
    Wait(2.9);                 // a reason expires after 5 s
    EXPECT_EQ(view->Shown(), Mode::Waiting);
    EXPECT_TRUE(view->IsBlock());
    Wait(0.2);
    EXPECT_EQ(view->Shown(), Mode::Nothing);
    EXPECT_FALSE(view->IsBlock());

    view->AddShowWait("OnSendConnect"); // and the server doesn't answer
    Wait(5.1);
    EXPECT_EQ(view->Shown(), Mode::Tips);

    view->RemoveBlock("C"); // forgotten, as there is no such block
    Frames(1);
    // An earlier removal must not cancel this block, and ShowNothing only clears what is shown, so
    // the input stays blocked.
    view->AddShowBlock("C", 0);
    Frames(2);
    view->ShowNothing();
    Frames(1);
    EXPECT_TRUE(view->IsBlock());

    view->RemoveBlock("C");
    view->AddShowBlock("D", 1); // 1 also dims the screen, 0 doesn't
    Frames(2);
    view->AddShowWait("A");
    Frames(2);
    EXPECT_TRUE(Find("CmWaitPanel/Main/n1/Dimmed")->IsActive()) << "as before the wait";
}

TEST_F(CmWaitViewTest, DelaysTipsUntilTheWindowCloses)
{
    bool isConfirmed = false;
    view->OpenWindow("Title", "Text", [&] { isConfirmed = true; }, {});
    // The tip arrives while the window is open. It has to wait for the answer and must not be
    // lost.
    Send("LightTips", std::string("Saved"));
    EXPECT_EQ(view->Shown(), Mode::Confirm);
    Click("CmWaitPanel/Main/n7/btn_2");
    EXPECT_TRUE(isConfirmed);
    EXPECT_EQ(view->Shown(), Mode::LightTip);
    EXPECT_EQ(TextOf("CmWaitPanel/Main/tips"), "Saved");
    Wait(2.5);
    EXPECT_EQ(view->Shown(), Mode::Nothing);
    // The delayed tip must leave the panel in a state in which it can show something new.
    view->AddShowWait("A");
    Frames(1);
    EXPECT_EQ(view->Shown(), Mode::Waiting);
}

TEST_F(CmWaitViewTest, CountsDownForItsOwnWindowOnly)
{
    Send("PoorConnection", 3);
    // The four texts are read one second apart. When the time is up, the tips replace the
    // countdown, and a late NormalConnection no longer closes them.
    for (const char* seconds : {"03", "02", "01", "00"}) {
        EXPECT_EQ(TextOf("CmWaitPanel/Main/n7/n12"), seconds);
        Wait(1);
    }
    EXPECT_EQ(view->Shown(), Mode::Tips); // asks to log in
    Send("NormalConnection");
    EXPECT_EQ(view->Shown(), Mode::Tips);

    // This countdown of 1 s has ended long before the check at 3 s, but by then its window has
    // given way to another, which must stay open.
    Send("OppPoorConnection", 1);
    view->OpenWindow("Another", "one", {}, {});
    Wait(3);
    EXPECT_EQ(view->Shown(), Mode::Confirm);
    Send("OppPoorConnection", 30);
    Send("NormalConnection");
    EXPECT_EQ(view->Shown(), Mode::Nothing);
}

/// A window may open during a match, while the user presses a key for a pass.
TEST_F(CmWaitViewTest, IgnoresKeysUntilAWindowCanBeRead)
{
    engine.scene.Create("Launch").AddComponent<Launch>();
    view->OpenWindow("First", "", {}, {});
    Wait(2);
    // The delay counts anew for each window. The first has been open for 2 s, yet a key pressed
    // two frames after the second appears is ignored; one pressed about a second later closes it.
    view->OpenWindow("Second", "", {}, {});
    Frames(2);
    for (const Mode mode : {Mode::Confirm, Mode::Nothing}) {
        engine.input.Press("Pad a");
        Frames(1);
        engine.input.Release("Pad a");
        EXPECT_EQ(view->Shown(), mode);
        Wait(1);
    }
}

/// The connection to the server is lost, and the user doesn't want to log in again.
TEST_F(CmWaitViewTest, ReturnsToTheMatchWithoutTheServer)
{
    // The settings are shared by all tests in the program, so the tag and the online flag are set
    // back at the end.
    MatchSetting& setting = MatchSetting::Instance();
    setting.MatchTag = MatchTag::Gameing;
    setting.IsOnline = true;
    setting.SetOnlineSync(true);
    std::vector<bool> shown;
    manager->hooks.showMatch = [&](bool on) { shown.push_back(on); };
    Send("ReConnectMessage");
    Click("CmWaitPanel/Main/n7/btn_1");
    // The match is first hidden and then shown again, in this order and once each.
    EXPECT_EQ(shown, (std::vector{false, true}));
    EXPECT_FALSE(setting.IsOnlineSync) << "the match that loads would wait for a rival";
    setting.MatchTag = MatchTag::None;
    setting.IsOnline = false;
}

TEST_F(CmWaitViewTest, RejectsMessagesOfTheWrongType)
{
    const engine::LogCapture log;
    // The body is a double, which none of these six messages takes. Each must log one error and
    // leave the panel as it is.
    for (const char* name :
         {"ShowWait", "CloseWait", "LightTips", "LoginShowTips", "PoorConnection", "OppPoorConnection"})
        Send(name, 2.5);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 6);
    EXPECT_EQ(view->Shown(), Mode::Nothing);
}

TEST_F(CmWaitViewTest, MatchesStoredPicture)
{
    const std::function<void()> windows[] = {
        [&] { view->OpenTips("New version", "Log in again to update the game.", "Log in again"); },
        [&] { view->OpenWindow("Leave the game?", "Your line-up is saved.", "Stay", {}, "Leave", {}); },
        [&] { view->AddShowWait("A"); },
        [&] {
            view->AddShowWait("B");
            view->ShowReconnect();
        },
        [&] { view->OpenSpecial(MatchEndType::MatchOppoForceEnd, {}); },
        [&] { view->ShowLightTips("Your line-up is saved."); },
        [&] { Send("PoorConnection", 30); },
        [&] { Send("OppPoorConnection", 9); },
    };
    engine::Picture sheet(1280, 1440), wide(1560, 1440);
    for (int i = 0; const auto& show : windows) {
        show();
        Wait(0.7);
        AddTo(sheet, i);
        // The index only advances here, so a view has the same place in both pictures.
        AddTo(wide, i++);
        // Together with the 0.7 s before the picture this exceeds the 5 s of a reason, so no wait
        // reaches the next picture.
        Wait(5); // until the reasons for waiting have expired
        view->ShowNothing();
    }
    EXPECT_TRUE(stage::LooksLike(sheet, "wait-view"));
    EXPECT_TRUE(stage::LooksLike(wide, "wait-view-wide"));
}

TEST_F(CmWaitViewTest, MarksWhereTheScreenIsTouched)
{
    const auto isMarked = [&](bool isTouched) {
        if (isTouched) engine.input.BeginTouch(1, {900, 500});
        // The mark needs a few frames to appear. The wait after the picture lets it vanish, so
        // that it can't be mistaken for the mark of the next call.
        Frames(4);
        engine.input.EndTouch(1);
        const engine::Picture picture = Render();
        Wait(1);
        // The touch counts y from below and the picture from above: 720 - 500 = 220. The loops
        // cover 40 pixels around the point (900, 220).
        for (int y = 180; y < 260; ++y)
            for (int x = 860; x < 940; ++x)
                if (picture.Pixel(x, y)[0] > 50) return true;
        return false;
    };
    EXPECT_TRUE(isMarked(true));
    EXPECT_FALSE(isMarked(false)); // the mark vanishes by itself
    EXPECT_TRUE(isMarked(true));
    view->SetClickEffect(false);
    EXPECT_FALSE(isMarked(true));
}

/// Makes random calls. No button may run the action of another window, and in the end nothing may be shown or blocked.
TEST_F(CmWaitViewTest, IsIdleAfterRandomCalls)
{
    // The fixed seed makes each run repeat the same calls, so a failure can be found again. The
    // remainder is used because the standard distributions may give different numbers in different
    // libraries.
    std::minstd_rand dice(1);
    const auto draw = [&](int sides) { return int(dice() % unsigned(sides)); };
    const char* const reasons[] = {"A", "B", "OnSendConnect", "OnCSServerInfo"};
    int number = 0, answered = 0;
    // Copies the current number into the action but refers to the shared variable answered. An
    // action that runs later thus still tells which call created it.
    const auto answer = [&] { return [&answered, own = number] { answered = own; }; };
    const char* const buttons[] = {"windows/n3", "n7/btn_1", "n7/btn_2", "Pause"};

    for (int i = 0; i < 10000; ++i) {
        const std::string reason = reasons[draw(4)], title = std::to_string(++number);
        // The numbers 11 to 13 have no case of their own and click a button too, so about three
        // calls in fourteen are clicks.
        switch (draw(14)) {
        case 0: view->AddShowWait(reason); break;
        case 1: view->RemoveShowWait(reason); break;
        case 2: view->AddShowBlock(reason, draw(3)); break;
        case 3: view->RemoveBlock(reason); break;
        case 4: view->ShowLightTips(title); break;
        case 5: view->OpenTips(title, "", "", answer()); break;
        case 6: view->OpenWindow(title, "", answer(), answer()); break;
        case 7: view->OpenWindowWithCountTime(title, "", draw(4), answer(), answer(), answer()); break;
        case 8: view->CloseTips(); break;
        case 9: view->ShowReconnect(); break;
        case 10: {
            const char* const messages[] = {"ShowQuitGame", "CloseQuitGame", "ShowUpdateWindow", "NormalConnection",
                                            "ReLoginMessage"};
            engine.facade->SendMessageCommand(messages[draw(5)]);
            break;
        }
        default: {
            // The title of the window on the screen, which is the number of the call that opened it
            const std::string shown =
                TextOf(view->Shown() == Mode::Tips ? "CmWaitPanel/Main/windows/n9" : "CmWaitPanel/Main/n7/n9");
            // Set to 0 after the title was read and before the click, so that only an action run
            // by this click counts. The click may change the window, hence the order.
            answered = 0;
            Click(std::string("CmWaitPanel/Main/") + buttons[draw(4)]);
            if (answered) {
                // A button may also do nothing or belong to a window without such an action; then
                // there is no number to compare.
                ASSERT_EQ(std::to_string(answered), shown);
            }
        }
        }
        // With 0 frames, several calls fall into the same frame, which tests their order as well.
        Frames(draw(3));
    }
    // There were at most 10000 calls, so none of the reasons can have been added more often than
    // it is removed here.
    for (const char* reason : reasons)
        for (int i = 0; i < 10000; ++i) {
            view->RemoveShowWait(reason);
            view->RemoveBlock(reason);
        }
    Wait(5.1);
    // Windows may have queued up behind each other. Each round presses all the buttons, as it
    // isn't known which window is open, and the limit ends the loop if one can't be closed.
    for (int i = 0; i < 5000 && view->Shown() != Mode::Nothing; ++i) {
        for (const char* button : buttons)
            Click(std::string("CmWaitPanel/Main/") + button);
        Wait(0.2);
    }
    // Waits that the clicks may have started get time to expire.
    Wait(5.1);
    EXPECT_EQ(view->Shown(), Mode::Nothing);
    EXPECT_FALSE(view->IsBlock());
    // Nothing may lie under the middle of the screen, as even an invisible part would catch the
    // user's clicks.
    EXPECT_FALSE(engine.Get<stage::Pointer>().At({640, 360}));
}
