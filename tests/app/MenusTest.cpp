/*
 * Plays the game's menus as a user would, with touches, keys, controller buttons and script calls,
 * and checks which panels are shown, what their labels say and how a match behind them reacts. A
 * test calls Start, brings up a panel or a match, lets frames pass with Run or RunUntil, and then
 * looks at the scene, the settings and Launch::Instance(). Work on a running match goes through
 * Launch::Instance()->Do, and its effects on the screen are read after further frames. Later tests
 * go beyond single steps: one repeats all menus to find leaks, and the last one compares pictures
 * of them with stored ones.
 */
#include "app/MenuFixture.h"
#include "app/OtherThreads.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "data/MatchData.h"
#include "driver/NetworkManager.h"
#include "hud/MatchPanelView.h"
#include "presentation/MatchAudioMgr.h"
#include "relay/MatchServer.h"
#include "script/Machine.h"
#include "script/State.h"
#include "services/AtlasManager.h"
#include "services/ResourceManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Button.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/screen/Selector.h"
#include "stage/screen/TextField.h"
#include "stage/sound/AudioSource.h"
#include "ui/panels/CmWaitView.h"

#include <sys/socket.h>
#include <unistd.h>

using namespace drevan;
using engine::Picture;
using MenusTest = MenuFixture;

namespace {

/// The entries of the main menu whose menus have a button "Back", and the names of those menus.
constexpr std::pair<const char*, const char*> kMenus[] = {{"Entries/Squad", "Squad"},
                                                          {"Entries/Settings", "Settings"},
                                                          {"More/Map", "Map"},
                                                          {"More/Cards", "Cards"},
                                                          {"More/Films", "Films"}};

} // namespace

// Takes each menu of kMenus there and back with double touches, then plays every kind of match
// that the panel "Match" offers, from the choice to the finish screen and back to the main menu.
TEST_F(MenusTest, CanBeUsedByTouch)
{
    Start();
    for (const auto& [entry, menu] : kMenus) {
        Touch("Main", entry, 2);
        EXPECT_TRUE(IsShown(menu) && !IsShown("Main"));
        Touch(menu, "Header/Back", 2);
        EXPECT_TRUE(IsShown("Main")) << menu;
    }
    Touch("Main", "Entries/Notice", 2);
    EXPECT_TRUE(engine->scene.Find("NoticePanel"));
    Press("Escape");
    EXPECT_FALSE(engine->scene.Find("NoticePanel"));
    // The number of kinds is known only while "Match" is open, so kinds starts at 1 to let the
    // first round in and is then replaced by the size of the list. With four entries, kind runs
    // from 0 to 3. The list is looked up anew in each round because the panel has been left in
    // between.
    for (size_t kind = 0, kinds = 1; kind < kinds; ++kind) {
        Touch("Main", "Next/Choose");
        const auto& entries = Find("Match", "Computer/Kinds/content")->Children();
        kinds = entries.size();
        const std::string name = entries[kind]->name;
        SCOPED_TRACE(name);
        Touch("Match", "Computer/Kinds/content/" + name);
        Touch("Match", "Computer/Play", 2);
        // Only the first kind is played twice. For kind 0 the first pass ends the match and
        // touches "Again", and the second pass ends that match and breaks; for later kinds the
        // first pass already breaks. Either way the finish screen is open afterwards, which "GoOn"
        // needs.
        for (const bool again : {true, false}) {
            EndMatch();
            EXPECT_EQ(Launch::Instance()->Options().difficulty, 70); // the menu's default
            if (!again || kind > 0) break;
            Touch("Finish", "Again", 2);
        }
        Touch("Finish", "GoOn");
        ASSERT_TRUE(WaitForMain());
        EXPECT_FALSE(Launch::Instance());
    }
}

