#pragma once

#include "math/SnapRing.h"

namespace drevan {

/// An object of the match that changes during ticks. All that a rollback brings back lies in its state, a plain struct
/// without pointers: a field outside of it never changes during a tick. Anybody may read, only the object writes.
template <class S>
class Rollback {
public:
    const S& State() const { return state; }

    void TakeSnap() { snaps.Push() = state; }
    void RestoreSnap(bool front) { state = snaps.Peek(front); }
    void DiscardSnap(bool front) { snaps.Drop(front); }
    void ResetSnap() { snaps.Clear(); }

protected:
    ~Rollback() = default;

    S state;
    SnapRing<S> snaps;

private:
    friend struct StateAccess;
};

/// For those who treat all states alike: comparisons, copies, and tests that pose a match.
struct StateAccess {
    template <class S>
    static S& Of(Rollback<S>& object)
    {
        return object.state;
    }
};

} // namespace drevan
