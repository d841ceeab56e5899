/*
 * Runs matches frame by frame and checks what MatchView makes of them: people, kits, effects,
 * cameras, sound and replays. A typical test calls Start(), creates the view on that Launch and
 * then calls GameStart(). Changes to the match go through Launch::Do(), and a few frames must pass
 * before the view shows them. The seeds are fixed, so frame counts can stand for moments of the
 * match, such as the time before the kick-off.
 */
#include "presentation/MatchView.h"
#include "data/MatchData.h"
#include "driver/InputRecord.h"
#include "driver/LaunchedMatch.h"
#include "Folders.h"
#include "presentation/SHumanoidInfo.h"
#include "stage/Camera.h"
#include "stage/sound/Audio.h"

using namespace drevan;

namespace {

class MatchViewTest : public LaunchedMatch {
protected:
    MatchViewTest()
    {
        engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        state.Run("Network = {OnCSGameResult = function() end}", "test");
    }
    // Makes a new Launch on each call, with new data but the same seed, so two matches started
    // this way can be compared. The caller still has to call GameStart(), after changing data or
    // creating a view.
    Launch& Start()
    {
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        launch.InitGame(NewData(), DemoContent(), {.seed = 7});
        return launch;
    }
};

/// Watching a match doesn't change it, whether the user sees the replay of a goal or skips it.
TEST_F(MatchViewTest, DoesntAffectTheMatch)
{
    enum class Viewer { None, Watches, Skips };
    int replayed = 0; // frames of the replay
    // Plays up to a SimTime of 14000 and returns the check values by their time. Equal maps mean
    // that the matches took the same course all along, not just that they ended alike.
    const auto play = [&](Viewer viewer) {
        Launch& launch = Start();
        MatchView* view = viewer == Viewer::None ? nullptr : &MatchView::Create(engine.scene, launch);
        std::map<uint64_t, uint64_t> values;
        const TestWatcher watcher(launch, [&](Match& match) {
            if (match.SimTime() == 6000) { // a shot into the goal, out of the keeper's reach
                match.ball.SetPosition({GameDefines::pitchHalfWL - 20000, 30000, 2000});
                match.ball.Touch({250000, 0, 0}, PlayerAction::None, nullptr);
            }
            values[match.SimTime()] = match.CheckValue();
        });
        launch.GameStart();
        replayed = 0;
        while (values.empty() || values.rbegin()->first < 14000) {
            // The counter passes 20 once, so S is pressed for a single frame and released right
            // after it. A skipped replay then ends within a few frames, which is why fewer than 25
            // are expected below.
            if (view && view->IsReplaying() && ++replayed == 20 && viewer == Viewer::Skips) engine.input.Press("S");
            engine.Frame(1 / 30.0);
            engine.input.Release("S");
        }
        EXPECT_EQ(allData.back()->GetGoalCount(0) + allData.back()->GetGoalCount(1), 1);
        if (view) view->Object().Destroy();
        launch.Destroy();
        // Lets the scene finish with the destroyed objects before the next call creates its own.
        engine.Frame(0);
        return values;
    };
    const auto alone = play(Viewer::None);
    // play() resets the counter, so each count belongs to the run just before it and must be
    // checked before the next run.
    EXPECT_EQ(play(Viewer::Watches), alone);
    EXPECT_GT(replayed, 50);
    EXPECT_EQ(play(Viewer::Skips), alone);
    EXPECT_LT(replayed, 25);
}

/// With a rival, the match resumes only some time after the user has skipped the replay.
TEST_F(MatchViewTest, StopsASkippedReplay)
{
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(60);
    launch.Do([](Match& match) {
        State(match).isPaused = true;
        match.outbox.Send(ReplayRequested{});
    });
    Frames(10);
    launch.Hold(true);
    launch.userInput.isInMenu = true;
    engine.input.Press("S");
    Frames(1);
    EXPECT_TRUE(launch.IsShowingReplay()) << "the key press was meant for the menu";
    // The menu kept the key from the replay; leaving the pause does stop it. The replay stays in
    // view, but FramesShown() stands still, so the values can be compared exactly.
    launch.LeavePause();
    const float shown = view.Replay().FramesShown();
    Frames(10);
    EXPECT_TRUE(view.IsReplaying());
    EXPECT_EQ(view.Replay().FramesShown(), shown);
}

TEST_F(MatchViewTest, GivesTheNewKeeperAKeepersKit)
{
    constexpr PlayerIndex kKeeper = 0, kDefender = 3;
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(10);
    EXPECT_TRUE(view.Player(kKeeper)->Object().IsActive());
    EXPECT_FALSE(view.Player(kDefender)->Object().name.ends_with("_GK"));
    launch.Do([&](Match& match) {
        EXPECT_EQ(view.Player(kKeeper)->Info().DataBaseID, match.PlayerByIndex(kKeeper)->GetPlayerData().DatabaseID);
        match.PlayerByIndex(kKeeper)->LeavePitch();
        // The defender becomes the keeper by taking over the home slot; both keep their player
        // index. The view follows with a delay: after 2 frames the old keeper is still there,
        // after 42 he is gone and the name of the defender's object ends in _GK.
        std::swap(State(*match.PlayerByIndex(kDefender)).homeSlot, State(*match.PlayerByIndex(kKeeper)).homeSlot);
    });
    Frames(2);
    EXPECT_TRUE(view.Player(kKeeper)->Object().name.ends_with("_GK")) << "the old keeper is still visible";
    Frames(40);
    EXPECT_FALSE(view.Player(kKeeper)->Object().IsActive());
    EXPECT_TRUE(view.Player(kDefender)->Object().name.ends_with("_GK"));
}

TEST_F(MatchViewTest, HidesAssistantsNearTheCornerTaker)
{
    // Player() also takes indexes beyond the players; this one is an assistant.
    constexpr PlayerIndex kAssistant = kMaxPlayers + 1;
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(10);
    EXPECT_TRUE(view.Player(kAssistant)->Object().IsActive());
    launch.Do([](Match& match) {
        RefereeState& referee = State(match.referee);
        referee.setPieceType = SetPieceType::Corner;
        referee.side = 1 - match.UserSide(); // the camera has no special view for the opponents' corners
        referee.placeTime = match.SimTime();
    });
    Frames(2);
    EXPECT_FALSE(view.Player(kAssistant)->Object().IsActive());
}

/// The effects are shown from the kick-off on, and again after the replay of a goal.
TEST_F(MatchViewTest, ShowsTheEffectsOfFormationSlots)
{
    constexpr PlayerIndex kStriker = 9;
    Launch& launch = Start();
    // allData.back() is the data that Start() has just made. The name is added before the view is
    // created and the match starts.
    allData.back()->GetTeamData(0)->GetFormationEntry(kStriker)->addFxName = {"Fx_body_speed"};
    const MatchView& view = MatchView::Create(engine.scene, launch);
    const auto isShown = [&] {
        const engine::SceneObject* place = view.Player(kStriker)->Info().GetEffectRoot(EffectAttachPoint::root);
        return place->Find("Fx_body_speed") != nullptr;
    };
    launch.GameStart();
    // After 1 s the kick-off is still to come; after 4 s it has been taken.
    Frames(30);
    EXPECT_FALSE(isShown());
    Frames(90);
    EXPECT_TRUE(isShown());
    launch.Do([](Match& match) {
        match.ball.SetPosition({GameDefines::pitchHalfWL - 20000, 30000, 2000});
        match.ball.Touch({250000, 0, 0}, PlayerAction::None, nullptr);
    });
    for (int i = 0; i < 600 && !view.IsReplaying(); ++i)
        Frames(1);
    EXPECT_TRUE(view.IsReplaying());
    while (view.IsReplaying())
        Frames(1);
    Frames(150);
    EXPECT_TRUE(isShown());
}

/// Even a player who was the last to touch the ball before it began to burn puts it out with his next touch.
TEST_F(MatchViewTest, EndsBallEffectsOnTheNextTouch)
{
    constexpr PlayerIndex kStriker = 9, kKeeper = 11;
    Launch& launch = Start();
    MatchView::Create(engine.scene, launch);
    launch.GameStart();
    const auto touch = [](Match& match) {
        match.TeamAt(1).RegisterBallTouch(*match.PlayerByIndex(kKeeper), nullptr, TouchIntent::Accidental);
    };
    // Lets two frames pass before it looks, so each call also moves the match on and gives the
    // preceding Do() time to take effect.
    const auto isBurning = [&] {
        Frames(2);
        return engine.scene.Find("MatchView/Ball/EffectRoot/Fx_ball_fire") != nullptr;
    };
    launch.Do(touch);
    launch.Do([](Match& match) { match.outbox.Send(EffectShown{.name = "Fx_ball_fire", .linked = kStriker}); });
    EXPECT_TRUE(isBurning());
    launch.Do(touch);
    EXPECT_FALSE(isBurning());
}

/// The opponent is known for as long as the button is held, even if the user switches players.
TEST_F(MatchViewTest, RemembersThePressedOpponent)
{
    MatchTeam& team = match->UserTeam();
    team.AddUserControl(0, UserSlotColor::Blue);
    State(*match).isBallInPlay = true;
    State(team).momentum = SFix::kHalf;
    match->LocalInput().buttons = 1u << e_ButtonFunction_Pressure;
    for (const PlayerIndex steered : {3, 5}) {
        // The steered player changes while the button stays down. The partner must remain the
        // active player of the other team and not follow the change.
        team.UserSlots().front().SwitchTo(steered);
        EXPECT_EQ(MatchFacts::Of(*match).planPartner, match->OtherTeam().ActivePlayer().GetPlayerIndex());
    }
}

/// The match is hidden until it begins.
TEST_F(MatchViewTest, RevealsAStoryMatchWhenItBegins)
{
    // Has to run before Start(), which then launches a story match.
    state.Run("MatchModule.SetKind('IsRolePlay', true) MatchSetting.Instance:InitMatchBG {StartTime = {45, 1, 1, 0}}",
              "test");
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    // Each call runs 100 frames before it reads the level, so that a fade can end.
    const auto crowd = [&] {
        Frames(100);
        return engine.Get<stage::Audio>().Level("Match/Crowd/audience_cheers");
    };
    EXPECT_LT(crowd(), -30); // dB
    launch.GameStart();
    Frames(10);
    EXPECT_EQ(view.Object().FindComponent<CameraFollow>("Camera")->CameraMoveType(), CameraViewType::entergame);
    EXPECT_GT(crowd(), -10);
}

TEST_F(MatchViewTest, AppliesBoneOverrides)
{
    Launch& launch = Start();
    BodyView& player = *MatchView::Create(engine.scene, launch).Player(7);
    launch.GameStart();
    const engine::Quaternion raised = engine::Quaternion::FromEuler({0, 0, 150});
    // The override shows in the pose of the next frame. At weight 0 the animation decides, more
    // than 60 degrees away from the raised arm; at 1 the override replaces it. Going back to 0
    // shows that nothing of it stays in the pose.
    const auto raisedBy = [&](float weight) {
        player.SetBoneOverride("left_shoulder", weight, raised, false);
        engine.Frame(1 / 30.0);
        return AngleBetween(player.Info().Bones().at("left_shoulder")->LocalRotation(), raised);
    };
    EXPECT_GT(raisedBy(0), 60);
    EXPECT_LT(raisedBy(1), 0.5f);
    EXPECT_GT(raisedBy(0), 60);
}

TEST_F(MatchViewTest, PosesDistantPeopleLessOftenOnSlowMachines)
{
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    // Counts the frames that changed the rotation of one spine bone, so a person who is posed in
    // every second frame scores about 20 of 40. The quality level stays set after the call.
    const auto posesIn40 = [&](PlayerIndex index, int quality, double framesPerSecond = 30) {
        engine.quality.level = quality;
        const engine::Transform& spine = *view.Player(index)->Info().Bones().at("middle");
        int poses = 0;
        for (int i = 0; i < 40; ++i) {
            const engine::Quaternion before = spine.LocalRotation();
            engine.Frame(1 / framesPerSecond);
            poses += before != spine.LocalRotation();
        }
        return poses;
    };
    constexpr PlayerIndex kKeeper = 0, kStriker = 9, kOtherKeeper = 11;
    posesIn40(kKeeper, 3);
    EXPECT_GT(posesIn40(kStriker, 1), 20) << "before the kick-off";
    EXPECT_GT(posesIn40(kKeeper, 3), 20);
    EXPECT_LE(posesIn40(kKeeper, 1), 20);
    // At 15 frames per second at least 11 poses must change, so a keeper may keep his old pose in
    // up to 29 of the 40 frames.
    for (const PlayerIndex keeper : {kKeeper, kOtherKeeper})
        EXPECT_GT(posesIn40(keeper, 1, 15), 10) << "keeper " << keeper << " with two hand-overs per frame";
}

TEST_F(MatchViewTest, KeepsPlayersUprightAtLowFrameRates)
{
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    // 30 s in steps of 0.25 s. The tolerance of 0.3 below leaves room for players who bend or
    // fall.
    for (int frame = 0; frame < 30 * 4; ++frame) {
        engine.Frame(1 / 4.0);
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
            const BoneTransforms& bones = view.Player(i)->Info().Bones();
            EXPECT_GT(bones.at("neck")->Position().y, bones.at("body")->Position().y - 0.3f)
                << "player " << i << " in frame " << frame;
        }
    }
}

