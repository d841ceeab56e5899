/*
 * Plays the start of a demo match with the debug marks switched on and compares a rendered picture
 * with a stored one. The resources must be registered before the prefab is loaded, and the match
 * must have started before the marks are attached to it. The seed and a match without its own
 * thread keep the picture repeatable.
 */
#include "developer/MatchMarks.h"

#include "developer/Tools.h"
#include "driver/LaunchedMatch.h"
#include "engine/Files.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/Light.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"

using namespace drevan;

using MatchMarksTest = LaunchedMatch;

/// The match is seen from above, without a pitch.
TEST_F(MatchMarksTest, ShowTheBallItsOwnerAndWhereHeAttacks)
{
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    engine.resources.Add("MatchMarks", *engine::ReadFile(DREVAN_SOURCE_DIR "/content/ui/Tools/MatchMarks.xml"));
    Tools::Register(engine);
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    // The match then advances with the frames below instead of at its own pace.
    launch.threaded = false;
    launch.InitGame(NewData(), DemoContent(), {.seed = 7});
    launch.GameStart();
    engine::SceneObject& marks = engine.resources.Load<stage::Prefab>("MatchMarks")->Instantiate(&launch.Object());
    marks.AddComponent<DebugTools>();
    marks.AddComponent<MatchMarks>(launch);

    // Slightly off the vertical, as a view straight down would be parallel to the up axis and
    // leave the rotation undefined.
    const auto look = engine::Quaternion::LookRotation({0, -1, 0.01f});
    engine.scene.Create("Sun").AddComponent<stage::Light>().Object().transform.SetLocalRotation(look);
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    camera.Object().transform.SetLocalPosition({30, 45, 0});
    camera.Object().transform.SetLocalRotation(look);
    Frames(60);
    EXPECT_TRUE(stage::LooksLike(*engine.Get<stage::Graphics>().TakePicture(1280, 720), "match-marks"));
}