// Runs the same tour once with the keyboard and once with the controller, using nothing but the
// four actions in Device. Each device gets a fresh Start, so the second one doesn't depend on
// where the first one left the selection.
TEST_F(MenusTest, CanBeUsedWithKeysOrAController)
{
    struct Device {
        const char *down, *right, *confirm, *back;
    };
    for (const Device& device :
         {Device{"Down", "Right", "Return", "Escape"}, Device{"Pad dpdown", "Pad dpright", "Pad a", "Pad b"}})
    {
        SCOPED_TRACE(device.confirm);
        Start();
        // Gives the setting a known value, because the step to the right further down is expected
        // to turn 0 into 1.
        MatchSetting::Instance().SetTechUIShowType(0);
        Press(device.right);
        EXPECT_EQ(engine->Get<stage::Pointer>().Selected(), Find("Main", "Next/Choose"));
        // Moves the selection down until it is on the entry, then confirms. The limit of 20
        // presses keeps the test from hanging if the entry can't be reached; the confirmation then
        // hits something else and the caller's check fails.
        const auto open = [&](const char* entry) {
            for (int i = 0; i < 20 && engine->Get<stage::Pointer>().Selected() != Find("Main", entry); ++i)
                Press(device.down);
            Press(device.confirm);
        };
        for (const auto& [entry, menu] : kMenus) {
            open(entry);
            EXPECT_TRUE(IsShown(menu)) << menu;
            Press(device.back);
        }
        for (const char* entry : {"Entries/Notice", "Entries/Leave"}) { // these open windows in front of the menu
            open(entry);
            // The notice is looked up as an object of the scene and "Leave" as a panel, so one
            // condition serves both entries. The main menu has to stay visible behind either of
            // them.
            const auto isOpen = [&] { return engine->scene.Find("NoticePanel") || IsShown("Leave"); };
            EXPECT_TRUE(isOpen() && IsShown("Main")) << entry;
            Press(device.back);
            EXPECT_FALSE(isOpen()) << entry;
        }
        open("Entries/Settings");
        ASSERT_TRUE(IsShown("Settings"));
        // The check compares with the value found here, so it holds whether the radar was on or
        // off before. It also shows that the first control is selected as soon as the settings
        // open, as no direction is pressed before confirming.
        const bool hasRadar = MatchSetting::Instance().RadarMode;
        Press(device.confirm);
        EXPECT_NE(MatchSetting::Instance().RadarMode, hasRadar);
        // From the radar, three steps down lead to the row of TechUIShowType, and one to the right
        // changes its value. A new row between the two would need another step here.
        for (const char* key : {device.down, device.down, device.down, device.right})
            Press(key);
        EXPECT_EQ(MatchSetting::Instance().TechUIShowType, 1);
        Press(device.back);
        ASSERT_TRUE(IsShown("Main"));
        Press(device.right); // to the next match
        Press(device.confirm);
        ASSERT_TRUE(IsShown("Match"));
        // Confirms the selected kind and then moves right to the next one, so the order of the
        // children has to be the order in which the selection moves.
        for (const auto& kind : Find("Match", "Computer/Kinds/content")->Children()) {
            Press(device.confirm);
            EXPECT_TRUE(kind->GetComponent<stage::Button>()->isOn) << kind->name;
            Press(device.right);
        }
        for (const char* key : {device.down, device.down, device.confirm}) // past the side and the difficulty to "Play"
            Press(key);
        EndMatch();
        // The finish screen has to ignore this press although "Pad b" is also the controller's way
        // back. A second later, the back action of the device in use does lead to the main menu.
        Press("Pad b"); // meant for a shot
        EXPECT_TRUE(IsShown("Finish"));
        Run(1);
        Press(device.back);
        ASSERT_TRUE(WaitForMain());
    }
}