/// The camera follows the scorer, who runs with his arms up, until the replay begins.
TEST_F(MatchViewTest, FollowsTheScorer)
{
    constexpr PlayerIndex kStriker = 9;
    Launch& launch = Start();
    MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(150);
    launch.Do([&](Match& match) {
        MatchPlayer& striker = *match.PlayerByIndex(kStriker);
        // ball.Touch() below names no player, so this is what makes the striker the scorer.
        // AttackSide() gives place and speed the same sign: with -1, the ball starts near the end
        // at negative x and flies further that way.
        striker.GetTeam().RegisterBallTouch(striker, nullptr, TouchIntent::IntentionalKicked);
        match.ball.SetPosition({striker.GetTeam().AttackSide() * (GameDefines::pitchHalfWL - 20000), 30000, 2000});
        match.ball.Touch({striker.GetTeam().AttackSide() * 250000, 0, 0}, PlayerAction::None, nullptr);
    });
    const SHumanoidInfo& striker = view.Player(kStriker)->Info();
    const auto heightOf = [&](const char* bone) { return striker.Bones().at(bone)->Position().y; };
    Frames(75);
    // In view coordinates the picture runs from 0 to 1, and z is positive in front of the camera.
    // Less than 0.4 from the middle means that the scorer is between 0.1 and 0.9 in both
    // directions.
    const engine::Vector3 seen = view.GetCamera().WorldToView(striker.Object().transform.Position());
    EXPECT_TRUE(seen.z > 0 && std::abs(seen.x - 0.5f) < 0.4f && std::abs(seen.y - 0.5f) < 0.4f);
    EXPECT_GT(heightOf("left_elbow"), heightOf("neck"));
    while (!view.IsReplaying())
        Frames(1);
    const engine::Vector3 ball = view.GetBall().Object().transform.Position();
    EXPECT_LT((BallAverage::Ins()->Object().transform.Position() - ball).Length(), 1);
}

