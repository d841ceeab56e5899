/*
 * Checks how ConfigMgr takes over a loaded table, keeps it when a later load fails, and drops it
 * in Clear. Config::Table::Load reads a file and its result goes to ReadBinDone, after which
 * Initdone and Failed tell the outcome. Further tests turn rows of table C into typed variables,
 * fetch XML texts from a package, and replace placeholder characters.
 */
#include "data/ConfigMgr.h"

#include "data/ConfigBinaryWriter.h"
#include "data/DemoTables.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"
#include "engine/TestPackages.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(ConfigMgr, KeepsTheLastGoodTable)
{
    const TestFolder folder;
    const auto file = folder.path / "configdata.bin";
    const std::string bytes = Config::WriteConfigFile(*DemoTables());
    ConfigMgr config;
    {
        engine::LogCapture log;
        config.ReadBinDone(Config::Table::Load(file)); // the file doesn't exist yet
        EXPECT_TRUE(log.Contains(file.string()));
        EXPECT_TRUE(config.Failed());
        EXPECT_FALSE(config.Initdone());
    }
    engine::WriteFile(file, bytes);
    config.ReadBinDone(Config::Table::Load(file));
    EXPECT_TRUE(config.Initdone());
    EXPECT_FALSE(config.Failed());
    const auto table = config.Table();
    EXPECT_FALSE(table->C.empty());
    {
        engine::LogCapture log;
        // A single missing byte is enough to make the load fail. Failed reports that, while Table
        // still returns the very same object as before.
        engine::WriteFile(file, bytes.substr(0, bytes.size() - 1));
        config.ReadBinDone(Config::Table::Load(file));
        EXPECT_TRUE(config.Failed());
        EXPECT_EQ(config.Table(), table);
    }
    config.Clear();
    EXPECT_FALSE(config.Initdone() || config.Failed());
    // After Clear there is still a table to dereference, just one without rows.
    EXPECT_TRUE(config.Table()->C.empty());
}

TEST(ConfigMgr, ReadsVariablesWithDefaults)
{
    auto table = std::make_shared<Config::Table>();
    const auto add = [&](const char* name, const char* value) {
        // The current row count serves as the ID, giving 0, 1, 2 and so on, because BuildIndex
        // refuses rows that share an ID.
        table->C.push_back({static_cast<int32_t>(table->C.size()), name, value});
    };
    add("SkipMatch", " 42");
    add("ConcedeFailure", "5|1");
    add("CriDamegePercentRegion", "7");
    add("BranchPlayerID", "1|2|3");
    add("SlowPlayRate", "0.5");
    add("ChatTextCount", "many");
    add("BecomeHard2", "11");
    ASSERT_EQ(table->BuildIndex(), "");

    engine::LogCapture log;
    const Config::Variables variables = Config::ReadVariables(*table);
    // A leading space is accepted. Where a value can't be used the default stays and the name is
    // logged: "7" lacks the second number of its pair, and "many" isn't a number.
    EXPECT_EQ(variables.SkipMatch, 42);
    EXPECT_EQ(variables.ConcedeFailure.first, 5);
    EXPECT_EQ(variables.CriDamegePercentRegion.second, 20000);
    EXPECT_EQ(variables.BranchPlayerID, (std::vector{1, 2, 3}));
    EXPECT_EQ(variables.SlowPlayRate, SFix::kHalf);
    EXPECT_EQ(variables.ChatTextCount, 6);
    // The numbered names start at 1, so BecomeHard2 fills element 1 with 11. The others have no
    // row and keep their defaults.
    EXPECT_EQ(variables.BecomeHard, (std::array{5, 11, 100, 200}));
    EXPECT_TRUE(log.Contains("BecomeHard1 ") && log.Contains("ChatTextCount ") &&
                log.Contains("CriDamegePercentRegion "));
    // The spaces around the names keep a search from matching part of a longer name.
    EXPECT_FALSE(log.Contains("BecomeHard2 ") || log.Contains(" SkipMatch "));
}

TEST(ConfigMgr, ReadsXMLFilesFromTheirPackage)
{
    engine::Engine engine;
    ConfigMgr config;
    EXPECT_FALSE(config.LoadConfigXML("a.xml")) << "there is no resource manager yet";

    auto& packages = engine.facade->AddManager<TestPackages>("ResourceManager");
    packages.contents["configxml.morva3d"].Add("a.xml", "<a/>");
    EXPECT_EQ(config.LoadConfigXML("a.xml"), "<a/>");
    EXPECT_FALSE(config.LoadConfigXML("b.xml"));
    config.Clear();
    // LoadConfigXML leaves its package open and Clear closes it. The next load has to open it
    // again.
    EXPECT_TRUE(packages.open.empty());
    EXPECT_EQ(config.LoadConfigXML("a.xml"), "<a/>");
}

TEST(ConfigMgr, ReplacesPlaceholders) { EXPECT_EQ(ConfigMgr::NewLineHandle("a^b*c^"), "a\nb,c\n"); }
