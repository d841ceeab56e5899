#include "app/MainManager.h"
#include "app/MatchServer.h"
#include "app/OtherThreads.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/ShortGame.h"
#include "data/AppConst.h"
#include "data/GameDefines.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "presentation/MatchAudioMgr.h"
#include "script/Machine.h"
#include "script/State.h"
#include "services/AtlasManager.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Director.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/screen/Selector.h"
#include "stage/screen/TextField.h"
#include "stage/screen/Widget.h"
#include "stage/sound/Audio.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/story/DialogueHelper.h"
#include "ui/panels/CmWaitView.h"

#include <gtest/gtest.h>

#include <sys/socket.h>
#include <unistd.h>

#include <thread>

using namespace drevan;
using engine::Picture;

namespace {

/// Uses the menus of the whole game, which runs without a window, a sound device or a network.
class MenusTest : public testing::Test {
protected:
    ~MenusTest() override
    {
        engine.reset();        // first, as a match may still be running
        MatchSetting::Reset(); // otherwise the next test would begin with the settings of the last match
        AppConst::IsNotchInScreen = false;
        GameDefines::CalculateMatchTime({});
    }

    void Start(const std::string& language = "en", const std::string& destination = "menu", bool isNew = false)
    {
        engine.reset();
        MatchSetting::Reset();
        engine = std::make_unique<engine::Engine>();
        engine->persistentFolder = game.folder.path.string();
        engine->resources.AddFolder(game.folder.path.string() + "/resources");
        engine->settings.SetString(AppConst::SettingKey("SystemLanguage"), language);
        engine->settings.SetInt("FirstMatch", !isNew);
        root = &MainManager::CreateScene(engine->scene);
        AppConst::LoginServerIP.clear();
        root->destination = destination;
        ASSERT_TRUE(WaitForMain());
    }

    void Run(double seconds)
    {
        constexpr double kFrame = 1.0 / 60; // with longer frames, the game would suggest simpler graphics
        for (double time = 0; time < seconds; time += kFrame)
            engine->Frame(kFrame);
    }
    bool RunUntil(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 10000 && !condition(); ++i) {
            Run(0.06);
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // for other threads, which read files
        }
        return condition();
    }

    /// Returns an object of a menu, or null if the menu isn't open or has no such object.
    engine::SceneObject* Find(const std::string& menu, const std::string& place) const
    {
        return engine->scene.Find(menu + "Panel/" + menu + "/UI" + (place.empty() ? "" : "/" + place));
    }
    bool IsShown(const std::string& menu) const
    {
        const engine::SceneObject* panel = engine->scene.Find(menu + "Panel");
        return panel && panel->GetComponent<stage::Canvas>()->IsShown();
    }

    bool WaitForMain()
    {
        const bool isThere = RunUntil([&] { return Find("Main", "Entries/Play") && !engine->scene.Find("Loading"); });
        Run(1.5); // until nothing moves any more
        return isThere;
    }

    /// Ends the match that a menu has started, and waits for the result to be shown.
    void EndMatch()
    {
        ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
        EXPECT_FALSE(IsShown("Match"));
        Launch::Instance()->Do([](Match& match) { match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); });
        ASSERT_TRUE(RunUntil([&] { return IsShown("Finish"); }));
        EXPECT_EQ(engine->facade->GetManager<MatchDataManager>("MatchDataManager")->GetFormatMatchTimeMs(), "90:00");
    }

    void AddNotch()
    {
        Run(3); // until the real screen has been measured
        AppConst::IsNotchInScreen = true;
        AppConst::NotchScreenScaleX = 0.94f;
    }

    /// Touches an object of a menu at the place where it is seen.
    void Touch(const std::string& menu, const std::string& place, int times = 1)
    {
        TakePicture();
        const engine::SceneObject* object = Find(menu, place);
        ASSERT_TRUE(object) << menu << ": " << place;
        Touch(*object, times);
    }
    /// Returns the pixel that shows the middle of an object in the last picture.
    engine::Vector2 PixelOf(const engine::SceneObject& object) const
    {
        const stage::Canvas& canvas = *stage::Canvas::Of(object);
        const engine::Vector2 middle = object.GetComponent<stage::Widget>()->Area().At({0.5f, 0.5f});
        const engine::Vector3 at = canvas.Object().transform.ToLocal(object.transform.ToWorld({middle.x, middle.y, 0}));
        const float scale = float(height) / canvas.Size().y;
        return {float(width) / 2 + at.x * scale, float(height) / 2 + at.y * scale};
    }
    void Touch(const engine::SceneObject& object, int times = 1)
    {
        const engine::Vector2 pixel = PixelOf(object);
        for (int i = 0; i < times; ++i) {
            engine->input.BeginTouch(1, pixel);
            engine->Frame(0.03);
            engine->input.EndTouch(1);
            engine->Frame(0.03);
        }
        Run(0.4);
    }
    void Press(const char* key)
    {
        engine->input.Press(key);
        engine->Frame(0.03);
        engine->input.Release(key);
        Run(0.4);
    }
    Picture TakePicture() const { return *engine->Get<stage::Graphics>().TakePicture(width, height); }

    /// The entries of the main menu whose menus have a button "Back", and the names of those menus.
    static constexpr std::pair<const char*, const char*> kMenus[] = {{"Entries/Squad", "Squad"},
                                                                     {"Entries/Settings", "Settings"},
                                                                     {"More/Map", "Map"},
                                                                     {"More/Cards", "Cards"},
                                                                     {"More/Films", "Films"}};
    const ShortGame game;
    std::unique_ptr<engine::Engine> engine;
    MainManager* root = nullptr;
    int width = 1280, height = 720;
};

} // namespace

