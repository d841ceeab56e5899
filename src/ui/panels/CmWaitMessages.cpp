/*
 * Holds the part of CmWaitView that reacts to messages, above all to a lost connection. OnFrame
 * takes one message from the queue and passes it to Handle, which looks up its name in a table and
 * runs the handler found there. Depending on whether the game needs the server and whether a match
 * is on, the handlers reconnect in the background, show a sign or hold the match behind a window.
 * Retries go back through the same queue.
 */
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "services/Util.h"
#include "ui/panels/CmWaitView.h"
#include "ui/UIManager.h"

#include <algorithm>

namespace drevan {

using engine::Message;

namespace {

bool IsInMatch() { return MatchSetting::Instance().MatchTag == MatchTag::Gameing; }

/// Stops everything in the scripts that waits for the server.
void StopScripts()
{
    Util::CallMethod("Game", "PauseMatchLoading");
    Util::CallMethod("Game", "DestroyConversation");
}

} // namespace

// The constructor subscribes to each name in this table, so a new entry needs no other
// registration, but the array size here and in the header must grow with it. The handlers capture
// nothing, as they are stored as plain function pointers.
const std::array<CmWaitView::HandledMessage, 12> CmWaitView::kMessages = {{
    {"ShowWait",
     [](CmWaitView& view, const Message& message) {
         for (const std::string& reason : ReadTexts(message, 1))
             view.AddShowWait(reason);
     }},
    {"CloseWait",
     [](CmWaitView& view, const Message& message) {
         for (const std::string& reason : ReadTexts(message, 1))
             view.RemoveShowWait(reason);
     }},
    {"LightTips",
     [](CmWaitView& view, const Message& message) {
         if (const auto texts = ReadTexts(message, 1); !texts.empty()) view.ShowLightTips(texts[0]);
     }},
    {"LoginShowTips",
     [](CmWaitView& view, const Message& message) {
         const auto texts = ReadTexts(message, 1);
         // A single text goes under the usual title; with two or more, the first is the title and
         // the second the text. Without texts no window opens.
         if (texts.size() == 1) view.OpenTips(Text("Tips"), texts[0]);
         if (texts.size() > 1) view.OpenTips(texts[0], texts[1]);
     }},
    {"ShowQuitGame",
     [](CmWaitView& view, const Message&) {
         view.OpenTips(Text("Tips"), Text("ReStartTips"), Text("ReStartM"),
                       [] { Util::CallMethod("Game", "OnRestartAndroidAPP"); });
     }},
    {"CloseQuitGame", [](CmWaitView& view, const Message&) { view.ShowNothing(); }},
    {"ShowUpdateWindow",
     [](CmWaitView& view, const Message&) {
         view.OpenTips(Text("UpdateTips"), Text("UpdateCt"), Text("Relogin"), view.UIManager()->hooks.logOut);
     }},
    {"PoorConnection",
     [](CmWaitView& view, const Message& message) {
         const auto seconds = ReadNumber(message);
         if (!seconds) return;
         // Confirming logs in again at once, while letting the time run out leads to the question
         // of AskToLogIn.
         view.OpenWindowWithCountTime(Text("NetworkE"), Text("ConnectTips4"), *seconds, [&view] { view.AskToLogIn(); },
                                      view.UIManager()->hooks.reLogin, {});
         // Has to follow the opening, since SetStyle changes the window that is open. Style 1
         // leaves one button.
         view.SetStyle(Text("ConnectTips5"), 1);
     }},
    {"OppPoorConnection",
     [](CmWaitView& view, const Message& message) {
         const auto seconds = ReadNumber(message);
         if (!seconds) return;
         // Style 2 has no buttons, so the user can't dismiss this window. It closes when the time
         // is up or when NormalConnection arrives.
         view.OpenWindowWithCountTime(Text("NetworkE"), Text("ConnectTips6"), *seconds, {}, {}, {});
         view.SetStyle({}, 2);
     }},
    {"NormalConnection",
     [](CmWaitView& view, const Message&) {
         // The running countdown tells the connection warnings from other windows, which stay
         // open.
         if (view.window && view.window->countDown.IsRunning()) view.ShowNothing();
     }},
    {"ReLoginMessage",
     [](CmWaitView& view, const Message&) {
         if (!MatchSetting::Instance().NeedsServer()) return view.Reconnect();
         if (IsInMatch()) view.HoldMatch(true);
         view.UIManager()->hooks.closeGuide();
         StopScripts();
         view.AskToLogIn();
     }},
    {"ReConnectMessage", [](CmWaitView& view, const Message&) { view.Reconnect(); }},
}};

void CmWaitView::Handle(const Message& message)
{
    const auto known = std::ranges::find(kMessages, message.name, &HandledMessage::name);
    // Messages with unknown names are dropped.
    if (known != kMessages.end()) known->handle(*this, message);
}

void CmWaitView::AskToLogIn()
{
    waits = {}; // the answers won't come any more, and an expired reason would replace this window
    const PanelHooks& hooks = UIManager()->hooks;
    // Whether the hook is set decides between one button and two, the second of which leaves the
    // match.
    if (!hooks.leaveMatch) return OpenTips(Text("NetworkE"), Text("ConnectTips2"), Text("ReConnect"), hooks.reLogin);
    OpenWindow(Text("NetworkE"), Text("ConnectTips2"), Text("ReConnect"), hooks.reLogin, Text("Menu_Leave"),
               hooks.leaveMatch);
}

void CmWaitView::HoldMatch(bool on)
{
    // With a Launch the match is paused or resumed. Without one there is nothing to pause, so
    // holding just hides the match, and letting go switches both the settings and the scripts to a
    // match without a rival.
    if (Launch* launch = Launch::Instance())
        launch->Do([launch, on](Match&) {
            launch->EndLockstep(); // a match against a rival can't be paused
            launch->Hold(on, Launch::Holder::Question);
        });
    else if (!on) { // a match that is still loading begins without the rival, too
        MatchSetting::Instance().SetOnlineSync(false);
        Util::CallMethod("MatchModule", "SetKind", {"IsOnline", false});
    }
    UIManager()->hooks.showMatch(!on);
}

void CmWaitView::Reconnect()
{
    // Queues a message instead of calling Reconnect, so that the next try starts in a later frame
    // and judges the situation afresh.
    const auto tryAgain = [this] { messages.push_back({"ReConnectMessage", {}}); };
    if (!MatchSetting::Instance().NeedsServer()) { // reconnects in the background
        auto& timers = GetEngine().timers;
        // The first check comes after 1 s. Without a network, 10 s pass before the message is
        // queued and the 1 s starts again, which makes about 11 s between checks. Keeping the
        // timer in `reconnect` lets Close drop it.
        reconnect = timers.After(1, [this, &timers, tryAgain] {
            if (Util::NetAvailable())
                Util::CallMethod("Network", "OnReconnectBG");
            else
                reconnect = timers.After(10, tryAgain);
        });
    } else if (IsInMatch()) {
        HoldMatch(true);
        UIManager()->hooks.closeGuide();
        StopScripts();
        // Cancelling goes on with the match, from then on without the rival.
        OpenWindow(Text("NetworkE"), Text("ConnectTips3"), UIManager()->hooks.reLogin, [this] { HoldMatch(false); });
    } else {
        CloseWait();
        Util::CallMethod("Game", "PauseMatchLoading");
        // Without a network this repeats through the queue, so the check runs again in the next
        // frames rather than after a delay.
        if (!Util::NetAvailable()) return tryAgain();
        Util::CallMethod("Network", "OnReconnectBlock");
        ShowReconnect();
    }
}

} // namespace drevan
