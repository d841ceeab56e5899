#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Vector3.h"

namespace drevan {

/// Moves its object smoothly after a target, usually the ball, so that a camera can follow a steady point. When the
/// target jumps to another place, the object jumps, too.
class BallAverage : public engine::Component {
public:
    /// The scene's instance, or null if it has none.
    static BallAverage* Ins() { return instance.Get(); }

    explicit BallAverage(engine::SceneObject& target) : target(&target) {}

    /// Changes the target. The object moves on from where it is.
    void Follow(engine::SceneObject& object);
    /// Jumps to the target and rests there for a tenth of a second.
    void Reset();
    /// Jumps to the ball's place at a kick-off.
    void ResetPosition();

    /// True if the ball was put elsewhere, since no kick moves it that far in the given time.
    static bool IsLeap(engine::Vector3 movement, float seconds) { return movement.Length() > 5 + 40 * seconds; }

    engine::Handle<engine::SceneObject> target;

protected:
    void OnCreate() override { instance = this; }
    void OnLateFrame() override;

private:
    static inline engine::Handle<BallAverage> instance;
    static constexpr float kRest = 0.1f;

    float rest = kRest;   ///< seconds until the object moves again
    engine::Vector3 last; ///< the target's position in the last frame
};

} // namespace drevan