TEST_F(MenusTest, TouchesLeadThroughEachMenuIntoAMatchAndBack)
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
    for (size_t kind = 0, kinds = 1; kind < kinds; ++kind) {
        Touch("Main", "Next/Choose");
        const auto& entries = Find("Match", "Computer/Kinds")->Children();
        kinds = entries.size();
        const std::string name = entries[kind]->name;
        SCOPED_TRACE(name);
        Touch("Match", "Computer/Kinds/" + name);
        Touch("Match", "Computer/Play", 2);
        for (const bool again : {true, false}) {
            EndMatch();
            EXPECT_EQ(Launch::Instance()->Options().difficulty, 70);
            if (!again || kind > 0) break;
            Touch("Finish", "Again", 2);
        }
        Touch("Finish", "GoOn");
        ASSERT_TRUE(WaitForMain());
        EXPECT_FALSE(Launch::Instance());
    }
}

TEST_F(MenusTest, KeysOrAControllerAloneLeadIntoAMatchAndBack)
{
    struct Hands {
        const char *down, *right, *confirm, *back;
    };
    for (const Hands& hands :
         {Hands{"Down", "Right", "Return", "Escape"}, Hands{"Pad dpdown", "Pad dpright", "Pad a", "Pad b"}})
    {
        SCOPED_TRACE(hands.confirm);
        Start();
        MatchSetting::Instance().SetTechUIShowType(0);
        Press(hands.right);
        EXPECT_EQ(engine->Get<stage::Pointer>().Selected(), Find("Main", "Next/Choose"));
        const auto open = [&](const char* entry) {
            for (int i = 0; i < 20 && engine->Get<stage::Pointer>().Selected() != Find("Main", entry); ++i)
                Press(hands.down);
            Press(hands.confirm);
        };
        for (const auto& [entry, menu] : kMenus) {
            open(entry);
            EXPECT_TRUE(IsShown(menu)) << menu;
            Press(hands.back);
        }
        for (const char* entry : {"Entries/Notice", "Entries/Leave"}) { // these open windows in front of the menu
            open(entry);
            const auto isOpen = [&] { return engine->scene.Find("NoticePanel") || IsShown("Leave"); };
            EXPECT_TRUE(isOpen() && IsShown("Main")) << entry;
            Press(hands.back);
            EXPECT_FALSE(isOpen()) << entry;
        }
        open("Entries/Settings");
        ASSERT_TRUE(IsShown("Settings"));
        const bool hasRadar = MatchSetting::Instance().RadarMode;
        Press(hands.confirm);
        EXPECT_NE(MatchSetting::Instance().RadarMode, hasRadar);
        for (const char* key : {hands.down, hands.down, hands.down, hands.right})
            Press(key);
        EXPECT_EQ(MatchSetting::Instance().TechUIShowType, 1);
        Press(hands.back);
        ASSERT_TRUE(IsShown("Main"));
        Press(hands.right); // to the next match
        Press(hands.confirm);
        ASSERT_TRUE(IsShown("Match"));
        for (const auto& kind : Find("Match", "Computer/Kinds")->Children()) {
            Press(hands.confirm);
            EXPECT_TRUE(kind->GetComponent<stage::Button>()->isOn) << kind->name;
            Press(hands.right);
        }
        for (const char* key : {hands.down, hands.down, hands.confirm}) // past side and difficulty
            Press(key);
        EndMatch();
        Press("Pad b"); // meant for a shot
        EXPECT_TRUE(IsShown("Finish"));
        Run(1);
        Press(hands.back);
        ASSERT_TRUE(WaitForMain());
    }
}

TEST_F(MenusTest, SaysWhyNobodyIsThereToPlayWith)
{
    const MatchServer server; // where somebody already plays the second side
    const int other = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<uint16_t>(server.Port()));
    connect(other, reinterpret_cast<sockaddr*>(&place), sizeof place);
    const uint8_t hello[] = {0, 3, Protocal::AuthToGame, 0, 1};
    send(other, hello, sizeof hello, 0);

    Start("en", "show/Match");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Match"); }));
    Find("Match", "")->GetComponent<stage::Pages>()->Select(1);
    Find("Match", "Online/Choices/Match_Side/Value")->GetComponent<stage::Selector>()->Turn(1);
    for (const auto& [address, answer] : {std::pair<std::string, const char*>("here", "An address has"),
                                          {"127.0.0.1:1", "Nobody answers"},
                                          {"no.host.invalid:1", "Nobody answers"},
                                          {fmt::format("127.0.0.1:{}", server.Port()), "Somebody else"}})
    {
        SCOPED_TRACE(address);
        Find("Match", "Online/Address")->GetComponent<stage::TextField>()->text = address;
        Touch("Match", "Online/Join");
        EXPECT_TRUE(RunUntil([&] {
            AwaitOtherThreads(); // the server is one of them
            const auto* said = engine->scene.Find("CmWaitPanel/Main/windows/n6");
            return said && said->GetComponent<stage::Label>()->text.starts_with(answer);
        }));
        Press("Return");
        Run(0.5);
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
        EXPECT_TRUE(IsShown("Match"));
        NetworkManager::AddEvent(Protocal::Exception, {}); // as at the end of a match without a connection
        Run(0.5);
        EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing) << "nobody needs that server now";
    }
    close(other);
    script::State& scripts = *root->LuaManager()->GetState();
    EXPECT_EQ(scripts.Call<int>("Game.GetUserSide"), 0) << "against the computer";
    Touch("Match", "Online/Address");
    Press("Escape"); // ends the typing
    EXPECT_TRUE(IsShown("Match"));
    Press("Escape");
    EXPECT_TRUE(IsShown("Main"));

    // Messages between two other users don't concern this match.
    scripts.Run("Game.PlayNext()", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    scripts.Run("local message = Quorvel.ByteBuffer.New() for i = 0, 2 do message:WriteInt(0) end "
                "Network.OnSocket(1003, message)",
                "test");
    Run(0.1);
    EXPECT_FALSE(Launch::Instance()->IsOver());
}

