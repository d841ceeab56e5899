/*
 * Plays demo matches frame by frame and checks what the match screen shows, hides and passes on.
 * The fixture starts a match with a screen on top. Tests then change the match or send events
 * through Launch::Do, or send commands, key presses and clicks as scripts and users would. A Run
 * between such a step and its check gives the screen frames in which to react, and parts of the
 * screen are looked up by name. One test turns this round and compares the simulation with and
 * without a screen.
 */
#include "hud/MatchPanelView.h"
#include "data/FormationEntry.h"
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Facade.h"
#include "hud/Radar.h"
#include "hud/RoutineWidgets.h"
#include "hud/ScoreBoard.h"
#include "hud/ScreenPackages.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Slider.h"

#include <random>

using namespace drevan;

class MatchPanelViewTest : public LaunchedMatch {
protected:
    MatchPanelViewTest()
    {
        AddScreenPackages(engine);
        SetLanguage(2);
        MatchSetting::Instance().SetAutoModeFlag(false);
        state.Run("Game = {CheckClubTitleActive = function() end}", "test");
        // Joins its arguments into the global "sent", where a test can read them: side 1, kind 2
        // and id 1 give "121".
        state.Run("Network = {CSSendEmoji = function(side, kind, id) sent = side .. kind .. id end}", "test");
    }

    // Starts a match of the given kind with a screen. The script runs after the match is prepared
    // and before InitGame, so its settings are in place when the match is built. The screen is
    // created before GameStart and therefore sees the match from its first tick.
    Launch& Start(const char* kind, const char* script = "", bool isWatched = false, int32_t side = 0)
    {
        PrepareMatch(state, kind);
        state.Run(script, "test");
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        // With a fixed seed the match takes the same course in each run, which the waiting times
        // in the tests rely on.
        launch.InitGame(NewData(), DemoContent(), {.mySide = side, .seed = 7, .isWatched = isWatched});
        screen = &MatchPanelView::Create(engine.scene, launch)->Object();
        launch.GameStart();
        return launch;
    }
    void Run(double seconds)
    {
        // Rounded rather than cut off, so that a product slightly below a whole number doesn't
        // cost a frame: 0.1 s are 3 frames, and 1 / 30.0 is exactly one.
        for (int i = static_cast<int>(std::lround(seconds * 30)); i > 0; --i)
            engine.Frame(1 / 30.0);
    }
    /// Returns the times at which a part of the screen appears and disappears. They are in ms on the given clock of the
    /// match, counted from the first appearance.
    std::vector<int64_t> Changes(Launch& launch, const char* part, size_t count, uint64_t (Match::*clock)() const)
    {
        std::vector<int64_t> changes;
        bool wasShown = false;
        // Declared after the variables that its function refers to, so it is destroyed before
        // them.
        const TestWatcher watcher(launch, [&](const Match& match) {
            const bool isShown = Find(part).IsActiveSelf();
            // Stores the new state and compares it with the former one, so a time is noted only
            // when the part changes. The first entry stays an absolute time for now and is
            // subtracted from the later ones: 9000, 11730 and 12030 are stored as 9000, 2730 and
            // 3030.
            if (std::exchange(wasShown, isShown) != isShown)
                changes.push_back(static_cast<int64_t>((match.*clock)()) - (changes.empty() ? 0 : changes[0]));
        });
        // Gives up after 50 s, so a part that never appears yields a short list instead of an
        // endless loop. The list isn't cut to the count: a further change within the last half
        // second would be in it too.
        for (int i = 0; i < 100 && changes.size() < count; ++i)
            Run(0.5);
        // The first time was needed as the origin until now. An empty list stays empty.
        if (!changes.empty()) changes[0] = 0;
        return changes;
    }
    // The part must exist, because the result is dereferenced unchecked. Where a part may be
    // missing, tests call FindBelow and compare the pointer.
    engine::SceneObject& Find(const char* part) const { return *screen->FindBelow(part); }
    const std::string& Text(const char* part) const { return Find(part).GetComponent<stage::Label>()->text; }
    void Click(const char* button) { engine.Get<stage::Pointer>().Click(Find(button)); }

    // Set by Start. A test that builds its own screen has to set it before it calls Find, Text or
    // Click.
    engine::SceneObject* screen = nullptr;
};

