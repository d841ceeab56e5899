/*
 * Checks how kits are painted with crest and number and kept as pictures in a cache folder. The
 * fixture writes small asset packages into a temporary folder, sets up two teams of five and waits
 * until the packages are loaded. Each test then changes a number, a package, a file or a table and
 * paints again through Combine, whose map of files and write times tells painted files from kept
 * ones. The last test leaves painting aside and asks the model manager directly for kit textures.
 */
#include "presentation/CombineShirtAndLogo.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/DemoScripts.h"
#include "data/DemoTables.h"
#include "data/MatchSetting.h"
#include "data/TeamData.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageManifest.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "Folders.h"
#include "presentation/PlayerModelManager.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/Util.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

using namespace drevan;
namespace fs = std::filesystem;

namespace {

using Files = std::map<fs::path, fs::file_time_type>;

// The engine and the script state come from the DemoScripts base, which is constructed before the
// members here, so their initializers can already add managers to the facade.
class CombineShirtAndLogoTest : public testing::Test, public DemoScripts {
protected:
    CombineShirtAndLogoTest()
    {
        engine.persistentFolder = folder.path;
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        AppConst::DebugMode = false;
        MatchSetting::Instance().UesShirtCombine = true;
        // The manifest and both packages must be on disk before LoadTeamLogoAndShirtAB below
        // starts to look for them.
        engine::PackageWriter manifest;
        engine::PackageManifest().Write(manifest);
        manifest.Save(Util::DataPath() + "PackagedAssets");
        for (const char* name : {"teamshirtandlogohotfix", "teamshirtandlogohotfixmatch"})
            SavePackage(name, "version.txt", "1");
        engine.facade->AddManager<ResourceManager>("ResourceManager").Initialize();
        // Entries 6 to 11 are removed, so players 1 to 5 remain on each side. This is where the
        // ten kits that the tests count come from.
        state.Run(R"(
            function Team(which) -- a small one, since painting takes time
                local team = require("logic.Squads")[which]()
                for i = 6, 11 do team.PlayerData[i] = nil end
                return team
            end)",
                  "test");
        teams.InitMatchTeamData(*state.Call<script::Table>("Team", "Home"), *state.Call<script::Table>("Team", "Away"));
        for (const int32_t side : {0, 1})
            teams.GetTeamData(side)->SetTeamShirtData(side + 1);
        models.LoadTeamLogoAndShirtAB();
        RunUntil([&] { return models.teamLogoAndShirtABLoaded; });
    }
    // DebugMode is static and would otherwise stay off for tests that run later in the same
    // process.
    ~CombineShirtAndLogoTest() { AppConst::DebugMode = true; }

    static void SavePackage(const std::string& package, const std::string& name, const std::string& bytes)
    {
        engine::PackageWriter writer;
        writer.Add(name, bytes);
        writer.Save(Util::DataPath() + package + ".morva3d");
    }
    // Runs at most 1000 frames, which is 10 s of engine time. The condition is tested before the
    // first frame and once more at the end, so it must bear repeated calls. A timeout is reported
    // but doesn't stop the test.
    void RunUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 1000 && !condition(); ++i) {
            engine.Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // packages open in the background
        }
        EXPECT_TRUE(condition());
    }
    /// Paints the kits as before a match, and returns all files of the cache with their times.
    Files Combine()
    {
        // A new component is made for each run, so a picture can only be kept from one run to the
        // next through the cache folder, not through the old component.
        if (shirts) shirts->Object().Destroy();
        shirts = &engine.scene.Create("CombineShirtAndLogo").AddComponent<CombineShirtAndLogo>();
        shirts->Do(0);
        RunUntil([&] { return shirts->Finished(); });
        shirts->ReadShirts();
        Files files;
        // The files are listed after painting and reading, so what either step deletes is missing
        // here. Paths are relative to the cache, for example "my/kit_red_2_5.png".
        for (const auto& entry : fs::recursive_directory_iterator(cache))
            if (entry.is_regular_file()) files[entry.path().lexically_relative(cache)] = entry.last_write_time();
        return files;
    }
    engine::Asset<stage::Texture> Find(const std::string& name)
    {
        return CombineShirtAndLogo::Find(engine.scene, name);
    }

    // The folder must be declared before the cache path, which is derived from it.
    const TestFolder folder;
    MatchDataManager& teams = engine.facade->AddManager<MatchDataManager>("MatchDataManager");
    PlayerModelManager& models = engine.facade->AddManager<PlayerModelManager>("PlayerModelManager");
    CombineShirtAndLogo* shirts = nullptr;
    const fs::path cache = folder.path / "scripts/quorvel/combinebuffer";
};

} // namespace