/// Nobody glides over from his place in the last match, even if the new one is paused at once.
TEST_F(MatchViewTest, PlacesEverybodyAtOnceInANewMatch)
{
    Launch& launch = Start();
    MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(60);
    InputRecord situation;
    situation.owner = 1010; // DatabaseID of the home team's striker
    situation.time = 75000;
    // Spreads the players in a row: with 10000 units to a metre, x starts at -20 m for player 0
    // and grows by 2 m for each one after him.
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        situation.places[i] = {i * 20000 - 200000, 50000, 0};
    const auto begin = [&] {
        launch.BeginAnew(1, SFix::kHalf, [&](Match& next) { situation.Begin(next, 1, false); });
        // With ProcessNum at 0 the new match stands still, so what the view shows after five
        // frames was set at once and not reached by playing.
        launch.ProcessNum = 0;
        Frames(5);
        std::vector<engine::Quaternion> turned;
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
            turned.push_back(view.Player(i)->Info().Bones().at("body")->LocalRotation());
        return turned;
    };
    const auto first = begin();
    // The first call leaves a running match, the second one leaves the same situation. Exactly
    // equal rotations show that nothing of the earlier poses is blended in.
    EXPECT_EQ(begin(), first);

    // The match runs for a while before the ball is moved by 20000 units, or 2 m. A ball that
    // glided over would not be at x = 2 after five frames.
    launch.ProcessNum = 3;
    Frames(5);
    situation.ball.x += 20000;
    begin();
    EXPECT_NEAR(view.GetBall().Object().transform.Position().x, 2, 0.01);
}

