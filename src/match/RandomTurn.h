#pragma once

#include "math/FixMath.h"

namespace drevan {

/// Loads a match's random state into the shared generator, and stores it back when destroyed. So several matches can
/// tick in turn, each with its own sequence of random numbers.
class RandomTurn {
public:
    explicit RandomTurn(uint32_t& state) : state(state) { FixMath::SharedRandom().SetState(state); }
    ~RandomTurn() { state = FixMath::SharedRandom().GetState(); }
    RandomTurn(const RandomTurn&) = delete;

private:
    uint32_t& state;
};

} // namespace drevan
