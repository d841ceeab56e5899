/*
 * Runs the topmost panel, where a window, a waiting sign or a tip takes the one place on the
 * screen. Each frame handles one queued message, then brings the sign and the touch block in line
 * with the reasons in `waits` and `blocks`, then marks a new touch. Windows go in through Open and
 * leave through Answer or ShowNothing, which also lets the next delayed tip appear. The widgets in
 * `parts` exist from Init on, so nothing may be shown before it.
 */
#include "ui/panels/CmWaitView.h"

#include "data/MatchEnums.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/ButtonMenu.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Pointer.h"
#include "ui/Layout.h"
#include "ui/ScreenOrder.h"
#include "ui/UIManager.h"

#include <fmt/core.h>

#include <utility>

namespace drevan {

using stage::Button;
using stage::Label;
using stage::Pages;

namespace {

constexpr double kWaitSeconds = 5; ///< after this time a reason for waiting expires

} // namespace

// Looks up the widgets once, by their paths below the main object, and keeps references to them.
// It can therefore be built no earlier than the main object, and the paths must match the layout.
struct CmWaitView::Parts : Layout {
    explicit Parts(engine::SceneObject& main) : Layout(main) {}

    // The pages are selected by the numeric values of Mode and Block, so their order has to match
    // these enums.
    Pages &mode = GetPages("", "CmTips"), &block = GetPages("", "Block"), &tint = GetPages("n1", "color");
    Label &tipsTitle = Get<Label>("windows/n9"), &tipsText = Get<Label>("windows/n6");
    Button& tipsButton = Get<Button>("windows/n3");
    Pages& style = GetPages("n7", "c1");
    Label &title = Get<Label>("n7/n9"), &text = Get<Label>("n7/n6"), &seconds = Get<Label>("n7/n12");
    Button &confirm = Get<Button>("n7/btn_2"), &cancel = Get<Button>("n7/btn_1");
    Button& notice = Get<Button>("Pause");
    Label &noticeText = Get<Label>("Pause/quit1"), &noticeHint = Get<Label>("Pause/quit2");
    Label& tip = Get<Label>("tips");
    stage::Animation& tipClip = Get<stage::Animation>("tips");
    // Stays null if the prefab or its place in the layout is missing; touches are then not marked.
    engine::SceneObject* effect = nullptr;
};

CmWaitView::CmWaitView()
{
    for (const HandledMessage& message : kMessages)
        MessageList.emplace_back(message.name);
}

// Defined here because the unique_ptr needs the complete Parts to delete it, and the header just
// declares that type.
CmWaitView::~CmWaitView() = default;

void CmWaitView::Init(PanelType panelType)
{
    instance = this;
    View::Init(panelType);
    UIPanel->order = ScreenOrder::kWait;
    parts = std::make_unique<Parts>(Main());
    parts->noticeHint.text = Text("ClickCT");
    // The three kinds of window share one handler, as no more than one window is open at a time.
    parts->tipsButton.onClick = parts->confirm.onClick = parts->notice.onClick = [this] { Answer(&Window::confirm); };
    parts->cancel.onClick = [this] { Answer(&Window::cancel); };
    const auto effect = GetEngine().resources.Load<stage::Prefab>("Effect/Effect_UI_Click");
    engine::SceneObject* loader = Main().Find("effect_loader");
    if (effect && loader) {
        parts->effect = &effect->Instantiate(loader);
        Util::ChangeTransLayer(*parts->effect, Object().layer);
        parts->effect->SetActive(false);
    }
    ShowNothing();
}

void CmWaitView::Close()
{
    instance = nullptr;
    window.reset();
    // The waiting callback holds `this` and would queue messages for a closed panel.
    reconnect = {};
    View::Close();
}

void CmWaitView::OnFrame()
{
    if (!UIPanel) return;
    if (!messages.empty()) {
        // Taken out of the queue before it is handled, because a handler may append to the queue,
        // as Reconnect does.
        const engine::Message message = std::move(messages.front());
        messages.pop_front();
        Handle(message);
    }
    if (!UIPanel) return; // closed by the message
    // Comes after the message, so an answer that arrives in the same frame is handled before its
    // reason is checked for expiry.
    UpdateReasons();
    MarkTouch();
}

std::string CmWaitView::Text(const char* key) { return LTLocalization::GetText(key); }

// Windows and tips

void CmWaitView::Show(Mode newMode, Block newBlock)
{
    SetBlock(newBlock); // first, as the menu that opens last gets the keys
    mode = newMode;
    parts->mode.Select(int(mode));
}

void CmWaitView::SetBlock(Block newBlock)
{
    if (newBlock == Block::Waiting && block == Block::Window) return; // a dimmed screen stays dimmed
    block = newBlock;
    parts->block.Select(int(block));
    if (block != Block::Window) return;
    // The scripts choose the tint each time the screen is dimmed. No answer counts as false and
    // selects page 0.
    const std::vector<script::Value> isDeep = Util::CallMethod("Game", "IsTipsShowDeepBlock");
    parts->tint.Select(!isDeep.empty() && isDeep[0].As<bool>() ? 1 : 0);
}

void CmWaitView::ShowNothing()
{
    window.reset();
    Show(Mode::Nothing, Block::None);
    // Shows one delayed tip per call. The end of that tip calls ShowNothing again, so the tips
    // appear one after another until the queue is empty.
    if (laterTips.empty()) return;
    const std::string tip = std::move(laterTips.front());
    laterTips.pop_front();
    ShowTip(tip);
}

void CmWaitView::Open(Window next)
{
    // Replaces an open window without running any of its actions; its countdown goes with it.
    window = std::move(next);
    Fill();
    const float rest = Launch::Instance() ? 1 : 0; // in a match, the user may be pressing a key for a pass
    for (auto* menu : Main().GetComponentsBelow<stage::ButtonMenu>())
        menu->rest = rest;
    // Switches just the page. Going through Show would change `mode` and the block as well.
    parts->mode.Select(int(Mode::Nothing)); // restarts a window that is already open
    Show(window->mode, Block::Window);
}

void CmWaitView::SetStyle(const std::string& confirmText, int style)
{
    // Needs an open window. An empty caption brings back the usual one.
    window->confirmText = confirmText;
    window->style = style;
    Fill();
}

void CmWaitView::Fill()
{
    Label& seconds = parts->seconds;
    // The second argument is a localization key, not a caption; it is looked up if the window
    // brings no text of its own.
    const auto caption = [](const std::string& text, const char* usual) { return text.empty() ? Text(usual) : text; };
    // Fills the widgets of all kinds of window alike, since the page decides which of them can be
    // seen.
    parts->tipsTitle.text = parts->title.text = parts->notice.title = window->title;
    parts->tipsText.text = parts->text.text = parts->noticeText.text = window->text;
    parts->tipsButton.title = parts->confirm.title = caption(window->confirmText, "Confirm");
    parts->cancel.title = caption(window->cancelText, "Cancle");
    parts->style.Select(window->style);
    seconds.Object().SetActive(window->countDown.IsRunning());
    // Pads to two digits, so 9 is shown as 09.
    seconds.text = fmt::format("{:02}", window->secondsLeft);
}

void CmWaitView::Answer(Action Window::*answer)
{
    // Ignores a click that comes when the window has already closed.
    if (!window) return;
    // The action is moved out first, because ShowNothing destroys the window that holds it. It
    // runs last, so that a window it opens isn't closed again here.
    const Action action = std::move((*window).*answer);
    ShowNothing();
    if (action) action();
}

void CmWaitView::OpenTips(const std::string& title, const std::string& text, const std::string& buttonText,
                          Action callback)
{
    Open({.mode = Mode::Tips, .title = title, .text = text, .confirm = std::move(callback), .confirmText = buttonText});
}

void CmWaitView::OpenWindow(const std::string& title, const std::string& text, Action confirm, Action cancel)
{
    OpenWindow(title, text, {}, std::move(confirm), {}, std::move(cancel));
}

void CmWaitView::OpenWindow(const std::string& title, const std::string& text, const std::string& confirmText,
                            Action confirm, const std::string& cancelText, Action cancel)
{
    Open({.mode = Mode::Confirm,
          .title = title,
          .text = text,
          .confirm = std::move(confirm),
          .cancel = std::move(cancel),
          .confirmText = confirmText,
          .cancelText = cancelText});
}

void CmWaitView::OpenWindowLua(const std::string& title, const std::string& text, script::Function confirm)
{
    // The cancel button has no action and merely closes the window.
    OpenWindow(title, text, [confirm = std::move(confirm)] { confirm.Call(); }, {});
}

void CmWaitView::OpenWindowWithCountTime(const std::string& title, const std::string& text, int seconds, Action timeUp,
                                         Action confirm, Action cancel)
{
    Open({.mode = Mode::Confirm,
          .title = title,
          .text = text,
          .confirm = std::move(confirm),
          .cancel = std::move(cancel),
          .timeUp = std::move(timeUp),
          .secondsLeft = seconds,
          .countDown = GetEngine().timers.Every(1, [this] { CountDown(); })});
}

void CmWaitView::CountDown()
{
    // Starting from 3, the ticks show 2, 1 and 0, and the fourth one ends the countdown. Answer
    // destroys the window, so nothing may use it afterwards.
    if (--window->secondsLeft < 0) return Answer(&Window::timeUp);
    Fill();
}

void CmWaitView::OpenSpecial(MatchEndType type, script::Function callback)
{
    const char* reason = type == MatchEndType::MatchForceEnd       ? "UGiveUp"
                         : type == MatchEndType::MatchOppoForceEnd ? "RGiveUp"
                         : type == MatchEndType::MatchLoseEnd      ? "UFLose"
                         : type == MatchEndType::MatchOppoLoseEnd  ? "RFLose"
                                                                   : nullptr;
    // Other types still open the window, but without a text.
    Open({.mode = Mode::MatchEnd,
          .title = Text("GameOver"),
          .text = reason ? Text(reason) : "",
          .confirm = [callback = std::move(callback)] { callback.Call(); }});
}

void CmWaitView::CloseTips()
{
    // Clicking takes the same way as a user's click, so the window's action runs too. A MatchEnd
    // window has to be answered by the user.
    if (mode == Mode::Tips) parts->tipsButton.Click();
    if (mode == Mode::Confirm) parts->cancel.Click();
}

void CmWaitView::ShowLightTips(const std::string& text) { window ? laterTips.push_back(text) : ShowTip(text); }

void CmWaitView::ShowTip(const std::string& text)
{
    Show(Mode::Nothing, Block::None); // restarts a tip that is already visible
    Show(Mode::LightTip, Block::None);
    parts->tip.text = text;
    const bool plays = parts->tipClip.Play({}, 1, 0, [this] {
        // A window or the reconnecting sign may have replaced the tip by the time its clip ends,
        // and must not be closed by it.
        if (mode == Mode::LightTip) ShowNothing();
    });
    // Without a running clip nothing would ever end the tip, so it is taken down at once.
    if (!plays) ShowNothing();
}

// Waiting

void CmWaitView::AddShowWait(const std::string& reason)
{
    // Unscaled time keeps the limit at 5 s even if the game runs slower or is paused. A reason
    // added at 12 expires at 17.
    waits.Add({.name = reason, .until = GetEngine().clock.UnscaledTime() + kWaitSeconds});
}

void CmWaitView::RemoveShowWait(const std::string& reason)
{
    // The window asks whether to send the request again, which is pointless once the reason is
    // gone.
    if (window && window->expired == reason) return ShowNothing(); // the answer has come after all
    waits.Close(reason);
}

void CmWaitView::ShowReconnect()
{
    // Drops the window without its actions. Delayed tips stay in the queue, as ShowNothing isn't
    // called.
    window.reset();
    Show(Mode::Reconnecting, Block::Waiting);
}

void CmWaitView::CloseWait()
{
    // The mode is checked so that windows and tips stay open. The reasons in `waits` remain, so
    // the sign can come back in the next update.
    if (mode == Mode::Waiting || mode == Mode::Reconnecting) ShowNothing();
}

void CmWaitView::AddShowBlock(const std::string& reason, int state)
{
    // The state is later cast to Block: 0 becomes Waiting, 1 Window, which dims, and 2 None. Other
    // values count as 0.
    blocks.Add({.name = reason, .block = state == 1 || state == 2 ? state : 0});
}

bool CmWaitView::IsBlock() const { return block != Block::None && !window && mode != Mode::LightTip; }

void CmWaitView::UpdateReasons()
{
    const double now = GetEngine().clock.UnscaledTime();
    waits.Update(now, [this](const Reasons::Reason& reason) {
        const auto ask = [&](const char* text, Action again) {
            OpenTips(Text("Tips"), Text(text), Text("Rerequest"), std::move(again));
            // Set after OpenTips, which creates the window. It lets RemoveShowWait recognise and
            // close the window if the answer comes late.
            window->expired = reason.name;
        };
        // Just these two reasons offer a new request; the others expire without a window.
        if (reason.name == "OnSendConnect")
            ask("ConnectTips", [] { Util::CallMethod("Network", "OnSendConnectLogin"); });
        else if (reason.name == "OnCSServerInfo")
            ask("ConnectTips1", [hooks = &UIManager()->hooks] {
                Util::CallMethod("Network", "OnCSServerInfo", {hooks->channelType()});
            });
    });
    blocks.Update(now);
    if (!waits.IsEmpty()) {
        // The sign appears when nothing else is shown; a window or tip goes first. While there are
        // reasons to wait, `blocks` is not consulted.
        if (mode == Mode::Nothing) Show(Mode::Waiting, Block::Waiting);
        return;
    }
    CloseWait();
    if (window) return; // an open window blocks touches itself
    // The first reason alone decides, even if a later one asks for another state.
    const Block wanted = blocks.IsEmpty() ? Block::None : Block(blocks.First().block);
    // The comparison avoids selecting the page and asking the scripts for the tint in each frame.
    if (block != wanted) SetBlock(wanted);
}

void CmWaitView::MarkTouch()
{
    const auto& touches = GetEngine().input.touches;
    // Updated before any return, so that a held touch is marked once and a touch made while the
    // effect is off isn't marked later.
    const bool wasHeld = std::exchange(touchHeld, !touches.empty());
    if (wasHeld || !touchHeld || !clickEffectEnabled || !parts->effect) return;
    const auto place = GetEngine().Get<stage::Pointer>().Locate(touches.front().position, Main());
    if (!place) return;
    parts->effect->SetActive(false); // restarts the effect
    // Moves the parent, so the effect keeps its own offset within it.
    parts->effect->Parent()->transform.SetLocalPosition({place->x, place->y, 0});
    parts->effect->SetActive(true);
}

} // namespace drevan
