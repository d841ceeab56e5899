#pragma once

#include "data/GameDefines.h"
#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/SFix.h"

#include <string>
#include <vector>

namespace drevan {

/// How long one frame of a clip is to be seen.
inline constexpr int32_t kFrameMs = GameDefines::kAnimIntervalMS;

/// Where a bone is: its rotation against the bone it hangs under, and for the root its place.
struct BonePose {
    IntQuaternion rotation = IntQuaternion::Identity;
    IntVector3 position;

    friend bool operator==(const BonePose&, const BonePose&) = default;
};

struct PoseKey {
    int frame = 0;
    BonePose pose;
};

/// The movement of one bone. A frame lasts 10 ms.
struct PoseTrack {
    std::string name;
    std::vector<PoseKey> keys; ///< in the order of their frames, each frame at most once

    /// Adds a key, or replaces the one that the frame has.
    void SetKey(int frame, const BonePose& pose);
    bool HasKeyAt(int frame) const;

    /// The pose at a time between two keys, or that of the last key behind it. From `end` on the movement of the last
    /// two keys goes on. Without keys it is the resting pose.
    BonePose Sample(SFix timeMs, SFix end) const;
};

} // namespace drevan
