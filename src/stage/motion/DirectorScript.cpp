/*
 * Makes Director usable from scripts: its time is a property, where writing jumps through SetTime,
 * and playback is controlled by functions.
 */
#include "script/Class.h"
#include "stage/motion/Director.h"

namespace drevan {

void RegisterDirector(script::State& state)
{
    using stage::Director;
    script::Class<Director>(state, "Director")
        .Base<engine::Component>()
        .Property("time", &Director::Time, &Director::SetTime)
        .Function("Play", &Director::Play)
        .Function("Pause", &Director::Pause)
        .Function("Stop", &Director::Stop);
}

} // namespace drevan
