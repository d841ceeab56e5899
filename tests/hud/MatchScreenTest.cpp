/*
 * Puts the match screen into one state after another and checks what the user gets to see. The
 * fixture starts a match from a fixed seed and stops it; a test then creates a MatchPanelView for
 * it and triggers a state with a message, a direct call or simulated input. The first test runs
 * through a table of such states, compares pictures and walks the object tree for texts that don't
 * fit and buttons that can't be reached. The others check when input takes effect and that no
 * player is left out. Static instances give access to match and screen, so the screen has to exist
 * before a state is triggered.
 */
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Facade.h"
#include "hud/ScreenPackages.h"
#include "hud/TutorialHints.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

using namespace drevan;
using engine::SceneObject;

namespace {

/// A state of the match screen: the kind of match, and the action that leads to it.
struct Scene {
    // The name ends up in the failure messages and in the name of the picture, so it has to be
    // unique; the kind is the key that PrepareMatch looks up.
    const char *name, *kind;
    std::function<void(Match&)> act;
    const char* touched = nullptr; ///< what the user presses to choose an input device; shows the controls, too
};

// Works only while a match screen exists, since the instance is used without a check.
GuideLayer& Guide() { return *MatchPanelView::Instance()->Guide(); }

void Send(const char* message, int value) { engine::Facade::Instance().SendMessageCommand(message, value); }

void Score(Match& match)
{
    // No goal is played here, so the scorer, the time and the count are written by hand before the
    // message announces the goal.
    TeamData& team = *match.data.GetTeamData(0);
    team.GoalPlayName = {"Rasko Vennic"};
    team.GoalTime = {"12\""};
    match.data.SetGoalCount(0, 1);
    match.outbox.Send(GoalScored{.side = 0, .scorer = 9});
}

// Sends the click through the pointer, as a user would, instead of calling the button's handler.
// The object must exist below the screen, since the result of the search is used unchecked.
void Click(const char* name)
{
    auto& engine = engine::Engine::Current();
    engine.Get<stage::Pointer>().Click(*MatchPanelView::Instance()->Object().FindBelow(name));
}

// Every row gets a match of its own, so the order of the rows doesn't matter. A row without a
// touched key is shown without the controls.
const Scene kScenes[] = {
    {"board", "friendly", [](Match& match) { match.outbox.Send(PhaseShown{MatchPhase::FirstHalf}); }},
    {"goal", "friendly", Score},
    {"card", "friendly",
     [](Match& match) {
         match.outbox.Send(PlayerEvent{PlayerEventKind::YellowCard, 5, 90000}); // in minute 36 of the match clock
         match.outbox.Send(AdvantageShown{});
     }},
    {"waiting", "friendly", [](Match&) { Send("ShowWaitRival", 18); }},
    {"time-out", "league",
     [](Match& match) {
         match.outbox.Send(TimeoutAnswered{.side = 1, .answer = 1});
         DemoMatch::State(match).isPaused = true;
         match.outbox.Send(TimeoutBegun{});
     }},
    {"chat", "cup", [](Match&) { Click("Chat"); }},
    {"tasks", "story",
     [](Match& match) {
         match.outbox.Send(StoryProgress{StoryProgress::Kind::MayEnd, 2});
     }},
    {"task-failed", "story", [](Match& match) { match.outbox.Send(StoryProgress{StoryProgress::Kind::Failed}); }},
    {"score", "score", [](Match&) { Send("ShowSettingTips", 1); }},
    {"guide-prompt", "hints", [](Match&) { Guide().ShowGuideInfo(GuideGesture::SwipeUp, 1, 0, false); }, "Pitch"},
    {"guide-keys", "hints", [](Match&) { Guide().ShowGuideInfo(GuideGesture::Hold, 2, 1, false); }, "S"},
    {"guide-dialogue", "hints", [](Match&) { Guide().ShowGuideDialog(4, 1); }, "Pitch"},
    {"guide-tips", "hints",
     [](Match&) {
         // Three of the five places are filled; the last two stay empty strings.
         std::array<std::string, 5> tips;
         std::ranges::transform(std::array{"Hint_Slide", "Hint_Direction", "Hint_Cross"}, tips.begin(),
                                [](const char* key) { return LTLocalization::GetText(key); });
         Guide().ShowTips(tips, 1, false);
     },
     "Pitch"},
    {"guide-choice", "hints",
     [](Match&) {
         Guide().InitGuideChoice({"Page_Shoot", "Page_Defend", "Page_Corner"});
         Guide().ShowGuideChoice(2, 1);
     }},
    {"guide-teams", "hints",
     [](Match&) {
         Guide().ShowTeamChoice({1, 4}, "");
     }},
    {"guide-finish", "hints",
     [](Match&) { Guide().ShowGuideFinish(true, LTLocalization::GetText("Page_Coach_Text")); }},
    {"guide-skip", "hints",
     [](Match&) {
         Guide().ShowSkip();
         Guide().ShowGuideTips(LTLocalization::GetText("Training_MoveTo"));
     }},
    {"guide-count", "hints", [](Match&) { Guide().ShowGuideCD(9, LTLocalization::GetText("Guide_FirstShot")); }},
    {"guide-page", "hints", [](Match&) { MatchPanelView::Instance()->Hints()->ShowFatiguePage(); }, "Pitch"},
    {"attack", "friendly", [](Match&) { Launch::Instance()->userInput.AwaitButton(e_ButtonFunction_ShortPass); },
     "Pitch"},
    {"defence", "friendly", [](Match&) { Launch::Instance()->userInput.AwaitButton(e_ButtonFunction_Sliding); },
     "Pitch"},
    {"coach", "friendly",
     [](Match& match) {
         match.UserTeam().ReleaseUserControl(false);
         match.SetAllowChangeControl(true);
     },
     "Pitch"},
    {"routine", "friendly",
     [](Match& match) {
         match.outbox.Send(RoutineShown{
             .side = 0, .routine = 101, .group = 1, .power = 20, .steps = {{{9, 8}, {8, 9}}}, .stepCount = 2});
     },
     "Pitch"},
    {"keys", "friendly", [](Match&) {}, "F5"}, // F5 does nothing; a key of the game could close the list
    {"replay", "friendly", [](Match& match) { match.outbox.Send(ReplayRequested{}); }},
};

class MatchScreenTest : public LaunchedMatch {
protected:
    MatchScreenTest()
    {
        AddScreenPackages(engine);
        engine.settings.SetInt(AppConst::SettingKey("EmojiGuide"), 1); // the user has opened the chat before
        MatchSetting::Instance().SetAutoModeFlag(false);
    }
    // The screen parameters are static and outlive the fixture. Without this, the notch of the
    // last wide picture would still apply in the next test.
    ~MatchScreenTest() override { AppConst::SetScreenParam(false, 1280, 720, 1, 1, 1); }