// Tries to join with four addresses that each fail in their own way, and checks that the message
// fits, that it can be closed, and that the failures leave nothing behind that disturbs a later
// match against the computer.
TEST_F(MenusTest, ExplainsWhyJoiningFailed)
{
    const MatchServer server; // where somebody already plays the second side
    const int rival = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in serverAddress{};
    serverAddress.sin_family = AF_INET;
    // The port is asked from the server instead of being fixed here, and the last address of the
    // loop uses the same one. Socket addresses hold it in network byte order, hence htons.
    serverAddress.sin_port = htons(static_cast<uint16_t>(server.Port()));
    connect(rival, reinterpret_cast<sockaddr*>(&serverAddress), sizeof serverAddress);
    const uint8_t hello[] = {0, 3, Protocal::AuthToGame, 0, 1};
    send(rival, hello, sizeof hello, 0);

    Start("en", "show/Match");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Match"); }));
    // The controls for joining are on the second page, which has index 1. The selector then moves
    // one step on, to the side that the rival has already taken; otherwise the last address
    // wouldn't lead to the answer "That side".
    Find("Match", "")->GetComponent<stage::Pages>()->Select(1);
    Find("Match", "Online/Choices/Match_Side/Value")->GetComponent<stage::Selector>()->Turn(1);
    // The cases are an address without a port, a port where no answer comes, a host name that
    // can't be resolved because the domain "invalid" is reserved, and the real server with its
    // taken side. The first pair spells out its type so that the compiler can deduce the type of
    // the braces after it. The answers are only the beginnings of the messages.
    for (const auto& [address, answer] : {std::pair<std::string, const char*>("here", "Enter host"),
                                          {"127.0.0.1:1", "There is no answer"},
                                          {"no.host.invalid:1", "There is no answer"},
                                          {fmt::format("127.0.0.1:{}", server.Port()), "That side"}})
    {
        SCOPED_TRACE(address);
        Find("Match", "Online/Address")->GetComponent<stage::TextField>()->text = address;
        Touch("Match", "Online/Join");
        // Each attempt is answered by another thread, so the condition waits for those threads
        // every time it is evaluated. The label may not exist yet in early frames, which is why
        // said is tested before its text is read.
        EXPECT_TRUE(RunUntil([&] {
            AwaitOtherThreads(); // the server is one of them
            const auto* said = engine->scene.Find("CmWaitPanel/Main/windows/n6");
            return CmWaitView::Instance()->Shown() == CmWaitView::Mode::Tips && said &&
                   said->GetComponent<stage::Label>()->text.starts_with(answer);
        }));
        Press("Return");
        Run(0.5);
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
        EXPECT_TRUE(IsShown("Match"));
        NetworkManager::AddEvent(Protocal::Exception, {}); // as at the end of a match without a connection
        Run(0.5);
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing) << "no match needs that server now";
    }
    close(rival);
    script::State& scripts = *root->LuaManager()->GetState();
    // The selector was turned to the second side above, but none of the attempts succeeded, so the
    // scripts must still name side 0 as the user's.
    EXPECT_EQ(scripts.Call<int>("Game.GetUserSide"), 0) << "against the computer";
    Touch("Match", "Online/Address");
    Press("Escape"); // ends the typing
    EXPECT_TRUE(IsShown("Match"));
    Press("Escape");
    EXPECT_TRUE(IsShown("Main"));

    // Messages between two other users don't concern this match. 1003 says that one of them has given up.
    scripts.Run("Game.PlayNext()", "test");
    // Launch::Instance() can exist while the loading screen is still in front, so a match counts
    // as ready only when both conditions hold. Several tests below wait in the same way.
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    // Hands the message straight to the function that receives messages from the network, with
    // three zeros as its content, so no connection is needed. If the match took it for its own, it
    // would be over in the check below.
    scripts.Run("local message = Quorvel.ByteBuffer.New() for i = 0, 2 do message:WriteInt(0) end "
                "Network.OnSocket(1003, message)",
                "test");
    Run(0.1);
    EXPECT_FALSE(Launch::Instance()->IsOver());
}

// Follows an online match from the pause menu through the loss of the rival to giving up. As long
// as there is a rival the menu is just shown in front; once the rival is gone it has to hold the
// match.
TEST_F(MenusTest, OneKeyOpensAndClosesTheMenuInAnOnlineMatch)
{
    Start();
    const auto nameOf = [&](const char* label) { return Find("Main", label)->GetComponent<stage::Label>()->text; };
    const std::string ownTeam = nameOf("Next/Name0");
    root->LuaManager()->GetState()->Run("Game.Play {isOnline = true, side = 1}", "test");
    ASSERT_TRUE(RunUntil([] { return MatchPanelView::Instance(); }));
    root->LevelManager()->BeginMatch(); // on behalf of the server
    ASSERT_TRUE(Launch::Instance()->HasRival());
    // Four presses in all: each key opens the menu with its first press and closes it with its
    // second.
    for (const char* key : {"Escape", "Pad start"})
        for (const bool isOpen : {true, false}) {
            Press(key);
            EXPECT_EQ(IsShown("Pause"), isOpen) << key;
        }
    Launch::Instance()->Do([&](Match&) { // the menu reads the match, which it may only do here
        Util::CallMethod("Game", "OpenPanel", {"Pause"});
        EXPECT_EQ(Find("Pause", "Window/Score")->GetComponent<stage::Label>()->text, "0 – 0");
    });
    Run(0.1);
    EXPECT_TRUE(IsShown("Pause"));

    Util::CallMethod("Game", "ClosePanel", {"Pause"});
    // Opens the menu again before the rival leaves, so that the change happens behind an open
    // menu. The match must then be held without the user pressing anything else.
    Press("Escape");
    Launch::Instance()->EndLockstep(); // the rival leaves
    Run(0.1);
    EXPECT_TRUE(Launch::Instance()->IsHeld()) << "now the menu can hold the match";
    const engine::SceneObject& tip = *MatchPanelView::Instance()->Object().FindBelow("Tip");
    EXPECT_TRUE(tip.FindComponent<stage::Label>("Text")->text.starts_with("Your opponent has left"));
    engine->facade->SendMessageCommand("ReConnectMessage");
    Run(0.1);
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing) << "the rival's server isn't needed any more";
    engine::SceneObject& giveUp = *MatchPanelView::Instance()->Object().FindBelow("n30");
    // The button is made active by hand because no goals have been set in this match. The test
    // EscapeClosesTheQuestionAboutGivingUp puts the rival three goals ahead instead before it
    // clicks the same button.
    giveUp.SetActive(true);
    giveUp.GetComponent<stage::Button>()->Click();
    // This button of the window confirms the question. Until it is clicked, the match isn't given
    // up.
    engine->scene.Find("CmWaitPanel/Main/n7/btn_2")->GetComponent<stage::Button>()->Click();
    Run(0.1);
    EXPECT_TRUE(Launch::Instance()->IsOver());
    root->LevelManager()->ToMenu();
    ASSERT_TRUE(WaitForMain());
    EXPECT_EQ(nameOf("Next/Name1"), ownTeam) << "the next rival is the computer";
}

