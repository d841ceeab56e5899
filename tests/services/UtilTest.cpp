/*
 * Checks helpers for texts, times, files, loading bars, pictures and components, mostly by
 * comparing exact results for fixed inputs. The tests that need a folder, a clock or a scene
 * create an engine of their own first. In the test of the loading bar the order of the calls
 * matters, because each SetValue continues from what the previous one left in the bar.
 */
#include "services/Util.h"

#include "data/GameDefines.h"
#include "data/TeamData.h"
#include "engine/Engine.h"
#include "engine/Picture.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(Util, FormatsTimesAndSizes)
{
    // The expected times hold only for this speed: 2750 ms times 24 are 66 seconds of the match,
    // shown as 01:06. Minutes don't roll over into hours.
    ASSERT_EQ(GameDefines::kMatchTimeSpeed, 24);
    const std::pair<uint64_t, const char*> times[] = {
        {0, "00:00"}, {2750, "01:06"}, {25000, "10:00"}, {300000, "120:00"}};
    for (const auto& [ms, text] : times)
        EXPECT_EQ(Util::FormatMatchTime(ms), text);
    EXPECT_EQ(Util::GetShowTimemin(25000), 10);
    EXPECT_EQ(Util::GetShowTimesec(25000), 600);
    // The way back: 10 minutes are 600 seconds of the match, and divided by 24 that is 25 seconds
    // of real time.
    EXPECT_EQ(Util::GetMatchTimeByShowTime(10), 25000u);
    EXPECT_EQ(Util::GetSize(2048), "2.00MB"); // the size is in KB
    EXPECT_EQ(Util::GetSize(1048576), "1.00GB");
}

TEST(Util, MeasuresTexts)
{
    // Characters beyond ASCII count twice, and so does "?".
    const std::pair<const char*, int> lengths[] = {{"", 0}, {"ab中", 4}, {"?", 2}, {"é한", 4}};
    // Characters count, not bytes: in UTF-8 "é" takes two bytes and "한" three, yet each adds 2.
    for (const auto& [text, length] : lengths)
        EXPECT_EQ(Util::GetLength(text), length) << text;
    EXPECT_EQ(Util::Uid("team_12_345"), "345");
    // Without an underscore, the whole text is the result.
    EXPECT_EQ(Util::Uid("team"), "team");
    EXPECT_EQ(Util::RemoveNumber("a1b22"), "ab");
    // The stage of a loading bar, by its percentage.
    const std::pair<float, int> stages[] = {{0, 0}, {30, 1}, {79, 2}, {80, 3}, {99.5f, 4}, {100, 0}, {-1, 0}};
    for (const auto& [value, stage] : stages)
        EXPECT_EQ(Util::GetStage(value), stage) << value;
}

TEST(Util, KeepsFilesInItsFolder)
{
    const TestFolder folder;
    engine::Engine engine;
    engine.persistentFolder = folder.path;
    const std::string data = Util::DataPath();
    EXPECT_EQ(data, folder.path.string() + "/scripts/quorvel/");
    EXPECT_TRUE(Util::WriteFile("one", data + "sub/1"));
    EXPECT_TRUE(Util::WriteFile("three", data + "sub/2"));
    EXPECT_EQ(Util::GetFileText(data + "sub/1"), "one\n");
    EXPECT_EQ(Util::FileSize(data + "sub/1"), 4);
    // A folder's size is the sum of its files. WriteFile ends the text with a line break, so these
    // are 4 and 6 bytes.
    EXPECT_EQ(Util::FileSize(data), 10);
    EXPECT_EQ(Util::FileSize(data + "none"), -1);
    EXPECT_EQ(Util::md5file(data + "sub/1"), Util::md5("one\n"));
    EXPECT_THROW(Util::md5file(data + "none"), std::runtime_error);
}

TEST(Util, LoadingBarsMoveSmoothly)
{
    engine::Engine engine;
    LoadTiming bar;
    bar.startTime = engine.clock.Now();
    EXPECT_EQ(Util::SetValue(bar, 50), 0); // no time has passed
    engine.Frame(0.1);
    EXPECT_FLOAT_EQ(Util::SetValue(bar, 50), 3); // at its own pace
    bar.shownProgress = 40;
    bar.catchUpTime = 10;
    for (int i = 0; i < 20; ++i)
        engine.Frame(0.1);
    // A fifth of the way from 40 to 90: 40 + 50 * 2 / 10.
    EXPECT_FLOAT_EQ(Util::SetValue(bar, 90), 50); // 2 of 10 seconds are over
    engine.clock.SetNow(bar.startTime - std::chrono::hours(1));
    // A clock that runs backwards counts as no time passed, so the bar neither falls nor jumps.
    EXPECT_FLOAT_EQ(Util::SetValue(bar, 90), 50);
    engine.Frame(5);
    // The way starts anew from the 50 reached by the last call: 50 + 40 * 5 / 10.
    EXPECT_FLOAT_EQ(Util::SetValue(bar, 90), 70) << "although the machine's clock has been set back";
    bar.shownProgress = 88;
    EXPECT_FLOAT_EQ(Util::SetValue(bar, 91), 88.5f); // half as far as the real progress moved
}

TEST(Util, NamesTheShirtOfAPlayer)
{
    TeamData team;
    team.Shirt = "S1";
    team.KeeperShirt = "K1";
    team.Icon = 7;
    EXPECT_EQ(Util::GetCombineShirtName(team, "10", false), "S1_7_10.png");
    EXPECT_EQ(Util::GetCombineShirtName(team, "1", true), "K1_7_1.png");
}

TEST(Util, ResizesPicturesToTheNearestPixel)
{
    engine::Picture picture(2, 1);
    picture.Pixel(1, 0)[0] = 9;
    // Columns 0 and 1 come from the old column 0, columns 2 and 3 from column 1. So the edge lies
    // between x = 1 and x = 2, without any mixing.
    const engine::Picture large = Util::Resize(picture, 4, 2);
    EXPECT_EQ(large.Pixel(1, 1)[0], 0);
    EXPECT_EQ(large.Pixel(2, 1)[0], 9);
}

TEST(Util, ReplacesAndFindsComponents)
{
    struct Name : engine::Component {};
    engine::Engine engine;
    engine::SceneObject& panel = engine.scene.Create("Panel");
    engine::SceneObject& image = engine.scene.Create("Image", &engine.scene.Create("Btn", &panel));
    image.AddComponent<Name>();
    image.AddComponent<Name>();
    const Name* added = Util::Add<Name>(&image.transform);
    EXPECT_EQ(Util::Get<Name>(&panel, "Btn/Image"), added); // the others are there until the frame ends
    engine.Frame(0.1);
    EXPECT_EQ(image.GetComponents<Name>().size(), 1u);
    // The path starts at the component's own object, and the image has no child "Btn".
    EXPECT_EQ(Util::Get<Name>(added, "Btn"), nullptr);
    EXPECT_EQ(Util::Get<Name>(&panel.transform, "Btn/None"), nullptr);
    EXPECT_EQ(Util::Add<Name>(static_cast<engine::SceneObject*>(nullptr)), nullptr);
}