    /// Starts a match and stops it before the kick-off, which its user takes.
    Launch& Start(const char* kind)
    {
        // The test of all scenes calls Start once per scene, so the match of the scene before has
        // to go first.
        if (Launch::Instance()) Launch::Instance()->Object().Destroy();
        Frames(1);
        SetLanguage(2);
        PrepareMatch(state, kind);
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        // The same seed each time keeps the course of the match repeatable, which the comparison
        // of pictures depends on.
        launch.InitGame(NewData(), DemoContent(), {.seed = 7});
        launch.showsPauses = true;
        launch.GameStart();
        Frames(170);
        launch.ProcessNum = 0;
        return launch;
    }

    /// Hides everything that is visible only during play.
    static void HidePlay()
    {
        for (const MatchRoot root : {MatchRoot::Controls, MatchRoot::Play})
            MatchPanelView::Instance()->Root(root).SetActive(false);
    }
    // Takes a picture of 640 by 360 pixels, or 780 by 360 for the wide screen. The new size
    // remains set afterwards, so checks that follow see the layout of this picture.
    engine::Picture TakeScreenshot(bool isWide, bool hasControls)
    {
        AppConst::SetScreenParam(isWide, 1280, 720, 1, isWide ? 0.928f : 1, 1); // the notch takes 7 per cent
        const auto take = [&] { return engine.Get<stage::Graphics>().TakePicture(isWide ? 780 : 640, 360); };
        take(); // the screen takes its size from the first picture
        Frames(1);
        // Hiding comes after the last frame, so that no update can show these parts again before
        // the picture is taken.
        if (!hasControls) HidePlay();
        return *take();
    }
    // Descends from the given object and skips whatever lies below an inactive one. That is why
    // it's enough to ask each object for its own state: its parents on the way down were active.
    void CheckTexts(const SceneObject& object, const std::string& scene)
    {
        if (!object.IsActiveSelf()) return;
        if (auto* label = object.GetComponent<stage::Label>(); label && !label->text.empty()) {
            const engine::Vector2 text = label->TextSize(), room = object.GetComponent<stage::Widget>()->Area().Size();
            EXPECT_EQ(label->text.find("[NoDefine]"), std::string::npos) << scene << ": " << label->text;
            // A text may exceed its widget a little, by 1 unit in width and 8 in height: in a
            // widget 30 high, a text of 38 passes and one of 39 fails.
            EXPECT_LE(text.x, room.x + 1) << scene << ": " << label->text;
            EXPECT_LE(text.y, room.y + 8) << scene << ": " << label->text;
        }
        for (const auto& child : object.Children())
            CheckTexts(*child, scene);
    }
    /// Checks that nothing covers a button: a touch at its centre has to reach it.
    void CheckButtons(const SceneObject& object, const std::string& scene)
    {
        if (!object.IsActive()) return;
        // A window or page is meant to cover the buttons, so none is checked while one is open.
        if (object.GetComponent<stage::Button>() && !IsCovered()) {
            const auto& graphics = engine.Get<stage::Graphics>();
            const engine::Vector3 place = object.transform.Position();
            const auto* canvas = stage::Canvas::Of(object);
            // Pixels per canvas unit. Positions count from the middle of the canvas, pixels from a
            // corner, hence the added half size. On a canvas of 1280 by 720 shown 360 pixels high,
            // the unit is 0.5, and a button centred at (100, -200) is touched at ((100 + 640) *
            // 0.5, (-200 + 360) * 0.5) = (370, 80).
            const float unit = static_cast<float>(graphics.ScreenHeight()) / canvas->Size().y;
            // The centre of the area is added because an object's position needn't be the middle
            // of its widget.
            const engine::Vector2 area = object.GetComponent<stage::Widget>()->Area().At({0.5f, 0.5f});
            const engine::Vector2 pixel{(place.x + area.x + canvas->Size().x / 2) * unit,
                                        (place.y + area.y + canvas->Size().y / 2) * unit};
            const SceneObject* touched = engine.Get<stage::Pointer>().At(pixel);
            // The touch may hit a child of the button, such as its label, which counts as well. If
            // the climb passes the root without meeting the button, touched ends as null and the
            // check fails.
            while (touched && touched != &object)
                touched = touched->Parent();
            EXPECT_TRUE(touched) << scene << ": " << object.name << " lies under something";
        }
        for (const auto& child : object.Children())
            CheckButtons(*child, scene);
    }
    /// True while a window or a page covers the screen.
    static bool IsCovered()
    {
        const auto& windows = MatchPanelView::Instance()->Root(MatchRoot::Panels).Children();
        const TutorialHints* hints = MatchPanelView::Instance()->Hints();
        return std::ranges::any_of(windows, [](const auto& window) { return window->IsActive(); }) ||
               (hints && hints->HasPage());
    }
};

} // namespace