// Covers the kind of match in which the menu doesn't stop play. The same panel is seen in three
// states: with a time-out on offer, with none left while play continues, and during a pause at
// half-time.
TEST_F(MenusTest, MatchesWithTimeOutsHaveAMenu)
{
    Start();
    root->LuaManager()->GetState()->Run("Game.Play {kind = 'league'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    Press("Escape");
    Press("Pad a"); // meant for a pass
    ASSERT_TRUE(IsShown("Pause"));
    // The clock is read while the menu is open and has to be larger half a second later, as
    // opening the menu alone doesn't hold a league match.
    const uint64_t time = Launch::Instance()->Clocks().simTime;
    Run(0.5);
    EXPECT_GT(Launch::Instance()->Clocks().simTime, time);
    Touch("Pause", "Window/TimeOut");
    EXPECT_FALSE(IsShown("Pause"));
    Launch::Instance()->Do([](Match& match) {
        TeamData& team = match.UserTeam().GetTeamData();
        // Shows that the touch on "TimeOut" has reached the match: the menu closes and the team's
        // request is pending.
        EXPECT_NE(team.PauseApplyEffectTimems, 0u);
        for (int taken = 0; taken < 3; ++taken) { // requests a time-out and uses it up
            team.SetPauseApplyCount(1);
            team.GetPauseApplyCount();
        }
        // Answers the request for the other side as well, so that no time-out starts. The menu
        // opened next must then lack its button "TimeOut".
        match.outbox.Send(TimeoutAnswered{.side = 1, .answer = 0}); // the rival has none left, either
    });
    Run(0.1);
    EXPECT_FALSE(IsShown("Pause"));
    engine->Get<stage::Pointer>().Click(*MatchPanelView::Instance()->Object().FindBelow("BtnPause"));
    Run(0.2);
    EXPECT_TRUE(IsShown("Pause"));
    EXPECT_FALSE(Find("Pause", "Window/TimeOut"));

    const auto text = [&](const char* label) { return Find("Pause", label)->GetComponent<stage::Label>()->text; };
    EXPECT_EQ(text("Window/Title"), "Play continues");
    // The key stays down while the menu is open. The menu may use it, but the match must see no
    // direction from it, which is checked inside Do further down.
    engine->input.Press("Right");
    // Changes the score behind the open menu. The label has to follow to "0 – 2" without the panel
    // being opened again.
    Launch::Instance()->Do([](Match& match) { match.data.SetGoalCount(1, 2); });
    ASSERT_TRUE(RunUntil([] { return Launch::Instance()->Clocks().simTime > 4000; })) << "the user can kick off";
    EXPECT_EQ(text("Window/Score"), "0 – 2");
    Launch::Instance()->Do([](Match& match) {
        EXPECT_EQ(match.LocalInput().direction, IntVector3()) << "the key is for the menu";
        // Gives the team a request again after the loop above has used them up, so that
        // TryPauseAtHalfTime can succeed. The open menu then changes its title from "Play
        // continues" to "Paused".
        match.UserTeam().GetTeamData().SetPauseApplyCount(1);
        EXPECT_TRUE(match.TryPauseAtHalfTime());
    });
    Run(0.1);
    EXPECT_EQ(text("Window/Title"), "Paused");
    for (const bool isDown : {true, false}) { // each of these frames has a hand-over
        // Press and release are set directly on the input and get one frame each, so that both
        // changes fall into frames in which the match and the screen exchange data. A key that got
        // lost or was counted twice there would leave the menu open.
        isDown ? engine->input.Press("Escape") : engine->input.Release("Escape");
        engine->Frame(1 / 30.0);
    }
    Run(0.4);
    EXPECT_FALSE(IsShown("Pause")) << "Escape ends the time-out";
    Press("Escape");
    ASSERT_TRUE(IsShown("Pause"));

    Touch("Pause", "Window/Settings");
    ASSERT_TRUE(IsShown("Settings"));
    EXPECT_FALSE(Find("Settings", "Picture/Rows/Settings_FrameRate")) << "a match keeps its frame rate";
    Press("Escape");

    // Escape closes only the question in front and returns to the pause menu. The second time the
    // question is confirmed, which leaves the match.
    Touch("Pause", "Window/Leave");
    EXPECT_TRUE(IsShown("Leave"));
    Press("Escape");
    EXPECT_TRUE(IsShown("Pause") && !IsShown("Leave"));
    Touch("Pause", "Window/Leave");
    Touch("Leave", "Window/Leave");
    EXPECT_TRUE(WaitForMain());
}

// Asks the question about giving up twice: Escape must close it without ending the match or
// opening the pause menu, and confirming it must end the match.
TEST_F(MenusTest, EscapeClosesTheQuestionAboutGivingUp)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    scripts.Run("Game.Play {kind = 'cup'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    // Sides are 0 and 1, so subtracting gives the other one: a user on side 1 has rival 0.
    const int32_t rival = 1 - Launch::Instance()->Options().mySide;
    Launch::Instance()->Do([rival](Match& match) {
        // The goal count alone changes only the data of the match. The message in the outbox also
        // tells the screen about the goal, after which the button for giving up can be clicked.
        match.data.SetGoalCount(rival, 3);
        match.outbox.Send(GoalScored{.side = rival});
    });
    Run(0.2);
    const auto ask = [&] {
        engine->Get<stage::Pointer>().Click(*MatchPanelView::Instance()->Object().FindBelow("n30")); // gives up
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Confirm);
    };
    ask();
    Press("Escape");
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
    EXPECT_FALSE(IsShown("Pause") || Launch::Instance()->IsOver());

    scripts.Run("Game.match.isOnline = true", "test"); // as if the rival had been lost before the match began
    ask();
    engine->Get<stage::Pointer>().Click(*engine->scene.Find("CmWaitPanel/Main/n7/btn_2"));
    Run(0.2);
    EXPECT_TRUE(Launch::Instance()->IsOver());
    // Puts the flag back, since it was only pretended and the match was started as an offline one.
    scripts.Run("Game.match.isOnline = false", "test");
}

