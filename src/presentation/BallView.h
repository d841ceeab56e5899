#pragma once

#include "math/IntQuaternion.h"
#include "math/StampedHistory.h"

namespace drevan {

namespace engine {
class SceneObject;
}
class Ball;

class RotationHistory : public StampedHistory<IntQuaternion> {
public:
    IntQuaternion GetValue(uint64_t time, uint64_t delay) const
    {
        return Sample(time, delay, IntQuaternion::Identity,
                      [](const IntQuaternion& before, const IntQuaternion& after, int64_t weight) {
                          return before.Lerp(after, weight);
                      });
    }
};

/// Shows the ball of a running match as it was between the last hand-overs.
class BallView {
public:
    explicit BallView(engine::SceneObject& parent);

    /// At a hand-over; the time is that of the match in ms. True when the ball was put elsewhere.
    bool PreparePutBuffers(const Ball& ball, uint64_t time);
    void Put(uint64_t time);

    engine::SceneObject& Object() const { return object; }

private:
    engine::SceneObject& object;
    /// The match lets it roll on through what stands around the pitch.
    engine::Vector3 StoppedByBoards(engine::Vector3 place);

    PositionHistory positions;
    RotationHistory rotations;
    IntVector3 last;
    bool isOverBoards = false;
};

} // namespace drevan
