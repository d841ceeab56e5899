#pragma once

#include "hud/MatchRegion.h"
#include "hud/TouchButton.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

enum class ControlType;

/// The seven touch buttons. Their labels follow the state of play, and the button that triggers the player's skill also
/// shows the skill.
class ActionButtons : public MatchRegion {
public:
    explicit ActionButtons(MatchPanelView& view);

private:
    void OnHandOver(Match& match) override;
    /// Parses a button order from the settings, such as "2|1|3", into indices from 0. Returns the default order if it
    /// is invalid.
    static std::array<int, 3> ReadOrder(const std::string& order);
    void Arrange();
    /// Returns what the button shows now, or null if it is hidden.
    const ButtonFace* FaceOf(size_t button, Match& match) const;
    const ButtonFace* FaceAtRestart(size_t button, Match& match) const;
    /// Returns the skill of the user's player and the index of its `button`, or null if it has no button now.
    const PlayerSkill* FindSkill(Match& match, size_t& button) const;
    /// Logs changes of the buttons and some presses in the developers' message list, if there is one.
    void LogForDevelopers(Match& match);

    std::array<std::unique_ptr<TouchButton>, 7> buttons; ///< indexed by ControlButton
    ControlType type{};
    // At the last hand-over, for LogForDevelopers
    ControlType lastType{};
    bool wasShotPressed = false, wasSwitchPressed = false;
};

} // namespace drevan
