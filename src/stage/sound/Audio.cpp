/*
 * Plays the sounds of audio sources through OpenAL and keeps track of them even without a device.
 * Play and Stop only add or mark voices; OnDraw does the rest once per frame. It moves the group
 * levels and the voices' own clocks forward, then brings the OpenAL sources in line with them and
 * finally erases the voices that are over. Because each voice has its own time, IsPlaying works
 * without sound hardware, and a silenced voice can resume at the right place. A voice's id is 0 as
 * long as it has no OpenAL source.
 */
#include "stage/sound/Audio.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>

namespace drevan::stage {

Audio::Audio(engine::Engine& engine) : engine(engine)
{
    // On a machine without sound our own log line is enough. OpenAL and ALSA would print a dozen.
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    // The last argument 0 keeps a value that the user has set. A minus excludes a driver, and the
    // comma at the end leaves the remaining ones eligible.
    if (!std::filesystem::exists("/dev/snd")) setenv("ALSOFT_DRIVERS", "-alsa,-sndio,-null,", 0);
}

Audio::~Audio()
{
    if (!device) return;
    // Sources can only be deleted while their context is current, so this comes before the context
    // is released.
    for (Voice& voice : voices)
        Silence(voice);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(context)); // with everything that belongs to it
    alcCloseDevice(static_cast<ALCdevice*>(device));
}

bool Audio::Open()
{
    if (device) return true;
    return Use(alcOpenDevice(nullptr), nullptr);
}

// Opens a device that plays nothing by itself; RenderSamples fetches its output. The format here,
// stereo floats at kRate, must match the buffer that RenderSamples fills.
bool Audio::OpenVirtualDevice()
{
    constexpr int kAttributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                   ALC_STEREO_SOFT,
                                   ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,
                                   ALC_FREQUENCY,
                                   kRate,
                                   ALC_HRTF_SOFT,
                                   ALC_FALSE,
                                   0};
    return Use(alcLoopbackOpenDeviceSOFT(nullptr), kAttributes);
}

// Takes over the device, which may be null. If no context can be made, the device is closed and
// reset to null, which the other methods take as having no sound.
bool Audio::Use(void* newDevice, const int* attributes)
{
    device = newDevice;
    if (device) context = alcCreateContext(static_cast<ALCdevice*>(device), attributes);
    if (context) return alcMakeContextCurrent(static_cast<ALCcontext*>(context));
    if (device) alcCloseDevice(static_cast<ALCdevice*>(device));
    device = nullptr;
    engine::Log::Error("Can't open a sound device");
    return false;
}

std::vector<float> Audio::RenderSamples(double seconds)
{
    // The vector holds two values per moment, left and right, while OpenAL counts pairs. Half a
    // second thus gives kRate values for an even kRate.
    std::vector<float> samples(size_t(std::lround(seconds * kRate)) * 2);
    alcRenderSamplesSOFT(static_cast<ALCdevice*>(device), samples.data(), int(samples.size() / 2));
    return samples;
}

float Audio::Level(std::string_view group) const
{
    const auto known = groups.find(group);
    // Levels are in decibels, so 0 leaves the volume of an unknown group unchanged.
    return known == groups.end() ? 0 : known->second.level;
}

// Adds up the levels of the group, the groups around it and the unnamed root. For "a/b" these are
// "", "a/b" and "a". With 0, -6 and -4 the sum is -10 dB, a factor of about 0.32.
float Audio::WholeLevel(std::string_view group) const
{
    float level = Level("");
    for (size_t end = group.size(); end != group.npos && end > 0; end = group.rfind('/', end - 1))
        level += Level(group.substr(0, end));
    return level;
}

void Audio::Fade(const SoundLevels& levels, float seconds)
{
    for (const SoundLevels::Group& group : levels.groups)
        Fade(group.name, group.level, seconds);
}

void Audio::Fade(std::string_view name, float level, float seconds)
{
    // An existing group keeps its current level, so a new fade continues from wherever the last
    // one got to.
    Group& group = groups.emplace(name, Group()).first->second;
    group.target = level;
    group.secondsLeft = seconds;
    if (!(seconds > 0)) group.level = level;
}

void Audio::Play(AudioSource& source, const engine::Asset<Sound>& sound, std::optional<float> onceVolume)
{
    // A new lasting sound ends the source's previous one, whereas sounds with a onceVolume overlap
    // freely. An empty sound just ends the previous one. Voices are only marked here, because
    // OnDraw must still delete their OpenAL sources.
    for (Voice& voice : voices)
        if (voice.source.Get() == &source && !onceVolume && !voice.onceVolume) voice.isOver = true;
    if (sound && sound->Length() > 0) voices.push_back({&source, sound, onceVolume});
}

void Audio::Stop(const AudioSource& source)
{
    for (Voice& voice : voices)
        if (voice.source.Get() == &source) voice.isOver = true;
}

bool Audio::IsPlaying(const AudioSource& source) const
{
    return std::ranges::any_of(voices, [&](const Voice& voice) {
        return voice.source.Get() == &source && !voice.onceVolume && !voice.isOver && voice.sound;
    });
}