/// The story starts at 0:1 in minute 46. The user wins by taking the lead, and fails without a goal by minute 47.
TEST_F(MatchPanelViewTest, ShowsTheScoreOfARetriedStory)
{
    Launch& launch = Start("story", "MatchSetting.Instance:InitMatchBG {StartTime = {46, 1, 1, 0}, InitScore = {0, 1},"
                                    "BackCondition = 1, BackParameter = {47, 3, 1, 0},"
                                    "FinishCondition = 1, FinishParameter = {1, 0}}"
                                    "MatchModule.SetKind('IsShowFinishOnRolePlayEnd', false)");
    const auto score = [this] { return Text("Score1") + ":" + Text("Score2"); };
    EXPECT_EQ(score(), "0:1");
    launch.Do([](Match& match) {
        // The goal goes to the rival, so the user is still behind and the story can fail. The data
        // is changed before the event is sent, so that the screen finds the new score when it
        // reacts.
        match.data.SetGoalCount(1, 2);
        match.outbox.Send(GoalScored{.side = 1});
        match.outbox.Send(TimeoutAnswered{.side = 0, .answer = 1}); // a time-out at the next restart, which never comes
    });
    std::vector<std::string> scores;
    int framesWithNotice = 0;
    for (int i = 0; i < 400; ++i) {
        Run(1 / 30.0);
        // Notes a score only if it differs from the last one, which reduces 400 frames to the
        // order of changes. The final "0:1" is the initial score, back after the failure.
        if (scores.empty() || scores.back() != score()) scores.push_back(score());
        // Adds 1 for each frame in which the notice is visible. At 30 frames per second, two
        // seconds make 60.
        framesWithNotice += Find("n33").IsActive();
    }
    EXPECT_EQ(scores, (std::vector<std::string>{"0:1", "0:2", "0:1"}));
    EXPECT_NEAR(framesWithNotice, 60, 2) << "the notice of failure stays for two seconds";
    EXPECT_FALSE(Find("n43").IsActiveSelf());            // the mark for a requested time-out
    engine.facade->SendMessageCommand("Role_Play_Fail"); // sent by scripts that have their own rule for failure
    Run(0.1);
    EXPECT_TRUE(Find("n33").IsActive());
    Run(2.5);

    launch.Do([](Match& match) { match.data.SetGoalCount(1, 0); });
    Run(0.1);
    engine.facade->SendMessageCommand("GoalScored"); // sent by whoever changes the score
    Run(0.1);
    EXPECT_EQ(score(), "0:0");

    int left = 0;
    MatchPanelView::Instance()->onLeave = [&] { ++left; };
    launch.Do([](Match& match) {
        // With 2:0 the user takes the lead, which wins the story, so the match ends and onLeave
        // must run once.
        match.data.SetGoalCount(0, 2);
        // Names and times belong together by index. The list on the screen groups them by player
        // in the order of their first goals: Vennic has the first and third time, Takri the second
        // and fourth.
        match.data.GetTeamData(0)->GoalPlayName = {"Vennic", "Takri", "Vennic", "Takri"};
        match.data.GetTeamData(0)->GoalTime = {"47\"", "50\"", "52\"", "53\""};
        match.outbox.Send(GoalScored{.side = 0});
    });
    Run(2);
    EXPECT_EQ(score(), "2:0");
    EXPECT_EQ(Text("GoalList1"), "Vennic 47', 52', Takri 50', 53'");
    EXPECT_EQ(Text("Scorer"), "Takri");
    EXPECT_TRUE(launch.IsOver());
    EXPECT_EQ(left, 1) << "the match is left without a result page";
}

TEST_F(MatchPanelViewTest, ShowsTheBoardsInTurnBeforeAHalf)
{
    Start("friendly");
    const std::pair<const char*, const engine::SceneObject*> parts[] = {
        {"crests", Find("Logo").Children()[0].get()}, {"score", &Find("ScoreBoard_Big")}, {"referee", &Find("n13")}};
    std::vector<std::string> shown;
    for (int i = 0; i < 240; ++i) {
        Run(1 / 30.0);
        std::string now;
        // A part counts if it is active and its alpha is above 0. Names of parts seen in the same
        // frame are joined, so an overlap of the first two would put "crestsscore" into the list
        // and fail the test.
        for (const auto& [name, part] : parts)
            if (part->IsActiveSelf() && part->GetComponent<stage::Widget>()->alpha > 0) now += name;
        if (!now.empty() && (shown.empty() || shown.back() != now)) shown.push_back(now);
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"crests", "score", "referee"}));
}

/// A bar that hasn't been placed yet would flash up in the middle of the screen.
TEST_F(MatchPanelViewTest, HidesHeadBarsUntilTheyArePlaced)
{
    Launch& launch = Start("friendly");
    // Start creates a screen without a MatchView. This one gets a view, so it has to replace the
    // first.
    screen->Destroy();
    screen = &MatchPanelView::Create(engine.scene, launch, &MatchView::Create(engine.scene, launch))->Object();
    size_t shown = 0;
    // Ends with the first frame that has a visible bar, because that is the frame in which a bar
    // without a place would flash up. After 10 s without one it gives up.
    for (int i = 0; i < 300 && shown == 0; ++i) {
        Run(1 / 30.0);
        const engine::SceneObject* bars = screen->FindBelow("SkillTextRoot");
        if (!bars) continue;
        for (const auto& bar : bars->Children()) {
            if (!bar->IsActive()) continue;
            ++shown;
            EXPECT_NE(bar->transform.LocalPosition(), engine::Vector3()) << bar->name;
        }
    }
    // Without this the test would also pass if no bar had ever appeared.
    EXPECT_GT(shown, 0);
}

