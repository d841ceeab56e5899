/*
 * Runs the whole game against a login server and a log server that live in the same test, and
 * takes users from the login into matches and back. The fixture owns the servers, the game and the
 * log, and points the shared addresses in AppConst at the servers. A test fills in the login with
 * Enter(), changes how the server behaves, and lets RunUntil() play frames until the game has
 * reacted. What the user would see is judged by the mode of CmWaitView and by the panels in the
 * scene. Since the servers keep their behaviour until it is changed again, each step builds on the
 * one before.
 */
#include "app/account/GameSDKManager.h"
#include "app/LoginServer.h"
#include "app/RealGame.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/telemetry/HandleLog.h"
#include "app/TestServer.h"
#include "data/AppConst.h"
#include "driver/Launch.h"
#include "engine/Digest.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "relay/MatchServer.h"
#include "script/State.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Selector.h"
#include "stage/screen/TextField.h"
#include "ui/panels/CmWaitView.h"
#include "ui/panels/NoticePanelView.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

#include <mutex>

using namespace drevan;

namespace {

/// The game with a login server, and a log server that records all reports.
class LoginTest : public testing::Test {
protected:
    LoginTest()
    {
        // The members, the game among them, are constructed before this body runs, so the
        // addresses only have to be in place before the test plays its frames.
        AppConst::LoginServerIP = server.Host();
        AppConst::LogServer = logServer.Address("");
        // The consent is stored in advance, because no test here clicks through the agreement
        // windows.
        game.engine.settings.SetInt(AppConst::SettingKey("AgreeAgreement"), 1);
    }
    ~LoginTest() override
    {
        // AppConst outlives the fixture. Without this, later tests in the same process would be
        // pointed at servers that have gone.
        AppConst::LoginServerIP.clear();
        AppConst::LogServer.clear();
    }

    // Null while the login is closed, so it also serves as a condition for RunUntil().
    engine::SceneObject* Panel() { return game.engine.scene.Find("Login"); }
    template <class T>
    T& Part(const std::string& path)
    {
        // The login has to be open and the path has to lead to an object with a T, since nothing
        // is checked here. That is why Enter() tests Panel() first.
        return *game.engine.scene.Find("Login/Login(Clone)/Window/" + path)->GetComponent<T>();
    }
    void Enter(const std::string& name, const std::string& password)
    {
        // The fields are only filled in once the list of servers has arrived, with exactly this
        // one entry. If it never does, the assertion leaves Enter() but not the calling test,
        // which goes on with its next line.
        ASSERT_TRUE(game.RunUntil([&] {
            return Panel() && Part<stage::Selector>("Server").options == std::vector<std::string>{"Rovers(S12)"};
        }));
        Part<stage::TextField>("Name").text = name;
        Part<stage::TextField>("Password").text = password;
        Part<stage::Button>("Enter").Click();
    }

