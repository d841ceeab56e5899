/*
 * Shows prompts, dialogue and training windows over the match, and turns taps into answers. The
 * functions that show or hide something store their wishes in shared fields, and UpdateControls
 * derives the fading, the shade and the rings from these. There is one highlight mask, so the
 * latest call to Highlight decides, whichever prompt it came from. OnFrame collects taps, places
 * the arrow and runs the countdown. OnHandOver then spends the collected tap, either on closing
 * the result of an exercise or on onTouchUp.
 */
#include "hud/GuideLayer.h"

#include "data/ConfigMgr.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/KeyHelp.h"
#include "match/Match.h"
#include "presentation/MatchAudioMgr.h"
#include "services/LTLocalization.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Button.h"
#include "stage/screen/Pointer.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

using engine::SceneObject;

namespace {

/// Each control's object on the screen, the text key for what it does, and its function.
constexpr struct {
    // The rows have to follow the order of GuideControl, since a control's number is its index
    // here; the assertion below checks only how many there are. The default function,
    // e_ButtonFunction_Size, marks a control without a button function.
    const char *object, *text;
    ButtonFunction function = e_ButtonFunction_Size;
} kControls[] = {
    {"Sprint", "Speed", e_ButtonFunction_Sprint},
    {"Pass2", "Pass", e_ButtonFunction_ShortPass},
    {"Shot2", "Shoot", e_ButtonFunction_Shot},
    {"Through2", "Through", e_ButtonFunction_LongPass},
    {"Pressure", "Defense", e_ButtonFunction_Pressure},
    {"Switch3", "Switch", e_ButtonFunction_Switch},
    {"Sliding", "Slide", e_ButtonFunction_Sliding},
    {"New Joystick", ""},
    {"AutoPlay", "Keys_Computer"},
    {"n29", "GameSkip"},
    {"Skill", "Keys_Skill", e_ButtonFunction_Skill},
    {"CoachBtn1", ""},
    {"CoachBtn2", ""},
    {"CoachBtn3", ""},
};
static_assert(std::size(kControls) == GuideControl::Count);

/// Returns the order button that stands in for a control in coach mode, or the control itself if there is none.
int32_t CoachControl(int32_t control)
{
    switch (control) {
    case GuideControl::Shot:
    case GuideControl::Sliding: return GuideControl::Coach1;
    case GuideControl::Pass: return GuideControl::Coach2;
    case GuideControl::Sprint:
    case GuideControl::Pressure: return GuideControl::Coach3;
    default: return control;
    }
}

} // namespace

GuideLayer::GuideLayer(MatchPanelView& view) : MatchRegion(view, MatchRoot::Guide, "ui://Match/GuideLayer")
{
    // Skip lies below another root than the other controls, which is why UpdateControls treats its
    // fading separately. A control that isn't found stays null and is passed over there.
    for (size_t i = 0; i < controls.size(); ++i)
        controls[i].object =
            view.Root(i == GuideControl::Skip ? MatchRoot::Always : MatchRoot::Controls).FindBelow(kControls[i].object);
    Watch();
}

void GuideLayer::OnHandOver(Match& match)
{
    // Where the stick leads on the pitch when it is pushed up.
    const IntVector3 up = StickMapping().Map({0, 10000, 0}, launch->userInput.view, match);
    // If pushing up leads along +x, atan2 gives 0 and the rotation is 90, so ScreenAngle(0) is 90:
    // +x points up on the screen. A zero vector has no angle, so the last rotation stays.
    if (up != IntVector3()) pitchRotation = 90 - static_cast<float>(std::atan2(up.y, up.x)) * engine::kDegrees;
    isCoached = !match.UserTeam().HasUserControl();
    // The choice, the result of an exercise and ShowUIBg change only their own state. This call
    // brings the shade and the fading into line with them.
    UpdateControls();
    if (!std::exchange(hasTapped, false)) return;
    if (finish.IsActiveSelf()) {
        if (GetEngine().clock.UnscaledTime() < finishTime) return; // that tap was still meant for the game
        // Hidden before the callback runs, so that the callback can show another result without
        // having it closed here.
        finish.SetActive(false);
        if (onFinishSeen) onFinishSeen();
    } else if (onTouchUp) {
        onTouchUp();
    }
}

