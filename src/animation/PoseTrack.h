#pragma once

#include "data/GameDefines.h"
#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/SFix.h"

#include <string>
#include <vector>

namespace drevan {

/// The duration of one frame of a clip.
inline constexpr int32_t kFrameMs = GameDefines::kAnimIntervalMS;

/// The pose of a bone: its rotation relative to its parent and, for the root only, its position.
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
    std::vector<PoseKey> keys; ///< sorted by frame, at most one per frame

    /// Adds a key, or replaces the existing key for that frame.
    void SetKey(int frame, const BonePose& pose);
    bool HasKeyAt(int frame) const;

    /// Returns the pose at a given time, interpolated between two keys. The last pose is held after the last key, but
    /// from `end` on the movement between the last two keys continues. Without keys, this returns the rest pose.
    BonePose Sample(SFix timeMs, SFix end) const;
};

} // namespace drevan