/// The screen must not influence the simulation, in any language and whatever its user clicks.
TEST_F(MatchPanelViewTest, DoesntAffectTheMatch)
{
    // Plays 20 s of the same cup match and returns its check value for each call of the watcher.
    // Language 0 means that no screen is created. Everything is destroyed at the end, so each call
    // starts from a new match.
    const auto play = [&](CameraViewType view, int language) {
        MatchSetting::Instance().SetCameraMoveType(static_cast<int32_t>(view));
        PrepareMatch(state, "cup");
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        launch.InitGame(NewData(), DemoContent(), {.seed = 7});
        MatchView& matchView = MatchView::Create(engine.scene, launch);
        if (language > 0) {
            SetLanguage(language);
            screen = &MatchPanelView::Create(engine.scene, launch, &matchView)->Object();
        }
        std::vector<uint64_t> values;
        const TestWatcher watcher(launch, [&](Match& match) { values.push_back(match.CheckValue()); });
        launch.GameStart();

        std::minstd_rand random(3);
        for (int i = 0; i < 100; ++i) {
            const char* keys[] = {"S", "D", "A", "W", "E", "Q", "Space", "Left", "Right", "Up", "Down"};
            // Drawn before the language is looked at, so the runs with and without a screen press
            // the same keys in the same order. A draw after the "continue" below would let them
            // drift apart.
            const char* key = keys[random() % std::size(keys)];
            engine.input.Press(key);
            Run(0.2);
            engine.input.Release(key);
            // The rest concerns the screen alone. Without one, Find would have nothing to search.
            if (language == 0) continue;
            engine.input.Press("F1");
            engine.input.Release("F1");
            engine.facade->SendMessageCommand("ShowWaitRival", i % 3);
            engine.facade->SendMessageCommand("ShowSettingTips", i % 3);
            if (Find("Chat").IsActive()) Click("Chat");
        }
        if (language > 0) screen->Destroy();
        matchView.Object().Destroy();
        launch.Object().Destroy();
        engine.Frame(0);
        return values;
    };
    using enum CameraViewType;
    for (int language = 0; const CameraViewType view : {classic, Verticalview, dynamic, follow, TV}) {
        const auto alone = play(view, 0);
        // Two short or empty lists could be equal without proving anything.
        EXPECT_GT(alone.size(), 400);
        // The language is raised first and then brought into the range 1 to 3, so the five views
        // are played in the languages 2, 3, 1, 2 and 3.
        EXPECT_EQ(play(view, ++language % 3 + 1), alone);
    }
}

TEST_F(MatchPanelViewTest, StopsTheClockInStoppageTime)
{
    State(*match).period = MatchPhase::FirstHalf;
    // 112500 ms times 24 are 2700 s, which is exactly 45:00 and not yet stoppage time. Only the
    // second value, 10 ms later, lies beyond the half.
    for (const uint64_t time : {112500, 112510}) { // in ms; the match clock runs 24 times as fast
        State(*match).shownClock = time;
        EXPECT_EQ(ShownClock(*match).text, "45:00");
        EXPECT_EQ(ShownClock(*match).isExtra, time > 112500);
    }
}

TEST_F(MatchPanelViewTest, AnnouncesEventsInTurn)
{
    Launch& launch = Start("friendly", "", true);
    Run(6);
    launch.Do([](Match& match) {
        // Both cards are sent at once, so the second has to wait for the first. The three changes
        // are the first card appearing, the first card leaving and the second card appearing.
        for (const PlayerIndex player : {3, 4})
            match.outbox.Send(PlayerEvent{PlayerEventKind::YellowCard, player, 0});
    });
    // An event is shown for 2.7 s, and the next one follows 0.3 s later. The screen changes every 30 ms.
    EXPECT_EQ(Changes(launch, "n41", 3, &Match::PlayingTime), (std::vector<int64_t>{0, 2730, 3030}));
}

TEST_F(MatchPanelViewTest, AnnouncesRecoveredStamina)
{
    Launch& launch = Start("friendly", "", true);
    Run(6);
    launch.Do([](Match& match) {
        // Sent together so that one notice must wait. Rounded up to steps of 30 ms, 1.6 s become
        // 1620 ms, and the pause of 0.2 s becomes 210 ms, which gives 1830 ms.
        for (const PlayerIndex player : {3, 4})
            match.outbox.Send(StrategyEvent{StrategyEventKind::ResumeFatigue, player, SFix::kHalf, 1});
    });
    // A notice is shown for 1.6 s, and the next one follows 0.2 s later. The screen changes every 30 ms.
    EXPECT_EQ(Changes(launch, "EventItem1", 3, &Match::SimTime), (std::vector<int64_t>{0, 1620, 1830}));
}

