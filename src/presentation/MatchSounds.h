#pragma once

#include "engine/Timers.h"
#include "match/Outbox.h"

#include <map>
#include <string_view>

namespace drevan {

namespace engine {
class SceneObject;
}
namespace stage {
class AudioSource;
}

/// What is heard in the stadium: the referee's whistle, kicks, and a crowd that lives with the play.
class MatchSounds {
public:
    /// The crowd is there at once, but it takes a moment until it is loud. Silent where the user wants no sounds.
    explicit MatchSounds(engine::SceneObject& parent);

    void Hear(const OutboxEntry& news);

private:
    void Play(const char* name, float volume = 1);
    void StirUpCrowd();

    engine::SceneObject& object;
    std::map<std::string_view, stage::AudioSource*> cues; ///< asked for twice in a frame, each is heard once
    int kickCount = 0;                                    ///< no kick is as high as the one before
    bool isHeard = false;
    engine::Timer calmDown;
    bool hasKickedOff = false;
};

} // namespace drevan