/// A paused match resumes without its server, but not before its menu has closed.
TEST_F(MenusTest, APausedMatchWaitsForItsMenu)
{
    Start();
    root->LuaManager()->GetState()->Run("Game.Play {kind = 'friendly'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    Press("Escape");
    ASSERT_TRUE(IsShown("Pause"));
    // The setting is changed while the match is already paused, so the message below meets a match
    // that counts as online although it was started without a server.
    MatchSetting::Instance().IsOnline = true; // as if the rival had left before
    engine->facade->SendMessageCommand("ReConnectMessage");
    Run(0.1);
    // This press must not get through to the menu: afterwards the window is gone, but the menu is
    // still open and the match still held. Only "Pad start" closes the menu.
    Press("Escape");
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
    EXPECT_TRUE(IsShown("Pause") && Launch::Instance()->IsHeld());
    Press("Pad start");
    EXPECT_FALSE(IsShown("Pause"));
}

TEST_F(MenusTest, ScriptsCanCloseTheMatchScreen)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    scripts.Run("Game.Play {kind = 'friendly'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    EXPECT_TRUE(MatchPanelView::Instance());
    scripts.Run("LuaHelper.GetPanelManager():CloseNativePanel(4)", "test"); // UiPanelKind::Match
    Run(0.1);
    EXPECT_FALSE(MatchPanelView::Instance());
    // The match has lost its panel but not its simulation, so the clock must still advance.
    const uint64_t time = Launch::Instance()->Clocks().simTime;
    Run(0.5);
    EXPECT_GT(Launch::Instance()->Clocks().simTime, time);
}

TEST_F(MenusTest, AMatchAppearsOnlyWhenEverythingIsReady)
{
    Start();
    ASSERT_TRUE(WaitForMain());
    root->LuaManager()->GetState()->Run("Game.PlayNext()", "test");
    // Keeps the last percentage seen, because the label is gone with its panel when the wait ends.
    // The text is sampled between frames and may miss the final step, so "99 %" is accepted as
    // well as "100 %".
    std::string loaded;
    ASSERT_TRUE(RunUntil([&] {
        const engine::SceneObject* panel = engine->scene.Find("Loading");
        if (panel) loaded = panel->FindBelow("Percent")->GetComponent<stage::Label>()->text;
        return Launch::Instance() && !panel;
    }));
    EXPECT_TRUE(loaded == "99 %" || loaded == "100 %") << loaded;
    // The simulation has already begun when the loading screen disappears, so the user never sees
    // a match that stands still at time 0.
    EXPECT_GT(Launch::Instance()->Clocks().simTime, 0);
    const TeamData& own = *root->MatchDataManager()->GetTeamData(0);
    EXPECT_EQ(own.ShirtID, own.ShirtIDPool[0]) << "the user's team wears its first kit";
}

// Two settings are involved: SetMusic also governs the volume of the screens' sounds, while
// SetBgMusic is switched off on its own and must leave the sounds of the match alone.
TEST_F(MenusTest, MusicAndSoundsAreIndependent)
{
    Start();
    MatchSetting::Instance().SetMusic(false);
    EXPECT_EQ(engine->Get<stage::ScreenSounds>().volume, 0);
    MatchSetting::Instance().SetMusic(true);
    MatchSetting::Instance().SetBgMusic(false);
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_TRUE(MatchAudioMgr::Instance());
    // Switches the music on as the settings panel would, but during a match. The three seconds
    // after it leave time for a start that comes late.
    root->LuaManager()->GetState()->Run("require('view/Settings').SwitchMusic(true)", "test");
    Run(3);
    EXPECT_FALSE(root->SoundManager()->Object().GetComponent<stage::AudioSource>()->IsPlaying()); // the menus' music
}

TEST_F(MenusTest, SettingsShowTheLanguageInUse)
{
    Start("fr", "show/Settings"); // a language without texts of its own
    ASSERT_TRUE(RunUntil([&] { return IsShown("Settings"); }));
    const auto* language = Find("Settings", "Game/Rows/Settings_Language/Value/text")->GetComponent<stage::Label>();
    EXPECT_EQ(language->text, "English");
}

TEST_F(MenusTest, NewUsersStartWithTheTutorial)
{
    Start("en", "menu", true);
    // Gives the team of the records another name than the user's.
    root->LuaManager()->GetState()->Run("local squads = require 'logic/Squads' local make = squads.Tutorial "
                                        "function squads.Tutorial() local team = make() team.Name = '' return team end",
                                        "test");
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_EQ(MatchSetting::Instance().RecorderProcess, "FirstMatch");
    EXPECT_EQ(root->MatchDataManager()->GetUserTeamName(), "Aldermoor Rovers");
    EndMatch();
    // Read before ToMenu, because the tutorial has to count as done from the end of its match and
    // not only after the return to the menu.
    EXPECT_EQ(engine->settings.GetInt("FirstMatch"), 1) << "the user may close the program now";
    root->LevelManager()->ToMenu();
    ASSERT_TRUE(WaitForMain());
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_EQ(MatchSetting::Instance().RecorderProcess, "");
}

/// The second click mustn't reach the menu that the first one has opened.
TEST_F(MenusTest, DoubleClicksDontReachTheNextMenu)
{
    Start();
    // Remembers a setting that a stray second click in the settings panel could change.
    const bool showsNames = MatchSetting::Instance().IsCursorMode();
    Touch("Main", "Entries/Settings", 2);
    ASSERT_TRUE(IsShown("Settings"));
    EXPECT_EQ(MatchSetting::Instance().IsCursorMode(), showsNames);
    Press("Escape");
    Touch("Main", "Entries/Squad", 2);
    Touch("Squad", "Pitch/Men/Man11"); // would swap this player with one who was already selected
    EXPECT_EQ(Find("Squad", "Pitch/Men/Man11/Shirt/Number")->GetComponent<stage::Label>()->text, "7");
}

TEST_F(MenusTest, TheUserCanChangeTheLineUp)
{
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    const auto numberOf = [&](const std::string& man) {
        return Find("Squad", "Pitch/Men/" + man + "/Shirt/Number")->GetComponent<stage::Label>()->text;
    };
    EXPECT_EQ(numberOf("Man2"), "3");
    // This is a reference to the label's own text, so it follows every change on the screen,
    // whereas before is a copy taken when Man2 is selected. Comparing the two shows whether the
    // swap has altered the figure.
    const std::string& shot = Find("Squad", "LineUp/Player/Chart/Figure2")->GetComponent<stage::Label>()->text;
    Touch("Squad", "Pitch/Men/Man2");
    const std::string before = shot;
    Touch("Squad", "Pitch/Men/Man11");
    EXPECT_EQ(shot, before); // a full back shoots no better as a forward
    // Both places are checked, so a swap that only copied one number would be noticed: Man2 goes
    // from 3 to 7 and Man11 from 7 to 3.
    EXPECT_EQ(numberOf("Man2") + " " + numberOf("Man11"), "7 3");
    // A new start has to load the swapped line-up, which shows that it was saved without a further
    // step by the user.
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    EXPECT_EQ(numberOf("Man2"), "7");
    engine::WriteFile(game.folder.path / "teamdata/squad.txt", "4-3-3\n\n\n\n\n\nnan"); // the first player is no number
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    EXPECT_EQ(numberOf("Man2"), "3") << "the default line-up";
}

// Opens and closes every listed menu 100 times and compares what is left with the state after the
// fifth round. Whatever is created once and then kept is there by that time, so only steady growth
// makes the test fail.
TEST_F(MenusTest, ClosedMenusLeakNothing)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    const auto run = [&](const std::string& script) { EXPECT_TRUE(scripts.Run(script, "test")) << script; };
    const auto count = [&] {
        scripts.CollectGarbage();
        lua_State* lua = scripts.GetMachine().main;
        size_t references = 0;
        // Counts the entries of Lua's registry, where references from C++ are held. The nil is the
        // key that starts the walk; each lua_next replaces the key with the next key and its
        // value, and the pop removes only the value. Garbage is collected first so that dead
        // objects don't count.
        for (lua_pushnil(lua); lua_next(lua, LUA_REGISTRYINDEX) != 0; lua_pop(lua, 1))
            ++references;
        const size_t objects = engine->scene.FindByTag("GuiCamera")->GetComponentsBelow<engine::Component>().size();
        return std::tuple(objects, references, root->AtlasManager()->GetPackages(),
                          root->ResManager()->Bundles().size());
    };
    const auto memory = [&] { // includes that of listeners
        // Throws away compiled traces, whose memory depends on what happened to be compiled and
        // would blur the comparison.
        run("jit.flush()");
        scripts.CollectGarbage();
        return lua_gc(scripts.GetMachine().main, LUA_GCCOUNT, 0);
    };

    // Each entry holds the script that opens a menu and the one that closes it. These three have
    // their own ways in and out; the others follow the common pattern below.
    std::vector<std::array<std::string, 2>> menus = {
        {"require('view/Main').Enter('Notice')", "Game.OneKeyReturn() LuaHelper.GetPanelManager():CloseNativePanel(6)"},
        {"require('view/Guide').Begin(1)", "require('view/Guide').Leave()"},
        {"require('view/Login').Open()", "require('view/Login').Close()"},
    };
    for (const std::string name :
         {"Main", "Squad", "Settings", "Match", "Finish", "Pause", "Map", "League", "Cards", "Films", "Dialogue"})
        menus.push_back({"Game.OpenPanel('" + name + "')", "Game.ClosePanel('" + name + "')"});
    for (const std::string package : {"Map", "Dialogue", "Appearance5", "Arrival"}) // kept, as they take long to load
        root->AtlasManager()->AddPackage(package, "canvas_" + engine::ToLower(package), "Test");
    run("Game.ClearAllPage()");

    decltype(count()) afterFive;
    int memoryAfterFive = 0;
    for (int i = 1; i <= 100; ++i) {
        for (const auto& [open, close] : menus) {
            run(open);
            // A single close has to undo both calls. The frames that follow give the panels time
            // for work that they put off.
            run(open); // a double click
            engine->Frame(0.03);
            engine->Frame(0.03);
            run(close);
            engine->Frame(0.03);
        }
        if (i != 5) continue;
        afterFive = count();
        memoryAfterFive = memory();
    }
    EXPECT_EQ(count(), afterFive);
    // The 95 rounds after the fifth may add 16 kilobytes in all, which is about 170 bytes a round.
    // Even a small table left behind by one menu in every round would soon show.
    EXPECT_NEAR(memory(), memoryAfterFive, 16); // kilobytes
}

