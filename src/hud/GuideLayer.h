#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "stage/sound/AudioSource.h"

#include <array>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace drevan {

/// What the user is asked to do with a button.
enum class GuideGesture { Press = 0, SwipeUp = 1, SwipeDown = 2, Hold = 3 };

/// The controls that a prompt can highlight. Tables and scripts use these numbers; masks have one bit for each.
struct GuideControl {
    enum : int32_t {
        Sprint,
        Pass,
        Shot,
        Through,
        Pressure,
        Switch,
        Sliding,
        Stick,
        ModeButton, ///< lets the computer play
        Skip,       ///< skips the rest of the match
        Skill,
        Coach1,
        Coach2,
        Coach3,
        Count
    };
};

/// The layer of the match screen that teaches: prompts that highlight what to press, dialogue, and the choices and
/// results of a training session. It is driven by the tutorial and, in a first match, by TutorialHints. Only matches
/// that teach have one, `MatchPanelView::Instance()->Guide()`. Call its functions at hand-overs. Prompts name the key
/// if the user plays with a keyboard or a controller.
class GuideLayer : public MatchRegion {
public:
    explicit GuideLayer(MatchPanelView& view);
    void OnFrame() override;

    // Prompts. A direction counts quarter turns on the pitch, counter-clockwise from +x; -1 means none.
    /// Highlights a button (a GuideControl, or -1 for none) and the stick if there is a direction, and names their
    /// keys. In coach mode, the button of the matching order is highlighted instead.
    void ShowGuideInfo(GuideGesture gesture, int32_t button, float direction, bool isCoachMode);
    void HideGuideInfo();
    /// Shows that the stick has to be moved.
    void ShowGuideJoystick();
    void HideGuideJoystick();
    /// Puts a ring around the controls whose bits are set. With `fades`, the other controls and the pitch fade.
    void Highlight(uint32_t controls, bool fades);
    bool HighlightsButton() const { return highlighted & kAllButtons; }
    /// Returns the text key for what the control does.
    static const char* TextOf(int32_t control);
    /// Returns the name of the key or controller button for the gesture; empty with touch controls.
    std::string NameOf(GuideGesture gesture, int32_t control) const;
    /// Returns the line that says how to continue after reading something.
    std::string ContinueText() const;
    /// Converts a direction on the pitch, in quarter turns, into an angle on the screen in degrees.
    float ScreenAngle(float direction) const { return 90 * direction + pitchRotation; }

    /// Shows a line about one control while play continues. HideGuideInfo removes it.
    void ShowHint(GuideGesture gesture, int32_t control, const std::string& text);

    // Dialogue, by the rows of the table FirstMatchGuide
    /// Returns how many seconds the dialogue has to stay: `interval`, or the length of its animation if that is longer.
    double ShowGuideDialog(int32_t id, double interval);
    void HideGuideDialog();
    void ShowGuideAudio(const std::string& name);

    /// Shows only the buttons whose bits are set.
    void ShowCtrlBtn(uint32_t buttons);
    static constexpr uint32_t kAllButtons = 0x7f;

    // Tips. The texts are already translated; empty ones aren't shown.
    /// Shows tips[0] on its own, tips[3] or else tips[1] at the stick, and tips[4] or else tips[2] at the button. Coach
    /// mode leaves out tips[0], and its tips[4] highlights all three orders.
    void ShowTips(const std::array<std::string, 5>& tips, int32_t button, bool isCoachMode);
    /// Shows that the button has to be held, while the user plays freely.
    void ShowNeededButton(int32_t control);
    void HideTips();
    /// Shows the task before the user plays freely.
    void ShowGuideTips(const std::string& text);
    void HideGuideTips();

    /// Shows an arrow at a position of the scene, moved up by `above` screen units.
    void ShowTargetArrow(engine::Vector3 place, float above = 0);
    void HideTargetArrow();
    /// Shows how to continue, such as "Press Enter to continue".
    void ShowSkip();
    void HideSkip();
    /// Covers the match for a moment, while the next record of a tutorial begins.
    void ActivateCanvasMask();
    /// Hides everything that this layer shows.
    void DeactiveGuideUI();

