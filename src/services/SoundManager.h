#pragma once

#include "services/Base.h"
#include "stage/sound/Sound.h"

#include <map>
#include <string>

namespace drevan {

namespace stage {
class AudioSource;
class Button;
} // namespace stage

/// Plays the music of the menus, fading from one piece to the next, and the sounds of screens. The user can switch off
/// both. A sound is a built-in resource such as "Audio/UI/click" or comes from a UI package ("ui://Sound/click").
class SoundManager : public Manager {
public:
    static constexpr float VOLUME = 0.75f; ///< the highest volume of music

    /// Loads a sound. If there is none, logs an error and returns nothing. An empty path returns nothing without an
    /// error.
    engine::Asset<stage::Sound> LoadAudioClip(const std::string& path) const;

    // Music
    /// Switches to another piece of music. The old one fades out for a second, then the new one fades in for a second.
    void SwitchBacksound(const std::string& path);
    /// Fades the music out.
    void CloseBacksound();
    void CloseBacksoundImmediately();
    /// Returns whether the user wants music. If not, the music stops.
    bool CanPlayBackSound();
    /// Sets the user's volume, from 0 to 1.
    void SetVolume(float factor);
    /// Stops the music at once. A running fade continues, and may start the next piece.
    void ResetAudio();
    /// Fades the music from one volume to another and then starts the piece at `path`, unless that is empty. A target
    /// of -1 only ends a running fade.
    void SetAudioChange(float from, float target, const std::string& path);

    // Sounds of screens
    bool CanPlaySoundEffect() const;
    /// Plays a sound; with `dodge` the music is turned down while it plays. Returns the sound's length in seconds, or 0
    /// if it isn't played.
    float PlaySoundEffect(const std::string& path, bool dodge);
    /// Gives a button a click sound from the UI package "Sound".
    void SetClickSound(stage::Button& button, const std::string& name) const;
    /// Gives a button a click sound from the folder "Audio/UI".
    void SetClickSoundForLoad(stage::Button& button, const std::string& name);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct AudioChange {
        float from = 0, target = kNone;
        float time = 1, during = 0; ///< duration and elapsed time in seconds
        std::string willPlay;       ///< the next piece, which starts once the old one is silent
    };
    static constexpr float kNone = -1;

    float Level() const;
    void Apply();
    void EndChange();

    stage::AudioSource* audio = nullptr;
    std::string nowPlay;
    float volumeScale = 1;     ///< the user's volume
    float volumeDodgeTime = 0; ///< how many seconds the music stays turned down
    AudioChange audioChange;
    std::map<std::string, engine::Asset<stage::Sound>> audioClipDic; ///< click sounds by name
};

} // namespace drevan