TEST_F(MenusTest, OneKeyOpensAndClosesTheMenuWhileARivalPlaysOn)
{
    Start();
    const auto nameOf = [&](const char* label) { return Find("Main", label)->GetComponent<stage::Label>()->text; };
    const std::string ownTeam = nameOf("Next/Name0");
    root->LuaManager()->GetState()->Run("Game.Play {isOnline = true, side = 1}", "test");
    ASSERT_TRUE(RunUntil([] { return MatchPanelView::Instance(); }));
    root->LevelManager()->BeginMatch(); // on behalf of the server
    ASSERT_TRUE(Launch::Instance()->HasRival());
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
    Press("Escape");
    Launch::Instance()->EndLockstep(); // the rival leaves
    Run(0.1);
    EXPECT_TRUE(Launch::Instance()->IsPaused()) << "now the menu can hold the match";
    engine->facade->SendMessageCommand("ReConnectMessage");
    Run(0.1);
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing) << "the rival's server is nothing to him now";
    engine::SceneObject& giveUp = *MatchPanelView::Instance()->Object().FindBelow("n30");
    giveUp.SetActive(true);
    giveUp.GetComponent<stage::Button>()->Click();
    engine->scene.Find("CmWaitPanel/Main/n7/btn_2")->GetComponent<stage::Button>()->Click();
    Run(0.1);
    EXPECT_TRUE(Launch::Instance()->IsOver());
    root->LevelManager()->ToMenu();
    ASSERT_TRUE(WaitForMain());
    EXPECT_EQ(nameOf("Next/Name1"), ownTeam) << "the next rival is the computer";
}

