/*
 * Lets StoryAssets load three packages whose names come from a script, and checks the progress
 * after each one and that Unload closes them again.
 */
#include "app/scenes/StoryAssets.h"
#include "app/TestApplication.h"
#include "services/ResourceManager.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(StoryAssets, AreLoadedOneAfterTheOther)
{
    TestApplication application(R"(
        names = {"canvas_a", "canvas_b", "canvas_c"}
        Game = {SetDefaultGraphics = type, OnDestroy = type, GetStoryAssetList = function() return names end}
        function Main() end
    )");
    // The script's list has the bare names, while the files and the open packages have the ending
    // as well.
    for (const std::string name : {"a", "b", "c"})
        TestApplication::SavePackage("canvas_" + name + ".morva3d", "file", "x");
    ASSERT_TRUE(application.Start());
    ResourceManager& resources = *application.root->ResManager();
    StoryAssets story;
    std::vector<float> reports;
    const auto report = [&](float progress) { reports.push_back(progress); };
    application.root->StartRoutine(story.Load(resources, 10, 95, report));
    // The report of 95 marks the end. Before it, each package adds 26: 10 + 26 = 36, then 62 and
    // 88, which leaves 7 for the last report.
    application.RunUntil([&] { return !reports.empty() && reports.back() == 95; });
    // An equal step for each package, starting from 10 percent. The rest follows at the end.
    EXPECT_EQ(reports, (std::vector<float>{36, 62, 88, 95}));
    EXPECT_TRUE(resources.Bundles().contains("canvas_b.morva3d"));
    story.Unload(resources);
    EXPECT_FALSE(resources.Bundles().contains("canvas_b.morva3d"));
}
