/*
 * Plays the demonstration's story by touch and by keys, and compares pictures of it. The helpers
 * look up parts of the dialogue screen by path, and the tests then check which line is spoken,
 * which parts are shown and where the voices' timeline stands. A line usually takes two inputs,
 * one to show the rest of it and one to go on, which explains the even counts. The touch test also
 * opens and closes the story repeatedly to see whether anything piles up.
 */
#include "app/MenuFixture.h"
#include "app/scripts/LuaManager.h"
#include "engine/Log.h"
#include "script/State.h"
#include "services/AtlasManager.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Director.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Pointer.h"
#include "stage/sound/Audio.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/story/DialogueHelper.h"

using namespace drevan;
using engine::Picture;

namespace {

/// Goes through the demonstration's story.
class StoriesTest : public MenuFixture {
protected:
    /// Returns a part of the story's screen, or null if it isn't there.
    engine::SceneObject* Part(const std::string& path) const
    {
        // Looked up anew for each call, as the stage exists only while a story is open.
        const engine::SceneObject* stage = engine->scene.Find("DialogueRoot(Clone)");
        return stage ? stage->Find("SceneFaderCanvas/DialogRoot/" + path) : nullptr;
    }
    void TouchPart(const std::string& path, int times = 1)
    {
        Run(0.1);
        TakePicture();
        ASSERT_TRUE(Part(path) && Part(path)->IsActive()) << path;
        Touch(*Part(path), times);
        Run(0.1);
    }
    // Compares just the beginning, so a few words identify a line; a failure shows the whole text.
    // The story has to be on the screen, as the label is used without a check.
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
    // This answer leads back to the same question, so that one run can try a second answer
    // afterwards.
    TouchPart("UI/Answers/Answer2"); // tomorrow
    EXPECT_TRUE(Says("Tomorrow?"));
    const auto& voices = *engine->scene.Find("DialogueRoot(Clone)")->GetComponent<stage::Director>();
    TouchPart("Continue", 2);
    EXPECT_TRUE(Says("Seriously"));
    EXPECT_LT(voices.Time(), 12) << "the next speaker would begin there";
    TouchPart("Continue");
    TouchPart("UI/Answers/Answer0");
    EXPECT_TRUE(Says("From there?"));
    EXPECT_TRUE(Part("Tips")->IsActive());
    TouchPart("Continue", 2);
    TouchPart("Continue", 2);
    // Leaves the choice without choosing. The story goes on with a line and then offers the choice
    // again.
    TouchPart("Choice(Clone)/UI/Return");
    EXPECT_TRUE(Says("Good."));
    Run(5);                   // until the whole line is shown
    TouchPart("Continue", 3); // once too often, as the choice isn't shown yet
    Run(1);
    EXPECT_LT(voices.Time(), 20) << "the newcomer would speak from there on";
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

    // Gathers what a story could leave behind: components, the stage itself, atlas packages,
    // bundles, graphics objects and voices. Garbage is collected first, since scripts may keep
    // objects alive until then.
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
    // The expression inside decltype isn't evaluated, so nothing is counted here.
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
        // The first round may load things that stay loaded, so the comparison starts after it. The
        // 19 rounds that follow must not add anything.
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
    // Four presses go through two lines.
    press("Return", 4);
    for (const char* key : {"Return", "Pad a"}) { // first for the rest of the third line, then too early for an answer
        // Pressed by hand with short frames, so that only 0.06 seconds pass between the two keys
        // and the second comes before answers are accepted.
        engine->input.Press(key);
        engine->Frame(0.03);
        engine->input.Release(key);
        engine->Frame(0.03);
    }
    Run(0.4);
    // The question is still there, so the early key hasn't chosen an answer.
    EXPECT_TRUE(Says("Seriously"));
    press("Down", 1);
    press("Pad a", 1);
    EXPECT_TRUE(Says("Then I"));
    press("Pad a", 4);
    ASSERT_TRUE(Part("Choice(Clone)"));
    // Does the same as touching the Return button of the choice.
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
        // The first picture applies the new size; the one that is kept follows after a short run.
        TakePicture();
        Run(0.1); // until the actors' picture has the new size, too
        // Puts the actors at the start of their idle motion, so that their pose doesn't depend on
        // the time passed. Animations without that motion are left alone.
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
        // Each pair is a line of the story and the seconds to wait there. The pictures go below
        // each other: with a width of 780, the third row of column 1 begins at x = 780, y = 720.
        for (int row = 0; const auto& [line, seconds] : {std::pair(3, 5.0), {7, 5.0}, {13, 3.0}}) {
            engine->scene.FindByTag("DialogueRoot")->GetComponent<DialogueHelper>()->TimeTravel(0, line);
            Run(seconds);
            if (line == 7) {
                // After 5 seconds the line is complete, so a single click is enough to bring up
                // the choice.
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
