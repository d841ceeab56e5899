/*
 * Creates tweens and moves them on in every frame until they are over. OnTween calls Advance,
 * which waits for the delay, calls Begin once, and turns the elapsed time into a progress that it
 * eases and passes to `change`. The tweens for objects read their starting value in `begin`, not
 * on creation, and share it with `change`, so `begin` has to run first.
 */
#include "stage/motion/Tween.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan::stage {

using engine::SceneObject;
using engine::Vector3;

void Tween::SetTarget(const engine::Tracked& newTarget)
{
    target = &newTarget;
    // An empty handle can mean that no target was set or that it's gone. Only the latter may end
    // the tween, and this flag tells them apart.
    hasTarget = true;
}

void Tween::Begin()
{
    hasBegun = true;
    const float distance = begin ? begin() : 0;
    // A distance of 10 at a speed of 5 takes 2 seconds. A distance of 0 makes the duration 0, so
    // the tween completes in the same Advance.
    if (speed > 0) seconds = distance / speed;
    if (onStart) onStart();
}

void Tween::Advance(double passed)
{
    time += passed;
    // Frame times add up with small errors, which could otherwise put off the start or the end by
    // a frame.
    const double rounding = engine::Clock::kRounding;
    if (time + rounding < delay) return;
    if (!hasBegun) Begin();
    // The onStart callback may have ended the tween, whose value must then stay as it is.
    if (isOver) return;

    constexpr double kForEver = 1e9;
    // With a delay of 1 and loops of 2 seconds, a time of 5.5 gives 2.25 loops: `whole` is 2 and
    // `part` 0.25.
    double loopsDone = (time + rounding - delay) / seconds;
    // The negated comparisons also count NaN as done.
    const bool isDone = !(seconds > 0) || !(loopsDone < (loops < 0 ? kForEver : loops)); // no duration: done at once
    // Ends exactly at the end of the last loop: 3 loops give a `whole` of 2 and a `part` of 1, not
    // the start of a fourth. The minimum of 1 covers loops of 0 or -1.
    if (isDone) loopsDone = std::max(loops, 1);
    const double whole = isDone ? loopsDone - 1 : std::floor(loopsDone);
    const float part = float(loopsDone - whole);
    // Odd loops run backwards, so two loops end at progress 0, where the tween began.
    const bool isBack = loop == Loop::BackAndForth && std::fmod(whole, 2) == 1;
    isOver = isDone; // even if one of the callbacks throws
    // Onward adds the finished loops after easing, so 2.25 loops give 2 plus the eased 0.25.
    change(Eased(ease, isBack ? 1 - part : part) + (loop == Loop::Onward ? float(whole) : 0));
    if (isDone && onComplete) onComplete();
}

Tween& Tweens::Add(float seconds, std::function<void(float)> change)
{
    Tween& tween = *tweens.emplace_back(std::make_unique<Tween>());
    tween.seconds = seconds;
    tween.change = std::move(change);
    tween.madeInFrame = engine.clock.FrameCount();
    return tween;
}

Tween& Tweens::Move(SceneObject& object, Vector3 to, float seconds) { return MoveAlong(object, {to}, seconds); }

Tween& Tweens::MoveAlong(SceneObject& object, std::vector<Vector3> points, float seconds)
{
    struct Path {
        std::vector<Vector3> points;
        std::vector<float> lengths; ///< distance of each point from the start, along the path
    };
    const auto path = std::make_shared<Path>(Path{std::move(points), {}});
    engine::Transform& transform = object.transform;
    Tween& tween = Add(seconds, [&transform, path](float t) {
        const float place = t * path->lengths.back();
        const auto& lengths = path->lengths;
        // Leaving the first and last entries out of the search keeps `next` between 1 and the last
        // index, even if easing takes `place` outside the path. For lengths 0, 3, 7 and a place of
        // 5, `next` is 2 and the object is halfway along that stretch.
        const size_t next = std::upper_bound(lengths.begin() + 1, lengths.end() - 1, place) - lengths.begin();
        const Vector3 a = path->points[next - 1], b = path->points[next];
        const float length = lengths[next] - lengths[next - 1];
        transform.SetLocalPosition(length > 0 ? Mix(a, b, (place - lengths[next - 1]) / length) : b);
    });
    // The path starts wherever the object is when the tween begins, so the lengths can't be summed
    // earlier.
    tween.begin = [&transform, path] {
        path->points.insert(path->points.begin(), transform.LocalPosition());
        // Without points the object stays put, but `change` still needs two points to mix.
        if (path->points.size() == 1) path->points.push_back(path->points[0]);
        path->lengths = {0};
        for (size_t i = 1; i < path->points.size(); ++i)
            path->lengths.push_back(path->lengths.back() + (path->points[i] - path->points[i - 1]).Length());
        return path->lengths.back();
    };
    // The callbacks hold a reference to the object's transform. With the target set, OnTween ends
    // the tween before it could call them for a destroyed object.
    tween.SetTarget(object);
    return tween;
}

Tween& Tweens::Turn(SceneObject& object, engine::Quaternion to, float seconds)
{
    engine::Transform& transform = object.transform;
    Tween& tween = Change([&transform] { return transform.LocalRotation(); },
                          [&transform](engine::Quaternion turn) { transform.SetLocalRotation(turn); }, to, seconds);
    tween.SetTarget(object);
    return tween;
}

Tween& Tweens::Scale(SceneObject& object, Vector3 to, float seconds)
{
    engine::Transform& transform = object.transform;
    Tween& tween = Change([&transform] { return transform.LocalScale(); },
                          [&transform](Vector3 scale) { transform.SetLocalScale(scale); }, to, seconds);
    tween.SetTarget(object);
    return tween;
}

Tween& Tweens::Shake(SceneObject& object, Vector3 degrees, float seconds, int times)
{
    const auto from = std::make_shared<engine::Quaternion>();
    engine::Transform& transform = object.transform;
    Tween& tween = Add(seconds, [=, &transform](float t) {
        // With 2 swings, a `t` of 0.125 is the first peak of the sine, and the fading leaves 0.875
        // of the angle.
        const float swing = std::sin(t * float(times) * 2 * std::numbers::pi_v<float>) * (1 - t);
        // Easings that exceed 1 would make 1 - t negative and start the swinging again, so the old
        // rotation is set from there on.
        transform.SetLocalRotation(t < 1 ? *from * engine::Quaternion::FromEuler(degrees * swing) : *from);
    });
    tween.begin = [=, &transform] {
        *from = transform.LocalRotation();
        return 0.0f;
    };
    tween.SetTarget(object);
    return tween;
}

void Tweens::EndAll(const engine::Tracked& target)
{
    // Only marks the tweens, so a callback can call this while OnTween walks the list; they are
    // erased at the end of OnTween.
    for (const auto& tween : tweens)
        if (tween->HasTarget(target)) tween->End();
}

void Tweens::OnTween()
{
    const engine::Clock& clock = engine.clock;
    for (size_t i = 0; i < tweens.size(); ++i) { // tweens may add others
        // Stays valid when a callback adds tweens, because the vector then moves its pointers and
        // not the tweens.
        Tween& tween = *tweens[i];
        if (tween.hasTarget && !tween.target) tween.End();
        if (tween.isOver || tween.madeInFrame == clock.FrameCount()) continue;
        try {
            tween.Advance(tween.isRealTime ? clock.UnscaledFrameTime() : clock.FrameTime());
        } catch (...) {
            engine::Log::Exception("A tween");
        }
    }
    std::erase_if(tweens, [](const auto& tween) { return tween->isOver; });
}

} // namespace drevan::stage
