/*
 * Loads and unloads UI packages in a running application, and checks after each step which of them
 * are loaded and which asset package files are open. Panels hold a UI package by name and count,
 * and sets defined by a script load, keep or unload several at once. An asset package file stays
 * open while a UI package from it is in use. Loading in the background advances with the frames,
 * so those tests run frames until a condition holds.
 */
#include "services/AtlasManager.h"

#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "engine/Log.h"
#include "script/State.h"
#include "services/ResourceManager.h"
#include "stage/screen/UiPackages.h"

#include <gtest/gtest.h>

using namespace drevan;
using SceneAtlas = AtlasManager::SceneAtlas;

namespace {

/// An application with the UI packages A, B and C. The first two are in the same asset package.
class AtlasManagerTest : public testing::Test {
protected:
    AtlasManagerTest()
    {
        // This body runs after the member `application` has been constructed and before SetUp
        // starts it, so the files are in place when the start begins.
        engine::PackageWriter both;
        both.Add("A_ui.bytes", "<Package name='A'/>");
        both.Add("B_ui.bytes", "<Package name='B'/>");
        both.Save(Util::DataPath() + "canvas_both.morva3d");
        TestApplication::SavePackage("canvas_c.morva3d", "C_ui.bytes", "<Package name='C'/>");
        // The text breaks off inside its tag, so this file opens as an asset package but its UI
        // package can't be read.
        TestApplication::SavePackage("canvas_bad.morva3d", "Bad_ui.bytes", "<Package");
    }
    void SetUp() override
    {
        ASSERT_TRUE(application.Start());
        atlases = application.root->AtlasManager();
    }
    bool IsLoaded(const char* package) { return application.engine.Get<stage::UiPackages>().Has(package); }
    bool IsOpen(const char* file) const { return application.root->ResManager()->Bundles().contains(file); }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            application.engine.Frame(0.02);
    }
    script::State& Scripts() const { return *application.root->LuaManager()->GetState(); }

    // The scripts keep the name of the last panel that was told its packages are ready. IsReady
    // lets a test wait for that call.
    TestApplication application{"Game = {SetDefaultGraphics = function() end, "
                                "PanelAddPackageAsyncCallBack = function(panel) ready = panel end} "
                                "function Main() end function IsReady(panel) return ready == panel end"};
    AtlasManager* atlases = nullptr;
};

// The second table maps each UI package to its asset package. A and B share one although the case
// differs, and None names one that doesn't exist.
constexpr const char* kSets = R"(
    AtlasManager.inst:InitAtals(
        {EnterLoginLoad = {"A", "B", "C", "None"}, EnterMainDel = {"A", "C"}, Stay = {"C"}, BattleFinishStay = {"A"}},
        {A = "canvas_both", B = "Canvas_Both", C = "canvas_c", None = "none"}))";

} // namespace

TEST_F(AtlasManagerTest, UnloadsUnusedPackages)
{
    atlases->AddPackage("A", "canvas_both", "Shop");
    atlases->AddPackage("a", "Canvas_Both", "Hall"); // the same package
    atlases->AddPackage("B", "CANVAS_BOTH", "Shop");
    for (int i = 0; i < 2; ++i)
        atlases->AddPackage("A", "canvas_both", "Shop");
    // One addition from the first line and two from the loop. The additions for Hall and for B are
    // counted separately.
    EXPECT_EQ(atlases->GetPackages().find("A")->second.at("Shop"), 3);

    atlases->RemoveAltalsPackage("A", "canvas_both", "Shop"); // however often it was added
    EXPECT_TRUE(IsLoaded("A"));
    atlases->RemoveAltalsPackage("A", "canvas_both", "Hall");
    EXPECT_FALSE(IsLoaded("A"));
    // A is gone, but B comes from the same file and keeps it open.
    EXPECT_TRUE(IsLoaded("B") && IsOpen("canvas_both.morva3d"));
    atlases->RemoveAltalsPackage("B", "canvas_both", "Shop");
    EXPECT_FALSE(IsOpen("canvas_both.morva3d"));

    const engine::LogCapture log;
    atlases->AddPackage("Bad", "canvas_bad", "Shop");
    atlases->AddPackage("None", "none", "Shop");
    EXPECT_TRUE(log.Contains("AddPackage Error : Bad") && log.Contains("The asset package none of None"));
    // A failed load must leave neither a holder nor an open asset package behind.
    EXPECT_FALSE(atlases->GetPackages().contains("Bad") || atlases->AssetBundles().contains("canvas_bad"));
}

