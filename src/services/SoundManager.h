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

/// Plays the music of the menus, one piece fading into the next, and the sounds of their screens. The user can switch
/// both off. Sounds are built-in resources such as "Audio/UI/click", or lie in a UI package ("ui://Sound/click").
class SoundManager : public Manager {
public:
    static constexpr float VOLUME = 0.75f; ///< of music at its loudest

    /// Empty, with an error line, when there is none; without a path just empty.
    engine::Asset<stage::Sound> LoadAudioClip(const std::string& path) const;

    // Music
    /// The piece of that path takes the place of the one that plays: a second down, a second up.
    void SwitchBacksound(const std::string& path);
    /// It fades away.
    void CloseBacksound();
    void CloseBacksoundImmediately();
    /// What the user has set. Music that he doesn't want ends here.
    bool CanPlayBackSound();
    /// The user's part of the volume, from 0 to 1.
    void SetVolume(float factor);
    void ResetAudio();
    /// Fades between two levels and then begins with the next piece, if there is one. -1 for none.
    void SetAudioChange(float from, float target, const std::string& path);

    // Sounds of screens
    bool CanPlaySoundEffect() const;
    /// With `dodge` the music is low meanwhile. Returns how long it is, in seconds; 0 when it isn't played.
    float PlaySoundEffect(const std::string& path, bool dodge);
    /// The button clicks with a sound of the UI package "Sound".
    void SetClickSound(stage::Button& button, const std::string& name) const;
    /// The same with one of the folder "Audio/UI".
    void SetClickSoundForLoad(stage::Button& button, const std::string& name);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct AudioChange {
        float from = 0, target = kNone;
        float time = 1, during = 0; ///< seconds that it takes, and those that have passed
        std::string willPlay;       ///< once the old piece is silent
    };
    static constexpr float kNone = -1;

    float Level() const;
    void Apply();
    void EndChange();

    stage::AudioSource* audio = nullptr;
    std::string nowPlay;
    float volumeScale = 1;     ///< the user's
    float volumeDodgeTime = 0; ///< how long the music stays low
    AudioChange audioChange;
    std::map<std::string, engine::Asset<stage::Sound>> audioClipDic; ///< of clicks, by name
};

} // namespace drevan