TEST_F(MatchPanelViewTest, NamesActivatedAbilities)
{
    Launch& launch = Start("friendly");
    Run(6);
    // Sends the same ability as a banner and as a text above a head, checks that both show the
    // same words, and returns them.
    const auto named = [&](SkillKind kind, const char* name) {
        launch.Do([=](Match& match) {
            match.outbox.Send(
                StrategyEvent{.kind = StrategyEventKind::StrategyActive, .side = 1, .ability = kind, .name = name});
            match.outbox.Send(
                FloatingText{.player = 3, .style = FloatingTextStyle::SkillText, .text = name, .ability = kind});
        });
        Run(1.2);
        const std::string& banner = Find("tacticsActivate").Find("title")->GetComponent<stage::Label>()->text;
        const engine::SceneObject& aboveHead = *Find("SkillTextRoot").FindBelow("UI_SkillText(Clone)");
        EXPECT_EQ(aboveHead.Find("Name")->GetComponent<stage::Label>()->text, banner);
        return banner;
    };
    // The name of a team strategy is shown as it was sent.
    EXPECT_EQ(named(SkillKind::TeamStrategy, "Surge"), "Surge");
    // The name of a skill is a key and is shown in the user's language.
    EXPECT_EQ(named(SkillKind::Skill, "Goal"), LTLocalization::GetText("Goal"));

    // The user plays here, so only 0 may show the technique. It comes last, because a text that is
    // still on the screen would spoil the check of the next setting.
    for (const int setting : {2, 1, 0}) { // 1 names techniques only while the computer plays, 2 never
        MatchSetting::Instance().SetTechUIShowType(setting);
        launch.Do([](Match& match) {
            match.outbox.Send(FloatingText{.player = 3, .style = FloatingTextStyle::TechText, .text = "Goal"});
        });
        Run(0.1);
        EXPECT_EQ(Find("SkillTextRoot").FindBelow("UI_TalentText(Clone)") != nullptr, setting == 0);
    }
}

/// In an online match the event may arrive some time after the loss of stamina.
TEST_F(MatchPanelViewTest, ShowsTheLossOfStamina)
{
    Launch& launch = Start("friendly", "MatchSetting.Instance:SetCursorModeEx(true)");
    Run(6);
    // Ticks would change the stamina as well. Without them it has just the values that the test
    // sets.
    launch.ProcessNum = 0; // no tick runs from now on
    MatchPlayer* player = nullptr;
    launch.Do([&](Match& match) {
        player = match.UserTeam().CurrentUserPlayer();
        PlayerData& data = player->GetPlayerData();
        data.FatigueFactorInv = data.FatigueFactorInvMax = 0.8_fix; // his stamina, and the most that he can have
        player->ChangeStamina(-0.2_fix);
    });
    Run(0.1);
    // The stamina has been lower for 0.1 s already when the event reports it.
    launch.Do([&](Match& match) { match.outbox.Send(StaminaChanged{player->GetPlayerIndex(), {}, -20}); });
    Run(0.1);
    const auto bar = [&](const char* name) {
        const engine::SceneObject& above = Find(player->GetPlayerData().LastName.c_str());
        return above.FindBelow("SliderGroup")->FindComponent<stage::Slider>(name)->value;
    };
    EXPECT_NEAR(bar("Slider"), 0.75, 0.01); // 0.6 of 0.8
    // The slow bar starts from the old value and sinks after the other one, which makes the loss
    // visible. The tolerance allows for its movement in the frames since the event.
    EXPECT_NEAR(bar("SliderSlow"), 1, 0.05);
    EXPECT_NEAR(Find("Stamina").GetComponent<stage::Widget>()->size.x, 96, 1) << "of 128";
    Run(2);
    // Raises the stamina from 0.6 to 0.7, which is 0.875 of the maximum of 0.8.
    launch.Do([&](Match&) { player->ChangeStamina(0.1_fix); });
    Run(0.1);
    launch.Do([&](Match& match) { match.outbox.Send(StaminaChanged{player->GetPlayerIndex(), {}, 10}); });
    Run(0.1);
    EXPECT_NEAR(bar("Slider"), 0.875, 0.01) << "the bar has already grown";

    launch.Do([&](Match& match) { State(match).isBallInPlay = false; });
    Run(0.1);
    // Only the event is sent this time and the stamina stays at 0.7. If the slow bar still rests
    // at 0.875 after play has resumed, the event had no effect.
    launch.Do([&](Match& match) { match.outbox.Send(StaminaChanged{player->GetPlayerIndex(), {}, -20}); });
    Run(0.1);
    launch.Do([&](Match& match) { State(match).isBallInPlay = true; });
    Run(0.1);
    EXPECT_NEAR(bar("SliderSlow"), 0.875, 0.01) << "the loss is too old to be shown";
    // The settings are a single instance shared by all tests, so the change made by the script is
    // taken back.
    MatchSetting::Instance().SetCursorModeEx(false);
}

TEST_F(MatchPanelViewTest, HidesTheBarsWithTheirCanvas)
{
    Start("friendly", "", true);
    Run(6);
    EXPECT_TRUE(Find("SkillTextRoot").IsActive());
    // The bars have to follow the canvas although nothing switches them off directly.
    Find("MatchCanvas").SetActive(false);
    Run(0.1);
    EXPECT_FALSE(Find("SkillTextRoot").IsActive());
}

