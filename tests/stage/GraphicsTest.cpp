/*
 * Draws small scenes into pictures and checks one against a stored picture and the others by
 * single pixels. The tests build meshes with MeshBuilder, place them through MeshRenderer
 * components and then call Render, which shows the scene as it is at that moment. DrawCalls counts
 * what was drawn, so it has to be asked after Render.
 */
#include "engine/Log.h"
#include "stage/GroundLine.h"
#include "stage/Label.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Widget.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace drevan::stage;
using engine::Asset;
using engine::Vector3;

namespace {

const auto lit = Asset<Material>::Make("Lit");
const auto shadow = Asset<Material>::Make("GroundShadow");

/// Returns a figure with a trunk and an arm that hangs from its top.
Asset<Mesh> MakePuppet()
{
    MeshBuilder shapes;
    shapes.colour = {0.8f, 0.2f, 0.2f};
    shapes.AddRod({0, 0.2f, 0}, {0, 1.4f, 0}, 0.2f, 0.8f);
    shapes.AddBall({0, 1.8f, 0}, 0.15f);
    shapes.colour = {0.2f, 0.3f, 0.8f};
    // Shapes added from here on follow bone 1, the second in the list given to Build. The rod and
    // ball above stay with the trunk.
    shapes.bone = 1;
    shapes.AddRod({0.3f, 1.4f, 0}, {0.3f, 0.6f, 0}, 0.08f);
    // The arm's origin is the shoulder (0.3, 1.4, 0) negated. It moves the shoulder to the bone's
    // own origin, so the arm turns around it.
    return shapes.Build({{"trunk", {}}, {"arm", {.origin = {-0.3f, -1.4f, 0}}}});
}

} // namespace

TEST(Graphics, ShowsPosedBodiesWithShadowsLinesAndTexts)
{
    TestStage stage;
    stage.camera.Object().transform.SetLocalPosition({0, 3, -8});
    stage.camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation({0, -0.25f, 1}));
    stage.camera.fieldOfView = 45;
    stage.AddGround();

    const auto puppet = MakePuppet();
    for (int i = 0; i < 4; ++i) {
        engine::SceneObject& body = stage.engine.scene.Create("Puppet");
        // The figures stand at x = -3, -1.2, 0.6 and 2.4. The third, at (0.6, 0, 2), gets the ring
        // and the name below.
        body.transform.SetLocalPosition({float(i) * 1.8f - 3, 0, float(i)});
        engine::SceneObject& arm = stage.engine.scene.Create("arm", &stage.engine.scene.Create("trunk", &body));
        arm.transform.SetLocalPosition({0.3f, 1.4f, 0});
        arm.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 0, float(i) * 45}));
        body.AddComponent<MeshRenderer>(puppet, std::vector{lit, shadow});
    }
    stage.Add<GroundLine>("Line", {}, std::vector<Vector3>{{-6, 0, -2}, {4, 0, -2}, {4, 0, 10}}, 0.12f);
    stage.Add<GroundLine>("Ring", {0.6f, 0, 2}, GroundLine::Arc({}, 0.7f), 0.08f, engine::Colour{1, 0.82f, 0.25f});
    stage.Add<Label>("Name", {0.6f, 2.1f, 2}, "Ann Varga", 0.3f);
    engine::SceneObject& screen = stage.Add<Canvas>("Screen", {}).Object();
    engine::SceneObject& score = stage.engine.scene.Create("Score", &screen);
    score.transform.SetLocalPosition({10, -10, 0});
    auto& widget = score.AddComponent<Widget>(engine::Vector2{600, 96});
    widget.anchor = widget.pivot = {0, 1};
    score.AddComponent<Label>("Harbour 2 : 1 Greenfield\n你好 안녕 Привет", 40).across = Align::Start;

    EXPECT_TRUE(LooksLike(stage.Render(640, 360), "puppets"));
    // The four figures share one mesh and both materials, so they add two calls, not eight.
    EXPECT_EQ(stage.engine.Get<Graphics>().DrawCalls(), 6); // ground, lines, bodies, shadows, both texts
}

TEST(Graphics, ACameraFillsItsPartOfThePicture)
{
    TestStage stage;
    stage.camera.background = {1, 1, 1};
    stage.camera.viewport = {{0.25f, 0.5f}, {0.75f, 1}};
    const engine::Picture picture = stage.Render(80, 40);
    // The viewport covers columns 20 to 59 and rows 0 to 19, because its y counts from the bottom
    // but pixel rows count from the top. The points lie just inside and outside of it.
    for (const auto& [x, y, white] : {std::tuple(19, 5, 0), {20, 5, 255}, {59, 19, 255}, {60, 5, 0}, {40, 20, 0}})
        EXPECT_EQ(picture.Pixel(x, y)[0], white) << x << " " << y;
    EXPECT_EQ(stage.camera.WorldToScreen({0, 0, 5}), Vector3(40, 30, 5));
}

/// The net of a goal moves like this when the ball hits it.
TEST(Graphics, ShowsEditedMeshesButNotDestroyedOnes)
{
    TestStage stage;
    stage.camera.background = {0, 0, 0};
    MeshBuilder shapes;
    shapes.AddFace({Vector3{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}});
    Asset<Mesh> net = shapes.Build();
    stage.Add<MeshRenderer>("Net", {0, 0, 5}, net, std::vector{Asset<Material>::Make("Flat")});
    const auto isSeen = [&](int x) { return stage.Render(64, 64).Pixel(x, 32)[0] > 128; };

    EXPECT_TRUE(isSeen(32));
    EXPECT_FALSE(isSeen(60));
    // The square now spans x = 1.5 to 3.5 m. Column 60 looks at about 2.6 m there, so the square
    // moves from the middle to that column.
    for (Vertex& vertex : net->EditVertices())
        vertex.position.x += 2.5f;
    EXPECT_FALSE(isSeen(32));
    EXPECT_TRUE(isSeen(60));
    net.Unload();
    EXPECT_FALSE(isSeen(60));
}
