/*
 * Runs CameraFollow in a small scene with a ball and one player, and checks where the camera
 * stands, how it is turned and what it shows. Each test creates the camera through the fixture,
 * moves the objects and lets the engine run a number of frames, since the camera moves only with
 * them. Some tests compare exact poses, while others project points into the picture and ask only
 * that they stay within its borders. The match facts and the settings are shared with the camera,
 * so changing them during a test acts on it.
 */
#include "presentation/CameraFollow.h"
#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "match/Outbox.h"
#include "presentation/BallAverage.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::Vector3;
using enum CameraViewType;

namespace {

// At 30 frames per second, Frames(30) is one second of the match.
constexpr float kFrame = 1 / 30.0f;

class CameraFollowTest : public testing::Test {
protected:
    // The settings are a single shared instance, so each test starts by undoing what an earlier
    // one has changed.
    CameraFollowTest() { MatchSetting::Reset(); }

    // Stores the preferred view and attaches the stage camera before CameraFollow is added. The
    // ball is passed for both of the objects that CameraFollow takes, so nothing lags behind it
    // unless a test sets targetball. The lookup knows only the user's player and returns null for
    // any other index.
    CameraFollow& Create(CameraViewType preferred = classic)
    {
        MatchSetting::Instance().CameraMoveType = static_cast<int32_t>(preferred);
        engine::SceneObject& object = engine.scene.Create("Camera");
        camera = &object.AddComponent<stage::Camera>();
        return object.AddComponent<CameraFollow>(
            facts, ball, ball, [this](PlayerIndex index) { return index == facts.userPlayer ? &player : nullptr; });
    }
    void PutBall(Vector3 place)
    {
        ball.transform.SetPosition(place);
        // The player stands on the ground below the ball, however high the ball is.
        player.transform.SetPosition({place.x, 0, place.z});
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            engine.Frame(kFrame);
    }
    void ExpectPose(Vector3 place, float pitch, float yaw, float fieldOfView, const std::string& what)
    {
        const engine::Transform& now = camera->Object().transform;
        EXPECT_LT((now.Position() - place).Length(), 0.02f)
            << what << " at " << now.Position().x << " " << now.Position().y << " " << now.Position().z;
        const engine::Quaternion turn = engine::Quaternion::FromEuler({pitch, yaw, 0});
        const Vector3 turned = now.Rotation().ToEuler();
        // Compares the angle between the rotations, since different Euler angles can mean the same
        // turn: a yaw of 200 is also -160.
        EXPECT_LT(AngleBetween(now.Rotation(), turn), 0.1f) << what << " turned " << turned.x << " " << turned.y;
        EXPECT_NEAR(camera->fieldOfView, fieldOfView, 0.01f) << what;
    }

