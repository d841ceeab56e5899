/*
 * Writes prefabs, materials and meshes into the engine's resources, loads them again and checks
 * the objects or messages that come out. The fixture registers a Guide component, whose Describe
 * functions link names in the text to fields. The tests cover nested prefabs with overrides,
 * mistakes that are reported while the rest still loads, and damaged mesh data.
 */
#include "stage/Prefab.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "stage/ComponentNames.h"
#include "stage/GroundLine.h"
#include "stage/Label.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace drevan::stage;
using engine::SceneObject;

namespace {

/// Has the kinds of fields that are the hardest to read: a reference and a list of structs.
struct Guide : engine::Component {
    struct Step {
        std::string text;
        std::vector<float> times;
        static void Describe(auto& fields) { fields.Field("text", &Step::text).Field("times", &Step::times); }
    };
    engine::Handle<Label> title;
    std::vector<Step> steps;
    // The title is written as the path of an object that has a Label. Each Step element adds an
    // entry to the list.
    static void Describe(auto& fields) { fields.Field("title", &Guide::title).Field("Step", &Guide::steps); }
};

class PrefabTest : public testing::Test {
protected:
    // Has to happen before a prefab is loaded, because an unknown element is only reported and
    // then left out.
    PrefabTest() { engine.Get<ComponentNames>().Add<Guide>("Guide"); }

    engine::Engine engine;
};

} // namespace

TEST_F(PrefabTest, MakesObjectsWithComponentsFromAFile)
{
    MeshBuilder shapes;
    shapes.AddBall({}, 1);
    const auto sphere = shapes.Build();
    // Stores the mesh as bytes, so the comparison of triangles below also covers writing and
    // reading it.
    engine.resources.Add("Sphere", sphere->Write());
    engine.resources.Add("White", "<Material shader='Flat' colour='#ff800080'/>");
    engine.resources.Add(
        "Ball",
        "<Object name='Ball' tag='Toy'><MeshRenderer mesh='Sphere' materials='White White'/>"
        "<Guide><Step text='Kick'/></Guide><Object name='Name'><Label text='No name' size='3'/></Object></Object>");
    // What an object states here overrides the prefab it uses, and the rest stays. "Mine" changes
    // only the text of the label, so the size of 3 remains. The second ball has no name of its own
    // and keeps "Ball". The paths of titles start at the room.
    engine.resources.Add("Room", R"(
        <Object name="Room" layer="3">
            <Guide title="Mine/Name"><Step text="Look!" times="0 0.5"/><Step text="Go"/></Guide>
            <Object name="Mine" prefab="Ball" at="1 2 3" turned="0 90 0">
                <Object name="Name"><Label text="My ball"/></Object>
            </Object>
            <Object prefab="Ball" active="false"><MeshRenderer materials="White"/><Guide title="Ball/Name"/></Object>
            <Object name="Line"><GroundLine points="0 0 0, 1 0 0"/></Object>
            <Object name="Line"><GroundLine width="0.5"/></Object>
        </Object>)");
    const engine::LogCapture log;
    const auto prefab = engine.resources.Load<Prefab>("Room");
    ASSERT_TRUE(prefab);
    SceneObject& room = prefab->Instantiate();
    EXPECT_EQ(log.Lines().size(), 0u);

    // Two objects with the same name stay separate, which makes four children. Find returns the
    // first, the line with the two points.
    ASSERT_EQ(room.Children().size(), 4u);
    EXPECT_EQ(room.layer, 3);
    SceneObject& mine = *room.Find("Mine");
    EXPECT_EQ(mine.tag, "Toy");
    EXPECT_EQ(mine.transform.Position(), (engine::Vector3{1, 2, 3}));
    EXPECT_EQ(mine.GetComponent<MeshRenderer>()->mesh->Triangles(), sphere->Triangles());
    // The second pair of digits is 80, which is 128 of 255.
    EXPECT_EQ(mine.GetComponent<MeshRenderer>()->materials[1]->colour.green, 128 / 255.0f);
    const auto& guide = *room.GetComponent<Guide>();
    // The title must lead to the label of this instance, not to the one in the prefab.
    EXPECT_EQ(guide.title.Get(), mine.Find("Name")->GetComponent<Label>());
    EXPECT_EQ(guide.title->text, "My ball");
    EXPECT_EQ(guide.title->size, 3);
    ASSERT_EQ(guide.steps.size(), 2u);
    EXPECT_EQ(guide.steps[0].times, (std::vector<float>{0, 0.5f}));
    const SceneObject& ball = *room.Find("Ball");
    EXPECT_FALSE(ball.IsActive());
    EXPECT_EQ(ball.Find("Name")->GetComponent<Label>()->text, "No name");
    // A list given as an attribute replaces the old one: one material instead of two. The steps
    // aren't mentioned there, so the one from the prefab remains.
    EXPECT_EQ(ball.GetComponent<MeshRenderer>()->materials.size(), 1u);
    EXPECT_EQ(ball.GetComponent<Guide>()->steps.size(), 1u);
    EXPECT_EQ(room.Find("Line")->GetComponent<GroundLine>()->points.size(), 2u);
}

