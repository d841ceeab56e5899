#pragma once

#include "engine/Component.h"
#include "engine/Vector3.h"

#include <cstdint>
#include <span>
#include <vector>

namespace drevan {

namespace stage {
class Line;
}
class MatchPlayer;

/// Outlines an area of the pitch that belongs to a player, and its mirror image on the other side of the long axis. The
/// child "line" is the template for the sides, which are created below the child "Area".
class DrawArea : public engine::Component {
public:
    /// Returns the current instance, or null if there is none.
    static DrawArea* Instance() { return instance.Get(); }

    /// Outlines an area, given as two corners in 0.1 mm (x, y, x, y) as if the player's team attacked towards +x. The
    /// corners are rounded towards 0 to whole metres. Does nothing if an area of this player is already shown.
    void AddLine(std::span<const int64_t> area, const MatchPlayer* player);
    /// Draws a line for each pair of points.
    void AddLine(std::span<const engine::Vector3> points);
    void Hide();

protected:
    void OnCreate() override;

private:
    static inline engine::Handle<DrawArea> instance;
    engine::SceneObject *lineTemplate = nullptr, *areaRoot = nullptr;
    std::vector<stage::Line*> segmentLines; ///< reused for the next area
    int32_t currentPlayer = -1;
};

} // namespace drevan