void GuideLayer::OnFrame()
{
    ReadTouches();
    PlaceArrow();
    CountDown();
    // True only in the frame in which the voice has fallen silent, because exchange returns the
    // state of the frame before. The crowd that ShowGuideAudio turned down then gets its full
    // volume back.
    if (std::exchange(isSpeaking, voice.IsPlaying()) && !voice.IsPlaying() && MatchAudioMgr::Instance())
        MatchAudioMgr::Instance()->ChangeChreeVolum(1);
}

void GuideLayer::ReadTouches()
{
    const engine::Input& input = GetEngine().input;
    // The erase comes before the test for IsHeld, and |= always evaluates its right side. A
    // finger's id is therefore forgotten when the finger is lifted, even if the tap doesn't count;
    // otherwise a later touch with the same id would be ignored.
    for (const engine::Touch& touch : input.touches)
        if (touch.phase == engine::Touch::Phase::Ended)
            hasTapped |= earlierTouches.erase(touch.id) == 0 && !launch->IsHeld();
    if (launch->IsHeld()) return;
    const auto wasPressed = [&](const char* key) { return input.WasPressed(key); };
    const bool isPressed = std::ranges::any_of(std::array{"Return", "Space", "Pad a"}, wasPressed) ||
                           launch->userInput.IsKickPressed(input);
    hasTapped |= isPressed;
}

// The look of the controls

void GuideLayer::Highlight(uint32_t controls, bool fades)
{
    highlighted = controls;
    othersFade = fades;
    UpdateControls();
}

void GuideLayer::UpdateControls()
{
    const bool hasWindow = dialog.IsActiveSelf() || choice.IsActiveSelf() || finish.IsActiveSelf() || hasBackground;
    // If Skip is highlighted, the match stays bright while other controls fade, because dimming
    // would include Skip's own root, Always. An open window dims it regardless.
    const bool fades = hasWindow || othersFade,
               isDim = hasWindow || (othersFade && !(highlighted >> GuideControl::Skip & 1));
    constexpr float kFaded = 0.3f;
    shade.Object().SetActive(isDim);
    shade.Get<stage::Image>().colour.alpha = hasWindow ? 0.78f : 0.55f;
    for (const MatchRoot root : {MatchRoot::Play, MatchRoot::Always})
        view.Root(root).GetComponent<stage::Widget>()->alpha = isDim ? kFaded : 1;
    for (int32_t i = 0; i < GuideControl::Count; ++i) {
        auto& [control, ring] = controls[i];
        if (!control) continue;
        // Only bits 0 to 6, the buttons before Stick, obey ShowCtrlBtn. ShowCtrlBtn(0) hides these
        // seven and leaves the stick, the mode button and the orders.
        const bool isHighlighted = highlighted >> i & 1, isShown = i >= GuideControl::Stick || shownButtons >> i & 1;
        // Hiding wins over a highlight, and a highlight wins over fading.
        if (i != GuideControl::Skip)
            control->GetComponent<stage::Widget>()->alpha = !isShown ? 0 : isHighlighted || !fades ? 1 : kFaded;
        if (isHighlighted && !ring) ring = &Layout(*control, "ui://Match/GuideRing").Object();
        if (ring) UpdateRing(*ring, i);
    }
}

// The stick's ring shows a direction, the others show the gesture in words. With a pitch rotation
// of 90, direction 1 lies at 180 degrees, which is left on the screen.
void GuideLayer::UpdateRing(SceneObject& ring, int32_t control)
{
    const bool isStick = control == GuideControl::Stick;
    ring.SetActive(highlighted >> control & 1);
    SceneObject& sign = *ring.Find("Way");
    sign.SetActive(isStick && stickDirection >= 0);
    sign.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 0, ScreenAngle(stickDirection)}));
    const bool isAtTop =
        control == GuideControl::ModeButton || control == GuideControl::Skip; // no room for text above it
    ring.Find("Act")->SetActive(!isStick && !isAtTop && !gestureText.empty());
    ring.FindComponent<stage::Label>("Act/Text")->text = gestureText;
}

// Prompts

