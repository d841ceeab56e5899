#pragma once

#include "engine/Component.h"
#include "engine/Timers.h"
#include "match/Outbox.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace drevan {

namespace stage {
class AudioSource;
}

/// Plays the sounds of the stadium: the referee's whistle, kicks, and a crowd that reacts to play. The user's switch
/// for sounds applies to all of them at any time.
class MatchAudioMgr : public engine::Component {
public:
    /// The scene's instance, or null if there is no match.
    static MatchAudioMgr* Instance() { return instance.Get(); }

    /// Fades the crowd to its usual level during a match.
    void GameStart();
    /// Plays the sound that belongs to a message of the match, if there is one.
    void OnEntry(const OutboxEntry& entry);
    /// Sets how loud the crowd should become, from 0 to 1. It gets quieter while somebody speaks to the user.
    void ChangeChreeVolum(float volume) { crowdTarget = volume; }
    float CrowdVolume() const { return crowdVolume; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    /// A sound that plays once. If it is requested several times in a frame, the last request counts.
    struct Cue {
        stage::AudioSource* source = nullptr;
        std::optional<float> requestedVolume;
    };

    void ApplySetting();
    void Request(const char* name, bool isOfCrowd, float volume = 1);
    /// Makes the crowd louder for some seconds.
    void StirUpCrowd();

    static inline engine::Handle<MatchAudioMgr> instance;

    std::map<std::string_view, Cue> cues;
    int kickCount = 0; ///< gives each kick another pitch than the one before
    float crowdVolume = 1, crowdTarget = 1;
    bool isOn = false;
    bool hasKickedOff = false;
    engine::Timer calmDown;
};

} // namespace drevan
