/*
 * Turns the state of keys, buttons and sticks into input steps for a match. Poll gathers presses
 * under both meanings of the buttons, attack and defence, because only Step learns which one
 * applies. Step merges what was gathered with what is down now, and then clears it. The devices
 * differ mainly in Read, which maps the engine's names to ButtonFunction bits and a direction.
 * Buttons in `ignored` stay silent until Poll finds them released.
 */
#include "driver/InputDevice.h"

#include "driver/ControlLayout.h"

#include <cctype>
#include <cmath>

namespace drevan {

namespace {

bool IsDown(const engine::Input& input, std::string_view name)
{
    // An empty name stands for a key that the device doesn't have, and is never down. A press
    // counts even if the key is no longer held, and an axis counts from beyond half its way.
    return !name.empty() && (input.IsHeld(name) || input.WasPressed(name) || input.Axis(name) > 0.5f); // a trigger
}

/// Returns the name of a key or button for the user, from its name in the engine.
std::string LabelOf(std::string_view name)
{
    constexpr std::string_view kPad = "Pad ";
    constexpr std::pair<std::string_view, const char*> kLabels[] = {
        {"Up", "↑"},
        {"Right", "→"},
        {"Down", "↓"},
        {"Left", "←"},
        {"Pad leftshoulder", "LB"},
        {"Pad rightshoulder", "RB"},
        {"Pad lefttrigger", "LT"},
        {"Pad righttrigger", "RT"},
    };
    for (const auto& [known, label] : kLabels)
        if (name == known) return label;
    if (!name.starts_with(kPad)) return std::string(name);
    // The first letter after the prefix is the label: "Pad a" becomes "A".
    return std::string(1, static_cast<char>(std::toupper(name[kPad.size()])));
}

/// Returns the engine's name of a key. Most ids are character codes.
std::string KeyName(int32_t id)
{
    switch (id) {
    case 0: return {};
    case ' ': return "Space";
    case 273: return "Up";
    case 274: return "Down";
    case 275: return "Right";
    case 276: return "Left";
    // Letters become capitals: 97, the code of "a", gives "A".
    default: return std::string(1, static_cast<char>(std::toupper(id)));
    }
}

/// Returns the engine's names of the keys, by ButtonFunction. README.md repeats them; all other texts ask the devices.
const std::array<std::string, e_ButtonFunction_Size>& Keys()
{
    // Built on the first call and then kept, so references to the names stay valid.
    static const auto keys = [] {
        std::array<std::string, e_ButtonFunction_Size> names;
        for (size_t i = 0; i < names.size(); ++i)
            names[i] = KeyName(GameDefines::kDefaultKeyIDs[i]);
        return names;
    }();
    return keys;
}

// One bit for each button that counts only in attack. Step uses it to pick the kicks out of a
// frame.
constexpr uint32_t kKicks = [] {
    uint32_t kicks = 0;
    for (int32_t button = 0; button < e_ButtonFunction_Size; ++button)
        if (IsForAttack(button)) kicks |= 1u << button;
    return kicks;
}();

/// Returns whether a key may press a button now: some keys mean one button in attack and another in defence. Coaches'
/// orders have no keys.
bool IsAvailable(int32_t button, bool isAttack)
{
    if (IsForAttack(button)) return isAttack;
    if (IsForDefence(button)) return !isAttack;
    return button < e_ButtonFunction_Coach_1 || button > e_ButtonFunction_Coach_5;
}

constexpr ButtonMeaning kPadButtons[] = {
    {"Pad a", e_ButtonFunction_ShortPass, e_ButtonFunction_Pressure},
    {"Pad b", e_ButtonFunction_Shot, e_ButtonFunction_Sliding},
    {"Pad x", e_ButtonFunction_HighPass, e_ButtonFunction_Size},
    {"Pad y", e_ButtonFunction_LongPass, e_ButtonFunction_Size},
    {"Pad leftshoulder", e_ButtonFunction_Size, e_ButtonFunction_Switch},
    {"Pad rightshoulder", e_ButtonFunction_Sprint, e_ButtonFunction_Sprint},
    {"Pad lefttrigger", e_ButtonFunction_Skill, e_ButtonFunction_Skill},
};
/// The names are those of the buttons' objects on the match screen.
constexpr ButtonMeaning kTouchButtons[] = {
    {"Sprint", e_ButtonFunction_Sprint, e_ButtonFunction_Sprint},
    {"Skill", e_ButtonFunction_Skill, e_ButtonFunction_Skill},
    {"Pass2", e_ButtonFunction_ShortPass, e_ButtonFunction_Size},
    {"Shot2", e_ButtonFunction_Shot, e_ButtonFunction_Size},
    {"Through2", e_ButtonFunction_LongPass, e_ButtonFunction_Size},
    {"Pressure", e_ButtonFunction_Size, e_ButtonFunction_Pressure},
    {"Switch3", e_ButtonFunction_Size, e_ButtonFunction_Switch},
    {"Sliding", e_ButtonFunction_Size, e_ButtonFunction_Sliding},
};
/// The coach's orders: shoot or slide, pass or support, dribble or press. The computer's players read them as buttons.
constexpr ButtonMeaning kCoachButtons[] = {
    {"CoachBtn1", e_ButtonFunction_Shot, e_ButtonFunction_Sliding},
    {"CoachBtn2", e_ButtonFunction_ShortPass, e_ButtonFunction_Sprint},
    {"CoachBtn3", e_ButtonFunction_Sprint, e_ButtonFunction_Pressure},
};

IntVector3 ReadPadStick(const engine::Input& input)
{
    constexpr int64_t kStep = 1000, kDeadZone = 2000;
    // The integer division cuts towards 0 in steps of a tenth, so that small jitter rarely changes
    // the direction: 0.37 becomes 3700 and then 3000.
    const auto read = [&](std::string_view axis) { return std::lround(input.Axis(axis) * 10000) / kStep * kStep; };
    const int64_t x = read("Pad leftx"), y = -read("Pad lefty"); // the engine's y axis points down
    // The stick is at rest only if both axes are below 0.2. Once one of them reaches 2000, a 1000
    // on the other counts too and turns the direction.
    if (std::abs(x) < kDeadZone && std::abs(y) < kDeadZone) return {};
    // Only the angle is kept, not how far the stick is pushed.
    return IntVector3(x, y, 0).NormalizedOr({});
}

} // namespace

void InputDevice::Poll(const engine::Input& input)
{
    for (const bool isAttack : {false, true}) {
        const InputFrame frame = ReadAll(input, isAttack);
        held[isAttack] = frame.buttons;
        // Has to come before `pressed` is updated, so that a released button leaves `ignored` and
        // one that is still held adds no press. With 0b0110 ignored and 0b0101 held, 0b0100 stays
        // ignored and 0b0001 is added to `pressed`.
        ignored[isAttack] &= held[isAttack];
        pressed[isAttack] |= held[isAttack] & ~ignored[isAttack];
        // The latest swipe counts, and a frame without one doesn't erase it.
        if (frame.swipe != SwipeDirection::None) swiped[isAttack] = frame.swipe;
    }
}

void InputDevice::ForgetAllBut(uint32_t buttons)
{
    pressed = {};
    swiped = {};
    // Starts from what the last Poll saw and replaces the old set. With 0b0110 held and 0b0010 in
    // `buttons`, 0b0100 is ignored until released, while 0b0010 still counts in the next step if
    // it is down then.
    ignored = {held[0] & ~buttons, held[1] & ~buttons};
}

InputFrame InputDevice::ReadAll(const engine::Input& input, bool isAttack) const
{
    InputFrame frame = Read(input, isAttack);
    if (IsDown(input, isAttack ? swipes.upInAttack : swipes.upInDefence)) frame.swipe = SwipeDirection::Up;
    // Checked last, so down wins if both swipes are pressed.
    if (IsDown(input, swipes.down)) frame.swipe = SwipeDirection::Down;
    return frame;
}

std::string InputDevice::NameOf(SwipeDirection swipe, bool isAttack) const
{
    if (swipe == SwipeDirection::Down) return LabelOf(swipes.down);
    return LabelOf(isAttack ? swipes.upInAttack : swipes.upInDefence);
}

InputFrame InputDevice::Step(const engine::Input& input, bool isAttack)
{
    InputFrame frame = ReadAll(input, isAttack);
    // Read with the meanings for attack even in defence, so that lastKicks already knows the held
    // kick keys when the side wins the ball.
    const uint32_t kicks = Read(input, true).buttons & kKicks;
    if (isAttack && !wasAttack) {
        // Only kicks that were also down in the last step are ignored; one that was first pressed
        // since then is meant for the ball. Example: "Pad a" held for pressure in defence would
        // otherwise become a short pass at once.
        ignored[true] |= kicks & lastKicks;
        // Poll has gathered the same held keys as presses for attack, so they have to be removed
        // here as well.
        pressed[true] &= ~ignored[true];
    }
    wasAttack = isAttack;
    lastKicks = kicks;
    // A button that was tapped between two steps still shows up in this one. The exchange clears
    // both entries, so presses under the meaning that doesn't apply are dropped and can't surface
    // in a later step.
    frame.buttons = (frame.buttons & ~ignored[isAttack]) | std::exchange(pressed, {})[isAttack];
    const SwipeDirection before = std::exchange(swiped, {})[isAttack];
    // A swipe that is down now goes before one that was gathered earlier.
    if (frame.swipe == SwipeDirection::None) frame.swipe = before;
    return frame;
}

KeyboardInputDevice::KeyboardInputDevice() : InputDevice({"F", "F", "V"}) {}

std::string KeyboardInputDevice::NameOf(ButtonFunction button) const { return LabelOf(Keys()[button]); }

std::string KeyboardInputDevice::NameOfStick() const
{
    return NameOf(e_ButtonFunction_Left) + " " + NameOf(e_ButtonFunction_Up) + " " + NameOf(e_ButtonFunction_Right) +
           " " + NameOf(e_ButtonFunction_Down);
}

bool KeyboardInputDevice::WasUsed(const engine::Input& input)
{
    return std::ranges::any_of(Keys(), [&](const std::string& key) { return input.WasPressed(key); });
}

bool KeyboardInputDevice::IsKickPressed(const engine::Input& input) const
{
    // The end is exclusive, so KeeperRush itself isn't checked. The range depends on the order of
    // ButtonFunction.
    return std::any_of(&Keys()[e_ButtonFunction_LongPass], &Keys()[e_ButtonFunction_KeeperRush],
                       [&](const std::string& key) { return input.WasPressed(key); });
}

InputFrame KeyboardInputDevice::Read(const engine::Input& input, bool isAttack) const
{
    InputFrame frame;
    for (int32_t i = 0; i < e_ButtonFunction_Size; ++i)
        if (IsAvailable(i, isAttack) && IsDown(input, Keys()[i])) frame.Press(static_cast<ButtonFunction>(i));

    // Uses IsHeld alone, unlike the buttons above, so a direction key that is already released no
    // longer steers.
    const auto isHeld = [&](ButtonFunction button) { return int64_t{input.IsHeld(Keys()[button])}; };
    // Opposite keys cancel each other out. Right and Up together give (10000, 10000), which is
    // then normalized, so that diagonals are no longer than straight directions.
    const int64_t x = isHeld(e_ButtonFunction_Right) - isHeld(e_ButtonFunction_Left);
    const int64_t y = isHeld(e_ButtonFunction_Up) - isHeld(e_ButtonFunction_Down);
    frame.direction = IntVector3(x * 10000, y * 10000, 0).NormalizedOr({});
    return frame;
}

bool ButtonInputDevice::WasUsed(const engine::Input& input)
{
    return std::ranges::any_of(buttons, [&](const ButtonMeaning& button) { return input.WasPressed(button.name); });
}

bool ButtonInputDevice::IsKickPressed(const engine::Input& input) const
{
    return std::ranges::any_of(buttons, [&](const ButtonMeaning& button) {
        // The meaning in attack decides, even if the side is defending at the moment.
        return IsForAttack(button.attack) && input.WasPressed(button.name);
    });
}

/// Returns the label of a button. The stick's directions are arrows.
std::string ButtonInputDevice::NameOf(ButtonFunction button) const
{
    constexpr std::array kDirections = {"Up", "Right", "Down", "Left"};
    // Depends on the four directions being the first values of ButtonFunction, in the order of
    // this array.
    if (button <= e_ButtonFunction_Left) return LabelOf(kDirections[button]);
    // The caller doesn't say whether the side attacks, so both columns are searched, and the first
    // match counts.
    const auto found = std::ranges::find_if(
        buttons, [&](const ButtonMeaning& meaning) { return button == meaning.attack || button == meaning.defence; });
    return found == buttons.end() ? "" : LabelOf(found->name);
}

InputFrame ButtonInputDevice::Read(const engine::Input& input, bool isAttack) const
{
    InputFrame frame;
    for (const auto& [name, attack, defence] : buttons) {
        const ButtonFunction button = isAttack ? attack : defence;
        if (button != e_ButtonFunction_Size && IsDown(input, name)) frame.Press(button);
    }
    return frame;
}

// The keys for a swipe are free just then: LB switches players only in defence, Y plays through balls only in attack.
GamepadInputDevice::GamepadInputDevice()
    : ButtonInputDevice(kPadButtons, {"Pad leftshoulder", "Pad y", "Pad righttrigger"})
{
}

bool GamepadInputDevice::WasUsed(const engine::Input& input)
{
    // A controller may have been put down on its stick, which then only jitters.
    constexpr int64_t kJitter = 5000;
    const IntVector3 now = ReadPadStick(input);
    const bool isMoved = IntVector3::Distance(now, stick) > kJitter;
    // Updated before the buttons are asked, so that a button press can't keep the stick from being
    // followed. Small changes leave the old direction in place and thus add up until they exceed
    // the limit.
    if (isMoved) stick = now;
    // Letting go of the stick isn't a use, but it is remembered above, so that the next push
    // counts even if it goes in the same direction as before.
    return ButtonInputDevice::WasUsed(input) || (isMoved && now != IntVector3());
}

InputFrame GamepadInputDevice::Read(const engine::Input& input, bool isAttack) const
{
    InputFrame frame = ButtonInputDevice::Read(input, isAttack);
    frame.direction = ReadPadStick(input);
    return frame;
}

TouchInputDevice::TouchInputDevice() : ButtonInputDevice(kTouchButtons, {kSwipeUp, kSwipeUp, kSwipeDown}) {}

bool TouchInputDevice::WasUsed(const engine::Input& input)
{
    // A touch beside the buttons has no entry in the table but still shows that the screen is in
    // use.
    return input.WasPressed(kPitch) || ButtonInputDevice::WasUsed(input);
}

InputFrame TouchInputDevice::Read(const engine::Input& input, bool isAttack) const
{
    // Neither the steps and dead zone of the pad nor its change of sign apply here, as kStickY is
    // already positive upwards.
    const auto read = [&](std::string_view axis) { return static_cast<int64_t>(input.Axis(axis) * 10000); };
    InputFrame frame = ButtonInputDevice::Read(input, isAttack);
    frame.direction = IntVector3(read(kStickX), read(kStickY), 0).NormalizedOr({});
    return frame;
}

// The swipe names stay empty, so IsDown rejects them. Read is the plain table lookup, which sets
// no direction.
CoachInputDevice::CoachInputDevice() : ButtonInputDevice(kCoachButtons, {}) {}

} // namespace drevan
