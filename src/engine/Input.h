#pragma once

#include "engine/Vector2.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// A finger on the screen, or the mouse while its left button is held.
struct Touch {
    enum class Phase { Began, Moved, Stays, Ended };

    int id = 0;
    Phase phase = Phase::Began;
    Vector2 position; ///< in pixels from the bottom left of the screen
    Vector2 start;    ///< where the touch began
};

/// The user's input by keys, controllers and touch. The window updates it before each frame; a test does so itself.
/// Names are SDL's: keys such as "W" or "Left Shift", by their position on the keyboard, and the buttons and axes of
/// controllers with "Pad" in front, such as "Pad a" and "Pad leftx". Three more names stand for states and count as
/// held keys: "Touch screen" if the machine has one, and "Pad in use" and "Keys in use" until the user turns to another
/// device.
class Input {
public:
    bool IsHeld(std::string_view name) const { return held.contains(name); }
    /// True if the key or button was pressed since the last frame, even if it has been released again.
    bool WasPressed(std::string_view name) const { return pressed.contains(name); }
    /// The axis's value from -1 to 1; triggers begin at 0.
    float Axis(std::string_view name) const;

    std::vector<std::string> controllers; ///< names of the connected controllers
    bool hasFocus = true;                 ///< whether the window has the focus

    /// The current touches, and before them those that have ended since the last frame. An ended one may have the same
    /// id as a current one.
    std::vector<Touch> touches;
    Vector2 mouse{-1, -1}; ///< in pixels from the bottom left
    float wheel = 0;       ///< turns since the last frame; positive away from the user
    std::string typed;     ///< text since the last frame; "\b" deletes a character, "\n" ends the input

    void Press(std::string_view name);
    void Release(std::string_view name);
    void SetAxis(std::string_view name, float value);
    /// Releases all keys, buttons and axes whose name starts with `prefix`.
    void ReleaseAll(std::string_view prefix);

    void BeginTouch(int id, Vector2 place);
    void MoveTouch(int id, Vector2 place);
    void EndTouch(int id);

private:
    friend class Engine;
    /// Clears whatever counts for one frame only.
    void EndFrame();

    using Names = std::set<std::string, std::less<>>;

    Names held;
    Names pressed; ///< in this frame
    std::map<std::string, float, std::less<>> axes;
};

} // namespace drevan::engine