/// Shows every scene in three languages, on an ordinary screen and on a wide one with a notch.
TEST_F(MatchScreenTest, FitsEverythingOnTheScreen)
{
    for (const Scene& scene : kScenes) {
        Launch& launch = Start(scene.kind);
        // One row per language, with the ordinary screen on the left and the wide one on the
        // right. The wide picture in language 3 goes to x = 640, y = (3 - 1) * 360 = 720.
        engine::Picture sheet(640 + 780, 3 * 360);
        for (int language = 1; language <= 3; ++language) {
            // The language is set before the screen is created, so the texts it fetches while it
            // is built are already in that language.
            SetLanguage(language);
            SceneObject& screen = MatchPanelView::Create(engine.scene, launch)->Object();
            if (scene.touched) {
                // The key is held for a frame so that the screen can notice it, and comes before
                // the action, which then finds the input device chosen.
                engine.input.Press(scene.touched);
                Frames(1);
                engine.input.Release(scene.touched);
            }
            launch.Do(scene.act);
            Frames(16);
            const TutorialHints* hints = MatchPanelView::Instance()->Hints();
            if (hints && hints->HasPage()) Frames(60); // until the page says how to continue
            for (const bool isWide : {false, true}) {
                // The picture has to come before the checks: it sets the screen size and hides the
                // controls where the scene has none, so both checks judge what the picture shows.
                sheet.Paste(TakeScreenshot(isWide, scene.touched), isWide ? 640 : 0, (language - 1) * 360);
                CheckTexts(screen, scene.name);
                CheckButtons(screen, scene.name);
            }
            screen.Destroy();
            // The three languages share one match, and an action may have paused it; the next
            // language has to start from a running one.
            launch.LeavePause();
            Frames(2);
        }
        EXPECT_TRUE(stage::LooksLike(sheet, std::string("match-") + scene.name));
    }
}

