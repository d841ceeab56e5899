/*
 * Runs the engine in fixed steps of 0.05 s and checks where tweens, clips, timelines and films
 * have brought their objects. The expected values follow from the time run so far, so the order
 * and length of the Run calls in a test matter. Callbacks append to strings or counters, which
 * shows both whether and in which order they came. Prefabs, timelines and films are written as
 * text in the tests and loaded through the same resources as files.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/motion/AutoRotation.h"
#include "stage/motion/Director.h"
#include "stage/motion/FilmPlayer.h"
#include "stage/motion/KeepHeight.h"
#include "stage/motion/TimelineClips.h"
#include "stage/motion/Tween.h"
#include "stage/Prefab.h"
#include "stage/StageScripts.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace drevan::stage;
using engine::SceneObject;
using engine::Vector3;

namespace {

class MotionTest : public testing::Test {
protected:
    // Rounds to whole frames, since a product such as 0.35 * 20 may come out just below 7 and
    // would otherwise lose a frame.
    void Run(double seconds)
    {
        for (int i = 0; i < int(seconds * 20 + 0.5); ++i)
            engine.Frame(0.05);
    }

    engine::Engine engine;
    Tweens& tweens = engine.Get<Tweens>();
    SceneObject& object = engine.scene.Create("Ball");
};

/// Records when it's called.
struct Note : TimelineClip {
    std::string text;
    // Shared by all notes, because the timeline creates them and the test holds no pointer to the
    // ones that run. It keeps its text between runs, so a test has to clear it first.
    static inline std::string calls;
    static void Describe(auto& fields) { fields.Field("text", &Note::text); }

private:
    // The object is the one bound to the clip's track and may be null, in which case only the text
    // is recorded.
    void OnStart(const Moment& now) override { calls += "+" + text + (now.object ? now.object->name : ""); }
    void OnFrame(const Moment& now) override { lastWeight = now.weight; }
    void OnStop(const Moment&) override { calls += "-" + text; }

public:
    static inline float lastWeight = 0;
};
/// Stops the time of its timeline.
struct Halt : TimelineClip {
private:
    // The director still counts as playing, but its time stands still until someone sets the speed
    // again.
    void OnStart(const Moment& now) override { now.director.speed = 0; }
};

} // namespace

TEST_F(MotionTest, TweensFollowEasingDelayLoopsSpeedAndPaths)
{
    const auto x = [&] { return object.transform.LocalPosition().x; };
    // The tween goes from 0 to 10 in 1 s unless a case changes that. InQuad gives 10 * 0.25 * 0.25
    // = 0.625 after a quarter. A speed of 20 replaces the duration, so 10 m take 0.5 s. Onward
    // starts its second loop at 10 and is at 15 after 1.5 s, while a plain second loop starts at 0
    // again. With no duration, even an endless tween must settle at its target.
    const struct {
        const char* what;
        void (*set)(Tween&);
        float after[4]; // after 0.25, 0.5, 1 and 1.5 s
    } cases[] = {
        {"plain", [](Tween&) {}, {2.5f, 5, 10, 10}},
        {"in", [](Tween& t) { t.ease = Ease::InQuad; }, {0.625f, 2.5f, 10, 10}},
        {"delay", [](Tween& t) { t.delay = 0.5f; }, {0, 0, 5, 10}},
        {"speed", [](Tween& t) { t.speed = 20; }, {5, 10, 10, 10}},
        {"twice", [](Tween& t) { t.loops = 2; }, {2.5f, 5, 0, 5}},
        {"back", [](Tween& t) { t.loops = -1, t.loop = Loop::BackAndForth; }, {2.5f, 5, 10, 5}},
        {"onward", [](Tween& t) { t.loops = 2, t.loop = Loop::Onward; }, {2.5f, 5, 10, 15}},
        {"no time", [](Tween& t) { t.seconds = 0, t.loops = -1; }, {10, 10, 10, 10}},
    };
    for (const auto& c : cases) {
        object.transform.SetLocalPosition({});
        Tween& tween = tweens.Move(object, {10, 0, 0}, 1);
        tween.ease = Ease::Linear;
        // The tween is already registered, but it hasn't seen a frame yet, so these settings apply
        // from its start.
        c.set(tween);
        const float times[] = {0.25f, 0.25f, 0.5f, 0.5f};
        for (int i = 0; i < 4; ++i) {
            Run(times[i]);
            EXPECT_NEAR(x(), c.after[i], 0.01f) << c.what << " " << i;
        }
        // Endless tweens such as "back" would otherwise go on moving the ball in the next case.
        tweens.EndAll(object);
    }

    object.transform.SetLocalPosition({});
    // The path is 6 + 2 = 8 m long and takes 4 s. After 3.5 s the ball has gone 7 m, which is 1 m
    // up the second part. Time is shared out by length, not equally among the points.
    tweens.MoveAlong(object, {{6, 0, 0}, {6, 2, 0}}, 4).ease = Ease::Linear;
    Run(3.5);
    EXPECT_NEAR(object.transform.LocalPosition().y, 1, 0.01f);
    tweens.Shake(object, {0, 0, 18}, 0.3f, 7);
    Run(0.05);
    EXPECT_GT(std::abs(object.transform.LocalRotation().ToEuler().z), 1);
    Run(0.3);
    // The shake is over after 0.3 s and must restore the rotation exactly, without a small rest.
    EXPECT_EQ(object.transform.LocalRotation(), engine::Quaternion());
}

TEST_F(MotionTest, TweensEndWithTheirTargetAndCallBackOnce)
{
    // The two callbacks add 1 and 10, so the sum tells which of them ran and how often.
    int ends = 0;
    tweens.Move(object, {1, 0, 0}, 0.2f).onComplete = [&] { ++ends; };
    SceneObject& other = engine.scene.Create("Other");
    tweens.Move(other, {1, 0, 0}, 0.2f).onComplete = [&] { ends += 10; };
    // Stops the clock for normal tweens. Only the one in real time may finish during the next
    // second.
    engine.clock.timeScale = 0;
    bool isReal = false;
    Tween& real = tweens.Add(0.2f, [&](float) { isReal = true; });
    real.isRealTime = true;
    Run(1);
    EXPECT_TRUE(isReal);
    EXPECT_EQ(ends, 0);
    engine.clock.timeScale = 1;
    // The tween of a destroyed object must vanish without its callback, or the sum would become
    // 11.
    other.Destroy();
    Run(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(MotionTest, ObjectsSpinAndKeepTheirHeight)
{
    object.AddComponent<AutoRotation>();
    object.AddComponent<KeepHeight>();
    object.transform.SetLocalPosition({4, 3, 5});
    Run(0.5);
    EXPECT_EQ(object.transform.Position(), (Vector3{4, 0.05f, 5}));
    // Half a second gives 90 degrees, so the object turns by 180 degrees per second. The 10 s
    // below are five full turns and lead back to about 90.
    EXPECT_NEAR(object.transform.Rotation().ToEuler().y, 90, 0.1f);
    Run(10);
    EXPECT_NEAR(object.transform.Rotation().ToEuler().y, 90, 50) << "each full turn loses a little";
}

TEST_F(MotionTest, ScriptsCanCreateTweens)
{
    StageScripts state;
    // The failing callback of TweenVector3 only leaves "oh" in the log and must not stop the other
    // tweens. A missing callback, however, raises an error in the script right away, which pcall
    // catches.
    const engine::LogCapture log;
    // -5 is no valid number of an Ease, so that tween is linear.
    ASSERT_TRUE(state.Run(R"(
        ended, value, other = {}, 0, 0
        local tween = TweenUtils.TweenFloat(0, 10, 1, function(v) value = v end)
        TweenUtils.OnComplete(tween, function(t) ended[1] = t.name end, {name = "Ann"})
        TweenUtils.TweenFloatNew(0, 10, 1, -5, function(v) other = v end)
        TweenUtils.TweenVector3(Vector3.New(), Vector3.New(), 1, function() error("oh") end)
        assert(not pcall(TweenUtils.TweenFloat, 0, 1, 1, nil))
        function Check() return value, other, ended[1] end)",
                          "tween"));
    Run(0.5);
    auto values = state.Call<std::vector<script::Value>>("Check").value();
    EXPECT_NEAR(values[0].As<float>(), 5, 0.01f);
    EXPECT_NEAR(values[1].As<float>(), 5, 0.01f);
    Run(0.5);
    values = state.Call<std::vector<script::Value>>("Check").value();
    EXPECT_EQ(values[0].As<float>(), 10);
    EXPECT_EQ(values[2].As<std::string>(), "Ann");
    EXPECT_TRUE(log.Contains("oh"));
}

TEST_F(MotionTest, ClipsAnimateTheNamedFields)
{
    engine.resources.Add("Panel", R"(
        <Object name="Panel">
            <Clip name="in" next="wait">
                <Key of="at" at="0 0.2" is="0 0 0, 0 10 0"/>
                <Key object="Text" of="colour" at="0 0.2" is="#000000 #ffffff"/>
                <Key object="Text" of="active" at="0 0.1" is="false true"/>
                <Mark name="Half" at="0.1"/>
            </Clip>
            <Clip name="wait" length="1" repeats="true"><Key of="turned" at="0 1" is="0 0 0, 0 90 0"/></Clip>
            <Clip name="out"><Key of="at" at="0 0.2" is="0 10 0, 0 0 0"/></Clip>
            <Clip name="bad"><Key of="colour" at="0" is="red"/></Clip>
            <Object name="Text"><Label text="Hi"/></Object>
        </Object>)");
    const engine::LogCapture log;
    SceneObject& panel = engine.resources.Load<Prefab>("Panel")->Instantiate();
    EXPECT_TRUE(log.Contains("Panel, line 11: the clip bad can't change colour of \"\""));
    auto& animation = *panel.GetComponent<Animation>();
    const SceneObject& text = *panel.Find("Text");
    std::string events;
    animation.onMark = [&](std::string_view clip, std::string_view mark) { events.append(clip).append(mark); };

    EXPECT_FALSE(animation.Play("none"));
    // The delay takes two frames, and the third shows the clip at 0 s. The checks below therefore
    // see it at 0, 0.1 and 0.2 s: the panel is at height 0, 5 and 10, and the mark comes at 0.1 s.
    EXPECT_TRUE(animation.Play("in", 1, 0.1f, [&] { events += " end"; }));
    Run(0.1); // during the delay
    EXPECT_TRUE(text.IsActiveSelf());
    Run(0.05); // the clip shows its start
    EXPECT_FALSE(text.IsActiveSelf());
    EXPECT_EQ(panel.transform.LocalPosition().y, 0);
    Run(0.1);
    EXPECT_TRUE(text.IsActiveSelf());
    EXPECT_NEAR(panel.transform.LocalPosition().y, 5, 0.01f);
    EXPECT_NEAR(text.GetComponent<Label>()->colour.red, 0.5f, 0.01f);
    EXPECT_EQ(events, "inHalf");
    Run(0.1);
    EXPECT_EQ(panel.transform.LocalPosition().y, 10);
    EXPECT_EQ(events, "inHalf end");
    // "in" names "wait" as its next clip, which starts by itself and repeats until it's stopped.
    EXPECT_TRUE(animation.IsPlaying("wait"));

    animation.Play("out"); // runs beside "wait", which moves something else
    Run(0.3);
    EXPECT_EQ(panel.transform.LocalPosition().y, 0);
    EXPECT_TRUE(animation.IsPlaying("wait"));
    animation.Stop();
    EXPECT_FALSE(animation.IsPlaying());
}

TEST_F(MotionTest, TimelinesCallClipsWhilePaused)
{
    auto& names = engine.Get<TimelineClips>();
    names.Add<Note>("Note");
    names.Add<Halt>("Halt");
    engine.resources.Add("Guide", R"(
        <Timeline>
            <Track name="Group">
                <Track name="Talk" type="Notes">
                    <Note text="a" start="0" length="0.5" easeIn="0.4"/>
                    <Note text="short" start="0.51" length="0.02"/>
                </Track>
            </Track>
            <Track name="Pause"><Halt start="0.2" length="0.1"/><Lost/></Track>
            <Track name="Move" object="Ball"><Movement length="0.5"><Key of="at" at="0 0.5" is="0 0 0, 5 0 0"/></Movement></Track>
        </Timeline>)");
    const engine::LogCapture log;
    const auto timeline = engine.resources.Load<Timeline>("Guide");
    ASSERT_TRUE(timeline);
    EXPECT_TRUE(log.Contains("Guide, line 9: Track has no Lost"));
    Timeline::Track& talk = *timeline->FindTrack("Talk");
    // Clips can also be added in code, as long as the director isn't playing yet.
    talk.Add<Note>(0.8, 0.2).text = "new";

    Note::calls.clear();
    auto& director = engine.scene.Create("Guide").AddComponent<Director>();
    director.timeline = timeline;
    int ends = 0;
    director.onEnd = [&] { ++ends; };
    // The file names no object for this track, so the notes get theirs here. The track "Move"
    // finds the ball by its name.
    director.Bind(talk, &object);
    director.Play();
    Run(1);
    // Halt stops the time at 0.2 s, so the rest of the second changes nothing. The note is halfway
    // through its 0.4 s of easing in, and the ball has covered 0.2 / 0.5 of its 5 m.
    EXPECT_NEAR(director.Time(), 0.2, 0.01);
    EXPECT_EQ(Note::calls, "+aBall");
    EXPECT_NEAR(Note::lastWeight, 0.5f, 0.01f);
    EXPECT_NEAR(object.transform.LocalPosition().x, 2, 0.01f);

    talk.clips.clear(); // the director is already playing, so this has no effect on it
    // Halt covers 0.2 to 0.3 s, so playing on from 0.4 s leaves it behind.
    director.SetTime(0.4);
    director.speed = 1;
    Run(0.35);
    EXPECT_EQ(object.transform.LocalPosition().x, 5);
    // The short note lies between the frames at 0.5 and 0.55 s. It must still get both its start
    // and its stop.
    EXPECT_EQ(Note::calls, "+aBall-a+shortBall-short");
    Run(0.4);
    EXPECT_EQ(Note::calls, "+aBall-a+shortBall-short+newBall-new");
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(director.IsPlaying());
}

TEST_F(MotionTest, FilmsPlayInTurnAndSkipInvalidFiles)
{
    TestFolder folder;
    engine::PackageWriter film;
    film.Add("Show.prefab", "<Object name='Show'><Director timeline='Show.playable'/></Object>");
    film.Add("Show.playable", "<Timeline length='0.5'/>");
    // A film is an asset package, whatever its file extension.
    ASSERT_TRUE(film.Save(folder.path / "film.mp4"));
    ASSERT_TRUE(engine::WriteFile(folder.path / "other.mp4", "no film"));

    auto& player = object.AddComponent<FilmPlayer>();
    std::string events;
    player.onFilmEnd = [&] { events += "."; };
    player.onEnd = [&] { events += "!"; };
    const engine::LogCapture log;
    // The invalid film in the middle is skipped without stopping the list, but it still reports
    // its end. That's why three dots come before the final "!".
    player.films = {folder.path / "film.mp4", folder.path / "other.mp4", folder.path / "film.mp4"};
    player.Play();
    EXPECT_TRUE(object.Find("Show(Clone)"));
    Run(0.6);
    EXPECT_EQ(events, ".");
    EXPECT_TRUE(log.Contains("other.mp4 isn't an asset package"));
    Run(0.1);
    EXPECT_EQ(events, "..");
    Run(0.6);
    EXPECT_EQ(events, "...!");
    EXPECT_TRUE(object.Children().empty());

    player.loops = true;
    player.Play(folder.path / "film.mp4");
    Run(3);
    EXPECT_TRUE(player.IsPlaying());
    // Although the player loops, it must give up on a film that it can't open instead of trying it
    // forever.
    player.Play(folder.path / "none.mp4");
    Run(0.1);
    EXPECT_FALSE(player.IsPlaying());
}
