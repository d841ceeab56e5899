#pragma once

#include "stage/motion/Timeline.h"
#include "stage/sound/Sound.h"

namespace drevan {

/// Plays speech once, to its end, on the AudioSource that its track is bound to. Stories show an icon while it plays.
class SpeakClip : public stage::TimelineClip {
public:
    engine::Asset<stage::Sound> audioClip;

    /// Adds a clip of the sound's length at the end of the track. Returns null if there is no sound.
    static SpeakClip* AddTo(stage::Timeline::Track& track, const engine::Asset<stage::Sound>& sound);

    static void Describe(auto& fields) { fields.Field("audioClip", &SpeakClip::audioClip); }

private:
    void OnFrame(const Moment& now) override;
    void OnStop(const Moment& now) override { SetSpeaking(now, false); }
    void SetSpeaking(const Moment& now, bool on);

    bool isSpeaking = false;
};

} // namespace drevan
