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

/// How a tween continues after each of its loops. With Onward, the next loop starts where the last one ended.
enum class Loop { Restart, BackAndForth, Onward };

/// A gradual change of a value. It starts in the frame after it was created, so its settings can be changed until then.
class Tween : public engine::Tracked {
public:
    Ease ease = Ease::OutQuad;
    float seconds = 1; ///< duration of one loop
    float speed = 0;   ///< if set, replaces `seconds` for movements: units per second
    float delay = 0;
    int loops = 1; ///< -1 for ever
    Loop loop = Loop::Restart;
    bool isRealTime = false; ///< continues while the game is paused
    std::function<void()> onStart;
    std::function<void()> onComplete;

    /// Makes the tween end when the given object is gone.
    void SetTarget(const engine::Tracked& newTarget);
    /// Stops the tween where it is, without calling `onComplete`.
    void End() { isOver = true; }

private:
    friend class Tweens;
    void Advance(double passed);
    void Begin();
    bool HasTarget(const engine::Tracked& wanted) const { return hasTarget && target.Get() == &wanted; }

    std::function<float()> begin; ///< reads the starting value and returns the distance to cover
    std::function<void(float)> change;
    engine::Handle<const engine::Tracked> target;
    bool hasTarget = false;
    bool hasBegun = false;
    bool isOver = false;
    double time = 0;
    int64_t madeInFrame = 0;
};

/// Runs all tweens.
class Tweens : public engine::Subsystem {
public:
    explicit Tweens(engine::Engine& engine) : engine(engine) {}

    /// Calls `change` in every frame with the progress from 0 to 1. Some easings and Loop::Onward go beyond that.
    Tween& Add(float seconds, std::function<void(float)> change);
    /// Changes a value from whatever `get` returns when the tween begins.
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

    // These change the object's local transform, and end when the object is destroyed.
    Tween& Move(engine::SceneObject& object, engine::Vector3 to, float seconds);
    /// Moves the object along straight lines between the points, at the same speed on all of them.
    Tween& MoveAlong(engine::SceneObject& object, std::vector<engine::Vector3> points, float seconds);
    Tween& Turn(engine::SceneObject& object, engine::Quaternion to, float seconds);
    Tween& Scale(engine::SceneObject& object, engine::Vector3 to, float seconds);
    /// Swings the object to and fro `times` times, less and less, until it's back at its old rotation.
    Tween& Shake(engine::SceneObject& object, engine::Vector3 degrees, float seconds, int times);

    /// Ends all tweens with this target.
    void EndAll(const engine::Tracked& target);

private:
    void OnTween() override;

    engine::Engine& engine;
    std::vector<std::unique_ptr<Tween>> tweens;
};

} // namespace drevan::stage
