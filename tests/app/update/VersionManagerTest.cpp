#include "app/update/VersionManager.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(VersionManager, ComparesVersions)
{
    struct Case {
        const char *local, *remote;
        VersionDiffType difference;
    };
    using enum VersionDiffType;
    for (const Case& c : {Case{"1.2", "1.10", HotVersion}, Case{"1.10", "1.2", Same}, Case{"1.9", "2.0", BigVersion},
                          Case{"2.0", "1.9", Same}, Case{"", "1.0", BigVersion}, Case{"1.2.3", "1.3", Same},
                          Case{"1.1", "1.1", Same}, Case{" 1.1", "1.2\n", HotVersion}})
        EXPECT_EQ(VersionManager::GetDiffVersionType(c.local, c.remote), c.difference)
            << c.local << " and " << c.remote;
}