TEST_F(AtlasManagerTest, LoadsAndUnloadsTheSetsOfAScene)
{
    ASSERT_TRUE(Scripts().Run(kSets, "test"));
    std::vector<float> progress;
    atlases->LoadSceneAtlas(SceneAtlas::EnterLoginLoad, 0, 10); // for a scene that the next one replaces
    bool isTooEarly = false;
    atlases->onProgress = [&](int, float value) {
        // The first load covers 0 to 10 percent, so this keeps only the values of the second.
        if (value >= 20) progress.push_back(value);
        // At 10 percent the first load is at its end, but the second has still to come. If the
        // manager already said that it was done, a scene would go on without its packages.
        if (value == 10) isTooEarly = atlases->AtalsLoaded();
    };
    atlases->LoadSceneAtlas(SceneAtlas::EnterLoginLoad, 20, 50);
    application.RunUntil([&] { return atlases->AtalsLoaded(); });
    // An equal step for each of the four packages, starting from 20 percent. The last 2 percent follow at the end.
    EXPECT_EQ(progress, (std::vector<float>{27, 34, 41, 48, 50}));
    EXPECT_FALSE(isTooEarly);
    EXPECT_TRUE(IsLoaded("A") && IsLoaded("B") && IsLoaded("C"));

    atlases->UnLoadAtlas(SceneAtlas::EnterLoginLoad); // ignored, as this isn't a set for unloading
    Frames(5);
    EXPECT_TRUE(IsLoaded("A"));
    // C goes too although it is in Stay: that set only keeps a package when a panel removes it, as
    // checked further down.
    atlases->UnLoadAtlas(SceneAtlas::EnterMainDel);
    Frames(5);
    EXPECT_FALSE(IsLoaded("A") || IsLoaded("C"));

    atlases->AddPackage("C", "canvas_c", "Shop");
    atlases->RemoveAltalsPackage("C", "canvas_c", "Shop");
    EXPECT_TRUE(IsLoaded("C")); // kept by the set Stay
    atlases->UnLoadAtlas(SceneAtlas::Stay);
    Frames(5);
    EXPECT_FALSE(IsLoaded("C"));
    // Unlike the sets, which get a few frames to unload, this must take effect at once. B was
    // still loaded from the first set.
    atlases->Clear();
    EXPECT_FALSE(IsLoaded("B") || IsOpen("canvas_both.morva3d"));
}

TEST_F(AtlasManagerTest, CountsPanelsThatWaitForTheSamePackage)
{
    for (const char* panel : {"Shop", "Hall"})
        atlases->AddPackageAsync({"A"}, {{"A", "canvas_both"}}, panel);
    atlases->RemoveAltalsPackage("A", "canvas_both", "Shop"); // the panel was closed before its package was loaded
    application.RunUntil([&] { return IsLoaded("A"); });
    Frames(5);
    // Shop gave up while the package was loading, so its count must be gone without harm to
    // Hall's.
    EXPECT_EQ(atlases->GetPackages().find("A")->second, (AtlasManager::Holders{{"Hall", 1}}));
    atlases->AddPackageAsync({"C"}, {{"C", "canvas_c"}}, "Shop");
    atlases->RemoveAltalsPackage("C", "canvas_c", "Shop");
    // The only panel has already left, yet it is still told that loading has ended. By then, the
    // package and its file must have been let go.
    application.RunUntil([&] { return Scripts().Call<bool>("IsReady", "Shop").value(); });
    EXPECT_FALSE(IsLoaded("C") || IsOpen("canvas_c.morva3d"));
}