TEST_F(MatchPanelViewTest, ShowsARoutineBriefly)
{
    Launch& launch = Start("friendly", "", true);
    Run(6);
    const auto finish = [&](int32_t side) {
        launch.Do([side](Match& match) {
            RoutineShown routine = {.side = side, .routine = 101, .group = 1, .power = 86, .stepCount = 2};
            routine.steps = {{{.player = 5}, {.player = 9}}};
            match.outbox.Send(routine);
        });
        Run(0.2);
    };
    // The rival's routine comes first: if the part were already visible from it, the check after
    // the second call would prove nothing.
    finish(1);
    EXPECT_FALSE(Find("n74").IsActiveSelf()); // it shows only routines of the user's team
    finish(0);
    EXPECT_TRUE(Find("n74").IsActiveSelf());
    EXPECT_EQ(Text("title2"), "+86");
    Run(2);
    EXPECT_FALSE(Find("n74").IsActiveSelf());
    // The fraction is cut off, so 12.5 s are shown as 12.
    EXPECT_EQ(RoutineWidgets::GetTacticDes(12500), 12); // ms to the seconds of a countdown
}

TEST_F(MatchPanelViewTest, LetsTheUserCoach)
{
    Launch& launch = Start("friendly");
    Run(6);
    // Lets the computer play. The buttons for orders appear only some time later, so the loop
    // below waits for them for up to 10 s.
    Click("AutoPlay");
    for (int i = 0; i < 100 && !Find("CoachBtn2").IsActive(); ++i)
        Run(0.1);
    ASSERT_TRUE(Find("CoachBtn2").IsActive());
    // Reads the orders that the team really has, not what the screen shows. The function given to
    // Do writes to a local variable, so the Run must come before the return to let it finish.
    const auto ask = [&] {
        std::pair<TeamFocus, TeamTacticFocus> asked;
        launch.Do([&](Match& match) { asked = {match.UserTeam().Focus(), match.UserTeam().TacticStyle()}; });
        Run(0.1);
        return asked;
    };

    // A user who gives no orders is reminded of them twice in seven seconds.
    launch.ProcessNum = 0; // stops the match
    const auto& hint = *Find("CoachBtn2").Find("prepare")->GetComponent<stage::Animation>();
    int hints = 0;
    for (int i = 0; i < 7 * 30; ++i) {
        const bool wasHinting = hint.IsPlaying();
        Run(1 / 30.0);
        // Counts the starts of the animation and not the frames in which it plays: only a change
        // from still to playing adds 1.
        hints += !wasHinting && hint.IsPlaying();
    }
    EXPECT_EQ(hints, 2);

    // Lets the match go on, since the orders take effect in its ticks.
    launch.ProcessNum = 3;
    engine.input.Press("CoachBtn2");
    Run(0.2);
    engine.input.Release("CoachBtn2");
    Click("n5"); // the tactic "right"
    Run(0.2);
    const auto [focus, tactic] = ask();
    // The button's order in attack or in defence
    EXPECT_TRUE(focus == TeamFocus::focusPass || focus == TeamFocus::focusTeamPressure);
    EXPECT_EQ(tactic, TeamTacticFocus::right);
    Click("n2"); // the tactic "center", by mistake
    Run(1 / 30.0);
    Click("n5");
    Run(0.5);
    std::set<TeamTacticFocus> tactics;
    // Begins half a second after the corrected click. From then on "right" must be the only
    // tactic, so the mistaken "center" may not come through late.
    const TestWatcher watcher(launch, [&](const Match& match) { tactics.insert(match.UserTeam().TacticStyle()); });
    Run(0.5);
    EXPECT_EQ(tactics, std::set{TeamTacticFocus::right});

    // There are no orders while the team's goalkeeper holds the ball.
    launch.ProcessNum = 0;
    launch.Do([](Match& match) { match.SetForcedBallOwner(match.UserTeam().Goalkeeper()); });
    Run(0.1);
    EXPECT_FALSE(Find("CoachBtn2").IsActive());
    // Null ends the forced possession, and the buttons have to come back by themselves.
    launch.Do([](Match& match) { match.SetForcedBallOwner(nullptr); });
    Run(0.1);
    EXPECT_TRUE(Find("CoachBtn2").IsActive());
    launch.ProcessNum = 3;

    // The arrows on the grass disappear after three seconds, even if the user has taken over from the computer.
    const engine::SceneObject& arrows = *screen->FindBelow("AreaArrow(Clone)")->Find("right");
    EXPECT_TRUE(arrows.IsActive());
    EXPECT_NEAR((arrows.transform.Rotation() * engine::Vector3{1, 0, 0}).x, 1, 1e-3f) << "as the user attacks";
    Click("AutoPlay");
    Run(3);
    EXPECT_FALSE(arrows.IsActive());
}

