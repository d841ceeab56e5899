#pragma once

#include "engine/Handle.h"
#include "engine/Subsystem.h"
#include "stage/sound/AudioSource.h"

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Plays what belongs to the screens, such as clicks: wherever they come from, and whatever becomes of that.
class ScreenSounds : public engine::Subsystem {
public:
    explicit ScreenSounds(engine::Engine& engine) : engine(engine) {}

    void Play(const engine::Asset<Sound>& sound, float itsVolume = 1);

    float volume = 1;           ///< of all of them
    engine::Asset<Sound> click; ///< of buttons that have no sound of their own
    float clickVolume = 1;

private:
    engine::Engine& engine;
    engine::Handle<AudioSource> source;
};

} // namespace drevan::stage
