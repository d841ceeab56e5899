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
    Vector2 place; ///< in pixels from the bottom left of the screen
    Vector2 start; ///< where it began
};

/// What a person does with keys, controllers and fingers. A window tells it before each frame, a test by hand. Names
/// are SDL's: keys such as "W" or "Left Shift", by where they lie, and the buttons and axes of controllers behind "Pad
/// ", such as "Pad a" and "Pad leftx".
class Input {
public:
    bool IsHeld(std::string_view name) const { return held.contains(name); }
    /// It went down since the last frame, even if it is up again.
    bool WasPressed(std::string_view name) const { return pressed.contains(name); }
    /// From -1 to 1; triggers from 0.
    float Axis(std::string_view name) const;

    std::vector<std::string> controllers; ///< those that are plugged in
    bool hasFocus = true;                 ///< until the window loses it

    /// Those on the screen, and before them those that left it since the last frame; one of these may have had the same
    /// id.
    std::vector<Touch> touches;
    Vector2 mouse{-1, -1}; ///< in pixels from the bottom left
    float wheel = 0;       ///< turned since the last frame, away from the person
    std::string typed;     ///< text since the last frame; a "\b" takes a character back, a "\n" ends it

    void Press(std::string_view name);
    void Release(std::string_view name);
    void SetAxis(std::string_view name, float value);
    /// Everything whose name starts like this is let go.
    void ReleaseAll(std::string_view start);

    void BeginTouch(int id, Vector2 place);
    void MoveTouch(int id, Vector2 place);
    void EndTouch(int id);

private:
    friend class Engine;
    /// Forgets what was told for one frame.
    void EndFrame();

    using Names = std::set<std::string, std::less<>>;

    Names held;
    Names pressed; ///< in this frame
    std::map<std::string, float, std::less<>> axes;
};

} // namespace drevan::engine
