/*
 * Checks how a tutorial document is read, both when it is right and when it is wrong. The helper
 * Read supplies the document and the input files from memory, so a test needs to write only the
 * XML. A mistake that spoils the tutorial yields no process and a message with the line, while an
 * unknown attribute is reported and the rest is still read. The last test damages a real tutorial
 * at one position after another.
 */
#include "tutorial/TutorialProcess.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "Folders.h"

#include <gtest/gtest.h>

#include <map>

namespace drevan {
namespace {

std::unique_ptr<TutorialProcess> Read(const std::string& document)
{
    return TutorialProcess::Read("First", [&](std::string_view name) -> std::optional<std::string> {
        if (name == "First.xml") return document;
        // Only these two records have an input file. For any other name, such as Cross, the file
        // is missing.
        if (name == "Pass.txt" || name == "Shot.txt") return InputRecord().Write();
        return std::nullopt;
    });
}

// docs/tutorials.md explains these documents.
TEST(TutorialProcessTest, ReadsADocument)
{
    const auto process = Read(R"(<Process SkipKickOff="" TeamID="103">
        <Choice record="Pass|Shot"><Item Text="Pass"/><Item Text="Shoot"/></Choice>
        <Record ID="Pass" NextID="Shot" Performance="Good|Bad" Goals="1|2" HideTime="1" NoPass="0">
            <Event Name="HoldButton" Time="60" Button="LongPass" Dir="0.5"/>
            <Event Name="SlowMotion" PlayRate="0.25" EndTime="90"><Tip Time="70" Text3="Pass" Button="Shot"/></Event>
            <Event Name="TeamChoice" Choice="Shot|Pass" Dialog="1|4"/>
        </Record>
        <Record ID="Shot" NextID="NextPhase"><Event Name="MoveTo" TimeOut="80" PosX="10" PosY="-5"/></Record>
    </Process>)");
    ASSERT_TRUE(process);
    // The attribute SkipKickOff is empty but still counts as set, whereas NoPass="0" counts as not
    // set.
    EXPECT_TRUE(process->skipsKickOff);
    EXPECT_EQ(process->team, 103);
    EXPECT_EQ(process->exercises[1].record, "Shot");
    const TutorialRecord& pass = process->records[0];
    // Lists are separated by "|", so index 1 is the second entry.
    EXPECT_EQ(pass.performance[1], "Bad");
    EXPECT_EQ(pass.goals->at(1), 2);
    EXPECT_TRUE(pass.hidesTime && !pass.forbidsPasses);
    EXPECT_EQ(pass.events[0].time, 60);
    EXPECT_EQ(pass.events[0].button->function, e_ButtonFunction_LongPass);
    EXPECT_EQ(pass.events[0].direction, 0.5f);
    EXPECT_EQ(pass.events[1].playRate, SFix::FromRatio(1, 4));
    EXPECT_EQ(pass.events[1].tips[0].button.control, GuideControl::Shot);
    EXPECT_EQ(pass.events[2].dialogues[1], 4);
    // Documents give positions in units of 10000: 10 becomes 100000 and -5 becomes -50000.
    EXPECT_EQ(process->records[1].events[0].target, IntVector3(100000, -50000, 0));
}

TEST(TutorialProcessTest, ReportsWhereADocumentIsWrong)
{
    for (const auto& [part, line] : std::map<std::string, std::string>{
             {R"(<Record ID="Pass"><Event Name="Click"/></Record>)", "there is no event \"Click\""},
             {R"(<Record ID="Pass"><Event Name="Goal"/></Record>)", "Goal needs a TimeOut"},
             {R"(<Record ID="Pass"><Event Name="Goal" TimeOut="soon"/></Record>)", "TimeOut can't be \"soon\""},
             {R"(<Record ID="Pass" NextID="Cross"/>)", "there is no record \"Cross\""},
             {R"(<Record ID="Cross"/>)", "the input file of record \"Cross\" is missing"},
             {R"(<Record ID="Pass"/><Choice record="Pass"/>)", "a choice needs a text for each record"},
             {"", "the document has no Record"},
             {"<Record", "Error parsing"},
         })
    {
        // A new capture for each part keeps the messages of the others out.
        engine::LogCapture log;
        EXPECT_FALSE(Read("<Process>\n" + part + "</Process>"));
        EXPECT_TRUE(log.Contains("First.xml, line " + std::string(part.empty() ? "1: " : "2: ") + line))
            << (log.Lines().empty() ? "no line" : log.Lines()[0].text);
    }
}

TEST(TutorialProcessTest, ReportsUnknownAttributesAndReadsTheRest)
{
    engine::LogCapture log;
    // Names are case-sensitive: TeamId isn't TeamID, and Nopass isn't NoPass.
    EXPECT_TRUE(Read(R"(<Process TeamId="103">
        <Choice record="Pass"><Exercise text="Pass"/></Choice>
        <Record ID="Pass" Nopass="1">
            <Event Name="SlowMotion" PlayRate="1" EndTime="9" EndtTime="9"><Tip Txt1="Pass"/></Event>
        </Record>
    </Process>)"));
    for (const char* line :
         {"line 1: Process has no TeamId", "line 2: Exercise has no text", "line 3: Record has no Nopass",
          "line 4: Event has no EndtTime", "line 4: Tip has no Txt1"})
        EXPECT_TRUE(log.Contains(line)) << line;
    // The exact number shows that the correct attributes aren't reported and that no message comes
    // twice.
    EXPECT_EQ(log.Lines().size(), 5);
}

TEST(TutorialProcessTest, SurvivesDamage)
{
    const std::string document = *engine::ReadFile(DREVAN_SOURCE_DIR "/content/tutorials/Training.xml");
    const auto read = [](const std::string& text) {
        // Every record gets an empty input, so a failure can only come from the document.
        return TutorialProcess::Read(
            "Training", [&](std::string_view name) { return name == "Training.xml" ? text : InputRecord().Write(); });
    };
    EXPECT_TRUE(read(document));
    engine::LogCapture log;
    // The loop stops early because a text that lacks only its final line break would still be
    // complete. At the last position three characters are missing, so the closing tag is cut as
    // well.
    for (size_t at = 0; at + 2 < document.size(); ++at) {
        EXPECT_FALSE(read(document.substr(0, at))) << at;
        std::string changed = document;
        // This keeps ASCII text ASCII but breaks its structure: "<" becomes "-" and a double quote
        // becomes "3". Some of these documents may still be valid, so the result isn't checked,
        // only that reading returns.
        changed[at] ^= 0x11;
        read(changed);
    }
}

} // namespace
} // namespace drevan