void GuideLayer::Prompt::Show(const std::string& newKey, const std::string& newText)
{
    // Without a text, the box is hidden and its contents stay as they were. Otherwise the widths
    // add up from the left: a key 60 wide gets a plate of 84, so `right` is 96 and the text starts
    // at 108; if the text is 200 wide, the box becomes 332. Without a key, the text starts at 24.
    constexpr float kEdge = 12, kGap = 12;
    SceneObject& plate = *key.Object().Parent();
    box.SetActive(!newText.empty());
    if (newText.empty()) return;
    key.text = newKey;
    text.text = newText;
    plate.SetActive(!newKey.empty());
    float right = kEdge;
    if (!newKey.empty()) {
        auto& widget = *plate.GetComponent<stage::Widget>();
        widget.size.x = std::max(key.TextSize().x + 24, 48.0f);
        right += widget.size.x;
    }
    text.Object().transform.SetLocalPosition({right + kGap, 0, 0});
    box.GetComponent<stage::Widget>()->size.x = right + kGap + text.TextSize().x + kGap + kEdge;
}

GuideLayer::Prompt GuideLayer::MakePrompt(const std::string& part)
{
    return {GetObject(part), Get<stage::Label>(part + "/miniBtn/btnName"), Get<stage::Label>(part + "/Text")};
}

const char* GuideLayer::TextOf(int32_t control) { return kControls[control].text; }

// An empty result means that there is no key to name, as for a control of -1. The stick and the
// mode button are handled before the table is used, because their rows have no function.
std::string GuideLayer::NameOf(GuideGesture gesture, int32_t control) const
{
    if (launch->userInput.UseTouch() || control < 0 || control >= GuideControl::Count) return {};
    const InputDevice& device = launch->userInput.Device();
    if (control == GuideControl::Stick) return device.NameOfStick();
    if (control == GuideControl::ModeButton) return launch->userInput.UseJoystick() ? "" : KeyHelp::kComputerKey;
    const ButtonFunction function = kControls[control].function;
    if (function == e_ButtonFunction_Size) return {};
    // Some swipes have keys of their own.
    if (gesture == GuideGesture::SwipeUp && control == GuideControl::Pass)
        return device.NameOf(e_ButtonFunction_HighPass);
    if (gesture == GuideGesture::SwipeUp && control == GuideControl::Sprint)
        return device.NameOf(e_ButtonFunction_Skill);
    // Other swipes are named as a combination: the key for the swipe, a plus sign and the key of
    // the button. Press and Hold give the button's key alone.
    const bool isSwipe = gesture == GuideGesture::SwipeUp || gesture == GuideGesture::SwipeDown;
    const SwipeDirection swipe = gesture == GuideGesture::SwipeUp ? SwipeDirection::Up : SwipeDirection::Down;
    return (isSwipe ? device.NameOf(swipe, !IsForDefence(function)) + " + " : "") + device.NameOf(function);
}

std::string GuideLayer::NameOfDirection() const
{
    const InputDevice& device = launch->userInput.Device();
    // The remainder of a negative number is negative in C++, hence the added 8: -90 degrees gives
    // -2 and then 6, which is down.
    const auto eighth = (std::lround(ScreenAngle(stickDirection) / 45) % 8 + 8) % 8; // counter-clockwise from the right
    std::string name;
    // Eighths 2 and 6 are straight up and down, so they get no sideways key, while 0 and 4 get
    // nothing else. 135 degrees gives 3, named as left and then up.
    if (eighth % 4 != 2)
        name = device.NameOf(eighth > 2 && eighth < 6 ? e_ButtonFunction_Left : e_ButtonFunction_Right);
    if (eighth % 4 == 0) return name;
    return name + (name.empty() ? "" : " ") + device.NameOf(eighth < 4 ? e_ButtonFunction_Up : e_ButtonFunction_Down);
}

// A control below 0 means that only a direction is asked for. The two special swipes have to match
// those in NameOf, so that the text fits the key.
std::string GuideLayer::TextOfKey(GuideGesture gesture, int32_t control)
{
    const char* key = control < 0                                                           ? "Keys_Run"
                      : gesture == GuideGesture::SwipeUp && control == GuideControl::Pass   ? "Keys_HighPass"
                      : gesture == GuideGesture::SwipeUp && control == GuideControl::Sprint ? "Keys_Skill"
                                                                                            : TextOf(control);
    const std::string text = LTLocalization::GetText(key);
    return gesture == GuideGesture::Hold ? TextWith("Guide_HoldKey", text) : text;
}

// The keys named here have to be among those that ReadTouches accepts as a tap.
std::string GuideLayer::ContinueText() const
{
    if (launch->userInput.UseTouch()) return LTLocalization::GetText("ClickCT");
    return TextWith("Guide_GoOn", launch->userInput.UseJoystick() ? "A" : "Enter");
}

