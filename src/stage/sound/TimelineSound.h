#pragma once

#include "stage/motion/Timeline.h"
#include "stage/sound/Sound.h"

namespace drevan::stage {

/// Plays a sound on the AudioSource of the object that its track is bound to.
class TimelineSound : public TimelineClip {
public:
    engine::Asset<Sound> sound;

    static void Describe(auto& fields) { fields.Field("sound", &TimelineSound::sound); }

private:
    void OnStart(const Moment& now) override;
    void OnStop(const Moment& now) override;
};

} // namespace drevan::stage
