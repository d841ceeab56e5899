/*
 * Tests the reader that turns the XML of an ability into a list of events with conditions and
 * actions. Short snippets, which the helpers wrap into a document, show how values are converted,
 * which mistakes cost the whole file and which only leave a message in the log. Other tests use
 * the files in content/abilities: one damages a file at each position, and one compares the files
 * with the rows of the demo tables.
 */
#include "match/skills/SkillEventXmlReader.h"

#include "data/ConfigTable.h"
#include "data/DemoTables.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "Folders.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace drevan;

namespace {

// The wrapper adds no line break, so the line numbers in messages are those of the snippet.
std::vector<SkillEvent> Read(const std::string& events, const SkillEventXmlReader::KeepTime& keepTime = {})
{
    return SkillEventXmlReader::ReadEvents("<Ability>" + events + "</Ability>", "test.xml", keepTime);
}

std::string Event(const std::string& children) { return "<Event ID='8' Name='' Comment=''>" + children + "</Event>"; }
// The caller has to supply the ID, because it decides how the other attributes are read.
std::string Action(const std::string& attributes)
{
    return Event("<Action Name='' Comment='' Color='1,2,3' " + attributes + "/>");
}
std::string Condition(const std::string& attributes)
{
    return Event("<Condition Name='' Comment='' Color='1,2,3' " + attributes + "/>");
}

} // namespace

TEST(SkillEventXmlReader, ReadsEvents)
{
    // The spaces around the 7, the plus sign, and the PreEvent and EventParam without attributes
    // are all accepted. The OutEvent inside the XML comment must not count.
    const auto events = Read(R"(
        <Event ID=" 7 " Name="ClickButton" Comment="a &lt; b">
            <PreEvent PreEvent="1"/><PreEvent PreEvent="+2"/><PreEvent/>
            <!-- <OutEvent OutEvent="9"/> -->
            <OutEvent OutEvent="3"/>
            <EventParam/>
            <Condition ID="5" Name="IsActive" Comment="" Color="0,0,0"/>
            <Condition ID="15" Name="EventDoCount" Comment="" Color="0,0,0" StrValue="3" Row="4"/>
            <Event ID="8" Name="" Comment=""/>
            <Action ID="33" Name="PlayerEffect" Comment="" Color="255,128,0,77" ActionValue="Fx_a" Value1="10|x||-3"
                    Value2="|" Value3="" OnEventDoCount="2" Row=""/>
        </Event>)");
    ASSERT_EQ(events.size(), 2u);
    const SkillEvent& event = events[0];
    EXPECT_EQ(event.Trigger, SkillTrigger::ClickButton);
    EXPECT_EQ(event.Comment, "a < b");
    EXPECT_EQ(event.PreEvent, SkillTrigger::Active);
    EXPECT_EQ(event.OutEvent, SkillTrigger::EventEnd);
    // Follows from condition 5, as the limit below follows from the StrValue of condition 15. Both
    // conditions still stay in the list.
    EXPECT_TRUE(event.NeedsActive);
    EXPECT_EQ(event.DoCountLimit, 3);
    ASSERT_EQ(event.Conditions.size(), 2u);
    EXPECT_EQ(event.Conditions[1].Row, 4);

    ASSERT_EQ(event.Actions.size(), 1u);
    const SkillActionRecord& action = event.Actions[0];
    EXPECT_EQ(action.Kind, SkillAction::PlayerEffect);
    EXPECT_EQ(action.ActionValueText, "Fx_a");
    // Text that isn't a number becomes 0, which is why the text is kept as well.
    EXPECT_EQ(action.ActionValues, std::vector{0});
    // Each part between the bars keeps its place. The x and the empty part become 0, so -3 is
    // still the fourth value.
    EXPECT_EQ(action.Values[0], (std::vector{10, 0, 0, -3}));
    // A single bar separates two empty parts and gives two zeros. An empty string gives no values
    // at all, and neither does the missing Value4.
    EXPECT_EQ(action.Values[1], (std::vector{0, 0}));
    EXPECT_TRUE(action.Values[2].empty() && action.Values[3].empty());
    EXPECT_EQ(action.DoCount, 2);
    EXPECT_FLOAT_EQ(action.EditorColor.green, 128 / 255.0f);

    EXPECT_EQ(events[1].OrderIndex, 1) << "a nested event counts as a separate event";
    // The nested event takes over neither the PreEvent nor the limit of the event around it. It
    // has the defaults, None and 1.
    EXPECT_EQ(events[1].PreEvent, SkillTrigger::None);
    EXPECT_EQ(events[1].DoCountLimit, 1);
}

