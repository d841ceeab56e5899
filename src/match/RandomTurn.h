#pragma once

#include "math/FixMath.h"

namespace drevan {

/// Puts a match's generator in the place of the one that everybody draws from, and takes it back in the end, so that
/// matches can tick in turn.
class RandomTurn {
public:
    explicit RandomTurn(uint32_t& state) : state(state) { FixMath::SharedRandom().SetState(state); }
    ~RandomTurn() { state = FixMath::SharedRandom().GetState(); }
    RandomTurn(const RandomTurn&) = delete;

private:
    uint32_t& state;
};

} // namespace drevan
