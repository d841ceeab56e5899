#pragma once

#include "math/IntVector3.h"
#include "math/SFix.h"

#include <vector>

namespace drevan {

/// A track of a clip that isn't a bone: above all "football", where the ball is when the body touches it, seen from
/// where the clip starts.
class KeyedAnimationExtension {
public:
    struct Key {
        int frame = 0;
        IntVector3 position;
    };

    int KeyCount() const { return static_cast<int>(keys.size()); }
    /// The i-th key in the order of frames; false when there are fewer.
    bool GetKeyAt(int i, IntVector3& position, int& frame) const;
    bool FirstKey(IntVector3& position, int& frame) const { return GetKeyAt(0, position, frame); }
    /// False when the frame has no key.
    bool TryGetPosition(int frame, IntVector3& position) const;

    /// Adds a key, or replaces the one that the frame has.
    void SetKey(int frame, IntVector3 position);
    /// Reflects the track through the plane x = 0.
    void Mirror();
    /// Turns the track about the vertical axis.
    void RotateYaw(SFix angle);

private:
    std::vector<Key> keys; ///< in the order of frames, each frame at most once
};

} // namespace drevan
