#pragma once

#include "match/DemoMatch.h"

#include <gtest/gtest.h>

namespace drevan {

class PosedMatch : public testing::Test, public DemoMatch {
protected:
    using DemoMatch::Run; // testing::Test has a Run, too
};

} // namespace drevan
