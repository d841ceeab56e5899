/*
 * Keeps the keys of a bone in frame order and calculates its pose at a given time. Sample returns
 * a stored pose, blends two neighbouring keys or continues the last movement, depending on where
 * the time falls.
 */
#include "animation/PoseTrack.h"

#include "data/GameDefines.h"

#include <algorithm>

namespace drevan {

namespace {

SFix TimeOf(const PoseKey& key) { return SFix(key.frame * kFrameMs); }

BonePose Interpolate(const PoseKey& from, const PoseKey& to, SFix timeMs)
{
    const int length = (to.frame - from.frame) * kFrameMs;
    const SFix passed = timeMs - TimeOf(from), left = TimeOf(to) - timeMs;
    // Weights are in 1/10000, each rounded by itself. Between frames 0 and 4, a time of 10 ms
    // gives 7500 and 2500, so an x from 100 to 200 becomes 125.
    const int64_t fromWeight = 10000 - SFix::ToInt(passed * 10000 / length);
    const int64_t toWeight = 10000 - SFix::ToInt(left * 10000 / length);
    return {from.pose.rotation.Slerp(to.pose.rotation, passed / length),
            (from.pose.position * fromWeight + to.pose.position * toWeight) / 10000};
}

BonePose Extrapolate(const PoseKey& from, const PoseKey& to, SFix timeMs)
{
    // A weight above 1 goes on beyond `to`: with keys at 100 and 200 ms, 250 ms gives 1.5.
    const SFix weight = 1 + (timeMs - TimeOf(to)) / (TimeOf(to) - TimeOf(from));
    return {from.pose.rotation.Slerp(to.pose.rotation, weight),
            from.pose.position * (1 - weight) + to.pose.position * weight};
}

} // namespace

void PoseTrack::SetKey(int frame, const BonePose& pose)
{
    if (keys.empty() || keys.back().frame < frame) {
        keys.push_back({frame, pose});
        return;
    }
    // The last key isn't before this frame here, so the search always finds a key.
    const auto place = std::ranges::lower_bound(keys, frame, {}, &PoseKey::frame);
    if (place->frame == frame)
        place->pose = pose;
    else
        keys.insert(place, {frame, pose});
}

bool PoseTrack::HasKeyAt(int frame) const { return std::ranges::binary_search(keys, frame, {}, &PoseKey::frame); }

BonePose PoseTrack::Sample(SFix timeMs, SFix end) const
{
    if (keys.empty()) return {};
    const auto next = std::ranges::lower_bound(keys, timeMs, {}, TimeOf);
    // Before the first key, its pose is held. After this line, next[-1] exists.
    if (next == keys.begin() || (next != keys.end() && TimeOf(*next) == timeMs)) return next->pose;
    if (next != keys.end()) return Interpolate(next[-1], *next, timeMs);
    if (timeMs < end || keys.size() == 1) return keys.back().pose;
    return Extrapolate(keys[keys.size() - 2], keys.back(), timeMs);
}

} // namespace drevan
