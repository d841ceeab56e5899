/*
 * Builds whole stadiums and compares each with a stored picture, once with the default pitch and
 * look and once with a small pitch at night. The pitch size is global state that CreateStadium
 * doesn't take as a parameter, so it has to be set before the call and reset after the last case.
 */
#include "presentation/Stadium.h"

#include "data/GameDefines.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/PictureCompare.h"
#include "stage/Prefab.h"

using namespace drevan;

TEST(Stadium, ShowsThePitchBetweenItsStands)
{
    const struct {
        const char* picture;
        PitchSize size;
        StadiumLook look;
        engine::Vector3 eye, direction;
    } cases[] = {
        {"stadium", {}, {}, {36, 4, -8}, {17, -3, 8}},
        {"small-pitch",
         {.width = 600000,
          .height = 400000,
          .penaltyAreaWidth = 120000,
          .penaltyAreaHeight = 300000,
          .penaltyPoint = 90000},
         {.weather = "Night", .grass = "grass2", .shirts = {6, 2}},
         {-8, 22, -52},
         {11, -18, 45}},
    };
    for (const auto& [picture, size, look, eye, direction] : cases) {
        // A new engine for each case keeps the stadium of the previous one out of the picture.
        engine::Engine engine;
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        GameDefines::SetPitchSize(size);
        engine::SceneObject& court = CreateStadium(engine.scene, look);
        EXPECT_TRUE(court.Find("GoalNetR") && court.Find("GoalNetL"));
        engine.resources.Load<stage::Prefab>("Stadium/Ball")->Instantiate().transform.SetLocalPosition({46, 0.16f, 1});

        auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
        camera.fieldOfView = 40;
        camera.Object().transform.SetLocalPosition(eye);
        // The direction is relative to the eye. In the first case the camera at (36, 4, -8) looks
        // towards (53, 1, 0).
        camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation(direction));
        engine.Frame(0.01);
        EXPECT_TRUE(stage::LooksLike(*engine.Get<stage::Graphics>().TakePicture(640, 360), picture));
    }
    // Puts the default size back, so that later tests in the same process don't inherit the small
    // pitch.
    GameDefines::SetPitchSize({});
}