/// On a keyboard or controller, a swipe is an ordinary press.
std::string GuideLayer::TextOf(GuideGesture gesture) const
{
    const bool isTouch = launch->userInput.UseTouch();
    const char* key = gesture == GuideGesture::Hold                ? "TutorialAction2"
                      : !isTouch || gesture == GuideGesture::Press ? "TutorialAction1"
                      : gesture == GuideGesture::SwipeUp           ? "Guide_SwipeUp"
                                                                   : "Guide_SwipeDown";
    return LTLocalization::GetText(key);
}

/// With touch controls there is no line of text, since the highlighted buttons say enough.
void GuideLayer::ShowGuideInfo(GuideGesture gesture, int32_t button, float direction, bool isCoachMode)
{
    // The direction and gestureText have to be stored before the call to Highlight, since
    // UpdateRing reads both.
    stickDirection = direction;
    std::string keys = NameOf(gesture, button);
    if (stickDirection >= 0 && !launch->userInput.UseTouch())
        keys = keys.empty() ? NameOfDirection() : NameOfDirection() + " + " + keys;
    gestureText = TextOf(gesture);
    info.Show(keys, keys.empty() ? "" : TextOfKey(gesture, button));
    if (!keys.empty()) mainTips.box.SetActive(false); // both have the same place
    // A shift by -1 is undefined, so having no button gives an empty mask. Shot with a direction
    // gives 0x84, bits 2 and 7; in coach mode it gives 0x880, with bit 11 for Coach1.
    const uint32_t highlights = button < 0 ? 0 : 1u << (isCoachMode ? CoachControl(button) : button);
    Highlight(highlights | (stickDirection >= 0 ? 1u << GuideControl::Stick : 0), true);
}

void GuideLayer::HideGuideInfo()
{
    info.box.SetActive(false);
    stickDirection = -1;
    // ShowTips and ShowNeededButton highlight without setting this text, so a leftover would
    // appear at their rings.
    gestureText.clear();
    Highlight(0, false);
}

void GuideLayer::ShowHint(GuideGesture gesture, int32_t control, const std::string& text)
{
    info.Show(NameOf(gesture, control), text);
    gestureText = TextOf(gesture);
    // Coach mode comes from the last hand-over here, not from the caller. The control can't be -1,
    // since it is used as the width of a shift.
    Highlight(1u << (isCoached ? CoachControl(control) : control), false);
}

void GuideLayer::ShowGuideJoystick()
{
    const bool isTouch = launch->userInput.UseTouch();
    if (!isTouch && stickDirection >= 0) return; // the prompt already names the key
    stickTips.Show(NameOf(GuideGesture::Press, GuideControl::Stick),
                   LTLocalization::GetText(isTouch ? "Guide_Stick" : "Keys_Run"));
}

void GuideLayer::HideGuideJoystick() { stickTips.box.SetActive(false); }

void GuideLayer::ShowCtrlBtn(uint32_t buttons)
{
    shownButtons = buttons;
    UpdateControls();
}

// Dialogue

double GuideLayer::ShowGuideDialog(int32_t id, double interval)
{
    const auto table = ConfigMgr::Instance().Table();
    const Config::FirstMatchGuideDefine* row = table->GetFirstMatchGuideByID(id);
    if (!row) {
        engine::Log::Error("FirstMatchGuide has no row {}", id);
        return interval;
    }
    speaker.text = LTLocalization::GetText(row->Name);
    speech.text = LTLocalization::GetText(row->Text);
    for (const auto& portrait : portraits.Children())
        portrait->SetActive(portrait->name == row->Image);
    const std::string perk = "Perk_" + std::to_string(row->Perk);
    perks.SetActive(row->Perk > 0);
    // Only the picture of the row's perk is shown, and the first clip of its animation can
    // lengthen the stay: an interval of 3 with a clip of 4.5 returns 4.5.
    for (const auto& picture : perks.Children()) {
        picture->SetActive(picture->name == perk);
        const auto* animation = picture->GetComponent<stage::Animation>();
        if (picture->IsActiveSelf() && animation && !animation->clips.empty())
            interval = std::max<double>(interval, animation->clips.front()->length);
    }
    Get<stage::Label>("GuideDialog/GoOn").text = ContinueText();
    dialog.SetActive(true);
    for (const engine::Touch& touch : GetEngine().input.touches)
        if (touch.phase != engine::Touch::Phase::Ended) earlierTouches.insert(touch.id);
    if (!row->Audio.empty()) ShowGuideAudio(row->Audio);
    // This comes after the dialogue is switched on, because it calls UpdateControls, which darkens
    // the match only for a window that is already active.
    ShowCtrlBtn(0);
    return interval;
}