    LoginServer server{{{"marta", "open sesame"}, {"jon", "hunter2"}}};
    // Guards `reports`, which the handler of the log server extends while a test may read it. Both
    // are declared before `logServer` and so outlive it, as its handler uses them through `this`.
    std::mutex mutex;
    std::string reports;
    TestServer logServer{[this](const std::string& request, std::iostream& client) {
        // The length of zero tells the client that the answer is complete, so it needn't wait for
        // the connection to close.
        client << "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
        const std::lock_guard lock(mutex);
        reports += request;
    }};
    // Declared before the game, so that it is there for everything the game logs, from its
    // construction to its destruction.
    engine::LogCapture log;
    RealGame game;
    // Has to follow `game`, from which it is initialized.
    MainManager* const root = game.root;
};

// Covers a wrong password, a silent server, the first login of an account, a lost connection, a
// change of accounts and a log-out, and finally searches everything sent or logged for passwords
// and keys.
TEST_F(LoginTest, FromTheLoginIntoTheMainSceneAndBack)
{
    Enter("marta", "wrong horse");
    ASSERT_TRUE(game.RunUntil([&] { return Part<stage::Label>("Problem").text != ""; }));
    EXPECT_FALSE(root->LoginSuc);
    game.engine.input.Press("Escape");
    game.engine.Frame(0.1);
    EXPECT_EQ(CmWaitView::Instance()->Shown(), CmWaitView::Mode::Confirm); // asks whether to leave the game
    CmWaitView::Instance()->CloseTips();

    // The scene and the connection are separate states: DropClients() below clears the flag
    // without anyone having left the main scene.
    const auto isInGame = [&] { return root->LevelManager()->InSceneMain() && root->ConnectGameServerSuc; };
    server.isSilent = true;
    Enter("marta", "open sesame");
    ASSERT_TRUE(game.RunUntil([] { return CmWaitView::Instance()->Shown() == CmWaitView::Mode::Tips; }));
    // The server has to answer again before the box closes, because closing it starts the next
    // attempt.
    server.isSilent = false;
    CmWaitView::Instance()->CloseTips(); // tries again
    ASSERT_TRUE(game.RunUntil(isInGame));
    EXPECT_EQ(AppConst::UserId, "marta");
    const auto& scene = game.engine.scene;
    ASSERT_TRUE(game.RunUntil([&] { return scene.Find("IntroVideo(Clone)/Pitch(Clone)"); })); // for a new account
    // Skips one film. The last child is looked up on each call, so the second touch can hit
    // Lights(Clone) after the first has hit Pitch(Clone).
    const auto touch = [&] {
        game.engine.Get<stage::Pointer>().Click(*scene.Find("IntroVideo(Clone)")->Children().back()); // the film
        game.engine.Frame(0.1);
    };
    touch();
    EXPECT_TRUE(scene.Find("IntroVideo(Clone)/Lights(Clone)"));
    EXPECT_FALSE(scene.Find("MainPanel"));
    touch();
    EXPECT_TRUE(game.RunUntil([&] { return scene.Find("MainPanel"); }));
    EXPECT_TRUE(game.RunUntil([&] { return root->serverTime->ServerTimeZone == 8; })); // from the server

    // The server receives the number first and then the text, hence "4 lost" below.
    root->Object().GetComponent<HandleLog>()->SendLogToServer("lost", 4);
    EXPECT_TRUE(game.RunUntil([&] { return server.Reported() == "4 lost"; }));
    server.DropClients();
    EXPECT_TRUE(game.RunUntil([&] { return !root->ConnectGameServerSuc; }));
    root->UIManager()->Creat<NoticePanelView>(UiPanelKind::Notice);
    root->LevelManager()->ToLogin();
    EXPECT_FALSE(NoticePanelView::Instance()) << "the notices would cover the login";
    Enter("jon", "hunter2"); // another account
    ASSERT_TRUE(game.RunUntil(isInGame));

    // A log-out reported by the channel has to lead to the login just as ToLogin() does, and also
    // has to forget the user.
    root->GameSDKManager()->OnSDKLogOutCallBack();
    ASSERT_TRUE(game.RunUntil([&] { return Panel(); }));
    EXPECT_FALSE(root->LevelManager()->InSceneMain());
    EXPECT_EQ(AppConst::UserId, "") << "later reports would still name the user";

    std::string all = server.Traffic();
    for (const auto& line : log.Lines())
        all += line.text;
    // Held until the test ends, which is fine as no more frames are played. If it were taken
    // before a RunUntil(), the log server couldn't store a report in the meantime.
    const std::lock_guard lock(mutex);
    // Shows that reports were really recorded. The search for secrets would also succeed on an
    // empty text.
    EXPECT_NE(reports.find("user_name=marta&user_level=1&server_name=Rovers"), std::string::npos);
    all += reports;
    // The mistyped password counts as a secret too, and the last entry is the form that a password
    // with a space takes in a URL.
    std::vector<std::string> secrets = {"wrong horse", "open sesame", "hunter2", "open%20sesame"};
    for (const std::string& key : server.Keys())
        secrets.insert(secrets.end(), {key, engine::Hex(key)});
    // Four fixed strings, plus each key as raw bytes and in hexadecimal: four keys give 4 + 2 * 4
    // = 12.
    EXPECT_GE(secrets.size(), 12u); // there were at least four connections with a key
    for (const std::string& secret : secrets)
        EXPECT_EQ(all.find(secret), std::string::npos) << secret;
}

/// Whatever the servers do during the login, the user can always try again.
TEST_F(LoginTest, OutlastsServersThatFailDuringTheLogin)
{
    game.engine.settings.SetInt("Known_marta", 1); // no films
    const auto isOpen = [](CmWaitView::Mode mode) { return CmWaitView::Instance()->Shown() == mode; };
    const auto hasMessage = [&] { return isOpen(CmWaitView::Mode::Tips); };
    // Only says that no window is open, which would be just as true in the main scene. It means
    // the login here because the user doesn't get any further until the end of the test.
    const auto isAtLogin = [&] { return isOpen(CmWaitView::Mode::Nothing); };
    Enter("marta", "open sesame");
    server.isSilent = true;
    root->LuaManager()->GetState()->Run("Network.OnSocket(2999, Quorvel.ByteBuffer.New())", "test"); // no answer
    ASSERT_TRUE(game.RunUntil(hasMessage));
    // A reference, so it follows the label as its text changes, while `silence` keeps a copy of
    // the first message for the comparison.
    const std::string& message =
        game.engine.scene.Find("CmWaitPanel/Main/windows/n6")->GetComponent<stage::Label>()->text;
    const std::string silence = message;
    CmWaitView::Instance()->CloseTips();                      // tries again
    game.engine.facade->SendMessageCommand("ReLoginMessage"); // the game server can't be reached
    // Waiting for just any message could stop at the old one. After these six seconds of game
    // time, there has to be a message with another text.
    for (int i = 0; i < 60; ++i)
        game.engine.Frame(0.1);
    EXPECT_TRUE(hasMessage() && message != silence) << "this message leads back to the login";
    // Drops the clients again in each round, so that a connection made in the meantime is lost as
    // well.
    ASSERT_TRUE(game.RunUntil([&] {
        server.DropClients();
        return isAtLogin(); // a lost connection closes the message
    }));
    server.isSilent = false;

    // The one login that is allowed is used up at the login server, so the next one, at the game
    // server, fails.
    server.maxLogins = 1; // the game server always hangs up
    Part<stage::Button>("Enter").Click();
    ASSERT_TRUE(game.RunUntil(hasMessage));
    CmWaitView::Instance()->CloseTips();
    // Closing the message leaves no window open, so isAtLogin() holds at once. Without this wait
    // for the next window, the following one would succeed before anything had happened.
    ASSERT_TRUE(game.RunUntil([&] { return !isAtLogin(); })); // asks the login server for the game servers
    ASSERT_TRUE(game.RunUntil(isAtLogin)) << "the user can't choose another server";

    server.maxLogins = 0; // and now the login server
    Part<stage::Button>("Enter").Click();
    ASSERT_TRUE(game.RunUntil(hasMessage));
    // Expects an open message. The silent server lets the next attempt run into a message again,
    // and only then does the answer come, which has to close that message without the user. False
    // if any of these steps fails to happen; the server answers again in either case.
    const auto getsLateAnswer = [&] {
        server.isSilent = true;
        CmWaitView::Instance()->CloseTips(); // tries again
        const bool isLate = game.RunUntil([&] { return !hasMessage(); }) && game.RunUntil(hasMessage);
        server.isSilent = false;
        return isLate && game.RunUntil([&] { return !hasMessage(); });
    };
    ASSERT_TRUE(getsLateAnswer());
    ASSERT_TRUE(game.RunUntil(hasMessage)) << "it has hung up again";
    // Lifts the limit, so this time the late answer lets the user in instead of being another
    // refusal.
    server.maxLogins = SIZE_MAX;
    ASSERT_TRUE(getsLateAnswer());
    ASSERT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("MainPanel"); }));
    EXPECT_FALSE(hasMessage());
}

