#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Vector3.h"

namespace drevan {

/// Moves its object smoothly after another one, mostly the ball, so that a camera can follow a steady point. When that
/// one is put elsewhere, this one goes there at once.
class BallAverage : public engine::Component {
public:
    /// That of the scene; null without one.
    static BallAverage* Ins() { return instance.Get(); }

    explicit BallAverage(engine::SceneObject& target) : target(&target) {}

    /// From now on it goes after that one, from where it is.
    void Follow(engine::SceneObject& object);
    /// Goes to the target at once, and rests there for a moment.
    void Reset();
    /// Goes to where the ball lies at a kick-off.
    void ResetPosition();

    /// The ball was put elsewhere: no kick drives it so far in that time.
    static bool IsLeap(engine::Vector3 way, float seconds) { return way.Length() > 5 + 40 * seconds; }

    engine::Handle<engine::SceneObject> target;

protected:
    void OnCreate() override { instance = this; }
    void OnLateFrame() override;

private:
    static inline engine::Handle<BallAverage> instance;
    static constexpr float kRest = 0.1f;

    float rest = kRest;   ///< seconds for which it still stands
    engine::Vector3 last; ///< where the target was
};

} // namespace drevan