TEST_F(MatchPanelViewTest, AttackArrowPointsUpInTheFollowView)
{
    MatchSetting::Instance().SetCameraMoveType(static_cast<int32_t>(CameraViewType::follow));
    Launch& launch = Start("friendly");
    Run(10);
    const engine::Transform& arrow = Find("MatchNotices(Clone)").Find("Arrow")->transform;
    // The x axis of the arrow is rotated to see where it points: y near 1 means up, and x near 1,
    // as checked further down, means right.
    EXPECT_NEAR((arrow.LocalRotation() * engine::Vector3{1, 0, 0}).y, 1, 1e-3f);

    MatchSetting::Instance().SetCameraMoveType(static_cast<int32_t>(CameraViewType::classic));
    launch.Do([](Match& match) { match.outbox.Send(Announcement{"Game1", 2, 0, true}); }); // another kick-off
    Run(3);
    EXPECT_NEAR((arrow.LocalRotation() * engine::Vector3{1, 0, 0}).x, 1, 1e-3f) << "the user attacks to the right";
}

TEST_F(MatchPanelViewTest, DropsNoticesBehindAMenu)
{
    Start("friendly");
    const engine::SceneObject &notices = Find("MatchNotices(Clone)"), &arrow = *notices.Find("Arrow");
    // Waits for up to a minute, because the arrow depends on the course of the match.
    for (int i = 0; i < 600 && !arrow.IsActiveSelf(); ++i)
        Run(0.1);
    ASSERT_TRUE(arrow.IsActiveSelf());
    // Hides the screen as a menu would. The arrow that is visible must go, and the tip that
    // arrives meanwhile must be dropped.
    MatchPanelView::Instance()->isHidden = true;
    engine.facade->SendMessageCommand("ShowSettingTips", 1);
    Run(0.2);
    EXPECT_FALSE(arrow.IsActiveSelf());
    MatchPanelView::Instance()->isHidden = false;
    Run(1);
    // A tip at its resting height shows that it wasn't merely put off until the menu closed.
    EXPECT_EQ(notices.Find("Tip")->transform.LocalPosition().y, 288); // its height in MatchNotices.xml
}

TEST_F(MatchPanelViewTest, ListsTheKeysOfTheDeviceInUse)
{
    MatchSetting::Instance().CheckGameController = true;
    engine.input.controllers = {"Pad"};
    // Makes the pad the device in use before the screen exists, so the list must begin with
    // "Stick" although nothing has been pressed since.
    engine.input.Press("Pad a"); // pressed in the menus
    engine.input.Release("Pad a");
    Start("friendly");
    Run(6);
    EXPECT_EQ(Text("Key"), "Stick");
    // Each press switches the list to the device that the key belongs to, in both directions.
    for (const auto& [key, stick] : {std::pair("S", "← ↑ → ↓"), {"Pad a", "Stick"}}) {
        engine.input.Press(key);
        Run(0.1);
        engine.input.Release(key);
        EXPECT_TRUE(Find("Keys").IsActive());
        EXPECT_EQ(Text("Key"), stick);
    }
    const auto press = [&](const char* key) {
        engine.input.Press(key);
        Run(0.1);
        engine.input.Release(key);
        return Find("Keys").IsActiveSelf();
    };
    // The list is open at this point, so F1 closes it and the next F1 opens it again. Each result
    // below depends on the presses before it, so their order matters.
    EXPECT_FALSE(press("F1"));
    press("F1");
    EXPECT_TRUE(press("Pad a")) << "F1 opens the list for at least five seconds";
    EXPECT_FALSE(press("Tab")) << "the computer plays from now on";
    press("F1");
    EXPECT_TRUE(press("Tab")) << "the user plays again and needs the keys";
}

/// Places on the radar are in units from its top left corner.
TEST(RadarTest, ConvertsPositions)
{
    const engine::Vector3 player = Radar::RevertPos({10, 5, 0});
    EXPECT_NEAR(player.x, 127.45f, 1e-3f);
    EXPECT_NEAR(player.y, 57.275f, 1e-3f);

    FormationEntry entry, goal;
    goal.role = PlayerRole::GK;
    // As shares of the formation's half length and half width. On the radar this place is (60, 70).
    entry.position = {SFix::FromRatio(60 * 2000 - 107 * 2000, 61350 * 2), SFix::FromRatio(-5, 123), 0};
    // Attacking to the left mirrors x within a width of 225: 60 becomes 225 - 60 = 165, and the
    // goalkeeper's 15 becomes 210. The y value is the same in both directions.
    for (const bool attacksRight : {true, false}) {
        const engine::Vector3 back = Radar::MarkerPlace(entry, attacksRight);
        EXPECT_NEAR(back.x, attacksRight ? 60 : 165, 0.1f);
        EXPECT_NEAR(back.y, 70, 0.1f);
        const engine::Vector3 keeper = Radar::MarkerPlace(goal, attacksRight);
        EXPECT_EQ(keeper.x, attacksRight ? 15 : 210);
        EXPECT_EQ(keeper.y, 75);
    }
}

