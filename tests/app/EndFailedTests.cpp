#include <gtest/gtest.h>

namespace {

/// Lets a failed ASSERT in a helper function end the whole test. By default only that function ends.
class TestEnder : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (result.fatally_failed()) throw testing::AssertionException(result);
    }
};

/// Adds the TestEnder behind the listener that prints failures.
class TestEnderSetup : public testing::Environment {
    void SetUp() override { testing::UnitTest::GetInstance()->listeners().Append(new TestEnder); }
};

[[maybe_unused]] const auto* const added = testing::AddGlobalTestEnvironment(new TestEnderSetup);

} // namespace
