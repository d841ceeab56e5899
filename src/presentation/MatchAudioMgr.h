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

/// What is heard in the stadium: the referee's whistle, kicks, and a crowd that lives with the play. The user's switch
/// for sounds holds for all of it at any time.
class MatchAudioMgr : public engine::Component {
public:
    /// That of the scene; null without a match.
    static MatchAudioMgr* Instance() { return instance.Get(); }

    /// The crowd grows as loud as it is during a match.
    void GameStart();
    void Hear(const OutboxEntry& news);
    /// How loud the crowd shall be, from 0 to 1: less while somebody speaks to the user.
    void ChangeChreeVolum(float volume) { crowdTarget = volume; }
    float CrowdVolume() const { return crowdVolume; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    /// Something that is heard once; asked for several times in a frame, it is heard as it was asked for last.
    struct Cue {
        stage::AudioSource* source = nullptr;
        std::optional<float> wanted;
    };

    void FollowSwitch();
    void Want(const char* name, bool isOfCrowd, float volume = 1);
    void StirUpCrowd();

    static inline engine::Handle<MatchAudioMgr> instance;

    std::map<std::string_view, Cue> cues;
    int kickCount = 0; ///< no kick is as high as the one before
    float crowdVolume = 1, crowdTarget = 1;
    bool isOn = false;
    bool hasKickedOff = false;
    engine::Timer calmDown;
};

} // namespace drevan
