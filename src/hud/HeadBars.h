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

/// The bars above all players. They follow the heads when bodies and camera have moved, or they would tremble.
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
    /// Where it is seen on the screen; nothing for who isn't in front of the camera.
    std::optional<engine::Vector2> HeadOf(PlayerIndex player) const;
    /// Notes what covers the picture there.
    void AddPlates(const engine::SceneObject& object);

    MatchPanelView& view;
    engine::SceneObject* screen = nullptr; ///< on which they lie
    std::optional<HeadBarPool> pool;
    std::map<PlayerIndex, PlayerHeadBar> bars;
    std::array<PlayerIndex, 2> leaders{kNobody, kNobody}; ///< the user's first; their names come before all others
    std::vector<stage::Rect> plates, taken;               ///< in units from the middle of the screen
};

} // namespace drevan
