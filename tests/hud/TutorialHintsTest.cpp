#include "hud/TutorialHints.h"

#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "hud/ScreenPackages.h"
#include "presentation/MatchAudioMgr.h"
#include "stage/sound/Audio.h"

using namespace drevan;
using engine::SceneObject;

namespace {

/// A match with hints, in which a test can set up any situation and choose which rows of TutorialGuide.csv may be
/// shown.
class TutorialHintsTest : public LaunchedMatch {
protected:
    using Pose = std::function<void(Match&)>;

    TutorialHintsTest()
    {
        ConfigMgr::Instance().ReadBinDone(DemoTables()); // fresh tables, since the test changes their rows
        AddScreenPackages(engine);
        SetLanguage(2);
        PrepareMatch(state, "hints");
        MatchSetting::Instance().SetAutoModeFlag(false);
        launch = &engine.scene.Create("Launch").AddComponent<Launch>();
        launch->InitGame(NewData(), DemoContent(), {.seed = 7});
        launch->GameStart();
        engine.input.Press("S"); // the user takes the kick-off
        for (int i = 0; i < 250; ++i)
            engine.Frame(1 / 30.0);
        engine.input.Release("S");
    }

    /// Shows a new match screen on which only the given rows may appear, once each.
    void Begin(std::initializer_list<int32_t> ids)
    {
        if (auto* old = MatchPanelView::Instance()) old->Object().Destroy();
        for (auto& row : ConfigMgr::Instance().Table()->TutorialGuide) {
            row.TriggerCount = std::ranges::count(ids, row.ID);
            row.TriggerTime = {0, 90};
        }
        launch->userInput.ModeSwitched(true); // the user plays, not the computer
        launch->ProcessNum = 3;
        Hold([](Match&) {}, 5);
        view = MatchPanelView::Create(engine.scene, *launch);
    }
    /// Keeps up a situation for a number of frames, 30 per second.
    void Hold(const Pose& pose, int frames)
    {
        for (int i = 0; i < frames; ++i) {
            launch->Do([&](Match& match) { pose(match); });
            engine.Frame(1 / 30.0);
        }
    }
    void Tap()
    {
        engine.input.BeginTouch(1, {300, 200});
        engine.Frame(1 / 30.0);
        engine.input.EndTouch(1);
        engine.Frame(1 / 30.0);
        engine.Frame(1 / 30.0);
    }

    bool IsShown(int32_t id) const
    {
        const SceneObject& guide = *view->Guide()->Object().Parent();
        if (id == 1) return guide.FindBelow("Guide_Attack")->IsActive();
        const auto* row = ConfigMgr::Instance().Table()->GetTutorialGuideByID(id);
        std::string text = LTLocalization::GetText(row->TextTitle.substr(0, row->TextTitle.find('|')));
        return HasText(guide, text.substr(0, text.find('{')));
    }
    static bool HasText(const SceneObject& object, const std::string& text)
    {
        const auto* label = object.GetComponent<stage::Label>();
        if (!object.IsActive()) return false;
        return (label && label->text.starts_with(text)) ||
               std::ranges::any_of(object.Children(), [&](const auto& child) { return HasText(*child, text); });
    }

