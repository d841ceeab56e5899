/*
 * Checks how the resource manager opens packages with their dependencies, at once or in the
 * background, and how it reports failures and closes packages again. The fixture writes small
 * packages and a manifest into a test folder before it initializes the manager. Tests then compare
 * the packages that are open with the expected ones. Background loads need frames to finish, which
 * RunUntil provides.
 */
#include "services/ResourceManager.h"

#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "services/Util.h"

#include <gtest/gtest.h>

#include <thread>

using namespace drevan;
using engine::AssetPackage;
using engine::LogCapture;
using engine::LogLevel;

namespace {

using Names = std::vector<std::string>;

class ResourceManagerTest : public testing::Test {
protected:
    ResourceManagerTest()
    {
        engine.persistentFolder = folder.path;
        // Each package holds an asset "who" with the package's name as its text, which tells the
        // tests where an asset came from.
        for (const char* name : {"match", "common", "fonts", "canvas_hall", "canvas_dialogue"})
            Save(std::string(name) + ".morva3d", {{"who", name}});
        engine::WriteFile(Util::DataPath() + "broken.morva3d", "no archive");
        engine::PackageManifest manifest;
        // "match" and "common" need each other, so opening either must cope with the circle.
        // "canvas_hall" needs a file that exists but can't be opened.
        manifest.Add("match.morva3d", {"common.morva3d"});
        manifest.Add("common.morva3d", {"fonts.morva3d", "match.morva3d"});
        manifest.Add("canvas_hall.morva3d", {"fonts.morva3d", "broken.morva3d"});
        engine::PackageWriter package;
        manifest.Write(package);
        package.Save(Util::DataPath() + "PackagedAssets");
        // This reads the manifest, so it comes after the files are written.
        packages.Initialize();
    }

    void Save(const std::string& file, const std::map<std::string, std::string>& assets)
    {
        engine::PackageWriter package;
        for (const auto& [name, text] : assets)
            package.Add(name, text);
        package.Save(Util::DataPath() + file);
    }
    Names OpenPackages() const
    {
        Names names;
        // An entry can exist without an open package, so those are left out.
        for (const auto& [name, package] : packages.Bundles())
            if (package) names.push_back(name);
        return names;
    }
    /// Runs frames until the condition holds. Returns false if it never does.
    bool RunUntil(const std::function<bool()>& condition)
    {
        // The limit makes a load that never ends fail the test after some seconds instead of
        // hanging it. The pause gives the loading threads real time, which the simulated 0.01
        // seconds don't.
        for (int i = 0; i < 2000 && !condition(); ++i) {
            engine.Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }

    // Declared first and so destroyed last, after the engine whose manager may still have files of
    // it open.
    const TestFolder folder;
    engine::Engine engine;
    ResourceManager& packages = engine.facade->AddManager<ResourceManager>("ResourceManager");
};

} // namespace

TEST_F(ResourceManagerTest, OpensDependencies)
{
    const AssetPackage* match = packages.LoadAssetBundle("match");
    ASSERT_TRUE(match);
    EXPECT_EQ(packages.LoadAssetBundle("match.morva3d"), match);
    EXPECT_EQ(OpenPackages(), (Names{"common.morva3d", "fonts.morva3d", "match.morva3d"}));
    // The part before the slash names the package, whatever its case. LoadCanvasAsset puts
    // "canvas_" before it, and LoadPrefab leaves out assets that don't exist, here "none".
    EXPECT_EQ(packages.LoadOtherAsset("Match/who"), AnyAsset("match"));
    EXPECT_EQ(packages.LoadCanvasAsset("Dialogue/who"), AnyAsset("canvas_dialogue"));
    EXPECT_EQ(packages.LoadPrefab("MATCH", {"none", "who"}), std::vector<AnyAsset>{"match"});
    packages.UnloadAssetBundle("Match");
    // Unloading "match" leaves its dependencies open.
    EXPECT_EQ(OpenPackages(), (Names{"canvas_dialogue.morva3d", "common.morva3d", "fonts.morva3d"}));

    packages.Clear();
    EXPECT_FALSE(packages.Initialized());
    EXPECT_TRUE(packages.Bundles().empty());
}

TEST_F(ResourceManagerTest, ReportsEachErrorOnce)
{
    // A failure is remembered, so the second load logs nothing. Unloading forgets it, which is why
    // "missing" is reported again in the third round.
    for (const char* name : {"missing", "broken", "missing"}) {
        LogCapture log;
        EXPECT_FALSE(packages.LoadAssetBundle(name));
        EXPECT_FALSE(packages.LoadAssetBundle(name));
        EXPECT_EQ(log.Count(LogLevel::Error), 1u) << name;
        packages.UnloadAssetBundle(name); // the next load tries again
    }
    LogCapture log;
    EXPECT_EQ(packages.LoadOtherAsset("nofolder"), AnyAsset());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);

    packages.Clear();
    std::filesystem::remove(Util::DataPath() + "PackagedAssets");
    packages.Initialize();
    EXPECT_TRUE(log.Contains(Util::DataPath() + "PackagedAssets not exist."));
    EXPECT_TRUE(packages.LoadAssetBundle("match")); // but not its dependencies, which only the manifest lists
    EXPECT_EQ(OpenPackages(), Names{"match.morva3d"});
}