/// A key pressed in the first second is still meant for play, so it doesn't close the result.
TEST_F(MatchScreenTest, ShowsAnExerciseResultForASecond)
{
    Launch& launch = Start("hints");
    const SceneObject& screen = MatchPanelView::Create(engine.scene, launch)->Object();
    Guide().ShowGuideFinish(true, "Scored");
    // A call takes four frames. The first press therefore comes right after the result appears,
    // the second more than 60 frames later.
    const auto isShownAfterAKick = [&] {
        engine.input.Press("S");
        Frames(2);
        engine.input.Release("S");
        Frames(2);
        // Closing turns the object off but doesn't remove it, so it can still be found here.
        return screen.FindBelow("GuideFinish")->IsActiveSelf();
    };
    EXPECT_TRUE(isShownAfterAKick());
    Frames(60);
    EXPECT_FALSE(isShownAfterAKick());
}

/// A finger that was still steering when the dialogue opened doesn't close it.
TEST_F(MatchScreenTest, WaitsForANewTouchInADialogue)
{
    MatchPanelView::Create(engine.scene, Start("hints"));
    int taps = 0;
    Guide().onTouchUp = [&] { ++taps; };
    // Both touches use the same finger and place, so they differ only in whether they began before
    // or after the dialogue opened.
    engine.input.BeginTouch(1, {300, 200});
    Frames(2);
    Guide().ShowGuideDialog(4, 1);
    // The first round lifts the old finger, which doesn't count, and puts it down again; the
    // second round lifts this new touch, which does.
    for (const int expected : {0, 1}) {
        engine.input.EndTouch(1);
        Frames(2);
        EXPECT_EQ(taps, expected);
        engine.input.BeginTouch(1, {300, 200});
        Frames(2);
    }
}

/// An early press may still be meant for play, or for closing the dialogue before.
TEST_F(MatchScreenTest, GivesTheUserTimeToReadBeforeChoosing)
{
    const SceneObject& screen = MatchPanelView::Create(engine.scene, Start("hints"))->Object();
    Guide().ShowTeamChoice({1, 2}, "");
    for (const bool isRead : {false, true}) {
        // The first press comes 5 frames after the choice opens and must leave it open. The second
        // comes after 5 + 2 + 40 = 47 frames and must close it.
        Frames(isRead ? 40 : 5);
        engine.input.Press("Return");
        Frames(2);
        engine.input.Release("Return");
        EXPECT_EQ(screen.FindBelow("GuideChoice")->IsActiveSelf(), !isRead);
    }
}

/// On a small pitch, the indices of the players have gaps.
TEST_F(MatchScreenTest, ShowsAllPlayersOnASmallPitch)
{
    Launch& launch = Start("small");
    const SceneObject& screen = MatchPanelView::Create(engine.scene, launch)->Object();
    size_t count = 0;
    launch.Do([&](Match& match) {
        for (const int32_t side : {0, 1})
            for (const MatchPlayer* player : match.TeamAt(side).Players()) {
                // Uses the player's own index, not a running number, as that is where the gaps
                // occur.
                match.outbox.Send(StaminaChanged{.player = player->GetPlayerIndex(), .change = -5});
                ++count;
            }
    });
    Frames(3);
    // Makes sure that the match really has the small teams; otherwise the comparison below would
    // prove little.
    EXPECT_EQ(count, 10);
    EXPECT_EQ(screen.FindBelow("SkillTextRoot")->Children().size(), count);
}
