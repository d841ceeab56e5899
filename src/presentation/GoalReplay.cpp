#include "presentation/GoalReplay.h"

#include "driver/InputFrame.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "presentation/SHumanoidInfo.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr uint64_t kLongest = GoalReplay::kSize * InputFrame::kMs; ///< of the match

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
            if (bone)
                tracks.emplace_back(*bone, isTop ? GoalNetRecord::Kind::Player : GoalNetRecord::Kind::Bone, kSize);
        }
    }
    tracks.emplace_back(ball, GoalNetRecord::Kind::Ball, kSize);
}

void GoalReplay::CaptureReplaySample(uint64_t time, bool touchesNet)
{
    for (GoalNetRecord& track : tracks) {
        const engine::Transform& shown = track.object->transform;
        track.wasActive = track.object->IsActiveSelf();
        track.samples.Add(time, shown.LocalPosition(), shown.LocalRotation(), nullptr);
    }
    netTouches.Add(touchesNet);
    std::erase_if(effects, [time](const auto& effect) { return effect.first + kLongest < time; });
    for (const EffectShown& effect : std::exchange(newEffects, {}))
        effects.emplace_back(time, effect);
}

int32_t GoalReplay::ReplaySampleCount() const
{
    if (tracks.empty()) return 0;
    const auto& samples = tracks.front().samples;
    return samples.IsFull() ? samples.Size() : samples.WriteIndex();
}

bool GoalReplay::Start()
{
    const int32_t count = ReplaySampleCount();
    if (count < 2) engine::Log::Error("回放错误 CaptureReplayCount = {}", count);
    constexpr SFix kShown = SFix::FromRatio(95, 100); // the last moments show how all stand about
    last = SFix::ToInt(kShown * (count - 1));
    if (last <= 0) return false;
    // A slow machine has taken fewer pictures a second, and so holds more of them than anybody wants to see.
    auto& samples = tracks.front().samples;
    first = 0;
    while (samples.GetValue(last).time - samples.GetValue(first).time > kLongest)
        ++first;
    position = static_cast<float>(first);
    nextEffect = 0;
    return true;
}

bool GoalReplay::ReplayProcess(float frames)
{
    // Samples are as many as there were pictures: a slow machine has taken fewer, farther apart.
    auto& samples = tracks.front().samples;
    const auto at = static_cast<int32_t>(position);
    const auto gap = static_cast<float>(samples.GetValue(at + 1).time - samples.GetValue(at).time);
    position = std::min(position + frames * InputFrame::kMs / std::max(gap, 1.0f), static_cast<float>(last));
    ApplyReplaySample(position);
    constexpr float kEnd = 0.99f;
    return position < kEnd * static_cast<float>(last);
}

void GoalReplay::GoTo(float share)
{
    position = static_cast<float>(first) + static_cast<float>(last - first) * std::clamp(share, 0.0f, 1.0f);
    nextEffect = 0;
}

const std::pair<uint64_t, EffectShown>* GoalReplay::NextEffect()
{
    const bool isDue = nextEffect < effects.size() && effects[nextEffect].first <= Time();
    return isDue ? &effects[nextEffect++] : nullptr;
}

void GoalReplay::ApplyReplaySample(float at)
{
    const auto index = static_cast<int32_t>(at);
    const float part = at - std::floor(at);
    for (GoalNetRecord& track : tracks) {
        if (!track.object) continue;
        if (track.object->IsActiveSelf() != track.wasActive) track.object->SetActive(track.wasActive);
        const NetPieceTransform &from = track.samples.GetValue(index),
                                &to = track.samples.GetValue(std::min(index + 1, track.samples.Size() - 1));
        engine::Transform& shown = track.object->transform;
        if (track.kind != GoalNetRecord::Kind::Bone)
            shown.SetLocalPosition(from.position + (to.position - from.position) * part);
        if (track.kind != GoalNetRecord::Kind::Player) shown.SetLocalRotation(Slerp(from.rotation, to.rotation, part));
    }
    touchesNow = netTouches.GetValue(std::min(index, netTouches.Size() - 1)) != 0;
}

void GoalReplay::End()
{
    for (GoalNetRecord& track : tracks)
        track.samples.ClearOnNextAdd = true;
    netTouches.ClearOnNextAdd = true;
    effects.clear();
}

} // namespace drevan
