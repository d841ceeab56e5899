#pragma once

#include "hud/MatchRegion.h"
#include "hud/TouchButton.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

enum class ControlType;

/// The seven buttons on the screen. What they say follows the play, and one of them carries the player's skill.
class ActionButtons : public MatchRegion {
public:
    explicit ActionButtons(MatchPanelView& view);

private:
    void OnHandOver(Match& match) override;
    /// The user's order of three buttons, from 0 on; each comes once.
    static std::array<int, 3> ReadOrder(const std::string& order);
    void Arrange();
    /// Null for a button that isn't there now.
    const ButtonFace* FaceOf(size_t button, Match& match) const;
    const ButtonFace* FaceAtRestart(size_t button, Match& match) const;
    /// The one that sits on a button now, by its number there; null for none.
    const PlayerSkill* FindSkill(Match& match, size_t& button) const;
    void TellDevelopers(Match& match);

    std::array<std::unique_ptr<TouchButton>, 7> buttons; ///< by ControlButton
    ControlType type{};
    // What developers have been told
    ControlType toldType{};
    bool hasToldShot = false, hasToldSwitch = false;
};

} // namespace drevan
