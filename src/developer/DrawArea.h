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

/// Outlines a part of the pitch that belongs to a player, and the same on the other side of the long axis. Its child
/// "line" shows what the sides look like; they lie below the child "Area".
class DrawArea : public engine::Component {
public:
    /// Null without one.
    static DrawArea* Instance() { return instance.Get(); }

    /// The area as two corners in 0.1 mm (x, y, x, y), as if his side attacked +x. Nothing happens when it is his area
    /// that is shown.
    void AddLine(std::span<const int64_t> area, const MatchPlayer* player);
    /// A side for each two points.
    void AddLine(std::span<const engine::Vector3> points);
    void Hide();

protected:
    void OnCreate() override;

private:
    static inline engine::Handle<DrawArea> instance;
    engine::SceneObject *lineTemplate = nullptr, *areaRoot = nullptr;
    std::vector<stage::Line*> segmentLines; ///< used again
    int32_t currentPlayer = -1;
};

} // namespace drevan
