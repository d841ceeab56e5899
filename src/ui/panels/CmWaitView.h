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

/// The panel above all others: tells the user that he has to wait, asks him something or shows him a line in passing,
/// one at a time, and keeps him from touching what lies beneath. It also marks where the screen is touched.
class CmWaitView : public View {
public:
    using Action = std::function<void()>;
    /// What is shown: the page of "CmTips".
    enum class Mode { Nothing, Tips, Waiting, Confirm, Reconnecting, MatchEnd, LightTip };

    CmWaitView();
    ~CmWaitView() override;
    /// Null without one.
    static CmWaitView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    /// Waits for its turn: one message is handled in each frame.
    void OnMessage(const engine::Message& message) override { messages.push_back(message); }

    Mode Shown() const { return mode; }
    void ShowNothing();

    // Windows. Each takes the place of the one before; it closes before its button does something.
    void OpenTips(const std::string& title, const std::string& text, const std::string& buttonText = {},
                  Action callback = {});
    void OpenWindow(const std::string& title, const std::string& text, Action confirm, Action cancel);
    void OpenWindow(const std::string& title, const std::string& text, const std::string& confirmText, Action confirm,
                    const std::string& cancelText, Action cancel);
    void OpenWindowLua(const std::string& title, const std::string& text, script::Function confirm);
    /// Without `timeUp` it just closes then.
    void OpenWindowWithCountTime(const std::string& title, const std::string& text, int seconds, Action timeUp,
                                 Action confirm, Action cancel);
    /// A match has ended early.
    void OpenSpecial(MatchEndType type, script::Function callback);
    /// The same as a click on the button that only closes.
    void CloseTips();

    /// While a window is open it waits for that to close.
    void ShowLightTips(const std::string& text);

    // Waiting: shown as long as there is a reason, each for 5 s at most.
    void AddShowWait(const std::string& reason);
    void RemoveShowWait(const std::string& reason) { waits.Close(reason); }
    void ShowReconnect();
    void CloseWait();

    /// The user can't touch anything: state 0 leaves the picture as it is, 1 dims it. 2 blocks nothing.
    void AddShowBlock(const std::string& reason, int state);
    void RemoveBlock(const std::string& reason) { blocks.Close(reason); }
    /// He can't, and no window asks him for anything.
    bool IsBlock() const;

    void SetClickEffect(bool enabled) { clickEffectEnabled = enabled; }

protected:
    void OnFrame() override;

private:
    struct Parts;
    /// What the user is told or asked right now.
    struct Window {
        Mode mode = Mode::Nothing;
        std::string title = {}, text = {};
        Action confirm = {}, cancel = {}, timeUp = {};
        std::string confirmText = {}, cancelText = {}; ///< the usual ones when they are empty
        int style = 0;                                 ///< with two buttons, one or none
        int secondsLeft = 0;                           ///< of its count-down
        engine::Timer countDown = {};
    };
    enum class Block { Waiting, Window, None };

    static std::string Text(const char* key);
    void Open(Window next);
    void Fill();
    /// Another button text and style for the window that is open.
    void Dress(const std::string& confirmText, int style);
    void CountDown();
    /// The window closes and does that.
    void Answer(Action Window::*answer);
    void Show(Mode newMode, Block newBlock);
    void SetBlock(Block newBlock);
    void ShowTip(const std::string& text);
    void FollowReasons();
    void MarkTouch();

    struct HandledMessage {
        std::string_view name;
        void (*handle)(CmWaitView& view, const engine::Message& message);
    };
    static const std::array<HandledMessage, 12> kMessages;
    void Handle(const engine::Message& message);
    void AskToLogIn();
    void Reconnect();
    /// The match stands still behind what the user is told, or goes on without a rival.
    void HoldMatch(bool on);

    static inline engine::Handle<CmWaitView> instance;
    std::unique_ptr<Parts> parts; ///< from Init on
    Mode mode = Mode::Nothing;
    Block block = Block::None;
    std::optional<Window> window;
    std::deque<std::string> laterTips; ///< once the window has closed
    std::deque<engine::Message> messages;
    Reasons waits, blocks;
    engine::Timer reconnect;
    bool clickEffectEnabled = true, touchHeld = false;
};

} // namespace drevan