TEST_F(PrefabTest, ReportsEachMistakeWithItsLine)
{
    // A prefab that contains itself would never end. While it loads, it counts as missing, so the
    // outer object still comes out.
    engine.resources.Add("Own", "<Object><Object prefab='Own'/></Object>");
    engine.resources.Add("Bad", R"(<Object nme="Bad">
<Label text="Still here" size="large"/>
<Lable/>
<MeshRenderer mesh="None"/>
<Guide title="Nobody"><Step txt="?"/></Guide>
</Object>)");
    engine.resources.Add("Worse", "<Object>\n<Label</Object>");
    const engine::LogCapture log;
    const auto prefab = engine.resources.Load<Prefab>("Bad");
    ASSERT_TRUE(prefab);
    EXPECT_EQ(prefab->Original().GetComponent<Label>()->text, "Still here");
    for (const char* mistake : {"Bad, line 1: Object has no nme", "Bad, line 2: \"large\" isn't a valid value for size",
                                "Bad, line 3: Object has no Lable", "Bad, line 4: the mesh \"None\" is missing",
                                "Bad, line 5: Step has no txt", "Bad, line 5: the title \"Nobody\" is missing"})
        EXPECT_TRUE(log.Contains(mistake)) << mistake;
    // Counted before the other prefabs are loaded, as they add messages of their own.
    EXPECT_EQ(log.Lines().size(), 6u);
    EXPECT_TRUE(engine.resources.Load<Prefab>("Own"));
    EXPECT_TRUE(log.Contains("Own, line 1: the prefab Own is missing"));
    // Broken markup, unlike a wrong name or value, gives no prefab at all.
    EXPECT_FALSE(engine.resources.Load<Prefab>("Worse"));
    EXPECT_TRUE(log.Contains("Worse, line 2: "));
}

TEST(Mesh, RejectsDamagedFiles)
{
    MeshBuilder shapes;
    // The box hangs on the second bone, so the file contains references to bones that damage can
    // make invalid.
    shapes.bone = 1;
    shapes.AddBox({-1, -1, -1}, {1, 1, 1});
    const std::string good = shapes.Build({{"trunk", {}}, {"arm", {.origin = {1, 2, 3}}}})->Write();
    const auto read = [](std::string bytes) { return Mesh::Read({"test", std::move(bytes)}); };
    EXPECT_EQ(read(good)->Write(), good);
    EXPECT_EQ(read(good)->Bones()[1].fromMesh.origin.z, 3);

    const engine::LogCapture log;
    // Tries each shorter length, from no bytes at all to one byte too few. None of them may pass
    // as a mesh.
    for (size_t size = 0; size < good.size(); ++size)
        ASSERT_FALSE(read(good.substr(0, size)));
    for (size_t at = 0; at < good.size(); ++at) {
        std::string bytes = good;
        // Flips the highest bit, which turns a small number such as 1 into 129. Some changes only
        // move a corner and may still give a valid mesh, so the result isn't fixed, but a mesh
        // that is accepted must be usable.
        bytes[at] ^= 0x80;
        if (const auto mesh = read(std::move(bytes))) mesh->Bounds(); // must not access bones that don't exist
    }
}
