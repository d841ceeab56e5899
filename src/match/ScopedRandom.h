#pragma once

#include "math/FixMath.h"

namespace drevan {

/// Loads a match's random state into the shared generator, and stores it back when destroyed. So several matches can
/// tick in turn, each with its own sequence of random numbers.
class ScopedRandom {
public:
    explicit ScopedRandom(uint32_t& state) : state(state) { FixMath::SharedRandom().SetState(state); }
    ~ScopedRandom() { state = FixMath::SharedRandom().GetState(); }
    ScopedRandom(const ScopedRandom&) = delete;

private:
    uint32_t& state;
};

} // namespace drevan