    Launch* launch;
    MatchPanelView* view = nullptr;
};

// Places are in metres, with the goal that the user attacks at x = 55.

IntVector3 PlaceOf(const MatchTeam& own, double x, double y)
{
    return {std::llround(x * 10000) * own.AttackSide(), std::llround(y * 10000), 0};
}

/// Gives one team the ball at the given place, as if it had had it for three seconds. The user's player stands there,
/// too, and nobody else is near.
void GiveBall(Match& match, bool toUser, double x, double y)
{
    MatchTeam &own = match.UserTeam(), &opponents = match.OtherTeam();
    DemoMatch::State(own).hasBallInReach = DemoMatch::State(own).isAttacking = toUser;
    DemoMatch::State(opponents).hasBallInReach = DemoMatch::State(opponents).isAttacking = !toUser;
    DemoMatch::State(own).momentum = toUser ? 1 : 0;
    auto& possession = DemoMatch::State(match.data).roundPossessionMs;
    possession[own.TeamIndex()] = toUser ? 3010 : -3010;
    possession[opponents.TeamIndex()] = -possession[own.TeamIndex()];
    for (MatchPlayer* player : opponents.Players())
        player->PlaceAt(PlaceOf(own, -50, 30), {});
    match.ball.SetPosition(PlaceOf(own, x, y));
    if (MatchPlayer* player = own.CurrentUserPlayer()) player->PlaceAt(PlaceOf(own, x, y), PlaceOf(own, 55, 0));
}
auto OwnBall(double x, double y = 0)
{
    return [=](Match& match) { GiveBall(match, true, x, y); };
}
auto OpponentBall(double x, double y = 0)
{
    return [=](Match& match) { GiveBall(match, false, x, y); };
}
void FaceOpponent(Match& match)
{
    GiveBall(match, false, -20, 0);
    match.OtherTeam().BallChaser().PlaceAt(PlaceOf(match.UserTeam(), -19, 0), {});
}
/// Gives the user a player whose first skill is the given one: 1002 needs just a press, 1003 a swipe.
auto SkilledPlayer(int32_t id, bool isActive = false)
{
    return [=](Match& match) {
        for (MatchPlayer* player : match.UserTeam().Players())
            if (!player->Skills().empty() && player->Skills().front().Id() == id) {
                if (match.UserTeam().CurrentUserPlayer() != player) match.UserTeam().SetActivePlayer(*player);
                auto& skill = DemoMatch::State(player->Skills().front());
                skill.cooldownEnd = 0;
                skill.activeUntil = isActive ? match.PlayingTime() + 1000 : 0;
            }
        GiveBall(match, true, 10, 0);
    };
}
auto OwnSetPiece(SetPieceType kind)
{
    return [=](Match& match) {
        auto& referee = DemoMatch::State(match.referee);
        referee.active = true;
        referee.setPieceType = kind;
        referee.side = match.UserSide();
    };
}

} // namespace

TEST_F(TutorialHintsTest, SayWhatToDoUntilItIsDone)
{
    const auto press = [](const char* key) { return [=](Match&) { engine::Engine::Current().input.Press(key); }; };
    const auto leave = [](Match&) { Launch::Instance()->userInput.ModeSwitched(false); };
    const struct {
        int32_t id;
        Pose begins, ends;
        bool isAuto = false;
    } kCases[] = {
        {1, OwnBall(-30), {}},
        {2, OpponentBall(0), press("S")},
        {3, FaceOpponent, press("A")},
        {4, OwnBall(0), press("E")},
        {5, OwnBall(33.0001), press("D")},
        {7, OwnBall(0), leave},
        {8, OwnBall(0), press("S"), true},
        {9, OwnBall(45), OwnBall(0), true},
        {11, OwnBall(45, 30), press("S")},
    };
    for (const auto& [id, begins, ends, isAuto] : kCases) {
        SCOPED_TRACE(id);
        Begin({id});
        if (isAuto) launch->userInput.ModeSwitched(false);
        for (int i = 0; i < 130 && !IsShown(id); ++i)
            Hold(begins, 1);
        EXPECT_TRUE(IsShown(id));
        const Pose both = [&](Match& match) {
            begins(match);
            if (ends) ends(match);
        };
        Hold(both, ends ? 3 : 95); // the arrow of row 1 disappears after three seconds
        EXPECT_FALSE(IsShown(id));
        for (const char* key : {"S", "A", "D", "E"})
            engine.input.Release(key);
    }
}

TEST_F(TutorialHintsTest, PauseTheMatchForAPage)
{
    const struct {
        int32_t id;
        Pose opens;
    } kCases[] = {
        {12, [](Match&) {}},
        {13, OwnBall(0)},
        {14, OwnBall(-20)},
        {15, OwnBall(45, 30)},
        {16, OwnBall(20)},
        {17, OwnBall(40)},
        {18, OwnBall(0)},
        {19, OpponentBall(-20)},
        {20, [](Match&) { MatchPanelView::Instance()->Hints()->ShowFatiguePage(); }},
        {21, FaceOpponent},
        {22, SkilledPlayer(1002, true)},
        {23, [](Match&) { MatchPanelView::Instance()->Hints()->ShowRoutinePage(); }},
        {24, SkilledPlayer(1003)},
        {25, [](Match&) { engine::Facade::Instance().SendMessageCommand("ShowMatchEndBtn", 2); }},
        {26, [](Match&) { Launch::Instance()->userInput.ModeSwitched(false); }},
        {27, OwnSetPiece(SetPieceType::Corner)},
        {28, OwnSetPiece(SetPieceType::Penalty)},
    };
    for (const auto& [id, opens] : kCases) {
        SCOPED_TRACE(id);
        Begin({id});
        for (int i = 0; i < 130 && !IsShown(id); ++i)
            Hold(opens, 1);
        EXPECT_TRUE(IsShown(id));
        EXPECT_EQ(launch->ProcessNum, 0); // no tick runs
        Hold([](Match&) {}, 65);          // a page can be closed after two seconds
        Tap();
        EXPECT_FALSE(IsShown(id));
        EXPECT_EQ(launch->ProcessNum, 3);
    }
}

