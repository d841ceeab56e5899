#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "engine/Log.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(TeamdataFileMgr, KeepsListsOfLines)
{
    engine::LogCapture log;
    TestApplication application("Game = {SetDefaultGraphics = type} function Main() end");
    ASSERT_TRUE(application.Start());
    engine::WriteFile(application.folder.path / "teamdata/foreign.txt", "4-4-2\r\n8"); // no line break at its end
    EXPECT_TRUE(application.root->LuaManager()->GetState()->Run(R"lua(
        local files = TeamdataFileMgr
        assert(files.ReadFromFile("squad") == nil)
        files.WriteOnFile("squad", {})
        assert(#files.ReadFromFile("squad") == 0)
        files.WriteOnFile("squad", {"4-3-3", 7, true, SFix.kHalf, "two\nlines", ""})
        assert(table.concat(files.ReadFromFile("squad"), "|") == "4-3-3|7|true|0.5000|two|lines|")
        files.DeleteFile("squad")
        assert(files.ReadFromFile("squad") == nil)
        assert(table.concat(files.ReadFromFile("foreign"), "|") == "4-4-2|8")
        for _, name in ipairs {"", "../settings", "a/b", "a\\b", "..", "a\0b"} do
            for _, operation in ipairs {"WriteOnFile", "DeleteFile", "ReadFromFile"} do
                assert(not pcall(files[operation], name, {}), operation .. name)
            end
        end
    )lua",
                                                                "test"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);
}