/// The players stay where they are until the first tick of the new match puts them in place.
TEST_F(MatchViewTest, KeepsPlayersInPlaceUntilTheNewMatchStarts)
{
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    Frames(30);
    const auto places = [&] {
        std::vector<engine::Vector3> all;
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
            all.push_back(view.Player(i)->Object().transform.Position());
        return all;
    };
    const auto before = places();
    launch.BeginAnew(7, SFix::kHalf);
    for (int frame = 0; frame < 4; ++frame) {
        engine.Frame(1 / 60.0f);
        // i has already moved on to the next player when the message is written, hence i - 1.
        for (PlayerIndex i = 0; const engine::Vector3& place : places())
            EXPECT_LT((place - before[i++]).Length(), 5) << "player " << i - 1 << ", frame " << frame;
    }
}

/// Nobody jerks or sinks into the ground, however frames and ticks fall together.
TEST_F(MatchViewTest, MovesPeopleSmoothly)
{
    constexpr float kFrame = 1 / 60.0f, kFastest = 12, kTurn = 40; // seconds, m/s, degrees per frame
    constexpr engine::Vector3 kBallOfFoot{0, -0.08f, -0.13f};      // seen from the ankle
    Launch& launch = Start();
    const MatchView& view = MatchView::Create(engine.scene, launch);
    launch.GameStart();
    std::map<const engine::Transform*, engine::Quaternion> turned;
    std::map<const BodyView*, engine::Vector3> places;
    for (int frame = 0; frame < 20 * 60; ++frame) {
        engine.Frame(kFrame);
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
            const BodyView* player = view.Player(i);
            // The old place is copied before the map is overwritten. In the first frame it is the
            // zero vector, so somebody further than 1 m from the origin counts as placed.
            const engine::Vector3 place = player->Object().transform.Position(), last = places[player];
            places[player] = place;
            const float distance = (place - last).Length();
            // A step of more than 1 m is taken as a placement, which excuses distance and turns.
            // Otherwise the limit is 12 / 60 = 0.2 m, so a step between 0.2 m and 1 m fails.
            const bool wasPlaced = distance > 1;
            EXPECT_TRUE(wasPlaced || distance < kFastest * kFrame) << "player " << i << " in frame " << frame;
            for (const auto& [name, bone] : player->Info().Bones()) {
                const engine::Quaternion before = turned[bone];
                turned[bone] = bone->LocalRotation();
                EXPECT_TRUE(wasPlaced || AngleBetween(before, turned[bone]) < kTurn)
                    << name << " of player " << i << " in frame " << frame;
                // The feet are judged even after a placement. The ball of the foot may be up to
                // 0.1 m below the ground.
                const bool isDeep = name.ends_with("ankle") && bone->ToWorld(kBallOfFoot).y < -0.1f;
                EXPECT_FALSE(isDeep) << name << " of player " << i << " in frame " << frame;
            }
        }
    }
}