/// Whoever gives up loses by a fixed score, to which the goals don't add up.
TEST_F(MenusTest, NamesNoScorersIfAUserHasGivenUp)
{
    Start();
    // Fills the data of both teams first; the scorer is then written into the team of side 1,
    // which the label "Scorers1" shows.
    Util::CallMethod("Game", "InitMatchTeamData");
    TeamData& team = *root->MatchDataManager()->MatchData()->GetTeamData(1);
    team.GoalPlayName = {"Otto Brand"};
    team.GoalTime = {"51\""};
    // The goal stays in the data for both cases and only the kind of end differs, so the second
    // case shows that the panel leaves the scorers out itself. In the first case the mark after
    // the minute changes from a double to a single quote.
    for (const auto& [end, scorers] :
         {std::pair(MatchEndType::MatchEnd, "Otto Brand 51'"), {MatchEndType::MatchForceEnd, ""}})
    {
        MatchSetting::Instance().SetMatchEndType(end);
        Util::CallMethod("Game", "OpenPanel", {"Finish"});
        Run(0.1);
        EXPECT_EQ(Find("Finish", "Scorers1")->GetComponent<stage::Label>()->text, scorers);
        Util::CallMethod("Game", "ClosePanel", {"Finish"});
        Run(0.1);
    }
}

