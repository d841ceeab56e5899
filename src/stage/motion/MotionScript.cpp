/*
 * Makes Animation, Timeline and Director available to scripts. The functions of Animation go
 * through lambdas that fill in arguments a script leaves out, while those of Director are bound
 * directly and its time goes through a getter and a setter.
 */
#include "script/Class.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Director.h"

namespace drevan {

void RegisterMotion(script::State& state)
{
    using stage::Animation;
    using stage::Director;
    using Name = std::optional<std::string>;
    script::Class<Animation>(state, "Animation")
        .Base<engine::Component>()
        .Field("speed", &Animation::speed)
        .Function("Play",
                  [](Animation& animation, const Name& clip, std::optional<int> times, std::optional<float> delay,
                     std::optional<std::function<void()>> onEnd) {
                      // Omitted arguments become an empty name, a count of 1, no delay and an
                      // empty std::function, which nullptr converts to.
                      return animation.Play(clip.value_or(""), times.value_or(1), delay.value_or(0),
                                            onEnd.value_or(nullptr));
                  })
        .Function("Stop", [](Animation& animation, const Name& clip) { animation.Stop(clip.value_or("")); })
        .Function("IsPlaying",
                  [](const Animation& animation, const Name& clip) { return animation.IsPlaying(clip.value_or("")); })
        .Function("OnMark", [](Animation& animation, const script::Function& callback) {
            // The callback is captured by value, because the reference may not outlive this call
            // while onMark is called later. Setting it again replaces the previous one.
            animation.onMark = [callback](std::string_view clip, std::string_view mark) { callback.Call(clip, mark); };
        });
    script::Class<engine::Asset<stage::Timeline>>(state, "Timeline").Constructor<>();
    script::Class<Director>(state, "Director")
        .Base<engine::Component>()
        .Field("timeline", &Director::timeline)
        .Property("time", &Director::Time, &Director::SetTime)
        .Function("Play", &Director::Play)
        .Function("Pause", &Director::Pause)
        .Function("Stop", &Director::Stop);
}

} // namespace drevan
