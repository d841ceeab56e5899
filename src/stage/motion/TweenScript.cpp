/*
 * Lets scripts create tweens for numbers and vectors and adjust them. Scripts get a Tween without
 * functions of its own and pass it to the static functions of TweenUtils. As a tween doesn't
 * advance in the frame in which it was made, settings made right after creating it apply from its
 * beginning.
 */
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "script/Class.h"
#include "stage/motion/Tween.h"

namespace drevan {

namespace {

using engine::Vector2;
using engine::Vector3;
using stage::Ease;
using stage::Tween;

/// The functions with which scripts create tweens.
struct TweenUtils {};

// Wraps `from` in a function, because Tweens::Change asks for the starting value only when the
// tween begins. The result points to a tween that the Tweens subsystem owns and erases once it's
// over.
template <class T>
Tween* Change(T from, T to, float seconds, const std::function<void(T)>& set, Ease ease)
{
    // An empty function would otherwise throw only when the tween runs, where OnTween logs the
    // exception and the calling script doesn't notice.
    if (!set) throw script::Error("a tween needs a function that takes its values");
    Tween& tween = engine::Engine::Current().Get<stage::Tweens>().Change([from] { return from; }, set, to, seconds);
    // Replaces the default easing of Tween, OutQuad, with the choice of the calling function.
    tween.ease = ease;
    return &tween;
}

// Passes the target on as an engine::Tracked, so one body serves the three overloads registered
// below.
template <class Target>
void SetTarget(Tween& tween, const Target& target)
{
    tween.SetTarget(target);
}

} // namespace

void RegisterTween(script::State& state)
{
    script::Class<Tween>(state, "Tween");
    script::Class<TweenUtils>(state, "TweenUtils")
        .Static("TweenFloat",
                [](float from, float to, float seconds, const std::function<void(float)>& set) {
                    return Change(from, to, seconds, set, Ease::Linear);
                })
        .Static("TweenFloatNew",
                [](float from, float to, float seconds, int ease, const std::function<void(float)>& set) {
                    return Change(from, to, seconds, set, stage::ToEase(ease));
                })
        .Static("TweenVector2",
                [](Vector2 from, Vector2 to, float seconds, const std::function<void(Vector2)>& set) {
                    return Change(from, to, seconds, set, Ease());
                })
        .Static("TweenVector3",
                [](Vector3 from, Vector3 to, float seconds, const std::function<void(Vector3)>& set) {
                    return Change(from, to, seconds, set, Ease());
                })
        .Static("SetEase", [](Tween& tween, int ease) { tween.ease = stage::ToEase(ease); })
        .Static("OnComplete", [](Tween& tween, const std::function<void()>& call) { tween.onComplete = call; })
        .Static("OnComplete", [](Tween& tween, const script::Function& call,
                                 const script::Value& argument) { tween.onComplete = [=] { call.Call(argument); }; })
        .Static("SetDelay", [](Tween& tween, float seconds) { tween.delay = seconds; })
        .Static("SetLoops",
                [](Tween& tween, int loops, std::optional<int> loop) {
                    // Advance treats a negative number as endless, and 0 like a single loop that
                    // is done at once.
                    tween.loops = loops;
                    // 0 is Restart, 1 BackAndForth and 2 Onward. Other numbers leave the setting
                    // unchanged.
                    if (loop && *loop >= 0 && *loop <= int(stage::Loop::Onward))
                        tween.loop = static_cast<stage::Loop>(*loop);
                })
        .Static("SetTarget", &SetTarget<engine::SceneObject>)
        .Static("SetTarget", &SetTarget<engine::Transform>)
        .Static("SetTarget", &SetTarget<engine::Component>);
}

} // namespace drevan
