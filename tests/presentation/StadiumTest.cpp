#include "presentation/Stadium.h"

#include "Folders.h"
#include "data/GameDefines.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"

using namespace drevan;

TEST(Stadium, ShowsThePitchBetweenItsStands)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    GameDefines::SetPitchSize({});
    engine::SceneObject& court = CreateStadium(engine.scene);
    EXPECT_TRUE(court.Find("GoalNetR") && court.Find("GoalNetL"));
    engine.resources.Load<stage::Prefab>("Stadium/Ball")->Instantiate().transform.SetLocalPosition({46, 0.16f, 1});

    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    camera.fieldOfView = 40;
    camera.Object().transform.SetLocalPosition({36, 4, -8});
    camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation({17, -3, 8}));
    EXPECT_TRUE(stage::LooksLike(*engine.Get<stage::Graphics>().TakePicture(640, 360), "stadium"));
}
