#pragma once

#include "engine/Input.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Widget.h"

namespace drevan {

class InputDevice;

/// What keys and buttons do, until the user touches one, and a line that says how things stand. Who is taught one key
/// after the other sees them all once he plays on his own.
class KeyHelp : public MatchRegion {
public:
    static constexpr const char* kComputerKey = "Tab"; ///< lets the computer play, or takes over from it

    explicit KeyHelp(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnHandOver(Match& match) override;
    void ListKeys();
    /// He has a moment to read.
    void ShowKeys();
    void HideReadKeys(const engine::Input& input);

    engine::SceneObject& state = GetObject("State");
    stage::Widget& keys = Get<stage::Widget>("Keys");
    /// By the user, in the last frame.
    const InputDevice* held = nullptr;
    bool isManual = true;    ///< the user plays, not the computer
    bool mayHandOver = true; ///< the computer may take his place now
    bool isTaught = false;   ///< a tutorial leads the match, or did until now
    double unreadUntil = 0;  ///< in seconds since the start of the program
};

} // namespace drevan