TEST(SkillEventXmlReader, RejectsInvalidFiles)
{
    // Each case adds one mistake. 2147483648 is one more than a 32-bit int can hold. An empty
    // PreEvent attribute is an error, although the test above accepts an element without the
    // attribute. The case with </Ability><Ability> closes the wrapper early and so creates a
    // second root element.
    const struct {
        std::string events;
        const char* error;
    } cases[] = {
        {"<Event Name='' Comment=''/>", "<Event> has no ID"},
        {"<Event ID='8' Name=''/>", "<Event> has no Comment"},
        {Event("") + "\n<Event ID='8x' Name='' Comment=''/>", "test.xml, line 2: <Event> has '8x' for its ID"},
        {"<Event ID='2147483648' Name='' Comment=''/>", "'2147483648'"},
        {Event("<PreEvent PreEvent=''/>"), "<PreEvent> has '' for its PreEvent"},
        {Event("<Action ID='1' Name='' Comment=''/>"), "<Action> has no Color"},
        {Event("<Action ID='1' Name='' Comment='' Color='255,128'/>"), "for its Color"},
        {Action("ID='1' OnEventDoCount='-'"), "OnEventDoCount"},
        {Condition("ID='1' Row='a'"), "Row"},
        {Condition("ID='15'"), "needs a StrValue"},
        {"</Ability><Ability>", "test.xml, line 1: junk after document element"},
        {"<Event", "not well-formed"},
        {Condition("ID='1' ID='5'"), "duplicate attribute"},
    };
    for (const auto& [events, error] : cases) {
        engine::LogCapture log;
        // A valid event comes first, so an empty result shows that one mistake discards the whole
        // file and not just the element.
        EXPECT_TRUE(Read(Event("") + events).empty()) << events;
        EXPECT_EQ(log.Lines().size(), 1u) << events;
        EXPECT_TRUE(log.Contains(error)) << events;
    }

    engine::LogCapture log;
    // The log has to mention the document type, so the file is refused because of its declaration
    // and not because of the entity used further on.
    const std::string entity = "<!DOCTYPE a [<!ENTITY b SYSTEM 'file:///etc/passwd'>]><a>" + Event("&b;") + "</a>";
    EXPECT_TRUE(SkillEventXmlReader::ReadEvents(entity, "test.xml").empty());
    EXPECT_TRUE(log.Contains("document type"));
}

TEST(SkillEventXmlReader, DropsSurplusRuleParameters)
{
    engine::LogCapture log;
    // Action 22 names a side and a rule that finds the players there. A rule has seven numbers at most.
    const auto lock = Read(Action("ID='22' Value1='5' ActionValue='3|4|1|2|3|4|5|6|7|8|9'"));
    // The side and the rule take two places and the rule's numbers seven. Nine of the eleven
    // numbers remain, and the final 8 and 9 are dropped.
    EXPECT_EQ(lock.at(0).Actions[0].ActionValues, (std::vector{3, 4, 1, 2, 3, 4, 5, 6, 7}));
    // Surplus numbers are reported but don't invalidate the file, so the event above is still
    // there.
    EXPECT_TRUE(log.Contains("test.xml, line 1: <Action>"));
    const auto effect = Read(Action("ID='33' ActionValue='a' Value1='1|0|1' Value2='3|4|1|2|3|4|5|6|7|8'"));
    EXPECT_EQ(effect.at(0).Actions[0].Values[1].size(), 9u);
    const auto locks = Read(Action("ID='35' ActionValue='0|1|2|3|4|5|6|7|8|9|10|0'"));
    EXPECT_EQ(locks.at(0).Actions[0].ActionValues.size(), 12u) << "inputs aren't rule parameters, so all are kept";
    // One message for each of the two shortened lists, and none for action 35.
    EXPECT_EQ(log.Lines().size(), 2u);
}

