#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "stage/sound/AudioSource.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// What a user shall do with a button.
enum class GuideGesture { Press = 0, SwipeUp = 1, SwipeDown = 2, Hold = 3 };

/// What a prompt can light, by its number in tables and scripts. Bits of a mask stand for them too.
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
        ModeButton, ///< hands over to the computer
        Skip,       ///< the rest of the match
        Skill,
        Coach1,
        Coach2,
        Coach3,
        Count
    };
};

/// What stands over the match screen to teach: prompts that light what to press, people who speak, and what a training
/// asks. The tutorial says what is there, and in a first match TutorialHints. Only matches that teach have one:
/// `MatchPanelView::Instance()->Guide()`. To be called at hand-overs.
/// Where keys steer, prompts name the key.
class GuideLayer : public MatchRegion {
public:
    explicit GuideLayer(MatchPanelView& view);
    void OnFrame() override;

    // What to press. A direction counts quarter turns on the pitch, counter-clockwise from +x; -1 for none.
    void ShowGuideInfo(GuideGesture gesture, int32_t button, float direction, bool isCoachMode);
    void HideGuideInfo();
    /// He has pressed the button and forgotten the stick.
    void ShowGuideJoystick();
    void HideGuideJoystick();
    /// Those whose bits are set have a ring. All the others may fade, and the pitch with them.
    void Light(uint32_t controls, bool fades);
    bool LightsButton() const { return lit & kAllButtons; }
    /// The text key of what that button does.
    static const char* TextOf(int32_t control);
    /// The key or the button of a controller that does it; empty where he steers on the screen.
    std::string NameOf(GuideGesture gesture, int32_t control) const;
    /// How the user goes on once he has read something.
    std::string GoOnText() const;
    /// How far a way on the pitch is turned on the screen, in degrees.
    float ScreenAngle(float direction) const { return 90 * direction + turn; }

    /// A line about one button, while play goes on. HideGuideInfo takes it away.
    void ShowHint(GuideGesture gesture, int32_t control, const std::string& text);

    // Somebody speaks: a row of FirstMatchGuide.
    /// Gives back for how many seconds it stays at least: so many, or as long as what it shows.
    double ShowGuideDialog(int32_t id, double interval);
    void HideGuideDialog();
    void ShowGuideAudio(const std::string& name);

    /// Only these buttons are there, by the bits of their numbers.
    void ShowCtrlBtn(uint32_t buttons);
    static constexpr uint32_t kAllButtons = 0x7f;

    // Lines, already in the user's language; an empty one isn't there
    /// The first stands alone, the second and the fourth at the stick, the third and the fifth at the button. For a
    /// coach the fifth is about all of his.
    void ShowTips(const std::array<std::string, 5>& tips, int32_t button, bool isCoachMode);
    /// Says there what to hold while he plays on his own.
    void ShowNeededButton(int32_t control);
    void HideTips();
    /// Before he plays on his own.
    void ShowGuideTips(const std::string& text);
    void HideGuideTips();

    /// So many units above a place in the scene.
    void ShowTargetArrow(engine::Vector3 place, float above = 0);
    void HideTargetArrow();
    /// "Touch to go on"
    void ShowSkip();
    void HideSkip();
    void ActivateCanvasMask();
    /// All of it goes.
    void DeactiveGuideUI();

    // What a training asks
    void InitGuideChoice(std::vector<std::string> textKeys) { choices = std::move(textKeys); }
    /// Those whose bits are set in the mask are done. Return begins the one that has the focus.
    void ShowGuideChoice(int32_t choiceMask, int32_t focus);
    /// A button for each dialogue, named like its speaker. The title is a text key; it may be empty.
    void ShowTeamChoice(const std::vector<int32_t>& dialogs, const std::string& title);
    /// Counts down by itself.
    void ShowGuideCD(int32_t seconds, const std::string& text);
    void ShowUIBg();
    void HideUIBg();
    /// Stays until a tap, which `onFinishSeen` tells.
    void ShowGuideFinish(bool success, const std::string& performance);

    // What the user answers, told at a hand-over
    std::function<void(int32_t place)> onGuideChoice, onTeamChoice;
    std::function<void()> onFinishSeen;
    /// A finger anywhere, or a key that goes on.
    std::function<void()> onTouchUp;

private:
    /// A line, and before it what to press.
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
    /// Gives the controls their looks.
    void Dress();
    void DressRing(engine::SceneObject& ring, int32_t control);
    std::string NameOfWay() const;
    /// What that does where keys steer.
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
        engine::SceneObject *object = nullptr, *ring = nullptr; ///< null when there is none, or none yet
    };
    std::array<Control, GuideControl::Count> controls;
    uint32_t shownButtons = kAllButtons, lit = 0; ///< by bits
    bool othersFade = false, hasBackground = false, isSpeaking = false;
    float way = -1;          ///< for the stick, in quarter turns
    std::string gestureText; ///< what to do with the lit button
    std::optional<engine::Vector3> arrowPlace;
    float aboveArrowPlace = 0;
    double countDownEnd = 0; ///< in seconds since the start of the program
    double finishTime = 0;   ///< likewise, from when on a tap closes how an exercise went
    float turn = 0;          ///< of the pitch on the screen, in degrees
    bool isCoached = false;  ///< the computer plays for the user
    bool hasLetGo = false;   ///< since the last hand-over
};

} // namespace drevan
