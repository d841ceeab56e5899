#pragma once

#include "match/DemoMatch.h"

#include <gtest/gtest.h>

namespace drevan {

class PosedMatch : public testing::Test, public DemoMatch {
protected:
    using DemoMatch::Run; // a test has one, too
};

} // namespace drevan
