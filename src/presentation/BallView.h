#pragma once

#include "engine/Quaternion.h"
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

    /// At a hand-over; the time is that of the match in ms.
    void PreparePutBuffers(const Ball& ball, uint64_t time);
    void Put(uint64_t time);
    /// What follows is of another match.
    void Forget();
    /// To be called whenever the ball has moved: what follows it lies behind it.
    void LeadEffects();

    engine::SceneObject& Object() const { return object; }
    /// Looks back to where the ball came from; the slower it is, the shorter is what stands there.
    engine::SceneObject& EffectRoot() const { return effectRoot; }

private:
    /// The match lets it roll on through what stands around the pitch.
    engine::Vector3 StoppedByBoards(engine::Vector3 place);

    engine::SceneObject &object, &effectRoot;
    PositionHistory positions;
    RotationHistory rotations;
    IntVector3 last; ///< in the match, at the last hand-over
    bool isOverBoards = false;

    engine::Vector3 lastPlace;   ///< where it was drawn last
    engine::Quaternion backward; ///< to where it had come from
};

} // namespace drevan