TEST_F(MenusTest, LookAsTheyShould)
{
    constexpr const char* menus[] = {"Squad", "Settings", "Match", "Finish", "Pause"};
    const auto shoot = [&](Picture& sheet, int x, int y) { sheet.Paste(TakePicture(), x, y); };
    // Fills one column of a sheet, from top to bottom: the main menu, the five menus, the login
    // and the loading screen. Everything that moves or is chosen at random is hidden first, as the
    // pictures have to be the same in every run.
    const auto shootAll = [&](Picture& sheet, int column, int tileWidth, int tileHeight) {
        width = tileWidth;
        height = tileHeight;
        TakePicture();                            // the screens adapt to the new size in the next frame
        Find("Main", "Player")->SetActive(false); // never stands still
        Util::CallMethod("Game", "InitMatchTeamData");
        MatchData& data = *root->MatchDataManager()->MatchData();
        data.SetGoalCount(0, 2);
        data.SetGoalCount(1, 1);
        Run(0.1);
        TeamData &home = *data.GetTeamData(0), &away = *data.GetTeamData(1);
        home.GoalPlayName = {"Rasko Vennic", "Rasko Vennic"};
        home.GoalTime = {"23\"", "68\""};
        away.GoalPlayName = {"Otto Brand"};
        away.GoalTime = {"51\""};
        shoot(sheet, column * width, 0);
        // The main menu has row 0, and row is increased before each further picture. With tiles
        // 360 high, "Squad" begins at 360, "Pause" at 1800, the login at 2160 and the loading
        // screen at 2520.
        int row = 0;
        for (const char* menu : menus) {
            Util::CallMethod("Game", "OpenPanel", {menu});
            Run(0.5);
            shoot(sheet, column * width, ++row * height);
            Util::CallMethod("Game", "ClosePanel", {menu});
            Run(0.1);
        }
        // Screens before the menus
        const auto run = [&](const char* script) { EXPECT_TRUE(root->LuaManager()->GetState()->Run(script, "test")); };
        run("require('view/Login').Open()");
        Run(0.1);
        shoot(sheet, column * width, ++row * height);
        run("require('view/Login').Close() require('logic/Loading').ShowMatch(60)");
        Run(2);
        engine->scene.Find("Loading/Loading(Clone)/Tip")->SetActive(false); // a random tip
        Run(0.1);
        shoot(sheet, column * width, ++row * height);
        Util::CallMethod("Game", "CloseLoading");
    };
    // One main menu, five menus and two other screens make 8 rows, so the sheet is 2880 pixels
    // high. A name added to menus enlarges it by itself, but a further screen in shootAll needs a
    // change here.
    constexpr int kRows = 1 + int(std::size(menus)) + 2;
    Picture sheet(640, kRows * 360);
    Start();
    shootAll(sheet, 0, 640, 360);
    EXPECT_TRUE(stage::LooksLike(sheet, "menus"));

    Picture wide(2 * 780, kRows * 360);
    for (int column = 0; const char* language : {"zh-CN", "ko"}) {
        Start(language);
        AddNotch();
        // The main menu was opened before the notch was added, so it is closed and opened again to
        // be laid out around it.
        Util::CallMethod("Game", "ClosePanel", {"Main"});
        Util::CallMethod("Game", "OpenPanel", {"Main"});
        Run(0.1);
        shootAll(wide, column++, 780, 360);
    }
    EXPECT_TRUE(stage::LooksLike(wide, "menus-wide"));
}