    // Declared before the ball and the player, which are created in its scene.
    engine::Engine engine;
    engine::SceneObject &ball = engine.scene.Create("Ball"), &player = engine.scene.Create("Player");
    MatchFacts facts = {.userPlayer = 7, .isOpenPlay = true};
    // Points to the camera of the latest Create.
    stage::Camera* camera = nullptr;
};

TEST_F(CameraFollowTest, ShowsEachViewFromItsPlace)
{
    CameraFollow& view = Create();
    const struct {
        CameraViewType type;
        Vector3 ball, position;
        float pitch, yaw, fieldOfView;
    } cases[] = {
        {Verticalview, {-40, 0, 9}, {-65, 15, 0}, 34.87f, 72.57f, 39.87f},
        {dynamic, {20, 0, 10}, {13.33f, 18, -65}, 15.67f, 4.44f, 12.33f},
        {backview, {30, 0, 10}, {67, 8, 0}, 14, -74.88f, 23},
        {Cornerview, {55, 0, 35}, {60, 6.5f, 50}, 15, 200, 30},
        {FreeKickview, {30, 0, -8}, {18.57f, 3, -11.66f}, 8, 72.26f, 20},
        {Penaltyview, {44, 0, 0}, {18, 6, 0}, 10, 90, 15},
        {goalview, {45, 0, 0}, {57, 1.8f, 2.6f}, 2.5f, -102.22f, 15},
        {TV, {-10, 0, 5}, {-10, 6, -5}, 30, 0, 40},
    };
    // The same half length of 55 metres twice, the second time in units of 1/10000.
    GameDefines::pitchHalfW = 55;
    GameDefines::pitchHalfWL = 550000;
    for (const auto& expected : cases) {
        PutBall(expected.ball);
        view.ChangeViewType(expected.type, false);
        // One frame has to be enough to reach the listed pose.
        Frames(1);
        ExpectPose(expected.position, expected.pitch, expected.yaw, expected.fieldOfView,
                   "view " + std::to_string(static_cast<int>(expected.type)));
        // A view chosen with false does not replace the default.
        EXPECT_EQ(view.CameraDefaultType(), classic);
    }
    PutBall({20, 0, 10});
    view.ChangeViewType(dynamic, false);
    // The dynamic view goes on moving after its first frame: from {13.33, 18, -65} in the table to
    // {15.56, 20, -71} here.
    Frames(200);
    ExpectPose({15.56f, 20, -71}, 14.14f, 5, 11, "dynamic in the end");
}

TEST_F(CameraFollowTest, FliesInAndFollowsTheBall)
{
    CameraFollow& view = Create();
    view.EnterGame();
    // Still in flight after 41 frames; after 81, or 2.7 seconds, the camera has reached the
    // classic view. Other tests wait for these 81 frames, too.
    Frames(41);
    ExpectPose({0, 23.05f, -71.07f}, 22, 0, 25.95f, "flight");
    Frames(40);
    EXPECT_EQ(view.CameraMoveType(), classic);
    PutBall({50, 0.16f, 20});
    // Ten seconds, so that the camera has come to rest before its pose is compared.
    Frames(300);
    ExpectPose({46, 23.2f, -46.2f}, 22, 0, 18.43f, "classic");

    view.ChangeViewType(Verticalview, true); // a view may be chosen during the flight, too
    view.EnterGame();
    Frames(10);
    view.ChangeViewType(classic, false);
    Frames(1);
    EXPECT_GT(camera->Object().transform.Position().y, 15);
    view.SetStop(true);
    PutBall({-50, 0, 0});
    const Vector3 held = camera->Object().transform.Position();
    // The ball has jumped 100 metres along the pitch, yet a stopped camera must not move at all.
    Frames(5);
    EXPECT_EQ(camera->Object().transform.Position(), held);
}

/// Each case begins where the last one has left the camera, so the camera has to get there in time.
TEST_F(CameraFollowTest, KeepsBallAndPlayerInTheClassicView)
{
    CameraFollow& view = Create();
    view.EnterGame();
    Frames(81);
    const struct {
        Vector3 ball, player;
    } cases[] = {{{0, 0.2f, 0}, {0, 0, 0}},       {{0, 0.2f, 0}, {-24, 0, 5}},   {{52, 0.2f, -32}, {40, 0, -20}},
                 {{-52, 0.2f, 32}, {-45, 0, 10}}, {{20, 0.2f, -30}, {20, 0, 8}}, {{10, 9, 10}, {5, 0, -12}}};
    // With a height of 720 these widths give 16:9 and 4:3. The narrower picture leaves less room
    // at the sides.
    for (const int width : {1280, 960}) {
        engine.Get<stage::Graphics>().TakePicture(width, 720);
        for (const auto& [at, playerAt] : cases) {
            ball.transform.SetPosition(at);
            player.transform.SetPosition(playerAt);
            Frames(90);
            // The ball, the player's feet and a point 1.8 above them for the head.
            for (const Vector3 point : {at, playerAt, playerAt + Vector3{0, 1.8f, 0}}) {
                // Coordinates in the view run from 0 to 1 across the picture, so the limits leave
                // a margin of one percent.
                const Vector3 seen = camera->WorldToView(point);
                EXPECT_TRUE(seen.x > 0.01f && seen.x < 0.99f && seen.y > 0.01f && seen.y < 0.99f)
                    << width << ", " << at.x << " " << at.z << ": " << point.x << " " << point.z << " at " << seen.x
                    << " " << seen.y;
            }
        }
    }
}

/// The taker has to stay away from the frame's edges, where the match screen has its panels.
TEST_F(CameraFollowTest, ShowsTheThrowInTaker)
{
    for (const CameraViewType type : {classic, Verticalview, dynamic}) {
        // Adds one more camera to the same scene; the checks below use the newest.
        CameraFollow& view = Create(type);
        view.EnterGame();
        Frames(81);
        for (const Vector3 at : {Vector3{0, 0, -35}, {0, 0, 35}, {-40, 0, -35}, {40, 0, 35}, {40, 0, -35}}) {
            PutBall(at);
            Frames(90);
            for (const float height : {0.0f, 1.8f}) {
                // Both the feet and the head of the taker have to be within the limits.
                const Vector3 seen = camera->WorldToView(at + Vector3{0, height, 0});
                EXPECT_TRUE(seen.x > 0.1f && seen.x < 0.78f && seen.y > 0.05f && seen.y < 0.95f)
                    << NameOf(type) << " " << at.x << " " << at.z << " at " << seen.x << " " << seen.y;
            }
        }
    }
}

/// The point that follows the ball smoothly falls behind it, but the camera must not.
TEST_F(CameraFollowTest, KeepsUpWithTheBall)
{
    CameraFollow& view = Create();
    // Puts the smoothed point in place of the ball as the target, so that the camera is given
    // something that lags.
    view.targetball = &engine.scene.Create("Steady").AddComponent<BallAverage>(ball).Object();
    const auto see = [&](Vector3 point) { return camera->WorldToView(point); };

    PutBall({-20, 0.1f, 5});
    view.ChangeViewType(follow, true);
    EXPECT_TRUE(MatchSetting::Instance().IsCursorMode()) << "the bar above the player has to show the power of a kick";
    for (int i = 0; i < 90; ++i) { // the user's player runs with the ball
        // Seven metres per second, which makes 21 metres in the 90 frames.
        player.transform.SetPosition(player.transform.Position() + Vector3{7 * kFrame, 0, 0});
        ball.transform.SetPosition(player.transform.Position() + Vector3{1, 0.1f, 0});
        Frames(1);
    }
    // The camera runs along behind the player, more than 4 metres back.
    EXPECT_LT(camera->Object().transform.Position().x, player.transform.Position().x - 4);
    const Vector3 seen = see(ball.transform.Position());
    // A positive z means in front of the camera. It has to be checked as well, because a point
    // behind the camera can also be projected into the picture.
    EXPECT_TRUE(seen.z > 0 && seen.x > 0.2f && seen.x < 0.8f && seen.y > 0.1f) << seen.x << " " << seen.y;
    EXPECT_GT(std::abs(seen.x - see(player.transform.Position()).x), 0.01f) << "the player hides the ball";

    for (const CameraViewType type : {classic, Verticalview, dynamic, follow, TV}) {
        PutBall({20, 0.1f, 25});
        view.ChangeViewType(type, true);
        Frames(60);
        for (int i = 0; i < 75; ++i) { // a long, high kick towards the user's goal
            const float time = static_cast<float>(i) * kFrame;
            // The ball rises to about 7.4 metres after 1.2 seconds and comes down after about
            // 2.45, near x = -49. The view has to keep it in every frame, not just at the end.
            ball.transform.SetPosition({20 - 28 * time, 0.1f + 12 * time - 4.9f * time * time, 25 - 16 * time});
            Frames(1);
            const Vector3 at = see(ball.transform.Position());
            EXPECT_TRUE(at.z > 0 && at.x > 0.04f && at.x < 0.96f && at.y > 0.04f && at.y < 0.96f)
                << NameOf(type) << " has it at " << at.x << " " << at.y << " in frame " << i;
        }
    }
}

TEST_F(CameraFollowTest, StaysOnASetPieceShotUntilItArrives)
{
    CameraFollow& view = Create();
    PutBall({44, 0, 0});
    view.ShowRestart({.kind = SetPieceType::Penalty});
    Frames(30);
    view.ShowRestart({}, true); // the shot has been taken
    // The view of the penalty is held for at least 30 frames after the shot, but no longer than
    // 40.
    Frames(30);
    EXPECT_EQ(view.CameraMoveType(), Penaltyview);
    Frames(10);
    EXPECT_EQ(view.CameraMoveType(), classic);

    // For a corner there is no such wait: the classic view is back at once, without a frame in
    // between, whether or not it was a shot.
    for (const bool isShot : {false, true}) {
        view.ShowRestart({.kind = SetPieceType::Corner});
        view.ShowRestart({}, isShot);
        EXPECT_EQ(view.CameraMoveType(), classic);
    }
}

/// A match may end during the replay of a goal.
TEST_F(CameraFollowTest, ShowsANewViewOnceWhileStopped)
{
    CameraFollow& view = Create();
    view.ChangeViewType(followview, false);
    Frames(30);
    const Vector3 before = view.Object().transform.Position();
    view.SetStop(true);
    // A view chosen after the stop is still shown, but only once: the first frame moves the camera
    // there, and the ball's later move has no effect.
    view.ChangeViewType(classic, true);
    Frames(1);
    const Vector3 now = view.Object().transform.Position();
    EXPECT_GT((now - before).Length(), 1);
    PutBall({30, 0, 10});
    Frames(10);
    EXPECT_EQ((view.Object().transform.Position() - now).Length(), 0);
}

/// On a small pitch the camera stands beyond the centre.
TEST_F(CameraFollowTest, LooksTowardTheGoalOfAPenaltyOnASmallPitch)
{
    // A half length of 30 metres puts the penalty spot at 30 - 11 = 19. The usual pitch has the
    // ball at 44 and the camera at 18, which is 26 behind, so here the camera would stand at about
    // -7.
    const auto usual = std::exchange(GameDefines::pitchHalfWL, 300000);
    CameraFollow& view = Create();
    for (const int32_t end : {1, -1}) {
        PutBall({19.0f * end, 0, 0});
        view.ChangeViewType(Penaltyview, false);
        Frames(1);
        // Turns the forward axis by the camera's rotation; its x has to point to the same end as
        // the penalty.
        EXPECT_GT((view.Object().transform.Rotation() * Vector3{0, 0, 1}).x * static_cast<float>(end), 0);
    }
    GameDefines::pitchHalfWL = usual;
}

/// The teams change ends with the whistle, but the players walk over later.
TEST_F(CameraFollowTest, SwitchesEndsOnlyWhenAHalfBegins)
{
    CameraFollow& view = Create(Verticalview);
    PutBall({20, 0, 0});
    view.ChangeViewType(Verticalview, true);
    Frames(30);
    // The teams now attack the other ends, but the ball is still at x = 20, so the camera has to
    // stay on its old side.
    facts.attackedEnds = {-1, 1};
    Frames(30);
    EXPECT_LT(camera->Object().transform.Position().x, 0);
    // With the ball on the centre spot the half begins, and a single frame takes the camera to the
    // other side.
    PutBall({0, 0, 0});
    Frames(1);
    EXPECT_GT(camera->Object().transform.Position().x, 0);
}

TEST_F(CameraFollowTest, ZoomsInBrieflyInOpenPlay)
{
    CameraFollow& view = Create(Verticalview);
    view.ChangeViewType(Verticalview, true);
    Frames(10);
    const float usual = camera->fieldOfView;
    view.ZoomSet(15);
    Frames(15);
    // A smaller field of view is a closer picture. Half a second after the call it has shrunk by
    // more than a fifth, and three seconds later it is back.
    EXPECT_LT(camera->fieldOfView, 0.8f * usual);
    Frames(90);
    EXPECT_NEAR(camera->fieldOfView, usual, 0.1f);
    // Outside open play the same call must not change the picture.
    facts.isOpenPlay = false;
    view.ZoomSet(15);
    Frames(15);
    EXPECT_NEAR(camera->fieldOfView, usual, 0.1f);
}

TEST_F(CameraFollowTest, UsesTheViewFromTheSettings)
{
    const CameraFollow& view = Create();
    // Calls the link as a change in the settings would. It changes both the current view and the
    // default.
    MatchSetting::Instance().links.changeCameraView(static_cast<int32_t>(dynamic));
    EXPECT_EQ(view.CameraMoveType(), dynamic);
    EXPECT_EQ(view.CameraDefaultType(), dynamic);
    // The value max is not accepted as a view, so dynamic stays.
    MatchSetting::Instance().links.changeCameraView(static_cast<int32_t>(max));
    EXPECT_EQ(view.CameraMoveType(), dynamic);
    Create(backview); // stored by mistake
    // The first camera was left with dynamic, so classic has to come from the one just created,
    // which did not take backview as its default.
    EXPECT_EQ(CameraFollow::Instance()->CameraDefaultType(), classic);
}

} // namespace
