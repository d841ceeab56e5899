/*
 * Runs one match with a fixed seed through camera views, restarts, ability effects and the replay
 * of a goal, and compares the outcome with what is expected under the name "views". The fixture
 * starts the match without a thread; its helpers then move it on by frames, place the ball or
 * award a restart through Launch::Do(), and append screenshots to one sheet. The comparison comes
 * last, so the order and number of the pictures are part of what is expected.
 */
#include "driver/LaunchedMatch.h"
#include "presentation/MatchView.h"
#include "presentation/NPCAnimationManager.h"
#include "presentation/SHumanoidInfo.h"
#include "stage/Graphics.h"
#include "stage/PictureCompare.h"

using namespace drevan;

namespace {

constexpr int kWidth = 256, kHeight = 144, kColumns = 5;

/// Plays a match that is the same each time, and combines screenshots of it into one picture.
class MatchPicturesTest : public LaunchedMatch {
protected:
    MatchPicturesTest()
    {
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        state.Run("Network = {OnCSGameResult = function() end}", "test");
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        // Set before InitGame(), so that the match moves on with the frames of the test and a
        // picture shows the same moment in each run.
        launch.threaded = false;
        launch.InitGame(NewData(), DemoContent(), {.seed = 7, .isWatched = true});
        view = &MatchView::Create(engine.scene, launch);
        for (auto* crowd : view->Object().GetComponentsBelow<NPCAnimationManager>())
            crowd->Object().SetActive(false); // its movements are random
        launch.GameStart();
    }

    void Play(double seconds) { Frames(static_cast<int>(seconds * 30)); }
    static void PutBall(IntVector3 place, IntVector3 speed)
    {
        Launch::Instance()->Do([=](Match& match) {
            match.ball.SetPosition(place);
            match.ball.Touch(speed, PlayerAction::None, nullptr);
        });
    }
    void AwardRestart(SetPieceType kind, IntVector3 place)
    {
        Launch::Instance()->Do([=](Match& match) {
            match.ClearBallInPlay();
            // Assigning {} first clears what the last restart left. The times then leave a window:
            // Play(1.4) after the award stops past placeTime (1000) and before resumeTime (2000),
            // with the restart still to be taken.
            RefereeState& referee = State(match.referee) = {};
            referee.setPieceType = kind;
            referee.position = place;
            referee.stopTime = match.SimTime();
            referee.placeTime = match.SimTime() + 1000;
            referee.resumeTime = match.SimTime() + 2000;
            referee.startsPhase = referee.phaseStartPending = false;
        });
    }
    void TakePicture()
    {
        // The sheet gets a new row after every fifth picture. The fifteenth picture has count 14,
        // so row 2 and column 4, and lands at x = 1024, y = 288. The row is computed here, before
        // count++ in the call below.
        const int row = count / kColumns;
        engine::Picture extended(kWidth * kColumns, kHeight * (row + 1));
        if (count > 0) extended.Paste(sheet, 0, 0);
        extended.Paste(*engine.Get<stage::Graphics>().TakePicture(kWidth, kHeight), count++ % kColumns * kWidth,
                       row * kHeight);
        sheet = std::move(extended);
    }

    MatchView* view;
    engine::Picture sheet{1, 1};
    int count = 0;
};

TEST_F(MatchPicturesTest, ShowsEveryCameraView)
{
    using enum CameraViewType;
    Play(1);
    TakePicture(); // during the flight into the stadium
    Play(1);       // the players still stand at the kick-off, so the pictures don't depend on their decisions
    PutBall({200000, 100000, 1600}, {});
    Play(0.1);
    for (const CameraViewType type :
         {classic, Verticalview, dynamic, follow, TV, backview, followview, closeview, goalview})
    {
        CameraFollow::Instance()->ChangeViewType(type, false);
        // A frame of no duration updates the camera but not the match, so the nine views show the
        // same situation.
        engine.Frame(0);
        TakePicture();
    }
    const std::pair<SetPieceType, IntVector3> kRestarts[] = {{SetPieceType::Corner, {550000, 350000, 0}},
                                                             {SetPieceType::FreeKick, {300000, -80000, 0}},
                                                             {SetPieceType::Penalty, {440000, 0, 0}}};
    for (const auto& [kind, place] : kRestarts) {
        AwardRestart(kind, place);
        Play(1.4);
        TakePicture();
    }

    // Effects of abilities are visible at once, and again in the replay of the goal that follows.
    constexpr PlayerIndex kTaker = 9, kTeammate = 6;
    Launch::Instance()->Do([](Match& match) {
        match.outbox.Send(EffectShown{.name = "Fx_body_SkinnedMesh_fire", .player = kTaker, .ms = 3000});
        match.outbox.Send(EffectShown{.name = "Fx_chain3", .player = kTaker, .ms = 3000, .linked = kTeammate});
        match.outbox.Send(EffectShown{.name = "Fx_body_skill21_2scr", .player = kTaker, .attachPoint = 16, .ms = 3000});
    });
    const auto takeTvView = [&] {
        CameraFollow::Instance()->ChangeViewType(TV, false);
        Play(0.2);
        TakePicture();
    };
    takeTvView();
    Play(1.5);
    // About 1.7 s have passed since the effects began, so with 3000 ms they are still running when
    // the shot falls and get into the replay.
    PutBall({GameDefines::pitchHalfWL - 20000, 30000, 2000}, {250000, 0, 0});
    const auto isEffectReplayed = [&] {
        const SHumanoidInfo& model = view->Player(kTaker)->Info();
        return view->IsReplaying() && model.GetEffectRoot(EffectAttachPoint::root)->Find("Fx_chain3");
    };
    // Gives up after 600 frames, or 20 s, so that a missing replay fails the check below instead
    // of hanging the test.
    for (int frame = 0; frame < 600 && !isEffectReplayed(); ++frame)
        engine.Frame(1 / 30.0);
    EXPECT_TRUE(isEffectReplayed());
    takeTvView();
    EXPECT_TRUE(stage::LooksLike(sheet, "views"));
}

} // namespace