/// Closing the notices logs the user into the channel, which mustn't end the login to the game server. Nor must a lost
/// connection end a match against the computer.
TEST_F(LoginTest, StaysLoggedInDuringOtherConnections)
{
    game.engine.settings.SetInt("Known_marta", 1); // no films
    Enter("marta", "open sesame");
    ASSERT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("MainPanel"); }));
    // The channel has to be initialized before closing the notices can log the user into it.
    root->GameSDKManager()->SDKDoInit();
    ASSERT_TRUE(game.RunUntil([&] { return root->SDKInited; }));
    root->UIManager()->Creat<NoticePanelView>(UiPanelKind::Notice)->CloseView();
    ASSERT_TRUE(game.RunUntil([&] { return root->GameSDKManager()->isSDKLogin; }));
    script::State& scripts = *root->LuaManager()->GetState();
    // The check is the assert in the script; a failure reaches the test through the result of
    // Run().
    EXPECT_TRUE(scripts.Run("assert(require('logic/Account').IsInGame())", "test"));

    // Also waits until the game has noticed the loss. Otherwise isBack() would still see the old
    // connection and succeed at once.
    const auto loseConnection = [&](int refused) {
        server.DropClients(refused);
        ASSERT_TRUE(game.RunUntil([&] { return !root->ConnectGameServerSuc; }));
    };
    const auto isBack = [&] { return root->ConnectGameServerSuc; };
    CmWaitView& windows = *CmWaitView::Instance();
    loseConnection(0);
    ASSERT_TRUE(game.RunUntil(isBack));
    // A message that was merely late would appear in these two frames.
    game.engine.Frame(0.1);
    game.engine.Frame(0.1);
    EXPECT_EQ(windows.Shown(), CmWaitView::Mode::Nothing) << "the connection was back before a message was due";

    ASSERT_TRUE(scripts.Run("Game.PlayNext()", "test"));
    ASSERT_TRUE(game.RunUntil([&] { return root->LevelManager()->InMatch(); }));
    // Stands for a question that the match asks the user. The connection that returns below may
    // only close its own windows, so this one has to be still open.
    windows.OpenTips("", "Give up?", "", {});
    loseConnection(2);
    ASSERT_TRUE(game.RunUntil(isBack));
    EXPECT_EQ(windows.Shown(), CmWaitView::Mode::Tips);
    windows.CloseTips();
    // The pieces are joined without spaces. Lua accepts this because each one ends with a bracket
    // and the next begins with a word.
    EXPECT_TRUE(scripts.Run("local manager = LuaHelper.GetMatchDataManager()"
                            "local team = manager:GetTeamData(0)"
                            "LuaHelper.GetMainManager():DispatchTeamData(require('logic/Squads').Home(), true)"
                            "assert(manager:GetTeamData(0) == team)", // the match keeps its team
                            "test"));
    game.engine.Frame(0.1);
    EXPECT_EQ(root->LevelManager()->CurrentScene, EScene::SceneBattle_new);

    // The connection is lost right after the match has ended, so the new login and the result come
    // at about the same time.
    Launch::Instance()->Do([](Match&) { Launch::Instance()->EndMatch(MatchEndType::MatchEnd); });
    loseConnection(2);
    const auto showsResult = [&] { return game.engine.scene.Find("FinishPanel") != nullptr; };
    ASSERT_TRUE(game.RunUntil([&] { return isBack() && showsResult(); }));
    // One more frame, in case the restored connection closes the result again.
    game.engine.Frame(0.1);
    EXPECT_TRUE(showsResult());

    loseConnection(1000);
    // Only the scene is awaited, not isBack(): leaving a match has to work without a connection.
    root->LevelManager()->LeaveMatch();
    EXPECT_TRUE(game.RunUntil([&] { return root->LevelManager()->InSceneMain(); }));
}

