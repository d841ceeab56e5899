#pragma once

#include "engine/Handle.h"
#include "engine/Subsystem.h"
#include "engine/Vector3.h"
#include "stage/motion/Ease.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace drevan::engine {
class Engine;
class SceneObject;
} // namespace drevan::engine

namespace drevan::stage {

/// What follows when a tween has come to its end and isn't over.
enum class Loop { Restart, BackAndForth, Onward };

/// A change that takes its time. Who makes one sets it up in the same frame; it begins with the next.
class Tween : public engine::Tracked {
public:
    Ease ease = Ease::OutQuad;
    float seconds = 1; ///< for one way
    float speed = 0;   ///< in place of the seconds, when it moves something: units a second
    float delay = 0;
    int loops = 1; ///< -1 for ever
    Loop loop = Loop::Restart;
    bool isRealTime = false; ///< goes on while the game stands still
    std::function<void()> onStart;
    std::function<void()> onComplete;

    /// When that is gone the tween ends too.
    void SetTarget(const engine::Tracked& newTarget);
    /// All stays as it is now, and nothing was completed.
    void End() { isOver = true; }

private:
    friend class Tweens;
    void Advance(double passed);
    void Begin();
    bool HasTarget(const engine::Tracked& wanted) const { return hasTarget && target.Get() == &wanted; }

    std::function<float()> begin; ///< looks where it starts, and tells how long the way is
    std::function<void(float)> change;
    engine::Handle<const engine::Tracked> target;
    bool hasTarget = false;
    bool hasBegun = false;
    bool isOver = false;
    double time = 0;
    int64_t madeInFrame = 0;
};

/// All tweens that run.
class Tweens : public engine::Subsystem {
public:
    explicit Tweens(engine::Engine& engine) : engine(engine) {}

    /// Calls `change` in each frame with how far it is: from 0 to 1, unless the easing goes beyond.
    Tween& Add(float seconds, std::function<void(float)> change);
    /// Changes a value from what `get` gives when the tween begins.
    template <class T, class Get, class Set>
    Tween& Change(const Get& get, const Set& set, T to, float seconds)
    {
        const auto from = std::make_shared<T>();
        Tween& tween = Add(seconds, [=](float t) { set(Mix(*from, to, t)); });
        tween.begin = [=] {
            *from = get();
            return 0.0f;
        };
        return tween;
    }

    // What these change is local, and they end with the object.
    Tween& Move(engine::SceneObject& object, engine::Vector3 to, float seconds);
    /// Along straight lines, all at one speed.
    Tween& MoveAlong(engine::SceneObject& object, std::vector<engine::Vector3> points, float seconds);
    Tween& Turn(engine::SceneObject& object, engine::Quaternion to, float seconds);
    Tween& Scale(engine::SceneObject& object, engine::Vector3 to, float seconds);
    /// Turns it to and fro so many times, less and less, until it stands as before.
    Tween& Shake(engine::SceneObject& object, engine::Vector3 degrees, float seconds, int times);

    /// Ends all that have this target.
    void EndOf(const engine::Tracked& target);

private:
    void OnTween() override;

    engine::Engine& engine;
    std::vector<std::unique_ptr<Tween>> tweens;
};

} // namespace drevan::stage
