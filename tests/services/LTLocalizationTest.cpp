/*
 * Checks that the table of texts is read from the localization package, in the column of the
 * current language, and that a second file replaces texts inside prefabs. The last test looks up
 * colours by name. The fixture fills global settings and configuration tables, and Read puts a new
 * table into the package and loads it. The loaded texts are static, so a test has to load its own
 * before it reads any.
 */
#include "services/LTLocalization.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "engine/TestPackages.h"
#include "services/ColorConst.h"
#include "stage/Label.h"
#include "stage/Prefab.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::LogCapture;
using engine::LogLevel;

namespace {

class LTLocalizationTest : public testing::Test {
protected:
    LTLocalizationTest()
    {
        ConfigMgr::Instance().ReadBinDone(DemoTables());
        AppConst::DebugMode = false;
        AppConst::systemLanguage = "en";
        // Columns count from 0, so 2 is the third one, "en". The tables whose first line is just
        // "key" show that the header isn't needed to find it.
        AppConst::systemLanguageIndex = 2;
    }
    // The configuration is a singleton that outlives the fixture, so it has to be emptied for the
    // tests that follow.
    ~LTLocalizationTest() override { ConfigMgr::Instance().Clear(); }

    bool Read(const std::string& table)
    {
        // This empties the package in place, since texts refers to the contents that the manager
        // holds.
        texts = {};
        texts.Add("Chinese.csv", "an older name"); // ignored: the case of its name differs
        texts.Add("chinese.csv.bytes", table);
        return LTLocalization::Init();
    }

    engine::Engine engine;
    engine::PackageWriter& texts =
        engine.facade->AddManager<TestPackages>("ResourceManager").contents["localization.morva3d"];
};

} // namespace

/// In a text, "^" stands for a line break and "*" for a comma. Lines of the table end with "@" or with a line break:
/// "\n" or, if the table contains any, "\r\n". In that case "\n" is part of a text.
TEST_F(LTLocalizationTest, ReadsTheColumnOfTheLanguage)
{
    EXPECT_TRUE(Read("key,zh,en\r\na,1,one^and* more\r\n \r\n\r\nb,2,two\nlines@c,3,three"));
    EXPECT_EQ(LTLocalization::GetText("a"), "one\nand, more");
    EXPECT_EQ(LTLocalization::GetText("b"), "two\nlines");
    EXPECT_EQ(LTLocalization::GetText("c"), "three");
    EXPECT_EQ(LTLocalization::GetText("A"), "[NoDefine]A");
    EXPECT_EQ(LTLocalization::languageName, "english");
    EXPECT_EQ(engine.settings.GetString("Scripts/Quorvel_TAVRIN_LocalizationKey"), "english");

    // A new table replaces the old one completely, so "b" is gone. Without "\r\n" in it, "\n" ends
    // a line.
    EXPECT_TRUE(Read("key,zh,en\na,1,other\n"));
    EXPECT_EQ(LTLocalization::GetText("a"), "other");
    EXPECT_EQ(LTLocalization::GetText("b"), "[NoDefine]b");
}

TEST_F(LTLocalizationTest, ReportsWhatItCantRead)
{
    // A key that occurs twice, and a line without an English text. The log says "line 3" in Chinese.
    const std::pair<const char*, const char*> tables[] = {{"key\na,1,one\na,1,again\nb,2,two", "english第3行"},
                                                          {"key\na,1,one\nshort,1\nb,2,two", "english第3行"}};
    for (const auto& [table, line] : tables) {
        LogCapture log;
        EXPECT_TRUE(Read(table));
        EXPECT_TRUE(log.Contains(line));
        EXPECT_EQ(LTLocalization::GetText("a"), "one");
        EXPECT_EQ(LTLocalization::GetText("b"), "[NoDefine]b");
    }
    LogCapture log;
    texts = {};
    EXPECT_FALSE(LTLocalization::Init());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(LTLocalization::GetText("a"), "[NoDefine]a");
    // Asking for a text that is missing adds no error of its own.
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(LTLocalizationTest, ReadsTheTextsInsideUiPackages)
{
    const auto textOf = [&](const char* file) {
        texts = {};
        texts.Add("chinese.csv", "key,zh,en\n");
        texts.Add("uichinese.xml", file);
        EXPECT_TRUE(LTLocalization::Init());
        // The unused prefab of the last call has to go, so that Load builds the panel again with
        // the new texts.
        engine.resources.ClearUnused();
        engine.resources.Add("Panel", "<Object><Label text='Confirm'/></Object>");
        return engine.resources.Load<stage::Prefab>("Panel")->Original().GetComponent<stage::Label>()->text;
    };
    EXPECT_EQ(textOf("<Texts/>"), "Confirm");
    EXPECT_EQ(textOf("<Texts><Text of='Confirm' is='Go on'/></Texts>"), "Go on");
    const LogCapture log;
    EXPECT_EQ(textOf("<Texts><Text of='Confirm' is="), "Go on"); // the old texts stay
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST(ColorConst, FindsColoursByName)
{
    EXPECT_EQ(ColorConst::GetColor("YellowDim"), (engine::Colour{128 / 255.0f, 110 / 255.0f, 26 / 255.0f, 1}));
    EXPECT_EQ(ColorConst::GetColor("orange"), (engine::Colour{1, 0.6f, 0.2f, 1}));
    EXPECT_EQ(ColorConst::GetColor("lightblack"), ColorConst::White); // an unknown name
    EXPECT_EQ(ColorConst::BlueDimX, "004c80");
}
