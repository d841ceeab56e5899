#pragma once

#include "engine/Handle.h"
#include "engine/Subsystem.h"
#include "stage/sound/AudioSource.h"

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Plays the sounds of the user interface, such as clicks. A sound keeps playing even if the screen that started it is
/// closed.
class ScreenSounds : public engine::Subsystem {
public:
    explicit ScreenSounds(engine::Engine& engine) : engine(engine) {}

    void Play(const engine::Asset<Sound>& sound, float soundVolume = 1);

    float volume = 1;           ///< volume of all these sounds
    engine::Asset<Sound> click; ///< for buttons without a sound of their own
    float clickVolume = 1;

private:
    engine::Engine& engine;
    engine::Handle<AudioSource> source;
};

} // namespace drevan::stage
