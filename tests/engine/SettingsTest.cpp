/*
 * Checks that settings come back unchanged from their file, also when two objects share it, a
 * value is secret, the disk is full or the bytes are damaged. Each test works in its own temporary
 * folder and judges the outcome through a new Settings object on the same path, so it sees what
 * was stored and not what the first object remembers.
 */
#include "engine/Settings.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <sys/resource.h>

using namespace drevan::engine;
namespace fs = std::filesystem;

namespace {

class SettingsTest : public testing::Test {
protected:
    // Declared before the path below, which is built from it: members are initialised in this
    // order.
    const drevan::TestFolder folder;
    const fs::path file = folder.path / "settings";
};

} // namespace

TEST_F(SettingsTest, SurviveARestart)
{
    {
        Settings settings(file);
        // Save isn't called in this block, so the end of the scope has to write the file.
        settings.SetInt("Music", -1);
        settings.SetString("Name", "a=b\n%7:\u5e03");
        settings.SetString("Gone", "x");
        settings.Delete("Gone");
    }
    const Settings settings(file);
    EXPECT_EQ(settings.GetInt("Music"), -1);
    EXPECT_EQ(settings.GetString("Name"), "a=b\n%7:\u5e03");
    EXPECT_FALSE(settings.Has("Gone"));
    // "Music" exists but holds a number, so a request for a string gets the fallback.
    EXPECT_EQ(settings.GetString("Music", "none"), "none");
    EXPECT_EQ(settings.GetInt("Gone", 3), 3);
}

TEST_F(SettingsTest, TwoProgramsShareTheFile)
{
    Settings(file).SetInt("Music", 1);
    Settings first(file), second(file);
    first.SetInt("Agreed", 1);
    first.SetInt("Music", 2);
    // The file now has Music = 2, while the second object still remembers 1.
    ASSERT_TRUE(first.Save());
    second.SetString("Name", "Marta");
    second.SetInt("Music", 1); // no change, as far as these settings know
    // Only the changed name may be merged into the file. Writing everything this object remembers
    // would set Music back to 1.
    ASSERT_TRUE(second.Save());
    first.Delete("Name"); // these settings never contained it
    first.Delete("Agreed");
    ASSERT_TRUE(first.Save());
    const Settings now(file);
    EXPECT_FALSE(now.Has("Agreed"));
    EXPECT_EQ(now.GetInt("Music"), 2);
    EXPECT_EQ(now.GetString("Name"), "Marta");
}

TEST_F(SettingsTest, KeepsTheSecretOutOfTheFile)
{
    {
        Settings settings(file);
        settings.SetString("Word", "open sesame");
        settings.Save();
        EXPECT_NE(ReadFile(file)->find("open sesame"), std::string::npos);
        // The word is already in the file as plain text here, so it must also vanish from copies
        // written earlier. That is why the loop below reads every file in the folder.
        settings.KeepSecret("Word");
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(folder.path))
        EXPECT_EQ(ReadFile(entry.path())->find("open sesame"), std::string::npos) << entry.path();
    EXPECT_EQ(fs::status(file.string() + ".key").permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(Settings(file).GetString("Word"), "open sesame");

    fs::remove(file.string() + ".key");
    LogCapture log;
    EXPECT_FALSE(Settings(file).Has("Word"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(SettingsTest, AFullDiskLeavesTheOldFile)
{
    Settings settings(file);
    // With 1000 characters the file can't fit into the 500 bytes allowed below.
    settings.SetString("Name", std::string(1000, 'x'));
    ASSERT_TRUE(settings.Save());
    settings.SetInt("Music", 7);

    std::signal(SIGXFSZ, SIG_IGN); // a file beyond the limit is then an error, as on a full disk
    rlimit unlimited{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    const rlimit full{500, unlimited.rlim_max};
    LogCapture log;
    setrlimit(RLIMIT_FSIZE, &full);
    const bool saved = settings.Save();
    // Lifted before the checks, as the limit applies to the whole process.
    setrlimit(RLIMIT_FSIZE, &unlimited);

    EXPECT_FALSE(saved);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(Settings(file).GetString("Name").size(), 1000u);
    // The failed attempt must not count as done, or Music = 7 would be lost here.
    EXPECT_TRUE(settings.Save()); // once there is room again
    EXPECT_EQ(Settings(file).GetInt("Music"), 7);
}

TEST_F(SettingsTest, ADamagedFileGivesTheLastGoodSettings)
{
    {
        Settings settings(file);
        settings.SetInt("Music", 7);
    }
    const std::string good = *ReadFile(file);
    std::vector<std::string> damaged;
    for (size_t size = 0; size < good.size(); size += 5)
        damaged.push_back(good.substr(0, size));
    // Flips two bits of a single byte, at every fifth place in turn.
    for (size_t at = 0; at < good.size(); at += 5)
        (damaged.emplace_back(good))[at] ^= 0x11;
    // Each round damages only the main file, so the last good copy has to survive all the repairs
    // before it.
    for (const std::string& bytes : damaged) {
        WriteFile(file, bytes);
        LogCapture log;
        ASSERT_EQ(Settings(file).GetInt("Music"), 7);
        ASSERT_EQ(log.Count(LogLevel::Error), 1u);
    }
    EXPECT_EQ(ReadFile(file), good); // the file has been repaired

    // With both copies unreadable the settings start empty, and the bad bytes are kept under other
    // names.
    WriteFile(file, "spoilt");
    WriteFile(folder.path / "settings.last", "too");
    LogCapture log;
    Settings(file).SetInt("Music", 8);
    EXPECT_EQ(Settings(file).GetInt("Music"), 8);
    EXPECT_EQ(ReadFile(folder.path / "settings.damaged"), "spoilt");
    EXPECT_EQ(ReadFile(folder.path / "settings.last.damaged"), "too");
}
