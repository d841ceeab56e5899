#pragma once

#include "driver/MatchWatcher.h"
#include "engine/Component.h"
#include "hud/PlayerHeadBar.h"
#include "stage/screen/Rect.h"

#include <array>
#include <map>
#include <optional>
#include <vector>

namespace drevan {

class MatchPanelView;

/// The bars above all players. They are placed last in a frame, after bodies and camera have moved; otherwise they
/// would jitter.
class HeadBars : public engine::Component, public MatchWatcher {
public:
    explicit HeadBars(MatchPanelView& view);

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

private:
    /// Returns where the player's head is on the screen, or nothing if he is off the pitch or behind the camera.
    std::optional<engine::Vector2> HeadOf(PlayerIndex player) const;
    /// Adds the areas that the object's visible images cover to `screenParts`.
    void AddScreenParts(const engine::SceneObject& object);

    MatchPanelView& view;
    engine::SceneObject* barRoot = nullptr; ///< parent of all bars
    std::optional<HeadBarPool> pool;
    std::map<PlayerIndex, PlayerHeadBar> bars;
    std::array<PlayerIndex, 2> mainPlayers{kNobody, kNobody}; ///< the user's team first; placed before all others
    // Areas in units from the screen's centre
    std::vector<stage::Rect> screenParts; ///< covered by parts of the match screen
    std::vector<stage::Rect> taken;       ///< also covered by the ball or by bars placed earlier; other bars fade there
};

} // namespace drevan
