#pragma once

#include "stage/motion/Timeline.h"
#include "stage/sound/Sound.h"

namespace drevan {

/// Somebody says something: the AudioSource that its track is bound to plays it once, to its end. Stories show an icon
/// meanwhile.
class SpeakClip : public stage::TimelineClip {
public:
    engine::Asset<stage::Sound> audioClip;

    /// Behind all others of the track, as long as the sound; null without one.
    static SpeakClip* AddTo(stage::Timeline::Track& track, const engine::Asset<stage::Sound>& sound);

    static void Describe(auto& fields) { fields.Field("audioClip", &SpeakClip::audioClip); }

private:
    void OnFrame(const Moment& now) override;
    void OnStop(const Moment& now) override { SetSpeaking(now, false); }
    void SetSpeaking(const Moment& now, bool on);

    bool isSpeaking = false;
};

} // namespace drevan