void Audio::OnDraw()
{
    const float seconds = engine.clock.UnscaledFrameTime();
    for (auto& [name, group] : groups) {
        if (group.secondsLeft <= 0) continue;
        // Covers the share of the remaining way that fits the remaining time, which makes the fade
        // linear. From 0 to -20 with 1 second left, frames of 0.25 seconds reach -5, then -10. The
        // limit of 1 makes the last step land on the target.
        group.level = std::lerp(group.level, group.target, std::min(seconds / group.secondsLeft, 1.0f));
        group.secondsLeft -= seconds;
    }
    for (Voice& voice : voices)
        Advance(voice, seconds);
    if (device) {
        alcMakeContextCurrent(static_cast<ALCcontext*>(context));
        for (Voice& voice : voices) {
            const AudioSource* source = voice.source.Get();
            // Advance has marked voices without a source as over, so the pointer is only followed
            // when it's valid. Voices of disabled sources fall silent, but their time goes on.
            !voice.isOver && source->IsEnabled() && source->Object().IsActive() ? MakeAudible(voice) : Silence(voice);
        }
        // OpenAL refuses to delete a buffer that a source still uses, so the voices are silenced
        // first.
        if (!buffers->unused.empty()) alDeleteBuffers(int(buffers->unused.size()), buffers->unused.data());
        buffers->unused.clear();
    }
    std::erase_if(voices, [](const Voice& voice) { return voice.isOver; });
}

void Audio::Advance(Voice& voice, double seconds) const
{
    const AudioSource* source = voice.source.Get();
    voice.isOver |= !source || !voice.sound;
    // A new voice skips its first step and so starts at 0, not one frame in.
    if (voice.isOver || std::exchange(voice.isNew, false)) return;
    const double length = voice.sound->Length();
    voice.time += seconds * std::max(source->pitch, 0.0f);
    if (voice.time + engine::Clock::kRounding < length) return;
    voice.isOver = voice.onceVolume || !source->loops;
    // A loop keeps the surplus: at a length of 2 seconds, 2.1 becomes 0.1.
    voice.time = std::fmod(voice.time, length);
}

void Audio::MakeAudible(Voice& voice)
{
    const AudioSource& source = *voice.source;
    const float volume = source.volume * voice.onceVolume.value_or(1) * std::pow(10.0f, WholeLevel(source.group) / 20);
    const bool isNew = voice.id == 0;
    if (isNew) alGenSources(1, &voice.id);
    // The id stays 0, so the next frame tries again, and the sound then joins in at its current
    // time.
    if (voice.id == 0) return; // too many sounds at once
    alSourcef(voice.id, AL_GAIN, std::clamp(volume, 0.0f, 1.0f));
    alSourcef(voice.id, AL_PITCH, std::clamp(source.pitch, 0.01f, 8.0f));
    alSourcei(voice.id, AL_LOOPING, source.loops && !voice.onceVolume);
    SetPosition(voice);
    // Volume, pitch and position follow the source each frame. Buffer and start time are set only
    // once, since OpenAL then plays on by itself.
    if (!isNew) return;
    alSourcei(voice.id, AL_BUFFER, int(BufferOf(*voice.sound)));
    alSourcef(voice.id, AL_SEC_OFFSET, float(voice.time));
    alSourcePlay(voice.id);
}

// Places the sound relative to the first camera, so the OpenAL listener never has to move. Without
// a reach or a camera it sits at the listener and doesn't fade with distance.
void Audio::SetPosition(const Voice& voice) const
{
    const AudioSource& source = *voice.source;
    const Camera* camera = source.reach > 0 ? engine.Get<Graphics>().FirstCamera() : nullptr;
    // In OpenAL the z axis points backward.
    const engine::Vector3 place =
        camera ? camera->Object().transform.ToLocal(source.Object().transform.Position()) : engine::Vector3();
    alSourcei(voice.id, AL_SOURCE_RELATIVE, AL_TRUE);
    alSource3f(voice.id, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(voice.id, AL_REFERENCE_DISTANCE, std::max(source.reach, 0.001f));
    alSourcef(voice.id, AL_ROLLOFF_FACTOR, camera ? 1.0f : 0.0f);
}

void Audio::Silence(Voice& voice)
{
    if (voice.id != 0) alDeleteSources(1, &voice.id);
    // With an id of 0, MakeAudible starts the voice afresh, and another call of Silence does
    // nothing.
    voice.id = 0;
}

unsigned Audio::BufferOf(const Sound& sound)
{
    // The sound remembers which Audio's buffers it was uploaded for. If that's a different one, or
    // one that's gone, its samples are uploaded again.
    if (sound.buffers.lock() == buffers) return sound.buffer;
    alGenBuffers(1, &sound.buffer);
    alBufferData(sound.buffer, sound.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, sound.samples.data(),
                 int(sound.samples.size() * sizeof(int16_t)), sound.rate);
    sound.buffers = buffers;
    return sound.buffer;
}

} // namespace drevan::stage
