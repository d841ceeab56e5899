#include <gtest/gtest.h>

namespace {

/// An ASSERT in a helper ends the whole test, which would otherwise go on with what isn't there.
class TestEnder : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (result.fatally_failed()) throw testing::AssertionException(result);
    }
};

/// Adds it behind the listener that prints the failure.
class EnderAdded : public testing::Environment {
    void SetUp() override { testing::UnitTest::GetInstance()->listeners().Append(new TestEnder); }
};

[[maybe_unused]] const auto* const added = testing::AddGlobalTestEnvironment(new EnderAdded);

} // namespace
