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

/// Shows the ball of a running match, interpolated between the last hand-overs.
class BallView {
public:
    explicit BallView(engine::SceneObject& parent);

    /// Records the ball's place at a hand-over. `time` is match time in ms.
    void PreparePutBuffers(const Ball& ball, uint64_t time);
    void Put(uint64_t time);
    /// Forgets the recorded places, so that the ball jumps to the next one instead of gliding there.
    void Forget();
    /// Turns the ball's effects to where the ball came from. To be called after each movement of the ball.
    void UpdateEffectRoot();

    engine::SceneObject& Object() const { return object; }
    /// The parent of the ball's effects. Its z axis points back to where the ball came from, and its length grows with
    /// the ball's speed.
    engine::SceneObject& EffectRoot() const { return effectRoot; }

private:
    /// Stops a low ball at the advertising boards, which stand closer to the pitch than those of the simulation.
    engine::Vector3 StoppedByBoards(engine::Vector3 place);

    engine::SceneObject &object, &effectRoot;
    PositionHistory positions;
    RotationHistory rotations;
    IntVector3 last; ///< the simulated position at the last hand-over
    bool isOverBoards = false;

    engine::Vector3 lastPlace;   ///< where the ball was drawn last
    engine::Quaternion backward; ///< looks to where the ball came from
};

} // namespace drevan
