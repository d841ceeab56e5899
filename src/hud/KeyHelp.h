#pragma once

#include "driver/InputDevice.h"
#include "engine/Input.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// The list of what the keys do, which disappears when the user presses one, and a line for set pieces. If a tutorial
/// introduces the keys one by one, the list appears when the tutorial has ended.
class KeyHelp : public MatchRegion {
public:
    static constexpr const char* kComputerKey = "Tab"; ///< lets the computer play, or takes over from it

    explicit KeyHelp(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnHandOver(Match& match) override;
    void ListKeys();
    /// Shows the list, for a few seconds at least.
    void ShowKeys();
    void HideKeysOnceRead(const engine::Input& input);

    engine::SceneObject& setPieceLine = GetObject("State");
    stage::Widget& keys = Get<stage::Widget>("Keys");
    const InputDevice* lastDevice = nullptr; ///< the device that was in use in the last frame
    GamepadInputDevice gamepad;
    bool isManual = true;     ///< the user plays, not the computer
    bool mayCoach = true;     ///< the user may let the computer play now
    bool hasTutorial = false; ///< a tutorial leads the match, or has just ended
    double unreadUntil = 0;   ///< the list stays until then, in seconds since the start of the program
};

} // namespace drevan