/// This holds for all views that users can choose.
TEST_F(MatchViewTest, KeepsTheBallInView)
{
    struct Seen {
        CameraViewType type;
        stage::Camera* camera = nullptr;
        int withBall = 0;
    } views[] = {{CameraViewType::classic},
                 {CameraViewType::Verticalview},
                 {CameraViewType::dynamic},
                 {CameraViewType::follow},
                 {CameraViewType::TV}};
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    launch.InitGame(NewData(), DemoContent(), {.seed = 3, .isWatched = true});
    MatchView& view = MatchView::Create(engine.scene, launch);
    const engine::SceneObject& ball = view.GetBall().Object();
    // Each view gets a camera of its own, so one match is watched by all five at the same time.
    // They take facts and ball from the MatchView, which must exist first.
    for (Seen& seen : views) {
        engine::SceneObject& object = engine.scene.Create("Camera");
        seen.camera = &object.AddComponent<stage::Camera>();
        auto& follow = object.AddComponent<CameraFollow>(
            view.Facts(), view.GetBall().Object(), BallAverage::Ins()->Object(), [](PlayerIndex) { return nullptr; });
        follow.EnterGame();
        follow.ChangeViewType(seen.type, true);
    }
    launch.GameStart();
    int frames = 0;
    for (int frame = 0; frame < 60 * 30; ++frame) {
        engine.Frame(1 / 30.0);
        // Outside open play a view may lose the ball, so these frames count neither for the views
        // nor for the total.
        if (!view.Facts().isOpenPlay) continue;
        ++frames;
        for (Seen& seen : views) {
            const engine::Vector3 place = seen.camera->WorldToView(ball.transform.Position());
            seen.withBall += place.z > 0 && place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
        }
    }
    for (const Seen& seen : views)
        EXPECT_EQ(seen.withBall, frames) << "view " << static_cast<int>(seen.type);
}

} // namespace
