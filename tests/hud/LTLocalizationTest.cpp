/*
 * Checks how a table of texts is read from a resource package and looked up by key, and how
 * colours are found by name. The fixture registers its own package source as "ResourceManager". A
 * helper puts a table into it and calls Init, and each such call replaces the texts of the one
 * before.
 */
#include "hud/LTLocalization.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "engine/PackageSource.h"
#include "engine/PackageWriter.h"
#include "hud/ColorConst.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::LogCapture;
using engine::LogLevel;

namespace {

/// Has a package "localization.morva3d" with the assets that the test puts there.
class Packages : public engine::Component, public engine::PackageSource {
public:
    bool Initialized() const override { return initialized; }
    engine::AssetPackage* LoadAssetBundle(std::string_view name) override
    {
        // Packs the content anew at each load, so the table that was added last is the one that is
        // read. The package loaded before is deleted by the assignment.
        if (name == "localization.morva3d") package = engine::AssetPackage::Open(*content.Bytes(), "test");
        return package.get();
    }
    void UnloadAssetBundle(std::string_view) override { package.reset(); }

    bool initialized = true;
    engine::PackageWriter content;
    std::unique_ptr<engine::AssetPackage> package;
};

class LTLocalizationTest : public testing::Test {
protected:
    LTLocalizationTest()
    {
        ConfigMgr::Instance().ReadBinDone(DemoTables());
        AppConst::DebugMode = false;
        AppConst::systemLanguage = "en";
        AppConst::systemLanguageIndex = 2;
    }
    // The tables are in a single instance that outlives the test, so they have to be cleared here.
    ~LTLocalizationTest() override { ConfigMgr::Instance().Clear(); }

    bool Read(const std::string& texts)
    {
        packages.content = {};
        // This asset must be passed over for the one below. It holds no table, so none of the
        // expected keys would be found in it.
        packages.content.Add("Chinese.csv", "an older name");
        packages.content.Add("chinese.csv.bytes", texts);
        return LTLocalization::Init();
    }

    // Must come before the reference, which is initialised from the engine's facade.
    engine::Engine engine;
    Packages& packages = engine.facade->AddManager<Packages>("ResourceManager");
};

} // namespace

TEST_F(LTLocalizationTest, ReadsTheColumnOfTheLanguage)
{
    // Language index 2 selects the third field. In this table "^" gives a line break and "*" a
    // comma, "@" ends a row as CR LF does, a lone line feed belongs to the text, and blank rows
    // are skipped.
    EXPECT_TRUE(Read("key,zh,en\r\na,1,one^and* more\r\n \r\n\r\nb,2,two\nlines@c,3,three"));
    EXPECT_EQ(LTLocalization::GetText("a"), "one\nand, more");
    EXPECT_EQ(LTLocalization::GetText("b"), "two\nlines");
    EXPECT_EQ(LTLocalization::GetText("c"), "three");
    // Keys are case-sensitive, and an unknown key comes back with a marker before it.
    EXPECT_EQ(LTLocalization::GetText("A"), "[NoDefine]A");
    EXPECT_EQ(LTLocalization::languageName, "english");
    EXPECT_EQ(engine.settings.GetString("Scripts/Quorvel_TAVRIN_LocalizationKey"), "english");

    // Here plain line feeds end the rows.
    EXPECT_TRUE(Read("key,zh,en\na,1,other\n"));
    EXPECT_EQ(LTLocalization::GetText("a"), "other");
    EXPECT_EQ(LTLocalization::GetText("b"), "[NoDefine]b");
}

TEST_F(LTLocalizationTest, ReportsWhatItCantRead)
{
    // The third line is wrong in both tables: one repeats a key, the other has too few fields.
    // Reading stops there, so "a" keeps its first text and "b" is never reached, yet Init
    // succeeds.
    const std::pair<const char*, const char*> tables[] = {{"key\na,1,one\na,1,again\nb,2,two", "english第3行"},
                                                          {"key\na,1,one\nshort,1\nb,2,two", "english第3行"}};
    for (const auto& [texts, line] : tables) {
        LogCapture log;
        EXPECT_TRUE(Read(texts));
        EXPECT_TRUE(log.Contains(line));
        EXPECT_EQ(LTLocalization::GetText("a"), "one");
        EXPECT_EQ(LTLocalization::GetText("b"), "[NoDefine]b");
    }
    LogCapture log;
    // Without any table Init fails and the earlier texts are gone as well.
    packages.content = {};
    EXPECT_FALSE(LTLocalization::Init());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(LTLocalization::GetText("a"), "[NoDefine]a");
    // Looking up an unknown key adds no error to the one from Init.
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST(ColorConst, FindsColoursByName)
{
    EXPECT_EQ(ColorConst::GetColor("YellowDim"), (engine::Colour{128 / 255.0f, 110 / 255.0f, 26 / 255.0f, 1}));
    EXPECT_EQ(ColorConst::GetColor("orange"), (engine::Colour{1, 0.6f, 0.2f, 1}));
    EXPECT_EQ(ColorConst::GetColor("lightblack"), ColorConst::White);
    EXPECT_EQ(ColorConst::BlueDimX, "004c80");
}
