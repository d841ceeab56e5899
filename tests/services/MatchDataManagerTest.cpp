#include "services/MatchDataManager.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// In the demonstration tables, shirt n has colour type n. Types 2 and 3 count as the same colour. A team that lacks a
/// second shirt leaves both teams with the default ones, 1 and 3.
TEST(MatchDataManagerTest, LetsTheSidesWearDifferentShirts)
{
    ConfigMgr::Instance().ReadBinDone(DemoTables());
    const struct {
        std::vector<int32_t> ownPool, otherPool;
        int32_t own, other;
    } cases[] = {
        {{1, 2}, {2, 1}, 1, 2}, {{2, 1}, {3, 1}, 2, 1}, {{2, 1}, {3, 2}, 1, 3},
        {{1, 2}, {1, 3}, 1, 3}, {{4, 2}, {4, 3}, 4, 3}, {{5}, {6, 2}, 1, 3},
    };
    for (const auto& [ownPool, otherPool, own, other] : cases) {
        const auto shirts = MatchDataManager::CalculateTeamShirtType(ownPool, otherPool);
        EXPECT_EQ(std::pair(shirts.own, shirts.other), std::pair(own, other));
    }
    ConfigMgr::Instance().Clear();
}

} // namespace
