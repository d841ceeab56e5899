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

/// The place of an object at one moment.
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

/// An object that the replay moves: a player's model, one of its bones or the ball.
struct GoalNetRecord {
    enum class Kind { Player, Bone, Ball };

    GoalNetRecord(engine::SceneObject& object, Kind kind, int32_t capacity);

    engine::Handle<engine::SceneObject> object;
    Kind kind;
    RecordCircularBuffer<NetPieceTransform> samples;
    bool wasActive = true; ///< visible at the last capture
};

/// Records the last seconds of play, and shows them again.
class GoalReplay {
public:
    static constexpr int32_t kSize = 10 * Launch::kFrameRate; ///< samples of each track, for ten seconds

    /// Sets what is recorded: the ball, and each player's model with its bones, as SHumanoidInfo lists them.
    void BuildReplayTracks(std::span<engine::SceneObject* const> players, engine::SceneObject& ball);
    /// Records how everything looks now. `time` is match time in ms.
    void CaptureReplaySample(uint64_t time, bool touchesNet);
    /// Records an effect that has just been shown, so that the replay shows it again.
    void RegisterEffectRecord(const EffectShown& effect) { newEffects.push_back(effect); }
    int32_t ReplaySampleCount() const;

    /// Shows the beginning of the replay. Returns false if nothing has been recorded.
    bool Start();
    /// Advances by the given number of frames and shows that moment; 0 shows the same moment again. Returns false at
    /// the end.
    bool ReplayProcess(float frames);
    /// The share of the replay that has been shown, from 0 to 1.
    float Share() const { return end > start ? static_cast<float>((now - start) / (end - start)) : 1; }
    /// Jumps to where the given share has been shown. All effects up to there become due again.
    void GoTo(float share);
    /// The number of frames that have been shown.
    float FramesShown() const { return static_cast<float>((now - start) / InputFrame::kMs); }
    /// Shows the sample at that position, or a blend of the two samples around it.
    void ApplyReplaySample(float position);
    bool TouchesNet() const { return touchesNow; }
    /// The moment that is shown, in ms of match time.
    uint64_t Time() const { return static_cast<uint64_t>(now); }
    /// Returns the next effect that is due by now with its time, or null if there is none.
    const std::pair<uint64_t, EffectShown>* NextEffect();
    /// Discards the recording. The next sample begins a new one.
    void End();

private:
    /// True if a player or the ball has moved further since the last capture than anything can.
    bool HasLeapt(uint64_t time);
    void ForgetSamples();
    /// Returns the position of a moment among the samples. A frame adds one sample at most, so a slow machine has fewer
    /// of them, further apart.
    float SampleAt(double moment);

    std::vector<GoalNetRecord> tracks;
    CircularBuffer<uint8_t> netTouches{kSize};
    std::vector<EffectShown> newEffects;                   ///< shown since the last capture
    std::vector<std::pair<uint64_t, EffectShown>> effects; ///< the recorded effects, with their times
    size_t nextEffect = 0;
    double start = 0, end = 0, now = 0; ///< start, end and the moment that is shown, in ms of match time
    bool touchesNow = false;
};

} // namespace drevan