/// Matches against rivals use another server, which has no accounts.
TEST_F(LoginTest, ReturnsToItsServerAfterAnOnlineMatch)
{
    game.engine.settings.SetInt("Known_marta", 1);
    Enter("marta", "open sesame");
    ASSERT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("MainPanel"); }));
    // Optional, so that the server can be closed in the middle of the test.
    std::optional<MatchServer> matchServer(std::in_place);
    script::State& scripts = *root->LuaManager()->GetState();
    scripts.Run("Panels.Open('Match') Game.Join('127.0.0.1:" + std::to_string(matchServer->Port()) + "', 1)", "test");
    ASSERT_TRUE(game.RunUntil([] { return Launch::Instance(); }));
    // Compared after the match: only a further connection with a key shows that the game has
    // returned to its own server.
    const size_t logins = server.Keys().size();
    scripts.Run("Network.OnSocket(2009, Quorvel.ByteBuffer.New())", "test"); // a rival tries to log the user out
    Launch::Instance()->GameStart();
    Launch::Instance()->Do([](Match&) { Launch::Instance()->EndMatch(MatchEndType::MatchEnd); });
    matchServer.reset(); // the user who runs this server may close it right after the match
    EXPECT_TRUE(game.RunUntil([&] { return game.engine.scene.Find("FinishPanel") && server.Keys().size() > logins; }));
    // One second of game time, in which the finished login could still close the result.
    for (int i = 0; i < 10; ++i)
        game.engine.Frame(0.1);
    EXPECT_TRUE(game.engine.scene.Find("FinishPanel")) << "the user hasn't read the result yet";
    root->LevelManager()->ToMenu();
    EXPECT_TRUE(game.RunUntil([&] { return root->LevelManager()->InSceneMain(); }));
    // The table is shared with the scripts, so each Get() sees the current side.
    const auto match = scripts.Globals().Get<script::Table>("Game").Get<script::Table>("match");
    EXPECT_TRUE(game.RunUntil([&] { return match.Get<int>("side") == 0; })) << "against the computer";
}

} // namespace