TEST_F(MatchPanelViewTest, ResumesShortlyAfterAPause)
{
    Launch& launch = Start("friendly");
    Run(6);
    Click("BtnPause");
    Run(1);
    const uint64_t time = launch.Clocks().simTime;
    EXPECT_FALSE(Find("ScoreBoard_Small").IsActive());
    engine.facade->SendMessageCommand("MatchContinue");
    Run(0.3);
    engine.input.Press("Escape"); // pauses again
    // The first resumption, requested 0.3 s before, would be due during these 3 s. If the match is
    // still held afterwards, the new pause has cancelled it.
    Run(3);
    engine.input.Release("Escape");
    EXPECT_TRUE(launch.IsHeld());
    engine.facade->SendMessageCommand("MatchContinue");
    Run(2); // play resumes after 2.1 s
    EXPECT_EQ(launch.Clocks().simTime, time);
    // The small score board returns before play does, while the clock still stands.
    EXPECT_TRUE(Find("ScoreBoard_Small").IsActive());
    Run(0.3);
    EXPECT_GT(launch.Clocks().simTime, time);
}

/// A spectator may pause even in matches where players need a time-out.
TEST_F(MatchPanelViewTest, SpectatorsCanPauseAtOnce)
{
    Launch& launch = Start("league", "MatchSetting.Instance:SetOnlineSync(true)", true);
    Run(6);
    launch.Do([](Match& match) { match.TeamAt(1).RequestPause(true); }); // for an injury
    Run(0.2);
    launch.Do([](Match& match) { EXPECT_FALSE(match.TryPauseAtHalfTime()); }); // nobody would end it
    Run(0.1);
    Click("BtnPause");
    Run(0.1);
    EXPECT_TRUE(launch.IsHeld());
}

/// The mask hides the players while they are moved to their places, which doesn't happen while the match is paused.
TEST_F(MatchPanelViewTest, KeepsTheMaskWhilePaused)
{
    Launch& launch = Start("friendly");
    launch.Do([](Match& match) { match.outbox.Send(RestartMask{SetPieceType::Corner}); });
    Run(0.2);
    // The held case has to come first, because the mask disappears as soon as the match goes on
    // and couldn't be checked afterwards.
    for (const bool isHeld : {true, false}) {
        launch.Hold(isHeld);
        Run(2);
        EXPECT_EQ(Find("Night").IsActive(), isHeld); // the dark area of the mask
    }
}

/// The loading screen still covers the match.
TEST_F(MatchPanelViewTest, DoesntPauseBeforeTheMatchBegins)
{
    // Start can't be used here, as it calls GameStart itself and the focus must change before
    // that.
    PrepareMatch(state, "friendly");
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    launch.InitGame(NewData(), DemoContent(), {.seed = 7});
    MatchPanelView::Create(engine.scene, launch);
    // The window loses the focus and gets it back. Neither may be remembered as a wish to pause
    // once the match starts.
    for (const bool hasFocus : {false, true}) {
        engine.input.hasFocus = hasFocus;
        Run(0.1);
    }
    launch.GameStart();
    Run(0.2);
    EXPECT_FALSE(launch.IsHeld());
}

/// The match pauses as soon as it can: until a rival has left, that isn't possible.
TEST_F(MatchPanelViewTest, PausesWhenTheWindowLosesFocus)
{
    const Launch& launch = Start("league");
    Run(0.1);
    engine.input.hasFocus = false;
    // The focus is lost just once, before the loop. The match must therefore remember it while a
    // pause isn't possible and catch up in the second round.
    for (const bool mayPause : {false, true}) {
        MatchSetting::Instance().QuickPause = mayPause; // has the same effect as a rival who leaves
        Run(0.1);
        EXPECT_EQ(launch.IsHeld(), mayPause);
    }
}

TEST_F(MatchPanelViewTest, ShowsATimeOutUntilTheScriptsEndIt)
{
    Start("league").Do([](Match& match) { State(match).isPaused = true; }); // as during a replay
    engine.facade->SendMessageCommand("MatchPause", 2);                     // 2 is a time-out
    Run(1);
    EXPECT_TRUE(Find("PauseTips(Clone)").IsActive());
    EXPECT_EQ(Find("PauseTips(Clone)").FindBelow("n4")->GetComponent<stage::Label>()->text,
              "called by Velmont Athletic");
    engine.facade->SendMessageCommand("MatchContinue");
    Run(0.1);
    EXPECT_FALSE(Find("PauseTips(Clone)").IsActive());

    engine.facade->SendMessageCommand("ShowWaitRival", 2); // this window closes by itself after two seconds
    // Looks after 1.2 s and after 2.4 s, once on each side of the two seconds.
    for (const bool isOpen : {true, false}) {
        Run(1.2);
        EXPECT_EQ(Find("text1").IsActive(), isOpen);
    }
}