TEST_F(MenusTest, AMatchThatOnlyTimeOutsHoldHasAMenuAllTheSame)
{
    Start();
    root->LuaManager()->GetState()->Run("Game.Play {kind = 'league'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    Press("Escape");
    Press("Pad a"); // meant for a pass
    ASSERT_TRUE(IsShown("Pause"));
    const uint64_t time = Launch::Instance()->Clocks().simTime;
    Run(0.5);
    EXPECT_GT(Launch::Instance()->Clocks().simTime, time);
    Touch("Pause", "Window/TimeOut");
    EXPECT_FALSE(IsShown("Pause"));
    Launch::Instance()->Do([](Match& match) {
        TeamData& team = match.UserTeam().GetTeamData();
        EXPECT_NE(team.PauseApplyEffectTimems, 0u);
        for (int taken = 0; taken < 3; ++taken) {
            team.SetPauseApplyCount(1);
            team.GetPauseApplyCount();
        }
    });
    Run(0.1);
    engine->Get<stage::Pointer>().Click(*MatchPanelView::Instance()->Object().FindBelow("BtnPause"));
    Run(0.2);
    EXPECT_TRUE(IsShown("Pause"));
    EXPECT_FALSE(Find("Pause", "Window/TimeOut"));

    const auto text = [&](const char* label) { return Find("Pause", label)->GetComponent<stage::Label>()->text; };
    EXPECT_EQ(text("Window/Title"), "Play goes on");
    engine->input.Press("Right");
    Launch::Instance()->Do([](Match& match) { match.data.SetGoalCount(1, 2); });
    ASSERT_TRUE(RunUntil([] { return Launch::Instance()->Clocks().simTime > 4000; })) << "the user has his kick-off";
    EXPECT_EQ(text("Window/Score"), "0 – 2");
    Launch::Instance()->Do([](Match& match) {
        EXPECT_EQ(match.LocalInput().direction, IntVector3()) << "the key is for the menu";
        match.UserTeam().GetTeamData().SetPauseApplyCount(1);
        EXPECT_TRUE(match.TryPauseAtHalfTime());
    });
    Run(0.1);
    EXPECT_EQ(text("Window/Title"), "Paused");
    for (const bool isDown : {true, false}) { // each of these frames has a hand-over
        isDown ? engine->input.Press("Escape") : engine->input.Release("Escape");
        engine->Frame(1 / 30.0);
    }
    Run(0.4);
    EXPECT_FALSE(IsShown("Pause")) << "it ends the time-out";
    Press("Escape");
    ASSERT_TRUE(IsShown("Pause"));

    Touch("Pause", "Window/Settings");
    ASSERT_TRUE(IsShown("Settings"));
    EXPECT_FALSE(Find("Settings", "Picture/Rows/Settings_FrameRate")) << "a match keeps its own";
    Press("Escape");

    Touch("Pause", "Window/Leave");
    EXPECT_TRUE(IsShown("Leave"));
    Press("Escape");
    EXPECT_TRUE(IsShown("Pause") && !IsShown("Leave"));
    Touch("Pause", "Window/Leave");
    Touch("Leave", "Window/Leave");
    EXPECT_TRUE(WaitForMain());
}

TEST_F(MenusTest, EscapeClosesTheQuestionWhetherSomebodyGivesUp)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    scripts.Run("Game.Play {kind = 'cup'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    const int32_t rival = 1 - Launch::Instance()->Options().mySide;
    Launch::Instance()->Do([rival](Match& match) {
        match.data.SetGoalCount(rival, 3);
        match.outbox.Send(GoalScored{.side = rival});
    });
    Run(0.2);
    const auto ask = [&] {
        engine->Get<stage::Pointer>().Click(*MatchPanelView::Instance()->Object().FindBelow("n30"));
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
    scripts.Run("Game.match.isOnline = false", "test");
}

/// A paused match goes on without its server, but not before its menu has closed.
TEST_F(MenusTest, APausedMatchRestsUntilItsMenuCloses)
{
    Start();
    root->LuaManager()->GetState()->Run("Game.Play {kind = 'friendly'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    Press("Escape");
    ASSERT_TRUE(IsShown("Pause"));
    MatchSetting::Instance().IsOnline = true; // as if the rival had left before
    engine->facade->SendMessageCommand("ReConnectMessage");
    Run(0.1);
    Press("Escape");
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Nothing);
    EXPECT_TRUE(IsShown("Pause") && Launch::Instance()->IsPaused());
    Press("Pad start");
    EXPECT_FALSE(IsShown("Pause"));
}

TEST_F(MenusTest, ScriptsCloseTheScreenOfAMatchThatPlaysOn)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    scripts.Run("Game.Play {kind = 'friendly'}", "test");
    ASSERT_TRUE(RunUntil([&] { return Launch::Instance() && !engine->scene.Find("Loading"); }));
    EXPECT_TRUE(MatchPanelView::Instance());
    scripts.Run("LuaHelper.GetPanelManager():CloseNativePanel(4)", "test");
    Run(0.1);
    EXPECT_FALSE(MatchPanelView::Instance());
    const uint64_t time = Launch::Instance()->Clocks().simTime;
    Run(0.5);
    EXPECT_GT(Launch::Instance()->Clocks().simTime, time);
}

TEST_F(MenusTest, AMatchIsSeenWhenItsBarIsFullAndAllAreInTheirPlaces)
{
    Start();
    ASSERT_TRUE(WaitForMain());
    root->LuaManager()->GetState()->Run("Game.PlayNext()", "test");
    std::string loaded;
    ASSERT_TRUE(RunUntil([&] {
        const engine::SceneObject* panel = engine->scene.Find("Loading");
        if (panel) loaded = panel->FindBelow("Percent")->GetComponent<stage::Label>()->text;
        return Launch::Instance() && !panel;
    }));
    EXPECT_TRUE(loaded == "99 %" || loaded == "100 %") << loaded;
    EXPECT_GT(Launch::Instance()->Clocks().simTime, 0);
}

TEST_F(MenusTest, MusicAndSoundsHaveNothingToDoWithEachOther)
{
    Start();
    MatchSetting::Instance().SetMusic(false);
    EXPECT_EQ(engine->Get<stage::ScreenSounds>().volume, 0);
    MatchSetting::Instance().SetMusic(true);
    MatchSetting::Instance().SetBgMusic(false);
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_TRUE(MatchAudioMgr::Instance());
    root->LuaManager()->GetState()->Run("require('view/Settings').SwitchMusic(true)", "test");
    Run(3);
    EXPECT_FALSE(root->SoundManager()->Object().GetComponent<stage::AudioSource>()->IsPlaying()); // the menus' music
}

TEST_F(MenusTest, SettingsNameTheLanguageThatIsRead)
{
    Start("fr", "show/Settings"); // a language without texts of its own
    ASSERT_TRUE(RunUntil([&] { return IsShown("Settings"); }));
    const auto* language = Find("Settings", "Game/Rows/Settings_Language/Value/text")->GetComponent<stage::Label>();
    EXPECT_EQ(language->text, "English");
}

TEST_F(MenusTest, ANewcomersFirstMatchTeachesHim)
{
    Start("en", "menu", true);
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_EQ(MatchSetting::Instance().RecorderProcess, "FirstMatch");
    EndMatch();
    EXPECT_EQ(engine->settings.GetInt("FirstMatch"), 1) << "he may close the program now";
    root->LevelManager()->ToMenu();
    ASSERT_TRUE(WaitForMain());
    Press("Return");
    ASSERT_TRUE(RunUntil([&] { return root->LevelManager()->InMatch(); }));
    EXPECT_EQ(MatchSetting::Instance().RecorderProcess, "");
}

/// The second click mustn't reach the menu that the first one has opened.
TEST_F(MenusTest, DoubleClicksChangeNoSetting)
{
    Start();
    const bool showsNames = MatchSetting::Instance().IsCursorMode();
    Touch("Main", "Entries/Settings", 2);
    ASSERT_TRUE(IsShown("Settings"));
    EXPECT_EQ(MatchSetting::Instance().IsCursorMode(), showsNames);
    Press("Escape");
    Touch("Main", "Entries/Squad", 2);
    Touch("Squad", "Pitch/Men/Man11");
    EXPECT_EQ(Find("Squad", "Pitch/Men/Man11/Shirt/Number")->GetComponent<stage::Label>()->text, "7");
}

TEST_F(MenusTest, TheUserLinesUpHisSquad)
{
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    const auto numberOf = [&](const std::string& man) {
        return Find("Squad", "Pitch/Men/" + man + "/Shirt/Number")->GetComponent<stage::Label>()->text;
    };
    EXPECT_EQ(numberOf("Man2"), "3");
    const std::string& shot = Find("Squad", "LineUp/Player/Chart/Figure2")->GetComponent<stage::Label>()->text;
    Touch("Squad", "Pitch/Men/Man2");
    const std::string before = shot;
    Touch("Squad", "Pitch/Men/Man11");
    EXPECT_EQ(shot, before); // a full back shoots no better as a forward
    EXPECT_EQ(numberOf("Man2") + " " + numberOf("Man11"), "7 3");
    Start("en", "show/Squad");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Squad"); }));
    EXPECT_EQ(numberOf("Man2"), "7");
}

namespace {

/// Goes through the demonstration's story.
class StoriesTest : public MenusTest {
protected:
    /// Returns a part of the story's screen, or null if it isn't there.
    engine::SceneObject* Part(const std::string& place) const
    {
        const engine::SceneObject* stage = engine->scene.Find("DialogueRoot(Clone)");
        return stage ? stage->Find("SceneFaderCanvas/DialogRoot/" + place) : nullptr;
    }
    void TouchPart(const std::string& place, int times = 1)
    {
        Run(0.1);
        TakePicture();
        ASSERT_TRUE(Part(place) && Part(place)->IsActive()) << place;
        Touch(*Part(place), times);
        Run(0.1);
    }
    testing::AssertionResult Says(const std::string& words) const
    {
        const stage::Label& text = *Part("UI/Plate/Text")->GetComponent<stage::Label>();
        return text.text.starts_with(words) ? testing::AssertionSuccess() : testing::AssertionFailure() << text.text;
    }
};

} // namespace

TEST_F(StoriesTest, TouchesLeadThroughAStory)
{
    const engine::LogCapture log;
    Start("en", "show/Dialogue");
    EXPECT_TRUE(Says("There you are!"));
    TouchPart("Continue", 2); // once for the rest of the line, once for the next one
    EXPECT_TRUE(Says("First"));
    EXPECT_TRUE(Part("SkillTips")->IsActive() && Part("UI/Plate/Voice")->IsActive());
    TouchPart("UI/Skip");
    EXPECT_TRUE(Says("Seriously"));
    TouchPart("Continue");
    TouchPart("UI/Answers/Answer2"); // tomorrow
    EXPECT_TRUE(Says("Tomorrow?"));
    const auto& voices = *engine->scene.Find("DialogueRoot(Clone)")->GetComponent<stage::Director>();
    TouchPart("Continue", 2);
    EXPECT_TRUE(Says("Seriously"));
    EXPECT_LT(voices.Time(), 12) << "where another one speaks";
    TouchPart("Continue");
    TouchPart("UI/Answers/Answer0");
    EXPECT_TRUE(Says("From there?"));
    EXPECT_TRUE(Part("Tips")->IsActive());
    TouchPart("Continue", 2);
    TouchPart("Continue", 2);
    TouchPart("Choice(Clone)/UI/Return");
    EXPECT_TRUE(Says("Good."));
    Run(5);                   // until the whole line is shown
    TouchPart("Continue", 3); // once too often, as the choice isn't shown yet
    Run(1);
    EXPECT_LT(voices.Time(), 20) << "when the newcomer speaks";
    TouchPart("Choice(Clone)/UI/Option2");
    Run(2);
    EXPECT_EQ(Part("Newcomer(Clone)/UI/Window/Name")->GetComponent<stage::Label>()->text, "Sami Okafor");
    TouchPart("Newcomer(Clone)/UI/Window/Close");
    EXPECT_TRUE(Says("Thank you!"));
    TouchPart("Continue");
    EXPECT_TRUE(Says("That settles all three."));
    TouchPart("Continue", 2);
    TouchPart("Continue", 2);
    EXPECT_TRUE(IsShown("Main"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);

    const auto count = [&] {
        script::State& scripts = *root->LuaManager()->GetState();
        scripts.CollectGarbage();
        Run(3); // until only the music is heard
        TakePicture();
        const engine::Scene& scene = engine->scene;
        const size_t objects = scene.FindByTag("GuiCamera")->GetComponentsBelow<engine::Component>().size();
        return std::tuple(objects, bool(scene.Find("DialogueRoot(Clone)")), root->AtlasManager()->GetPackages(),
                          root->ResManager()->Bundles().size(), engine->Get<stage::Graphics>().ObjectCount(),
                          engine->Get<stage::Audio>().VoiceCount());
    };
    width = 320; // saves time
    height = 180;
    decltype(count()) afterFirst;
    MatchSetting::Instance().SetMusic(false);
    for (int i = 0; i < 20; ++i) {
        Util::CallMethod("Game", "OpenPanel", {"Dialogue"});
        Run(0.1);
        TakePicture();
        const engine::SceneObject& stage = *engine->scene.Find("DialogueRoot(Clone)");
        EXPECT_EQ(stage.FindComponent<stage::AudioSource>("Voice")->volume, 0);
        stage.GetComponent<DialogueHelper>()->TimeTravel(0, 7);
        TouchPart("Continue", 2);
        Util::CallMethod("Game", "OneKeyReturn");
        Run(0.1);
        if (i == 0) afterFirst = count();
    }
    EXPECT_EQ(count(), afterFirst);
}

TEST_F(StoriesTest, KeysLeadThroughAStory)
{
    Start("en", "show/Dialogue");
    const auto press = [&](const char* key, int times) {
        while (--times >= 0)
            Press(key);
    };
    press("Return", 4);
    for (const char* key : {"Return", "Pad a"}) { // first for the rest of the third line, then too early for an answer
        engine->input.Press(key);
        engine->Frame(0.03);
        engine->input.Release(key);
        engine->Frame(0.03);
    }
    Run(0.4);
    EXPECT_TRUE(Says("Seriously"));
    press("Down", 1);
    press("Pad a", 1);
    EXPECT_TRUE(Says("Then I"));
    press("Pad a", 4);
    ASSERT_TRUE(Part("Choice(Clone)"));
    press("Escape", 1);
    EXPECT_TRUE(Says("Good."));
    EXPECT_FALSE(Part("Choice(Clone)"));
    press("Return", 2);
    press("Right", 1);
    press("Return", 1);
    EXPECT_TRUE(Part("Newcomer(Clone)"));
    press("Escape", 1);
    EXPECT_TRUE(IsShown("Main"));
}

TEST_F(StoriesTest, LookAsTheyShould)
{
    const auto shoot = [&](Picture& sheet, int x, int y) {
        TakePicture();
        Run(0.1); // until the actors' picture has the new size, too
        for (auto* animator : engine->scene.FindByTag("DialogueRoot")->GetComponentsBelow<stage::Animation>())
            if (animator->Play("idle")) animator->Advance(0, 0);
        if (const engine::SceneObject* card = Part("Choice(Clone)"))
            for (const char* option : {"0", "1", "2"})
                card->Find(std::string("UI/Option") + option + "/Photo/Portrait")->SetActive(false); // never still
        sheet.Paste(TakePicture(), x, y);
    };
    const auto shootAll = [&](Picture& sheet, int column, const std::string& language, int tileWidth) {
        Start(language, "show/Dialogue");
        width = tileWidth;
        height = 360;
        for (int row = 0; const auto& [line, seconds] : {std::pair(3, 5.0), {7, 5.0}, {13, 3.0}}) {
            engine->scene.FindByTag("DialogueRoot")->GetComponent<DialogueHelper>()->TimeTravel(0, line);
            Run(seconds);
            if (line == 7) {
                engine->Get<stage::Pointer>().Click(*Part("Continue"));
                Run(1);
            }
            shoot(sheet, column * width, row++ * height);
            if (line == 7) Part("Choice(Clone)")->Destroy();
        }
    };
    Picture sheet(640, 3 * 360), wide(2 * 780, 3 * 360);
    shootAll(sheet, 0, "en", 640);
    EXPECT_TRUE(stage::LooksLike(sheet, "stories"));
    shootAll(wide, 0, "zh-CN", 780);
    shootAll(wide, 1, "ko", 780);
    EXPECT_TRUE(stage::LooksLike(wide, "stories-wide"));
}

TEST_F(MenusTest, NothingStaysOfMenusThatAreClosed)
{
    Start();
    script::State& scripts = *root->LuaManager()->GetState();
    const auto run = [&](const std::string& script) { EXPECT_TRUE(scripts.Run(script, "test")) << script; };
    const auto count = [&] {
        scripts.CollectGarbage();
        lua_State* lua = scripts.GetMachine().main;
        size_t references = 0;
        for (lua_pushnil(lua); lua_next(lua, LUA_REGISTRYINDEX) != 0; lua_pop(lua, 1))
            ++references;
        const size_t objects = engine->scene.FindByTag("GuiCamera")->GetComponentsBelow<engine::Component>().size();
        return std::tuple(objects, references, root->AtlasManager()->GetPackages(),
                          root->ResManager()->Bundles().size());
    };
    const auto memory = [&] { // includes that of listeners
        run("jit.flush()");
        scripts.CollectGarbage();
        return lua_gc(scripts.GetMachine().main, LUA_GCCOUNT, 0);
    };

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
    EXPECT_NEAR(memory(), memoryAfterFive, 16); // kilobytes
}

TEST_F(MenusTest, LookAsTheyShould)
{
    constexpr const char* menus[] = {"Squad", "Settings", "Match", "Finish", "Pause"};
    const auto shoot = [&](Picture& sheet, int x, int y) { sheet.Paste(TakePicture(), x, y); };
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
    constexpr int kRows = 1 + int(std::size(menus)) + 2;
    Picture sheet(640, kRows * 360);
    Start();
    shootAll(sheet, 0, 640, 360);
    EXPECT_TRUE(stage::LooksLike(sheet, "menus"));

    Picture wide(2 * 780, kRows * 360);
    for (int column = 0; const char* language : {"zh-CN", "ko"}) {
        Start(language);
        AddNotch();
        Util::CallMethod("Game", "ClosePanel", {"Main"});
        Util::CallMethod("Game", "OpenPanel", {"Main"});
        Run(0.1);
        shootAll(wide, column++, 780, 360);
    }
    EXPECT_TRUE(stage::LooksLike(wide, "menus-wide"));
}

TEST_F(MenusTest, AGuideLeadsFromButtonToButton)
{
    const auto find = [&](const std::string& part) { return engine->scene.Find("GuidePanel/Guide/" + part); };
    const auto step = [&] { // returns what the guide wants the user to touch
        Run(0.7);
        const engine::SceneObject* cover = find("Cover");
        return cover ? cover : find("Mask/Spot");
    };
    const auto count = [&] {
        Run(3); // until only the music is heard
        const engine::Scene& scene = engine->scene;
        return std::tuple(scene.FindByTag("GuiCamera")->GetComponentsBelow<engine::Component>().size(),
                          bool(scene.Find("FirstSteps(Clone)")), root->ResManager()->Bundles().size(),
                          engine->Get<stage::Audio>().VoiceCount());
    };
    Start("en", "show/Guide");
    const engine::SceneObject* guide = engine->scene.Find("FirstSteps(Clone)");
    EXPECT_TRUE(guide && guide->GetComponent<stage::AudioSource>()->IsPlaying());
    std::string menus;
    while (const engine::SceneObject* next = step()) {
        TakePicture();
        Touch(*next, 2); // some people double-click everything
        for (const char* menu : {"Main", "Squad", "Match"})
            if (IsShown(menu)) menus += menu[0];
        ASSERT_LT(menus.size(), 20u);
    }
    EXPECT_EQ(menus, "MSSMMMM"
                     "MMM"); // the tips follow
    EXPECT_FALSE(find(""));

    decltype(count()) afterFirst;
    for (int i = 0; i < 20; ++i) {
        script::State& scripts = *root->LuaManager()->GetState();
        ASSERT_TRUE(scripts.Run("require('view/Guide').Leave()", "test")); // no effect without a guide
        ASSERT_TRUE(scripts.Run("require('view/Guide').Begin(1)", "test"));
        TakePicture();
        Touch(*step());
        EXPECT_EQ(Util::CallMethod("Game", "OneKeyReturn").at(0).As<int>(), 0);
        Run(0.1);
        if (i == 0) afterFirst = count();
    }
    EXPECT_EQ(count(), afterFirst);

    const auto run = [&](const char* script) { root->LuaManager()->GetState()->Run(script, "test"); };
    run("require('view/Guide').Begin(1)");
    step();
    run("local step = GuideDataInfo.New() step.GuideType, step.StoryId = 3, 1 Game.guideCallBack(step)");
    Run(0.5);
    EXPECT_TRUE(IsShown("Dialogue"));
    EXPECT_FALSE(step()); // the guide waits until the story has been told
    Util::CallMethod("Game", "ClosePanel", {"Dialogue"});
    EXPECT_TRUE(step());
}

TEST_F(MenusTest, ATokenWalksOverAMap)
{
    Start("en", "show/Map");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Map"); }));
    Touch(*Find("Map", "View/Sheet/Ways/Harbour")->Children()[1]);
    Run(3);
    EXPECT_FALSE(Find("Map", "View/Sheet/People/Harbour"));
    EXPECT_EQ(Find("Map", "End")->GetComponent<stage::Label>()->text, "");
    EXPECT_TRUE(RunUntil([&] { return Find("Map", "End")->GetComponent<stage::Label>()->text == "Here we are!"; }));
    Run(2.2);
    EXPECT_TRUE(IsShown("Main"));
}

TEST_F(MenusTest, AFingerMovesTheMapOfTheLeague)
{
    Start("en", "show/Map");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Map"); }));
    Touch("Map", "League");
    ASSERT_TRUE(IsShown("League"));
    const engine::SceneObject& stage = *engine->scene.Find("LeagueStage(Clone)");
    const auto pixelOf = [&](const char* part) {
        TakePicture();
        const engine::Vector3 seen =
            stage.Find("Camera")->GetComponent<stage::Camera>()->WorldToScreen(stage.Find(part)->transform.Position());
        return engine::Vector2{seen.x, seen.y};
    };
    const engine::Vector2 city = pixelOf("Map/Cities/Velmont"), further = city - engine::Vector2{200, 50};
    const auto isThere = [&](const char* part, float within) {
        const engine::Vector2 way = pixelOf(part) - further;
        return std::hypot(way.x, way.y) < within;
    };
    engine->input.BeginTouch(1, city);
    Run(0.05);
    engine->input.MoveTouch(1, further);
    Run(0.05);
    engine->input.EndTouch(1);
    Run(0.1);
    EXPECT_TRUE(isThere("Map/Cities/Velmont", 3));
    const std::string& shown = Find("League", "City/Name/text")->GetComponent<stage::Label>()->text;
    EXPECT_EQ(shown, "Aldermoor");

    engine->input.BeginTouch(1, further);
    Run(0.05);
    engine->input.EndTouch(1);
    Run(1);
    EXPECT_EQ(shown, "Velmont");
    EXPECT_TRUE(isThere("Map/Ball", 30));
    Touch("League", "Header/Back");
    EXPECT_TRUE(IsShown("Map"));
    EXPECT_FALSE(engine->scene.Find("LeagueStage(Clone)"));
}

TEST_F(MenusTest, AFingerDragsCardsIntoTheTeam)
{
    Start("en", "show/Cards");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Cards"); }));
    const auto drag = [&](const std::string& card, engine::Vector2 to) {
        TakePicture();
        engine->input.BeginTouch(1, PixelOf(*Find("Cards", "Hand/" + card)));
        Run(0.05);
        for (const engine::Vector2 place : {{10, 10}, to}) {
            engine->input.MoveTouch(1, place);
            Run(0.05);
        }
        engine->input.EndTouch(1);
        Run(0.05);
    };
    const auto slot = [&](int number) { return Find("Cards", "Team/Slot" + std::to_string(number)); };
    drag("Card1", {10, 10});                              // to a place without a slot
    drag("Card1", PixelOf(*Find("Cards", "Hand/Card1"))); // away and back again
    EXPECT_TRUE(Find("Cards", "Hand/Card1"));
    EXPECT_FALSE(Find("Cards", "Hand/Lifted"));
    for (int i = 1; i <= 3; ++i)
        drag("Card" + std::to_string(i), PixelOf(*slot(i)));
    EXPECT_FALSE(Find("Cards", "Hand/Card1"));
    const std::string& hint = Find("Cards", "Team/Hint")->GetComponent<stage::Label>()->text;
    EXPECT_EQ(hint, "Your three are ready!");
    drag("Card4", PixelOf(*slot(2))); // the card from this slot returns to the hand
    EXPECT_TRUE(Find("Cards", "Hand/Card2"));
    EXPECT_EQ(slot(2)->Children().size(), 1u);
    Touch("Cards", "Hand/Card5"); // a touched card goes to the first slot
    EXPECT_TRUE(Find("Cards", "Hand/Card1"));
    EXPECT_TRUE(slot(1)->Find("Card5"));
}

TEST_F(MenusTest, FilmsPlayInTheirPlaces)
{
    Start("en", "show/Films");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Films"); }));
    Touch("Films", "List/Television");
    Run(1);
    EXPECT_TRUE(Find("Films", "Frame/Television"));
    Touch("Films", "List/Opening"); // ends the previous film
    EXPECT_FALSE(Find("Films", "Frame/Television"));
    Run(1);
    EXPECT_TRUE(Find("Films", "Frame/Screen/Opening(Clone)"));
    Run(4);
    EXPECT_FALSE(Find("Films", "Frame/Screen"));
    Touch("Films", "List/Lights");
    Run(0.5);
    EXPECT_TRUE(engine->scene.Find("FilmsPanel/Films/CardFilm(Clone)/Lights(Clone)"));
    Touch("Films", "List/Lights"); // touches the film in front of the list, which ends it
    Run(0.1);
    EXPECT_FALSE(engine->scene.Find("FilmsPanel/Films/CardFilm(Clone)"));
}

TEST_F(MenusTest, GuidesMapsCardsAndFilmsLookAsTheyShould)
{
    const auto shootAll = [&](Picture& sheet, int x, int tileWidth) {
        int y = 0;
        width = tileWidth;
        height = 360;
        TakePicture();
        const auto shoot = [&] {
            sheet.Paste(TakePicture(), x, y);
            y += height;
        };
        const auto touch = [&](const char* part) {
            TakePicture();
            Touch(*engine->scene.Find(std::string("GuidePanel/Guide/") + part));
            Run(0.8); // the ring beats once a second
        };
        Find("Main", "Player")->SetActive(false); // never stands still
        root->LuaManager()->GetState()->Run("require('view/Guide').Begin(1)", "test");
        Run(1);
        shoot();
        touch("Cover");
        Run(0.8); // the frame pulses
        shoot();
        Util::CallMethod("Game", "OneKeyReturn");
        root->LuaManager()->GetState()->Run("require('view/Guide').Begin(2)", "test");
        Run(1);
        shoot();
        Util::CallMethod("Game", "OneKeyReturn");
        for (const char* menu : {"Map", "League", "Cards", "Films"}) {
            Util::CallMethod("Game", "OpenPanel", {menu});
            Run(1.4); // until the people on the map are back where they started
            shoot();
            Util::CallMethod("Game", "ClosePanel", {menu});
        }
    };
    Picture sheet(640, 7 * 360);
    Start();
    shootAll(sheet, 0, 640);
    EXPECT_TRUE(stage::LooksLike(sheet, "guides"));

    Picture wide(2 * 780, 7 * 360);
    for (int x = 0; const char* language : {"zh-CN", "ko"}) {
        Start(language);
        AddNotch();
        shootAll(wide, x, 780);
        x += 780;
    }
    EXPECT_TRUE(stage::LooksLike(wide, "guides-wide"));
}