TEST(SkillEventXmlReader, CalculatesTheDurationOfEvents)
{
    // Condition 20 holds an interval, followed by the three numbers that determine the duration.
    const auto sum = [](std::span<const int32_t, 3> values) { return values[0] + 10 * values[1] + 100 * values[2]; };
    // The sum is 1 + 20 + 300. Each value has its own digit, so swapped numbers would show, and so
    // would a 9 that was passed along.
    EXPECT_EQ(Read(Condition("ID='20' StrValue='9|1|2|3'"), sum).at(0).KeepTime, 321);
    // Only two numbers follow the interval, which isn't enough. The duration is then 0, but the
    // event is still read.
    EXPECT_EQ(Read(Condition("ID='20' StrValue='9|1|2'"), sum).at(0).KeepTime, 0);
    EXPECT_EQ(Read(Condition("ID='20' StrValue='9|1|2|3'")).at(0).KeepTime, 0)
        << "a side's ability has no player to ask";
}

TEST(SkillEventXmlReader, SurvivesDamagedFiles)
{
    const auto text = engine::ReadFile(DREVAN_SOURCE_DIR "/content/abilities/TechEvent_997.xml");
    ASSERT_TRUE(text);
    engine::LogCapture log;
    const auto whole = SkillEventXmlReader::ReadEvents(*text, "test.xml");
    EXPECT_FALSE(whole.empty());
    for (size_t i = 0; i < text->size(); ++i) {
        // Reads just the first i characters. Any cut that takes more than the last character must
        // give no events, rather than those read up to that point.
        const bool readable = !SkillEventXmlReader::ReadEvents(text->substr(0, i), "test.xml").empty();
        EXPECT_EQ(readable, i == text->size() - 1) << i; // only the final line break may be missing
        std::string flipped = *text;
        // Inverting an ASCII character sets its highest bit. Between ASCII neighbours, such a byte
        // can't be part of a valid UTF-8 sequence.
        flipped[i] = static_cast<char>(~flipped[i]); // no longer valid UTF-8
        EXPECT_TRUE(SkillEventXmlReader::ReadEvents(flipped, "test.xml").empty()) << i;
    }
}

TEST(Abilities, ExistForEachRow)
{
    const auto table = DemoTables();
    ASSERT_TRUE(table);
    // Works for any table whose rows have an ID and a BuffID.
    const auto check = [](const auto& rows, SkillKind kind) {
        EXPECT_FALSE(rows.empty());
        for (const auto& row : rows) {
            const std::string name = SkillEventXmlReader::GetFileName(row.ID, kind);
            const auto text = engine::ReadFile(DREVAN_SOURCE_DIR "/content/abilities/" + name);
            // Leaves only the lambda: the remaining rows of this table are skipped, but the other
            // tables are still checked.
            ASSERT_TRUE(text) << name;
            const auto events = SkillEventXmlReader::ReadEvents(*text, name);
            // A file that can't be read has no events, so it fails this check too.
            const auto canBeActivated = std::ranges::find(events, SkillTrigger::Active, &SkillEvent::Trigger);
            EXPECT_NE(canBeActivated, events.end()) << name;
            for (const SkillEvent& event : events) {
                EXPECT_NE(event.PreEvent, SkillTrigger::None) << name;
                for (const SkillActionRecord& action : event.Actions) {
                    if (action.Kind != SkillAction::Buff && action.Kind != SkillAction::RoutineBuff) continue;
                    // Both lists must agree in content and order, so a buff changed in the table
                    // has to be changed in the file as well.
                    EXPECT_EQ(action.ActionValues, row.BuffID) << name;
                }
            }
        }
    };
    check(table->PlayerSkillList, SkillKind::Skill);
    check(table->PlayerTechList, SkillKind::Technich);
    check(table->TeamStrategySkill, SkillKind::TeamStrategy);
}

TEST(SkillEventXmlReader, ReportsUnusedTriggers)
{
    // The first entry is written out as a pair, which gives the compiler the type of the others.
    for (const auto& [trigger, isKnown] : {std::pair(8, true),
                                           {2, true},
                                           {40, true},
                                           {9, true},
                                           {28, true},
                                           {47, false},
                                           {101, false},
                                           {26, false},
                                           {0, false},
                                           {1000, false},
                                           {-1, false}})
    {
        engine::LogCapture log;
        // An unused trigger, even 0 or -1, doesn't make the file invalid. The event is still
        // returned, and only the log tells the difference.
        EXPECT_EQ(Read("<Event ID='" + std::to_string(trigger) + "' Name='' Comment=''/>").size(), 1u);
        EXPECT_EQ(log.Contains("<Event> has a trigger that is never raised"), !isKnown) << trigger;
    }
}