void GuideLayer::HideGuideDialog()
{
    dialog.SetActive(false);
    ShowCtrlBtn(kAllButtons);
}

void GuideLayer::ShowGuideAudio(const std::string& name)
{
    constexpr float kQuiet = 0.2f; // volume of the crowd during the speech
    voice.sound = GetEngine().resources.Load<stage::Sound>("Audio/" + name);
    voice.Play();
    // The crowd is turned down only if the voice really plays, since OnFrame restores the volume
    // only after it has seen the voice stop.
    if (voice.IsPlaying() && MatchAudioMgr::Instance()) MatchAudioMgr::Instance()->ChangeChreeVolum(kQuiet);
}

// Tips

void GuideLayer::ShowTips(const std::array<std::string, 5>& tips, int32_t button, bool isCoachMode)
{
    const std::string name = isCoachMode ? "" : NameOf(GuideGesture::Press, button);
    mainTips.Show({}, isCoachMode ? "" : tips[0]);
    stickTips.Show({}, tips[3].empty() ? tips[1] : tips[3]);
    buttonTips.Show(name, tips[4].empty() ? tips[2] : tips[4]);
    constexpr uint32_t kCoachButtons = 7u << GuideControl::Coach1;
    uint32_t highlights = 0;
    // In coach mode, tips[2] alone highlights just the order that stands in for the button. If
    // either text is given outside this first case, the button must not be -1; without them it
    // isn't used for the mask.
    if (isCoachMode && !tips[4].empty())
        highlights = kCoachButtons;
    else if (!(tips[2].empty() && tips[4].empty()))
        highlights = 1u << (isCoachMode ? CoachControl(button) : button);
    Highlight(highlights, false);
}

void GuideLayer::ShowNeededButton(int32_t control)
{
    // Unlike ShowGuideInfo, this keeps its text with touch controls, where NameOf is empty. It
    // shares its box with ShowTips, so HideTips removes it.
    buttonTips.Show(NameOf(GuideGesture::Hold, control), TextOfKey(GuideGesture::Hold, control));
    Highlight(1u << control, false);
}

void GuideLayer::HideTips()
{
    for (const Prompt* prompt : {&mainTips, &stickTips, &buttonTips})
        prompt->box.SetActive(false);
    Highlight(0, false);
}

void GuideLayer::ShowGuideTips(const std::string& text) { guideTips.Show({}, text); }
void GuideLayer::HideGuideTips() { guideTips.box.SetActive(false); }

void GuideLayer::ShowSkip()
{
    skipText.Show({}, ContinueText());
    skip.SetActive(true);
}
void GuideLayer::HideSkip() { skip.SetActive(false); }

void GuideLayer::ShowTargetArrow(engine::Vector3 place, float above)
{
    arrowPlace = place;
    aboveArrowPlace = above;
}
void GuideLayer::HideTargetArrow() { arrowPlace.reset(); }

// Runs in each frame, because a fixed point of the scene can move on the screen. Without a point,
// or if Locate finds no place for it, the arrow is hidden.
void GuideLayer::PlaceArrow()
{
    const auto place = arrowPlace ? view.Locate(*arrowPlace, Object()) : std::nullopt;
    arrow.Object().SetActive(place.has_value());
    if (place) arrow.Object().transform.SetLocalPosition({place->x, place->y + aboveArrowPlace, 0});
}

void GuideLayer::ActivateCanvasMask()
{
    constexpr double kMask = 0.75; // seconds for which the mask covers the match
    view.HideFor(kMask);
    launch->Do([](Match& match) { match.outbox.Send(RestartMask{.kind = SetPieceType::FreeKick}); });
}

void GuideLayer::DeactiveGuideUI()
{
    HideGuideInfo();
    HideTips();
    HideGuideTips();
    HideSkip();
    HideTargetArrow();
    HideUIBg();
    for (SceneObject* part : {&choice, &finish, &countDown})
        part->SetActive(false);
    // This comes last, because it calls UpdateControls, which has to find the windows closed and
    // the background flag cleared before it removes the shade.
    HideGuideDialog();
}