    // Training sessions
    void InitGuideChoice(std::vector<std::string> textKeys) { choices = std::move(textKeys); }
    /// Shows the list of exercises. The mask has a bit for each completed one; Return starts the one with the focus.
    void ShowGuideChoice(int32_t choiceMask, int32_t focus);
    /// Shows a button for each dialogue with its speaker's name. The title is a text key, or empty for the usual title.
    void ShowTeamChoice(const std::vector<int32_t>& dialogs, const std::string& title);
    /// Starts a countdown, which disappears when it reaches 0.
    void ShowGuideCD(int32_t seconds, const std::string& text);
    /// Darkens the match, as behind a window.
    void ShowUIBg();
    void HideUIBg();
    /// Shows the result of an exercise until the user taps, and then calls `onFinishSeen`.
    void ShowGuideFinish(bool success, const std::string& performance);

    // Callbacks for the user's answers, called at a hand-over
    std::function<void(int32_t index)> onGuideChoice, onTeamChoice;
    std::function<void()> onFinishSeen;
    /// Called when a finger is lifted anywhere, or when a key for continuing is pressed.
    std::function<void()> onTouchUp;

private:
    /// A line of text, with the key to press in front of it.
    struct Prompt {
        engine::SceneObject& box;
        stage::Label& key;
        stage::Label& text;
        void Show(const std::string& newKey, const std::string& newText);
    };
    Prompt MakePrompt(const std::string& part);

    void OnHandOver(Match& match) override;
    void ReadTouches();
    void PlaceArrow();
    void CountDown();
    /// Updates which controls are hidden, faded or ringed.
    void UpdateControls();
    void UpdateRing(engine::SceneObject& ring, int32_t control);
    std::string NameOfDirection() const;
    /// Returns the text for what the gesture does on a keyboard or controller.
    static std::string TextOfKey(GuideGesture gesture, int32_t control);
    std::string TextOf(GuideGesture gesture) const;
    void OpenChoice(const std::string& title, const std::vector<std::string>& names, int32_t done, int32_t focus,
                    std::function<void(int32_t)> GuideLayer::*answer);

    Layout shade{view.Root(MatchRoot::Shade), "ui://Match/GuideShade"};
    Prompt info = MakePrompt("GuideInfo"), guideTips = MakePrompt("Guide_Tips"),
           mainTips = MakePrompt("GuideMask/MainTipsBg"), stickTips = MakePrompt("GuideMask/JoystickTips"),
           buttonTips = MakePrompt("GuideMask/BtnTips"), skipText = MakePrompt("GuideSkip/Prompt");
    engine::SceneObject &dialog = GetObject("GuideDialog"), &portraits = GetObject("GuideDialog/SpriteRoot"),
                        &perks = GetObject("GuideDialog/PerkMask");
    stage::Label &speaker = Get<stage::Label>("GuideDialog/NameItem"),
                 &speech = Get<stage::Label>("GuideDialog/DialogueItem");
    stage::Widget& arrow = Get<stage::Widget>("GuideArrow2");
    engine::SceneObject &skip = GetObject("GuideSkip"), &choice = GetObject("GuideChoice"),
                        &finish = GetObject("GuideFinish"), &countDown = GetObject("GuideCD");
    stage::AudioSource& voice = Get<stage::AudioSource>("GuideAudio");

    std::vector<std::string> choices; ///< text keys
    struct Control {
        engine::SceneObject *object = nullptr, *ring = nullptr; ///< null if it doesn't exist (yet)
    };
    std::array<Control, GuideControl::Count> controls;
    uint32_t shownButtons = kAllButtons, highlighted = 0; ///< one bit for each GuideControl
    bool othersFade = false, hasBackground = false, isSpeaking = false;
    float stickDirection = -1; ///< direction asked of the stick in quarter turns, or -1
    std::string gestureText;   ///< what to do with the highlighted button
    std::optional<engine::Vector3> arrowPlace;
    float aboveArrowPlace = 0;
    double countDownEnd = 0; ///< in seconds since the start of the program
    double finishTime = 0;   ///< when taps begin to close the result of an exercise, on the same clock
    float pitchRotation = 0; ///< rotation of the pitch on the screen, in degrees
    bool isCoached = false;  ///< the computer plays for the user
    bool hasTapped = false;  ///< the user has tapped or pressed a key since the last hand-over
    /// Fingers that were already down when the dialogue opened. Lifting them doesn't count as a tap.
    std::set<int> earlierTouches;
};

} // namespace drevan