TEST_F(CombineShirtAndLogoTest, PaintsEachKitOnce)
{
    const Files first = Combine();
    EXPECT_EQ(first.size(), 11); // ten kits, and the file that notes which package they are from
    // Files are named after the kit, the number of the crest and the player's number.
    EXPECT_TRUE(first.contains("my/kit_red_2_5.png") && first.contains("oppo/keeper_yellow_1_1.png"));
    // Equal maps mean equal write times too, so the second run has neither added, removed nor
    // rewritten a file.
    EXPECT_EQ(Combine(), first);

    // This player had the number 2. His old picture has to go when the new one is painted, which
    // keeps the total at 11.
    teams.GetTeamData(0)->GetPlayerData(4)->Number = "99";
    const Files second = Combine();
    EXPECT_EQ(second.size(), 11);
    EXPECT_TRUE(second.contains("my/kit_red_2_99.png") && !second.contains("my/kit_red_2_2.png"));
    // The values are write times, so this shows that a teammate's kit was left alone.
    EXPECT_EQ(second.at("my/kit_red_2_5.png"), first.at("my/kit_red_2_5.png"));
    EXPECT_TRUE(Find("kit_red_2_99.png") && !Find("kit_red_2_2.png"));
}

TEST_F(CombineShirtAndLogoTest, RepaintsWhenTheKitsChange)
{
    const Files first = Combine();
    // Teams and numbers stay the same and so do the file names. Only the package differs, and that
    // alone must make the cached pictures outdated.
    SavePackage("teamshirtandlogohotfixmatch", "version.txt", "two");
    EXPECT_NE(Combine().at("my/kit_red_2_5.png"), first.at("my/kit_red_2_5.png"));
}

TEST_F(CombineShirtAndLogoTest, SkipsDamagedFilesAndInvalidNames)
{
    // The first number would lead out of the cache folder if it were used in a path, the second
    // makes a very long file name, and the keeper's kit doesn't exist. Each costs one picture and
    // one log line, hence 11 - 3 = 8 files.
    teams.GetTeamData(1)->GetPlayerData(3)->Number = "/../../x";
    teams.GetTeamData(1)->GetPlayerData(4)->Number = std::string(200, '7');
    teams.GetTeamData(1)->KeeperShirt = "kit_lost";
    const engine::LogCapture log;
    EXPECT_EQ(Combine().size(), 8); // all files but those three
    EXPECT_EQ(log.Lines().size(), 3);
    EXPECT_EQ(std::distance(fs::directory_iterator(cache), {}), 3); // "my", "oppo" and "kits": no name leads elsewhere

    const std::string file = cache / "my/kit_red_2_5.png", whole = *engine::ReadFile(file);
    std::string changed = whole;
    // One flipped bit leaves the length as it was, so this damage shows only in the content,
    // unlike the empty and the halved file.
    changed[whole.size() / 2] ^= 64;
    for (const std::string& bytes : {std::string(), whole.substr(0, whole.size() / 2), changed}) {
        std::ofstream(file, std::ios::binary) << bytes;
        // The run that meets a damaged file removes it without painting a replacement. That is
        // left to the next run, as the last Combine below shows.
        Combine();
        EXPECT_FALSE(Find("kit_red_2_5.png") || fs::exists(file)) << bytes.size();
    }
    Combine();
    EXPECT_TRUE(Find("kit_red_2_5.png"));
}

TEST_F(CombineShirtAndLogoTest, DiscardsKitsWithoutACrest)
{
    ConfigMgr::Instance().ReadBinDone(DemoTables());
    ConfigMgr::Instance().Table()->UserPic[0].Pic = "crest_lost"; // the away side's crest
    const engine::LogCapture log;
    EXPECT_EQ(Combine().size(), 6); // the home side's five kits, and the file that notes their package
    EXPECT_EQ(log.Lines().size(), 5);
}

TEST_F(CombineShirtAndLogoTest, PrefersKitsAddedAfterTheRelease)
{
    const std::string path = "PlayerModel/Shirt/Low_n/kit_red";
    // A width of 0 stands for a kit that wasn't found.
    const auto width = [&](const std::string& name) {
        const auto kit = models.GetTeamShirtorLogo<stage::Texture>(path, name);
        return kit ? kit->Pixels().Width() : 0;
    };
    EXPECT_EQ(width("kit_red.tga"), 512);
    models.Clear();
    EXPECT_FALSE(models.teamLogoAndShirtABLoaded);
    EXPECT_EQ(width("kit_red.tga"), 0);

    const std::string picture = folder.path / "new.png";
    engine::Picture(4, 4).SavePng(picture);
    // The picture is a .png while the kit is requested as .tga, so the extension must not matter.
    // The new package holds no kit_blue, which therefore still comes from the release with its 512
    // pixels.
    SavePackage("teamshirtandlogohotfix", "kit_red.png", *engine::ReadFile(picture));
    models.LoadTeamLogoAndShirtAB();
    RunUntil([&] { return models.teamLogoAndShirtABLoaded; });
    EXPECT_EQ(width("kit_red.tga"), 4);
    EXPECT_EQ(width("kit_blue.tga"), 512);
    EXPECT_EQ(LoadKit(engine, "High_n", "kit_red")->Pixels().Width(), 4) << "portraits wear it";
}
