#pragma once

#include "math/SnapRing.h"

namespace drevan {

/// Base class for the objects of a match that change during ticks. Everything that a rollback restores is in `state`, a
/// plain struct without pointers; a field outside of it must never change during a tick. Anybody may read the state,
/// but only the object itself may write it.
template <class S>
class Rollback {
public:
    const S& State() const { return state; }

    // `front` selects the oldest snapshot if it is true, otherwise the newest.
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

/// Write access to any object's state, for generic code such as comparisons and copies, and for tests that set up a
/// situation in a match.
struct StateAccess {
    template <class S>
    static S& Of(Rollback<S>& object)
    {
        return object.state;
    }
};

} // namespace drevan
