#pragma once

#include "engine/Timers.h"
#include "script/Value.h"
#include "ui/panels/Reasons.h"
#include "ui/View.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace drevan {

enum class MatchEndType;

/// The panel above all others. Shows one thing at a time: that the user has to wait, a window with a question, or a
/// short tip. It can keep the user from touching anything below it, and marks where the screen is touched.
class CmWaitView : public View {
public:
    using Action = std::function<void()>;
    /// What is shown, in the order of the pages "CmTips".
    enum class Mode { Nothing, Tips, Waiting, Confirm, Reconnecting, MatchEnd, LightTip };

    CmWaitView();
    ~CmWaitView() override;
    /// The open panel, or null if there is none.
    static CmWaitView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    /// Queues the message. One message is handled in each frame.
    void OnMessage(const engine::Message& message) override { messages.push_back(message); }

    Mode Shown() const { return mode; }
    void ShowNothing();

    // Windows. Each replaces the one before. A window closes before the action of its button runs.
    void OpenTips(const std::string& title, const std::string& text, const std::string& buttonText = {},
                  Action callback = {});
    void OpenWindow(const std::string& title, const std::string& text, Action confirm, Action cancel);
    void OpenWindow(const std::string& title, const std::string& text, const std::string& confirmText, Action confirm,
                    const std::string& cancelText, Action cancel);
    void OpenWindowLua(const std::string& title, const std::string& text, script::Function confirm);
    /// Shows a window with a countdown. When the time is up, the window closes and `timeUp` runs, if it is set.
    void OpenWindowWithCountTime(const std::string& title, const std::string& text, int seconds, Action timeUp,
                                 Action confirm, Action cancel);
    /// Tells the user why a match has ended early.
    void OpenSpecial(MatchEndType type, script::Function callback);
    /// Clicks the button of a window opened by OpenTips, or "Cancel" in one opened by OpenWindow.
    void CloseTips();

    /// Shows a short tip, which fades by itself. If a window is open, the tip waits until it has closed.
    void ShowLightTips(const std::string& text);

    // Waiting sign. It is shown as long as there is a reason for it; each reason expires after 5 s.
    void AddShowWait(const std::string& reason);
    /// Also closes the window that the reason has opened by expiring.
    void RemoveShowWait(const std::string& reason);
    void ShowReconnect();
    void CloseWait();

    /// Keeps the user from touching anything until RemoveBlock. State 0 leaves the screen as it is, 1 dims it, and 2
    /// blocks nothing.
    void AddShowBlock(const std::string& reason, int state);
    void RemoveBlock(const std::string& reason) { blocks.Close(reason); }
    /// Returns true if the user can't touch anything, and no window or tip is shown.
    bool IsBlock() const;

    void SetClickEffect(bool enabled) { clickEffectEnabled = enabled; }

protected:
    void OnFrame() override;

private:
    struct Parts;
    /// A window that tells the user something or asks a question.
    struct Window {
        Mode mode = Mode::Nothing;
        std::string title = {}, text = {};
        Action confirm = {}, cancel = {}, timeUp = {};
        std::string confirmText = {}, cancelText = {}; ///< empty for the usual captions
        int style = 0;                                 ///< 0 with two buttons, 1 with one, 2 with none
        int secondsLeft = 0;                           ///< of the countdown
        engine::Timer countDown = {};
        std::optional<std::string> expired = {}; ///< the reason for waiting that has opened this window
    };
    enum class Block { Waiting, Window, None };

    static std::string Text(const char* key);
    void Open(Window next);
    void Fill();
    /// Changes the style of the open window and the caption of its confirm button.
    void SetStyle(const std::string& confirmText, int style);
    void CountDown();
    /// Closes the window and runs one of its actions.
    void Answer(Action Window::*answer);
    void Show(Mode newMode, Block newBlock);
    void SetBlock(Block newBlock);
    void ShowTip(const std::string& text);
    void UpdateReasons();
    void MarkTouch();

    struct HandledMessage {
        std::string_view name;
        void (*handle)(CmWaitView& view, const engine::Message& message);
    };
    static const std::array<HandledMessage, 12> kMessages;
    void Handle(const engine::Message& message);
    void AskToLogIn();
    void Reconnect();
    /// Pauses and hides the match behind a window, or resumes it. From now on the computer plays for the rival, if
    /// there was one.
    void HoldMatch(bool on);

    static inline engine::Handle<CmWaitView> instance;
    std::unique_ptr<Parts> parts; ///< null before Init
    Mode mode = Mode::Nothing;
    Block block = Block::None;
    std::optional<Window> window;
    std::deque<std::string> laterTips; ///< shown once the window has closed
    std::deque<engine::Message> messages;
    Reasons waits, blocks;
    engine::Timer reconnect;
    bool clickEffectEnabled = true, touchHeld = false;
};

} // namespace drevan
