#pragma once

#include "math/IntVector3.h"
#include "math/SFix.h"

#include <vector>

namespace drevan {

/// A track of a clip that doesn't move a bone. The main one is "football": the position of the ball when the body
/// touches it, relative to the start of the clip.
class KeyedAnimationExtension {
public:
    struct Key {
        int frame = 0;
        IntVector3 position;
    };

    int KeyCount() const { return static_cast<int>(keys.size()); }
    /// Gets the i-th key in frame order. Returns false if there are fewer keys.
    bool GetKeyAt(int i, IntVector3& position, int& frame) const;
    bool FirstKey(IntVector3& position, int& frame) const { return GetKeyAt(0, position, frame); }
    /// Returns false if the frame has no key.
    bool TryGetPosition(int frame, IntVector3& position) const;

    /// Adds a key, or replaces the existing key for that frame.
    void SetKey(int frame, IntVector3 position);
    /// Mirrors the track at the plane x = 0.
    void Mirror();
    /// Rotates the track about the vertical axis.
    void RotateYaw(SFix angle);

private:
    std::vector<Key> keys; ///< sorted by frame, at most one per frame
};

} // namespace drevan
