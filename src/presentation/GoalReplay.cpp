/*
 * Records players and ball in ring buffers that are filled together, so that an index means the
 * same moment in each track, and later plays them back onto the same objects. BuildReplayTracks
 * comes first, then a capture for each sample. Start chooses the span to show, and ReplayProcess
 * moves through it, blending neighbouring samples. Effects lie in a separate list ordered by time,
 * which NextEffect walks through.
 */
#include "presentation/GoalReplay.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "presentation/BallAverage.h"
#include "presentation/SHumanoidInfo.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr uint64_t kLongest = GoalReplay::kSize * InputFrame::kMs; ///< in ms of match time

} // namespace

GoalNetRecord::GoalNetRecord(SceneObject& object, Kind kind, int32_t capacity)
    : object(&object), kind(kind), samples(capacity)
{
}

void GoalReplay::BuildReplayTracks(std::span<SceneObject* const> players, SceneObject& ball)
{
    tracks.clear();
    netTouches.Clear();
    for (const SceneObject* player : players) {
        std::vector<SceneObject*> bones;
        player->GetComponent<SHumanoidInfo>()->GetTransforms(bones);
        for (SceneObject* bone : bones) {
            const bool isTop = bone == player;
            // The list of bones may contain null, which gets no track.
            if (bone)
                tracks.emplace_back(*bone, isTop ? GoalNetRecord::Kind::Player : GoalNetRecord::Kind::Bone, kSize);
        }
    }
    tracks.emplace_back(ball, GoalNetRecord::Kind::Ball, kSize);
}

bool GoalReplay::HasLeapt(uint64_t time)
{
    const int32_t count = ReplaySampleCount();
    if (count == 0) return false;
    return std::ranges::any_of(tracks, [&](GoalNetRecord& track) {
        // Bones are skipped because they move with their player, and hidden objects because nobody
        // sees them jump.
        if (track.kind == GoalNetRecord::Kind::Bone || !track.object->IsActiveSelf()) return false;
        const NetPieceTransform& last = track.samples.GetValue(count - 1);
        // The times are unsigned, so a capture must not be earlier than the one before it.
        const float seconds = static_cast<float>(time - last.time) / 1000;
        return BallAverage::IsLeap(track.object->transform.LocalPosition() - last.position, seconds);
    });
}

void GoalReplay::CaptureReplaySample(uint64_t time, bool touchesNet)
{
    // Must come before the samples are added: the check needs the previous sample, and the buffers
    // are emptied by the next add.
    if (HasLeapt(time)) ForgetSamples(); // everybody was put in place for a set piece, which replays don't show
    for (GoalNetRecord& track : tracks) {
        const engine::Transform& shown = track.object->transform;
        track.wasActive = track.object->IsActiveSelf();
        track.samples.Add(time, shown.LocalPosition(), shown.LocalRotation(), nullptr);
    }
    netTouches.Add(touchesNet);
    // Adding on the left instead of subtracting on the right keeps the unsigned times from
    // wrapping early in the match.
    std::erase_if(effects, [time](const auto& effect) { return effect.first + kLongest < time; });
    // Effects get the time of the capture that follows them, which keeps the list in order of
    // time.
    for (const EffectShown& effect : std::exchange(newEffects, {}))
        effects.emplace_back(time, effect);
}

int32_t GoalReplay::ReplaySampleCount() const
{
    // All tracks get their samples together, so the first one speaks for the rest.
    if (tracks.empty()) return 0;
    const auto& samples = tracks.front().samples;
    return samples.IsFull() ? samples.Size() : samples.WriteIndex();
}

bool GoalReplay::Start()
{
    const int32_t count = ReplaySampleCount();
    // Blending needs two samples.
    if (count < 2) {
        engine::Log::Error("回放错误 CaptureReplayCount = {}", count);
        return false;
    }
    constexpr double kShown = 0.95; // leaves out the last moments, in which everybody just stands
    auto& samples = tracks.front().samples;
    const auto oldest = static_cast<double>(samples.Oldest().time),
               newest = static_cast<double>(samples.GetValue(count - 1).time);
    // Samples further apart than a frame make a full buffer span more than kLongest, so the
    // beginning is cut off. With samples from 1000 to 5000 ms, the replay ends at 1000 + 4000 *
    // 0.95 = 4800.
    start = now = std::max(oldest, newest - kLongest);
    end = start + (newest - start) * kShown;
    nextEffect = 0;
    ReplayProcess(0);
    return true;
}

bool GoalReplay::ReplayProcess(float frames)
{
    now = std::min(now + frames * InputFrame::kMs, end);
    ApplyReplaySample(SampleAt(now));
    return now < end;
}

float GoalReplay::SampleAt(double moment)
{
    auto& samples = tracks.front().samples;
    const auto timeOf = [&](int32_t sample) { return static_cast<double>(samples.GetValue(sample).time); };
    int32_t next = 1;
    // Stops at the first sample after the moment, or at the last one. For samples at 1000, 1033
    // and 1066 ms, the moment 1050 gives next = 2 and the position 1 + 17 / 33 = 1.52.
    while (next < ReplaySampleCount() - 1 && timeOf(next) <= moment)
        ++next;
    // At least 1 ms, so that two samples of the same time don't lead to a division by 0.
    const double before = timeOf(next - 1), gap = std::max(timeOf(next) - before, 1.0);
    return static_cast<float>(next - 1 + std::clamp((moment - before) / gap, 0.0, 1.0));
}

void GoalReplay::GoTo(float share)
{
    // Only the moment changes here; the objects move with the next ReplayProcess.
    now = start + (end - start) * std::clamp(share, 0.0f, 1.0f);
    nextEffect = 0;
}

const std::pair<uint64_t, EffectShown>* GoalReplay::NextEffect()
{
    // Hands out one effect per call, so the caller repeats until it gets null.
    const bool isDue = nextEffect < effects.size() && effects[nextEffect].first <= Time();
    return isDue ? &effects[nextEffect++] : nullptr;
}

void GoalReplay::ApplyReplaySample(float position)
{
    const auto index = static_cast<int32_t>(position);
    const float part = position - std::floor(position);
    for (GoalNetRecord& track : tracks) {
        if (!track.object) continue;
        // Visibility isn't kept per sample: the whole replay uses that of the last capture.
        if (track.object->IsActiveSelf() != track.wasActive) track.object->SetActive(track.wasActive);
        const NetPieceTransform &from = track.samples.GetValue(index),
                                &to = track.samples.GetValue(std::min(index + 1, track.samples.Size() - 1));
        engine::Transform& shown = track.object->transform;
        // A bone only turns, a player's model only moves, and the ball does both.
        if (track.kind != GoalNetRecord::Kind::Bone)
            shown.SetLocalPosition(from.position + (to.position - from.position) * part);
        if (track.kind != GoalNetRecord::Kind::Player) shown.SetLocalRotation(Slerp(from.rotation, to.rotation, part));
    }
    touchesNow = netTouches.GetValue(std::min(index, netTouches.Size() - 1)) != 0;
}

void GoalReplay::ForgetSamples()
{
    // The old samples stay until the next add.
    for (GoalNetRecord& track : tracks)
        track.samples.ClearOnNextAdd = true;
    netTouches.ClearOnNextAdd = true;
}

// The tracks remain, so recording can go on without building them again.
void GoalReplay::End()
{
    ForgetSamples();
    effects.clear();
    newEffects.clear();
}

} // namespace drevan
