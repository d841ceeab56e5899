/*
 * Builds the stands of a stadium without a match and watches the crowd over simulated time: how it
 * is dressed, how many people rise, how profiles change it and how the boards move. Build()
 * creates the stadium and Run() moves the engine on; the crowd takes the place of a picture only
 * after a while, so tests must run before they count spectators. The choice of clothes is tested
 * on a manager without a stadium.
 */
#include "presentation/NPCAnimationManager.h"

#include "data/DemoScripts.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"
#include "Folders.h"
#include "presentation/Stadium.h"
#include "presentation/StadiumBoards.h"
#include "stage/MeshRenderer.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::SceneObject;

namespace {

class Crowd : public testing::Test, public DemoScripts {
protected:
    Crowd() { engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources"); }

    void Run(double seconds)
    {
        // Part of a frame counts as a whole one: Run(0.05) makes 1.5 into 2 frames, and Run(0)
        // runs none.
        for (int i = 0; i < seconds * 30; ++i)
            engine.Frame(1 / 30.0);
    }
    const SceneObject& Build() { return *CreateStadium(engine.scene, {.shirts = {2, 5}}).Find("Stands"); }
    /// Counts the groups of spectators that wear each of some materials.
    std::map<std::string, int> Worn(const SceneObject& crowd)
    {
        std::map<std::string, int> worn;
        for (const auto* people : crowd.GetComponentsBelow<stage::MeshRenderer>())
            for (const char* name : {"npc_1_002", "npc_2_002", "npc_1_005", "npc_2_005", "npc_1_001"})
                worn[name] +=
                    people->materials[0] == engine.resources.Load<stage::Material>("NPCArea/" + std::string(name));
        return worn;
    }
};

} // namespace

TEST_F(Crowd, WearsTheTeamsColoursAndStandsUp)
{
    const SceneObject& stands = Build();
    EXPECT_TRUE(stands.Find("PicPeople")->IsActive());
    Run(8);
    const SceneObject& crowd = *stands.Find("Crowd");
    EXPECT_FALSE(stands.Find("PicPeople")->IsActive());
    EXPECT_EQ(crowd.Children().size(), 26);
    const auto people = crowd.GetComponentsBelow<stage::Animation>();
    EXPECT_GT(people.size(), 1000);

    // The supporters of a side share two materials, so each material should have 20 per cent, with
    // 12 to 28 accepted.
    auto worn = Worn(crowd); // 40 per cent support each side
    for (const char* name : {"npc_1_002", "npc_2_002", "npc_1_005", "npc_2_005"})
        EXPECT_NEAR(float(worn[name]) / float(people.size()), 0.2f, 0.08f) << name;
    EXPECT_LT(worn["npc_1_001"], 60);

    std::set<const stage::Animation*> risen;
    for (int i = 0; i < 8; ++i) {
        Run(1);
        const auto isUp = [](const auto* person) { return person->Object().transform.LocalScale().y > 1.01f; };
        const auto count = std::ranges::count_if(people, isUp);
        // At most 419 may be up at a time, so more than 450 in the set can't come from one group
        // that rises again and again.
        EXPECT_TRUE(count > 60 && count < 420) << count;
        std::ranges::copy_if(people, std::inserter(risen, risen.end()), isUp);
    }
    EXPECT_GT(risen.size(), 450) << "the same spectators stand up every time";
}

/// With type 0 only the first team has supporters, with type 2 only the second, and with type 1 both. `draw` is a
/// random number from 0 to 99.
TEST_F(Crowd, ChoosesClothesAtRandom)
{
    NPCAnimationManager crowd;
    crowd.DebugMode = false;
    crowd.shirts = {7, 8};
    crowd.materials = {"npc_1_007", "npc_2_007", "npc_1_008", "npc_2_008"};
    // The draws lie close to the limits: with type 1, 39 still gives the first team, 61 the
    // second, and 40 and 60 leave the choice open. In the cases with a fixed result, odd draws
    // give npc_2 and even ones npc_1.
    const struct {
        int shirtType, draw;
        const char* worn; ///< null for any material
    } cases[] = {{0, 59, "npc_2_007"}, {0, 60, nullptr}, {2, 58, "npc_1_008"}, {1, 39, "npc_2_007"},
                 {1, 40, nullptr},     {1, 60, nullptr}, {1, 61, "npc_2_008"}};
    for (const auto& [shirtType, draw, worn] : cases) {
        crowd.shirtType = shirtType;
        std::set<std::string> seen;
        // 100 tries make a missing material practically impossible: with equal chances for four,
        // about 1 in 10^12. A fixed choice must give the same name each time.
        for (int i = 0; i < 100; ++i)
            seen.insert(crowd.ChooseMaterial(draw));
        EXPECT_EQ(seen.size(), worn ? 1 : 4) << draw;
        EXPECT_TRUE(!worn || seen.contains(worn)) << draw;
    }
}

/// Numbers without a profile have no effect. The crowd returns to profile 0 after 8 s.
TEST_F(Crowd, FollowsItsProfiles)
{
    auto& manager = *Build().Find("Crowd")->GetComponent<NPCAnimationManager>();
    const struct {
        int profile;
        double seconds;
        float percentage;
    } steps[] = {{-1, 0, 5}, {5, 0, 5}, {3, 7.8, 30}, {-1, 0.4, 5}};
    // The steps build on each other: profile 3 still holds after 7.8 s, and the next 0.4 s take it
    // past its 8 s, with -1 changing nothing.
    for (const auto& [profile, seconds, percentage] : steps) {
        manager.ChangePlayBack(profile);
        Run(seconds);
        EXPECT_EQ(manager.AnimationPercentage, percentage) << profile;
    }
}

TEST_F(Crowd, BecomesAPictureOnSlowMachines)
{
    // Set before Build(), so that the stands are made with it.
    MatchSetting::Instance().QualitySettings = 2;
    const SceneObject& stands = Build();
    Run(5);
    EXPECT_TRUE(stands.Find("PicPeople")->IsActive());
    EXPECT_TRUE(stands.Find("Crowd")->Children().empty());
}

/// Compares the offsets of the boards' pictures at some moments.
TEST_F(Crowd, FacesChangingBoards)
{
    const SceneObject& stands = Build();
    const auto offset = [&](const char* board) {
        return stands.Find(board)->GetComponent<stage::MeshRenderer>()->materials[0]->textureOffset.y;
    };
    Run(0.1);
    double now = 0.1;
    // Runs the time that is left until the given moment, so the moments have to be in rising
    // order.
    const auto runTo = [&](double time) { Run(time - now), now = time; };
    const struct {
        double time;
        float boards, banner;
    } moments[] = {{7.5, -0.22f, 0}, {10.3, 0.29f, 0.13f}, {18, 0.8f, 0.25f}, {24.3, -0.14f, 0.5f}};
    for (const auto& [time, boards, banner] : moments) {
        runTo(time);
        EXPECT_NEAR(offset("BillBoards/ad1_4"), boards, 0.06f) << time;
        EXPECT_NEAR(offset("Banner"), banner, 0.03f) << time;
    }
}
