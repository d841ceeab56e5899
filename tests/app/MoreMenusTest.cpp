/*
 * Plays through the guide, the map, the league, the cards and the films, mostly by touch, and
 * finally compares pictures of them with stored ones. Simple touches go through Touch, whereas
 * drags are made of BeginTouch, MoveTouch and EndTouch with frames in between, so that the screen
 * sees each stage. Where something is on the screen is worked out just before it is touched, after
 * a picture has been taken.
 */
#include "app/MenuFixture.h"
#include "app/scripts/LuaManager.h"
#include "script/State.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/sound/Audio.h"
#include "stage/sound/AudioSource.h"

using namespace drevan;
using engine::Picture;
using MoreMenusTest = MenuFixture;

// Follows the guide by touching whatever it points at until it ends, then starts and leaves it
// repeatedly to look for leftovers, and finally interrupts it with a story.
TEST_F(MoreMenusTest, AGuideLeadsFromButtonToButton)
{
    const auto find = [&](const std::string& part) { return engine->scene.Find("GuidePanel/Guide/" + part); };
    // Waits a moment and then looks for the cover, or else for the spot in the mask. Null means
    // that the guide wants no touch now, because it has ended or is waiting, and this is also what
    // ends the loop below.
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
        // Records the way through the menus by their initials, one letter for each menu shown
        // after a touch. The limit below stops a guide that never ends; the expected way has 10
        // letters.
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
        // The state after the first round is the measure for the other 19. Since count waits three
        // seconds, it is called only here and once after the loop.
        if (i == 0) afterFirst = count();
    }
    EXPECT_EQ(count(), afterFirst);

    const auto run = [&](const char* script) { root->LuaManager()->GetState()->Run(script, "test"); };
    run("require('view/Guide').Begin(1)");
    step();
    // Calls the guide's callback directly with a step that tells a story, which opens "Dialogue".
    // The guide must then offer nothing to touch, and go on once that panel is closed.
    run("local step = GuideDataInfo.New() step.GuideType, step.StoryId = 3, 1 Game.guideCallBack(step)");
    Run(0.5);
    EXPECT_TRUE(IsShown("Dialogue"));
    EXPECT_FALSE(step()); // the guide waits until the story has been told
    Util::CallMethod("Game", "ClosePanel", {"Dialogue"});
    EXPECT_TRUE(step());
}

TEST_F(MoreMenusTest, ATokenWalksOverAMap)
{
    Start("en", "show/Map");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Map"); }));
    Touch(*Find("Map", "View/Sheet/Ways/Harbour")->Children()[1]);
    // Three seconds are enough for the figure at the harbour to disappear but not for the walk to
    // end, so the closing text must not be there yet.
    Run(3);
    EXPECT_FALSE(Find("Map", "View/Sheet/People/Harbour"));
    EXPECT_EQ(Find("Map", "End")->GetComponent<stage::Label>()->text, "");
    EXPECT_TRUE(RunUntil([&] { return Find("Map", "End")->GetComponent<stage::Label>()->text == "Here we are!"; }));
    Run(2.2);
    EXPECT_TRUE(IsShown("Main"));
}

