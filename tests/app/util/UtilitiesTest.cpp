#include "app/util/ByteSizeFormat.h"
#include "app/util/Crc16.h"
#include "app/util/PathUtil.h"
#include "app/util/SampleWindow.h"
#include "app/util/ServerClock.h"
#include "app/util/StringList.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

using namespace drevan;

// The usual check value of CRC-16/ARC.
static_assert(Crc16::Compute("123456789") == 0xBB3D);

TEST(Utilities, FormatSizes)
{
    for (const auto& [bytes, text] : std::initializer_list<std::pair<int64_t, const char*>>{
             {0, "0 B"}, {1023, "1023 B"}, {1024, "1.00 KB"}, {1536, "1.50 KB"}, {1048576, "1.00 MB"}})
        EXPECT_EQ(ByteSizeFormat::Format(bytes), text);
}

TEST(Utilities, KeepTheNewestSamples)
{
    SampleWindow window(700); // ms, with a sample every 70 ms
    for (int i = 0; i < 25; ++i)
        window.Add(float(i));
    EXPECT_EQ(window.Samples().size(), 10u);
    EXPECT_EQ(window.Samples().front(), 15);
}

TEST(Utilities, RecycleLists)
{
    RecyclePool<StringList> pool;
    StringList& list = pool.Get();
    list.list = {"a", "b"};
    list.Reset();
    EXPECT_EQ(&pool.Get(), &list);
    EXPECT_TRUE(list.list.empty());
}

TEST(ServerClock, KnowsWhenTheServersNextDayBegins)
{
    constexpr int64_t kHour = 3600, kDay = 24 * kHour;
    engine::Engine engine;
    ServerClock clock(engine.clock);
    struct Case {
        int zone;
        int64_t now, reset; ///< in hours since midnight UTC
    };
    for (const Case& c : {Case{8, 10, 16}, {8, 16, 40}, {0, 5, 24}, {-5, 4, 5}, {-5, 20, 29}, {-12, 11, 12}}) {
        clock.zoneHours = c.zone;
        clock.Sync(100 * kDay + c.now * kHour);
        EXPECT_EQ(clock.NextReset() - 100 * kDay, c.reset * kHour) << c.zone << " " << c.now;
    }
    engine.Frame(90);
    EXPECT_EQ(clock.SecondsSinceSync(), 90);
    EXPECT_EQ(clock.Now(), 100 * kDay + 11 * kHour + 90);
}

TEST(PathUtil, ClearsAFolderButNotItsSubfolders)
{
    const TestFolder folder;
    for (const char* file : {"a.txt", "b.txt", "inner/c.txt"})
        engine::WriteFile(folder.path / file, "x");
    EXPECT_EQ(PathUtil::ListFileNames(folder.path), (std::vector<std::string>{"a.txt", "b.txt"}));
    EXPECT_TRUE(PathUtil::ClearFolder(folder.path));
    EXPECT_TRUE(PathUtil::ListFileNames(folder.path).empty());
    EXPECT_EQ(PathUtil::ReadText(folder.path / "inner/c.txt"), "x");
}
