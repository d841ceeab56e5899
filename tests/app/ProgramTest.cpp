#include "app/Program.h"

#include "app/MatchServer.h"
#include "data/ConfigBinaryWriter.h"
#include "data/DemoTables.h"
#include "data/GameDefines.h"
#include "driver/Launch.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <stdlib.h>

using namespace drevan;

namespace {

/// A folder like that of the real program, but a match takes some seconds.
struct ShortGame {
    ShortGame()
    {
        namespace fs = std::filesystem;
        const fs::path whole = DREVAN_BUILD_DIR "/game";
        for (const char* part : {"resources", "scripts"}) {
            for (const fs::directory_entry& entry : fs::recursive_directory_iterator(whole / part)) {
                const fs::path copy = folder.path / fs::relative(entry.path(), whole);
                if (entry.is_directory()) continue;
                fs::create_directories(copy.parent_path());
                fs::create_symlink(entry.path(), copy);
            }
        }
        const auto tables = DemoTables();
        for (Config::MatchDefineDefine& match : tables->MatchDefine) {
            match.MatchTime = match.MatchTimeNormal = 6;
            match.Overtime = match.Shoot_out = false;
        }
        const auto file = folder.path / "scripts/quorvel/config/configdata.bin";
        std::filesystem::remove(file); // only the link
        engine::WriteFile(file, Config::WriteConfigFile(*tables));
    }
    const TestFolder folder;
};

class ProgramTest : public testing::Test {
protected:
    ProgramTest() { engine::Log::least = engine::LogLevel::Warning; } // as in the program itself
    ~ProgramTest() override { GameDefines::CalculateMatchTime({}); }
    ProgramOptions Options() const { return {.folder = game.folder.path.string(), .seed = 7}; }

    const ShortGame game;
};

TEST_F(ProgramTest, AWatchedMatchEndsAsItIsReported)
{
    ProgramOptions options = Options();
    options.reports = true;
    testing::internal::CaptureStdout();
    EXPECT_EQ(Program(options).Run(), 0);
    const std::string reported = testing::internal::GetCapturedStdout();
    EXPECT_NE(reported.find("Possession"), std::string::npos);

    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    options.reports = false;
    options.watches = true;
    testing::internal::CaptureStdout();
    {
        Program program(options);
        const auto isOver = [] { return Launch::Instance() && Launch::Instance()->IsOver(); };
        for (int i = 0; i < 1000 && !isOver(); ++i)
            program.engine.Frame(1.0 / 3);
        program.engine.Frame(0);
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), reported);
}

/// Two processes, with a server between them as it would stand on the internet.
TEST_F(ProgramTest, TwoProgramsPlayOneMatch)
{
    const ShortGame other;
    MatchServer server;
    const auto start = [&](int side, const TestFolder& folder) {
        const std::string command = fmt::format("env -u SDL_VIDEODRIVER -u DISPLAY -u WAYLAND_DISPLAY {}/drevan --join "
                                                "127.0.0.1:{} --side {} --watch {} 2>&1",
                                                DREVAN_BUILD_DIR, server.Port(), side, folder.path.string());
        return popen(command.c_str(), "r");
    };
    const std::array programs = {start(0, game.folder), start(1, other.folder)};
    std::array<std::string, 2> reports;
    for (const int side : {0, 1}) {
        char line[256];
        while (fgets(line, sizeof line, programs[side]))
            reports[side] += line;
        EXPECT_EQ(pclose(programs[side]), 0);
    }
    EXPECT_EQ(reports[0], reports[1]);
    EXPECT_NE(reports[0].find("Possession"), std::string::npos) << reports[0];
}

} // namespace