TEST_F(MoreMenusTest, AFingerMovesTheMapOfTheLeague)
{
    Start("en", "show/Map");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Map"); }));
    Touch("Map", "League");
    ASSERT_TRUE(IsShown("League"));
    const engine::SceneObject& stage = *engine->scene.Find("LeagueStage(Clone)");
    // Gives the place of an object of the league's own stage in pixels, as seen by the camera of
    // that stage. The picture taken first brings the camera up to date, and the depth in z is
    // dropped.
    const auto pixelOf = [&](const char* part) {
        TakePicture();
        const engine::Vector3 seen =
            stage.Find("Camera")->GetComponent<stage::Camera>()->WorldToScreen(stage.Find(part)->transform.Position());
        return engine::Vector2{seen.x, seen.y};
    };
    // The finger will move 200 pixels along x and 50 along y: a city at (400, 300) would have to
    // end up at (200, 250).
    const engine::Vector2 city = pixelOf("Map/Cities/Velmont"), target = city - engine::Vector2{200, 50};
    const auto isNearTarget = [&](const char* part, float pixels) {
        const engine::Vector2 offset = pixelOf(part) - target;
        return std::hypot(offset.x, offset.y) < pixels;
    };
    engine->input.BeginTouch(1, city);
    Run(0.05);
    engine->input.MoveTouch(1, target);
    Run(0.05);
    engine->input.EndTouch(1);
    Run(0.1);
    EXPECT_TRUE(isNearTarget("Map/Cities/Velmont", 3));
    const std::string& shown = Find("League", "City/Name/text")->GetComponent<stage::Label>()->text;
    // Dragging must move the map without choosing the city under the finger. The reference shown
    // follows the label, so the same variable shows the new name after the plain touch below.
    EXPECT_EQ(shown, "Aldermoor");

    engine->input.BeginTouch(1, target);
    Run(0.05);
    engine->input.EndTouch(1);
    Run(1);
    EXPECT_EQ(shown, "Velmont");
    // The ball has to come to the chosen city. The limit is wider than the 3 pixels for the drag,
    // as the ball needn't be exactly on the city's own point.
    EXPECT_TRUE(isNearTarget("Map/Ball", 30));
    Touch("League", "Header/Back");
    EXPECT_TRUE(IsShown("Map"));
    EXPECT_FALSE(engine->scene.Find("LeagueStage(Clone)"));
}

TEST_F(MoreMenusTest, AFingerDragsCardsIntoTheTeam)
{
    Start("en", "show/Cards");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Cards"); }));
    // Every drag first goes to a corner and then to its goal, so the card is always taken out of
    // the hand, even if it is dropped where it came from. The goal is worked out before the call,
    // while the card is still in its place.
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
    // No object called "Lifted" may be left in the hand after a card has been dropped, wherever
    // that was.
    EXPECT_FALSE(Find("Cards", "Hand/Lifted"));
    for (int i = 1; i <= 3; ++i)
        drag("Card" + std::to_string(i), PixelOf(*slot(i)));
    EXPECT_FALSE(Find("Cards", "Hand/Card1"));
    const std::string& hint = Find("Cards", "Team/Hint")->GetComponent<stage::Label>()->text;
    EXPECT_EQ(hint, "Your three are ready!");
    drag("Card4", PixelOf(*slot(2))); // the card from this slot returns to the hand
    EXPECT_TRUE(Find("Cards", "Hand/Card2"));
    EXPECT_EQ(slot(2)->Children().size(), 1u);
    // Slot 1 still holds Card1 from the loop above, so Card1 has to return to the hand when Card5
    // takes its place.
    Touch("Cards", "Hand/Card5"); // a touched card goes to the first slot
    EXPECT_TRUE(Find("Cards", "Hand/Card1"));
    EXPECT_TRUE(slot(1)->Find("Card5"));
}

TEST_F(MoreMenusTest, FilmsPlayInTheirPlaces)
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
    // Five seconds after its start the film is over, and its screen must have been removed without
    // a touch.
    Run(4);
    EXPECT_FALSE(Find("Films", "Frame/Screen"));
    Touch("Films", "List/Lights");
    Run(0.5);
    EXPECT_TRUE(engine->scene.Find("FilmsPanel/Films/CardFilm(Clone)/Lights(Clone)"));
    Touch("Films", "List/Lights"); // touches the film in front of the list, which ends it
    Run(0.1);
    EXPECT_FALSE(engine->scene.Find("FilmsPanel/Films/CardFilm(Clone)"));
}

TEST_F(MoreMenusTest, GuidesMapsCardsAndFilmsLookAsTheyShould)
{
    // Fills one column with seven tiles: three of the guides and one for each of the four menus.
    // The waiting times decide at which moment of an animation a picture is taken, so changing one
    // of them changes the picture too.
    const auto shootAll = [&](Picture& sheet, int x, int tileWidth) {
        int y = 0;
        width = tileWidth;
        height = 360;
        TakePicture();
        // Moves y on by one tile after each picture, so the order of the calls is the order on the
        // sheet: the seventh tile starts at 2160 and ends at 2520, the height of the sheet.
        const auto shoot = [&] {
            sheet.Paste(TakePicture(), x, y);
            y += height;
        };
        const auto touch = [&](const char* part) {
            TakePicture();
            Touch(*engine->scene.Find(std::string("GuidePanel/Guide/") + part));
            Run(0.8); // the ring pulses once a second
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
