#pragma once

#include "driver/InputFrame.h"
#include "driver/Launch.h"
#include "engine/Handle.h"
#include "math/CircularBuffer.h"
#include "math/RecordCircularBuffer.h"

#include <span>
#include <vector>

namespace drevan {

namespace engine {
class SceneObject;
}

/// Where something was shown at one moment.
struct NetPieceTransform {
    uint64_t time = 0;
    engine::Vector3 position;
    engine::Quaternion rotation;

    void Set(uint64_t stamp, engine::Vector3 at, engine::Quaternion turned, PlayerEffectRecord* /*effect*/)
    {
        *this = {stamp, at, turned};
    }
    void Clear() { *this = {}; }
};

/// What a replay moves: a player's model, one of its bones or the ball.
struct GoalNetRecord {
    enum class Kind { Player, Bone, Ball };

    GoalNetRecord(engine::SceneObject& object, Kind kind, int32_t capacity);

    engine::Handle<engine::SceneObject> object;
    Kind kind;
    RecordCircularBuffer<NetPieceTransform> samples;
    bool wasActive = true; ///< at the last capture
};

/// Records how the last seconds looked, and shows them again.
class GoalReplay {
public:
    static constexpr int32_t kSize = 10 * Launch::kFrameRate; ///< samples of each track: ten seconds

    /// Records these from now on: for each player his model with its bones, as SHumanoidInfo lists them, and the ball.
    void BuildReplayTracks(std::span<engine::SceneObject* const> players, engine::SceneObject& ball);
    /// Keeps how all of it looks; the time is that of the match in ms.
    void CaptureReplaySample(uint64_t time, bool touchesNet);
    /// An effect that has just been shown; the replay shows it again.
    void RegisterEffectRecord(const EffectShown& effect) { newEffects.push_back(effect); }
    int32_t ReplaySampleCount() const;

    /// Shows how it begins. False when there is nothing to be seen.
    bool Start();
    /// Goes on by so many frames, and shows what was seen there. False when that was the end. With 0 it stands still.
    bool ReplayProcess(float frames);
    /// How much of it has been seen, from 0 to 1.
    float Share() const { return end > start ? static_cast<float>((now - start) / (end - start)) : 1; }
    /// Goes to where so much of it has been seen. All effects until there are due again.
    void GoTo(float share);
    /// How many frames of it have been seen.
    float Position() const { return static_cast<float>((now - start) / InputFrame::kMs); }
    /// Shows that sample, or what lies between it and the next one.
    void ApplyReplaySample(float position);
    bool TouchesNet() const { return touchesNow; }
    /// What is shown was then, in ms of the match.
    uint64_t Time() const { return static_cast<uint64_t>(now); }
    /// The effects that were shown until then with their times, one after the other; null when there are no more.
    const std::pair<uint64_t, EffectShown>* NextEffect();
    /// Everybody is again on the pitch or off it as before; what follows is recorded anew.
    void End();

private:
    /// Somebody or the ball isn't where he can have got since the last capture.
    bool HasLeapt(uint64_t time);
    void ForgetSamples();
    /// The sample of that moment, and which part of the way to the next one. They are as many as there were pictures,
    /// so a slow machine has taken fewer, farther apart.
    float SampleAt(double moment);

    std::vector<GoalNetRecord> tracks;
    CircularBuffer<uint8_t> netTouches{kSize};
    std::vector<EffectShown> newEffects;                   ///< since the last capture
    std::vector<std::pair<uint64_t, EffectShown>> effects; ///< with their times
    size_t nextEffect = 0;
    double start = 0, end = 0, now = 0; ///< from when to when it goes, and what is shown, in ms of the match
    bool touchesNow = false;
};

} // namespace drevan
