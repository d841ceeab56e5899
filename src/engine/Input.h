#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// What a person does with keys and controllers. A window tells it before each frame, a test by hand. Names are SDL's:
/// keys such as "W" or "Left Shift", by where they lie, and the buttons and axes of controllers behind "Pad ", such as
/// "Pad a" and "Pad leftx".
class Input {
public:
    bool IsHeld(std::string_view name) const { return held.contains(name); }
    /// It went down since the last frame, even if it is up again.
    bool WasPressed(std::string_view name) const { return pressed.contains(name); }
    /// From -1 to 1; triggers from 0.
    float Axis(std::string_view name) const;

    std::vector<std::string> controllers; ///< those that are plugged in
    bool hasFocus = true;                 ///< until the window loses it

    void Press(std::string_view name);
    void Release(std::string_view name);
    void SetAxis(std::string_view name, float value);
    /// Everything whose name starts like this is let go.
    void ReleaseAll(std::string_view start);

private:
    friend class Engine;
    using Names = std::set<std::string, std::less<>>;

    Names held;
    Names pressed; ///< forgotten at the end of the frame
    std::map<std::string, float, std::less<>> axes;
};

} // namespace drevan::engine
