#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

namespace drevan {

/// Moves its object smoothly after another one, the ball, so that a camera can follow a steady point.
class BallAverage : public engine::Component {
public:
    /// That of the scene; null without one.
    static BallAverage* Ins() { return instance; }

    explicit BallAverage(engine::SceneObject& target) : target(&target) {}

    /// Once in each picture, before the target moves.
    void Process();
    /// Goes to the target at once, and rests there for a moment.
    void Reset();
    /// Goes to where the ball lies at a kick-off.
    void ResetPosition();

    engine::Handle<engine::SceneObject> target;

protected:
    void OnCreate() override { instance = this; }
    void OnDestroy() override
    {
        if (instance == this) instance = nullptr;
    }

private:
    static inline BallAverage* instance = nullptr;
    static constexpr float kRest = 0.1f;

    float rest = kRest; ///< seconds for which it still stands
};

} // namespace drevan