/// A message box can stop the match as well, for example to ask whether to continue without the server.
TEST_F(MatchPanelViewTest, StaysPausedAfterATimeOutIfAMessageBoxIsOpen)
{
    Launch& launch = Start("league");
    launch.showsPauses = true;
    launch.Do([](Match& match) {
        State(match).isPaused = true;
        match.outbox.Send(TimeoutBegun{});
    });
    Run(0.2);
    // Plays the part of the message box. The end of the time-out must not release this hold.
    launch.Hold(true);
    Click("GoOn");
    // Checked without a Run in between, so the click itself has to change the text.
    EXPECT_EQ(Find("PauseTips(Clone)").FindBelow("n4")->GetComponent<stage::Label>()->text,
              "Waiting for Velmont Athletic");
    Run(0.2);
    EXPECT_FALSE(Find("PauseTips(Clone)").IsActive());
    EXPECT_TRUE(launch.IsHeld());
}

TEST_F(MatchPanelViewTest, TellsScriptsWhenTheUserEndsAnOnlineMatch)
{
    Launch& launch = Start("friendly", "MatchModule.SetKind('IsOnline', true)");
    // Adds a function to the table that the fixture created. It keeps the last event in a global
    // for the check at the end.
    state.Run("function Network.MatchEventNotify(event) reported = event end", "test");
    Run(6);
    engine.facade->SendMessageCommand("ShowMatchEndBtn", 2); // 2 enables the button
    Run(0.1);
    Click("n29");
    Run(0.2);
    EXPECT_TRUE(launch.IsOver());
    EXPECT_TRUE(state.Run("assert(reported == 6)", "test")); // ScriptEvent::kMatchOver
}

TEST_F(MatchPanelViewTest, ShowsChatMessagesOfBothUsers)
{
    Start("cup", "", false, 1);
    // The user has side 1 here, yet the own messages are on the left and those of side 0 on the
    // right.
    const engine::SceneObject &own = Find("emoticon_Left"), &rival = Find("emoticon_Right");
    Click("Chat");
    Run(0.2);
    engine.Get<stage::Graphics>().TakePicture(640, 360); // lists only fill what is visible
    Run(0.1);
    Click("ChatEmoji(Clone)");
    EXPECT_TRUE(own.IsActive());
    EXPECT_TRUE(state.Run("assert(sent == '121')", "test")); // from side 1, type 2 (an emoji; 1 is a phrase), number 1

    // Messages carry a table of the script, so the item is created by a script function and passed
    // on as the scripts would do it.
    const auto receive = [this](const char* item) {
        state.Run(fmt::format("function Item() return {} end", item), "test");
        engine.facade->SendMessageCommand("MatchEmoji", *state.Call<script::Table>("Item"));
        Run(0.1);
    };
    // With the five wrong messages of 0.1 s each this makes 2.4 s, so the own emoji is still
    // visible when the valid message arrives and has its time extended.
    Run(1.9);
    // From the user's own side, of an unknown type, with an unknown number, from an unknown side, and empty
    for (const char* wrong : {"{sideID = 1, type = 1, emoji = '1'}", "{sideID = 0, type = 3, emoji = '1'}",
                              "{sideID = 0, type = 2, emoji = '9'}", "{sideID = 2, type = 1, emoji = '1'}", "{}"})
    {
        receive(wrong);
        EXPECT_FALSE(rival.IsActive()) << wrong;
    }
    Click("Chat");
    // The key must close the chat that has just been opened.
    engine.input.Press("Escape");
    Run(0.1);
    engine.input.Release("Escape");
    EXPECT_FALSE(MatchPanelView::Instance()->isChatOpen);
    receive("{sideID = 0, type = 1, emoji = '2'}");
    EXPECT_TRUE(rival.IsActive());
    EXPECT_EQ(rival.Find("title")->GetComponent<stage::Label>()->text, "Well played!");
    // The valid message is now 2.8 s old and the own one more than 5 s, so the latter is still
    // there only because of the extension. Another 0.3 s take both past the limit.
    Run(2.7); // both messages stay until 3 s after the last one
    EXPECT_TRUE(own.IsActive() && rival.IsActive());
    Run(0.3);
    EXPECT_FALSE(own.IsActive() || rival.IsActive());
}

TEST_F(MatchPanelViewTest, CountsCompletedTasks)
{
    Launch& launch = Start("story", "MatchSetting.Instance:InitMatchBG {StartTime = {46, 1, 1, 0}, Task_1 = 1,"
                                    "Task_2 = 2, GoldTaskIcon = 2}");
    Run(0.2);
    // GoldTaskIcon = 2 in the script selects page 1.
    EXPECT_EQ(Find("n25").GetComponent<stage::Pages>()->Selected(), 1);
    EXPECT_EQ(Text("n31"), "x1") << "at 0:0 the clean sheet counts, the win doesn't";
    // At 1:0 the win is added and the clean sheet still counts, which makes two. No event is sent,
    // so the screen has to notice the new score by itself.
    launch.Do([](Match& match) { match.data.SetGoalCount(0, 1); });
    Run(0.2);
    EXPECT_EQ(Text("n31"), "x2");
}