// Training sessions

void GuideLayer::OpenChoice(const std::string& title, const std::vector<std::string>& names, int32_t done,
                            int32_t focus, std::function<void(int32_t)> GuideLayer::*answer)
{
    // `answer` points to the member and not to the function in it, so the callback is looked up
    // when the user answers. Three rows give a window height of 148 + 3 * 80 = 388.
    constexpr float kRow = 80, kAround = 148;
    SceneObject& rows = GetObject("GuideChoice/Rows");
    for (const auto& old : rows.Children())
        old->Destroy();
    SceneObject* focused = nullptr;
    Get<stage::Label>("GuideChoice/Title").text = LTLocalization::GetText(title);
    for (size_t i = 0; i < names.size(); ++i) {
        Layout row(rows, "ui://Match/GuideChoiceRow");
        row.Object().transform.SetLocalPosition({0, -kRow * static_cast<float>(i), 0});
        row.GetObject("Done").SetActive(done >> i & 1);
        if (static_cast<int32_t>(i) == focus) focused = &row.Object();
        auto& button = row.Get<stage::Button>();
        button.title = names[i];
        button.onClick = [this, i, answer] {
            // Closed before the answer is passed on, so that a callback can open the next choice.
            choice.SetActive(false);
            launch->Do([this, i, answer](Match&) {
                if (this->*answer) (this->*answer)(static_cast<int32_t>(i));
            });
        };
    }
    choice.GetComponent<stage::Widget>()->size.y = kAround + kRow * static_cast<float>(names.size());
    choice.SetActive(true);
    if (focused) GetEngine().Get<stage::Pointer>().Select(focused);
}

void GuideLayer::ShowGuideChoice(int32_t choiceMask, int32_t focus)
{
    // InitGuideChoice has to be called first; without its keys, the window has a title but no
    // rows.
    std::vector<std::string> names;
    for (const std::string& key : choices)
        names.push_back(LTLocalization::GetText(key));
    OpenChoice("Guide_ChooseTraining", names, choiceMask, focus, &GuideLayer::onGuideChoice);
}

void GuideLayer::ShowTeamChoice(const std::vector<int32_t>& dialogs, const std::string& title)
{
    const auto table = ConfigMgr::Instance().Table();
    std::vector<std::string> names;
    for (const int32_t id : dialogs) {
        const Config::FirstMatchGuideDefine* row = table->GetFirstMatchGuideByID(id);
        // An unknown id still gets a row, though without a name, so that the index given to
        // onTeamChoice matches the position in `dialogs`.
        names.push_back(row ? LTLocalization::GetText(row->Name) : "");
    }
    OpenChoice(title.empty() ? "Guide_ChooseTeam" : title, names, 0, 0, &GuideLayer::onTeamChoice);
}

void GuideLayer::ShowGuideCD(int32_t seconds, const std::string& text)
{
    Get<stage::Label>("GuideCD/Text").text = text;
    countDownEnd = GetEngine().clock.UnscaledTime() + seconds;
    countDown.SetActive(true);
    CountDown();
}

void GuideLayer::CountDown()
{
    if (!countDown.IsActiveSelf()) return;
    const double left = countDownEnd - GetEngine().clock.UnscaledTime();
    // Rounded up, so 2.3 seconds show as 3, and the countdown is hidden in the same call in which
    // it reaches 0.
    Get<stage::Label>("GuideCD/Seconds").text = std::to_string(static_cast<int32_t>(std::ceil(left)));
    countDown.SetActive(left > 0);
}

void GuideLayer::ShowUIBg() { hasBackground = true; }
void GuideLayer::HideUIBg() { hasBackground = false; }

void GuideLayer::ShowGuideFinish(bool success, const std::string& performance)
{
    SetPicture(Get<stage::Image>("GuideFinish/Icon"), success ? "ui://Common/icon-medal" : "ui://Common/icon-replay");
    Get<stage::Label>("GuideFinish/Text").text = performance;
    Get<stage::Label>("GuideFinish/Tips").text = ContinueText();
    // OnHandOver drops taps until this time, so a result stays for at least a second.
    finishTime = GetEngine().clock.UnscaledTime() + 1;
    finish.SetActive(true);
}

} // namespace drevan
