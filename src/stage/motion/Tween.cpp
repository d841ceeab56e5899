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
    hasTarget = true;
}

void Tween::Begin()
{
    hasBegun = true;
    const float way = begin ? begin() : 0;
    if (speed > 0) seconds = way / speed;
    if (onStart) onStart();
}

void Tween::Advance(double passed)
{
    time += passed;
    const double rounding = engine::Clock::kRounding;
    if (time + rounding < delay) return;
    if (!hasBegun) Begin();
    if (isOver) return;

    constexpr double kForEver = 1e9;
    double way = (time + rounding - delay) / seconds;
    const bool isDone = !(seconds > 0) || !(way < (loops < 0 ? kForEver : loops)); // no duration: done at once
    if (isDone) way = std::max(loops, 1);
    const double whole = isDone ? way - 1 : std::floor(way);
    const float part = float(way - whole);
    const bool isBack = loop == Loop::BackAndForth && std::fmod(whole, 2) == 1;
    isOver = isDone; // even if one of the callbacks throws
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
    struct Way {
        std::vector<Vector3> points;
        std::vector<float> lengths; ///< distance of each point from the start, along the path
    };
    const auto way = std::make_shared<Way>(Way{std::move(points), {}});
    engine::Transform& transform = object.transform;
    Tween& tween = Add(seconds, [&transform, way](float t) {
        const float place = t * way->lengths.back();
        const auto& lengths = way->lengths;
        const size_t next = std::upper_bound(lengths.begin() + 1, lengths.end() - 1, place) - lengths.begin();
        const Vector3 a = way->points[next - 1], b = way->points[next];
        const float length = lengths[next] - lengths[next - 1];
        transform.SetLocalPosition(length > 0 ? Mix(a, b, (place - lengths[next - 1]) / length) : b);
    });
    tween.begin = [&transform, way] {
        way->points.insert(way->points.begin(), transform.LocalPosition());
        if (way->points.size() == 1) way->points.push_back(way->points[0]);
        way->lengths = {0};
        for (size_t i = 1; i < way->points.size(); ++i)
            way->lengths.push_back(way->lengths.back() + (way->points[i] - way->points[i - 1]).Length());
        return way->lengths.back();
    };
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
        const float swing = std::sin(t * float(times) * 2 * std::numbers::pi_v<float>) * (1 - t);
        transform.SetLocalRotation(t < 1 ? *from * engine::Quaternion::FromEuler(degrees * swing) : *from);
    });
    tween.begin = [=, &transform] {
        *from = transform.LocalRotation();
        return 0.0f;
    };
    tween.SetTarget(object);
    return tween;
}

void Tweens::EndOf(const engine::Tracked& target)
{
    for (const auto& tween : tweens)
        if (tween->HasTarget(target)) tween->End();
}

void Tweens::OnTween()
{
    const engine::Clock& clock = engine.clock;
    for (size_t i = 0; i < tweens.size(); ++i) { // tweens may add others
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
