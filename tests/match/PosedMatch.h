#pragma once

#include "match/DemoMatch.h"

#include <gtest/gtest.h>

namespace drevan {

/// A test fixture with a match in which the test arranges players and ball.
class PosedMatch : public testing::Test, public DemoMatch {
protected:
    using DemoMatch::Run; // testing::Test has a Run, too
};

} // namespace drevan