TEST_F(TutorialHintsTest, LeaveTimeToReadAPage)
{
    Begin({12});
    ASSERT_TRUE(IsShown(12));
    const SceneObject& continueText = *view->Object().FindBelow("GuidePage")->Find("bg/Tips");
    engine.input.Press("Escape"); // doesn't open a menu over the page
    Hold([](Match&) {}, 55);
    engine.input.Release("Escape");
    Tap();
    EXPECT_TRUE(IsShown(12) && !continueText.IsActive()) << "after 1.9 s";
    Hold([](Match&) {}, 90);
    EXPECT_TRUE(IsShown(12) && continueText.IsActive()) << "after 4.9 s";
    Hold([](Match&) {}, 6);
    EXPECT_FALSE(IsShown(12));
}

TEST_F(TutorialHintsTest, KeepTheExplainedButtonsVisible)
{
    Begin({26});
    launch->userInput.ModeSwitched(false);
    for (int i = 0; i < 130 && !IsShown(26); ++i)
        Hold([](Match&) {}, 1);
    Hold([](Match&) {}, 2);
    EXPECT_TRUE(IsShown(26));
    EXPECT_TRUE(view->Object().FindBelow("AutoPlay")->IsActive());
    EXPECT_TRUE(view->Object().FindBelow("Strategy")->IsActive());
}

TEST_F(TutorialHintsTest, DontAppearInOnlineMatches)
{
    MatchSetting::Instance().SetOnlineSync(true);
    Begin({12});
    EXPECT_FALSE(view->Hints());
}

TEST_F(TutorialHintsTest, StaySilentWhenSoundsAreOff)
{
    auto& audio = engine.Get<stage::Audio>();
    ASSERT_TRUE(audio.OpenVirtualDevice());
    engine.scene.Create("Sounds").AddComponent<MatchAudioMgr>();
    Begin({});
    MatchSetting::Instance().SetMusic(false);
    view->Guide()->ShowGuideAudio("Voice/coach_1");
    engine.Frame(1 / 30.0);
    EXPECT_LT(std::ranges::max(audio.RenderSamples(1)), 0.001f);
}

TEST_F(TutorialHintsTest, ResetTheirClocksWithANewMatch)
{
    Begin({12, 13});
    Hold([](Match&) {}, 160); // page 12 closes after five seconds
    launch->BeginAnew(7, SFix::kHalf);
    Hold(OwnBall(0), 30);
    EXPECT_TRUE(IsShown(13));
}

/// The hint for a shot appears less than 22 m from the goal line.
TEST_F(TutorialHintsTest, KnowHowNearTheGoalIs)
{
    Begin({5});
    Hold(OwnBall(33), 10);
    EXPECT_FALSE(IsShown(5));
    Hold(OwnBall(33.0001), 1);
    EXPECT_TRUE(IsShown(5));
}

/// A page explains the skill, and then a hint slows the match down so that the user can try it.
TEST_F(TutorialHintsTest, LetTheUserTryASkill)
{
    Begin({24, 6});
    Hold(SkilledPlayer(1003), 10);
    EXPECT_TRUE(IsShown(24));
    Hold([](Match&) {}, 160); // the page closes after five seconds
    Hold(SkilledPlayer(1003), 3);
    EXPECT_TRUE(IsShown(6));
    launch->Do([](Match& match) { EXPECT_TRUE(match.IsSlowMotion()); });
    engine.Frame(1 / 30.0);
}