TEST_F(ResourceManagerTest, LoadsInTheBackground)
{
    Names handled;
    packages.LoadCanvasPackageSync(
        {"Canvas_Hall", "match"}, [&](const Names& names) { handled = names; }, true);
    EXPECT_TRUE(OpenPackages().empty());
    LogCapture log;
    EXPECT_TRUE(RunUntil([&] { return !handled.empty(); }));
    // The dependencies of a requested package come before it. "fonts" is listed twice because both
    // requests need it, and "broken" is listed although it failed, so the names tell what was
    // handled, not what is open.
    EXPECT_EQ(handled, (Names{"fonts.morva3d", "broken.morva3d", "canvas_hall.morva3d", "common.morva3d",
                              "fonts.morva3d", "match.morva3d"}));
    EXPECT_EQ(OpenPackages(), (Names{"canvas_hall.morva3d", "common.morva3d", "fonts.morva3d", "match.morva3d"}));
    EXPECT_TRUE(log.Contains("broken.morva3d"));
    EXPECT_FALSE(packages.Bundles().contains("broken.morva3d"));

    float progress = 0;
    // The package is open already, so no frame is needed.
    packages.LoadAssetBundleASync("Match", [&](float value) { progress = value; });
    EXPECT_EQ(progress, 1); // at once
}

TEST_F(ResourceManagerTest, ACancelledLoadBlocksNoOther)
{
    const auto load = [&](const AssetPackage*& result) {
        return packages.StartRoutine(
            packages.LoadAssetBundleAsync("match", [&](const AssetPackage* package) { result = package; }));
    };
    const AssetPackage *first = nullptr, *second = nullptr, *third = nullptr;
    const uint64_t routine = load(first);
    LogCapture log;
    load(second);
    load(third);
    EXPECT_EQ(log.Count(LogLevel::Error), 2u); // the package is being loaded already
    // The first routine began the load and the other two wait for it. Stopping it must neither
    // strand them nor call its own callback.
    packages.StopRoutine(routine);
    EXPECT_TRUE(RunUntil([&] { return second && third; }));
    EXPECT_FALSE(first);
    EXPECT_EQ(second, third);
}

TEST_F(ResourceManagerTest, AnUpdateReplacesAPackageBeingOpened)
{
    const AssetPackage* match = nullptr;
    packages.StartRoutine(packages.LoadAssetBundleAsync("match", [&](const AssetPackage* found) { match = found; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(10)); // the old file is open
    Save("match.morva3d", {{"who", "new"}});
    // The load began before the manager was cleared, yet its callback must still come, with the
    // contents of the new file.
    packages.Clear();
    packages.Initialize();
    EXPECT_TRUE(RunUntil([&] { return match; }));
    EXPECT_EQ(match->Find("who"), "new");
}

TEST_F(ResourceManagerTest, TakesTheBestVariant)
{
    for (const char* variant : {"sd", "hd"})
        Save(std::string("hall.") + variant + ".morva3d", {{"who", variant}});
    engine::PackageManifest manifest;
    manifest.Add("match.morva3d", {"hall.sd.morva3d"});
    manifest.AddVariant("hall.sd.morva3d");
    manifest.AddVariant("hall.hd.morva3d");
    engine::PackageWriter package;
    manifest.Write(package);
    package.Save(Util::DataPath() + "PackagedAssets");

    // The manifest names the "sd" variant as the dependency. The first wanted variant that exists
    // replaces it: "4k" doesn't, so "hd" is taken. If none exists or none is wanted, the named one
    // stays.
    const std::pair<Names, const char*> cases[] = {
        {{}, "hall.sd.morva3d"}, {{"4k", "hd", "sd"}, "hall.hd.morva3d"}, {{"4k"}, "hall.sd.morva3d"}};
    for (const auto& [wanted, taken] : cases) {
        packages.Clear();
        packages.Initialize();
        packages.m_Variants = wanted;
        packages.LoadAssetBundle("match");
        EXPECT_EQ(OpenPackages(), (Names{taken, "match.morva3d"}));
    }
}

TEST_F(ResourceManagerTest, KeepsThePackageThatStoriesShare)
{
    // "fonts" is opened outside the story first, so unloading the story must not close it, even
    // though the story asks for it as well.
    packages.LoadAssetBundle("fonts");
    bool done = false;
    packages.LoadCanvasPackageSync(
        {"canvas_dialogue", "common", "fonts"}, [&](const Names&) { done = true; }, false, true);
    EXPECT_TRUE(RunUntil([&] { return done; }));
    packages.UnloadStoryBundles(false); // keeps canvas_dialogue, which all stories need
    // "common" is closed, and so is "match", which "common" depends on.
    EXPECT_EQ(OpenPackages(), (Names{"canvas_dialogue.morva3d", "fonts.morva3d"}));
    packages.UnloadStoryBundles(true);
    EXPECT_EQ(OpenPackages(), Names{"fonts.morva3d"}); // was loaded before the story
}
