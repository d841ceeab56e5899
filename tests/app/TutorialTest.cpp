/*
 * Plays whole tutorials in the real game with a simulated user, and checks that they can be
 * completed. In each frame, Pupil reads the visible guide widgets into a task text, turns that
 * text into keys, touches or stick movements, and then advances the engine. TutorialTest::Start
 * builds a new game for each entry of kPupils, and RunUntil lets the pupil play until a condition
 * holds or the frames run out. The tests steer the pupil only through its public fields, and
 * follow it through Task() and the state of the match.
 */
#include "app/RealGame.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Log.h"
#include "hud/GuideLayer.h"
#include "match/Match.h"
#include "services/MatchDataManager.h"
#include "stage/screen/Pointer.h"
#include "tutorial/MatchRecorder.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace drevan;

namespace {

/// A user who reads the screen of a tutorial and does what it asks for. In free play they only take restarts.
class Pupil {
public:
    enum class Device { Keys, Touch };

    Pupil(engine::Engine& engine, Device device, int framesPerSecond)
        : engine(engine), device(device), rate(framesPerSecond)
    {
    }

    // Taken modulo the number of rows on offer, so 4 would choose row 1 of three.
    int exercise = 0;     ///< the exercise to choose next
    // Without `hammers` only the first such button has to wait, because Frame then sets this to 0.
    double idleFor = 0;   ///< seconds to wait before the next button that the tutorial asks for
    bool hammers = false; ///< presses all keys while waiting, and waits before every button

    const std::string& Task() const { return lastTask; }
    // A changed task text releases all input and restarts taskTime, so nothing held for one task
    // leaks into the next. The input is set before the engine's frame, which therefore already
    // sees it.
    void Frame()
    {
        const std::string task = ReadTask();
        if (task != lastTask) {
            lastTask = task;
            ReleaseAll();
            taskTime = 0;
        }
        taskTime += 1.0 / rate;
        // Tasks that name a button contain a colon, as ReadTask joins their two parts with ": ".
        // The tasks "tap", "kick" and "run" have none and so start without a wait.
        if (task.empty()) {
        } else if (taskTime < idleFor && task.find(':') != std::string::npos) {
            hasIdled = true;
            if (hammers) Hammer();
        } else {
            // Runs once, in the first frame after a wait, and lets go of whatever Hammer still
            // holds, so that the requested press starts from released keys.
            if (std::exchange(hasIdled, false)) {
                ReleaseAll();
                if (!hammers) idleFor = 0;
            }
            Do(task);
        }
        engine.Frame(1.0 / rate);
    }

private:
    engine::SceneObject* Find(std::string_view path) const
    {
        const MatchPanelView* screen = MatchPanelView::Instance();
        engine::SceneObject* part = screen && screen->Guide() ? screen->Guide()->Object().Find(path) : nullptr;
        return part && part->IsActive() ? part : nullptr;
    }
    std::string Text(std::string_view path) const
    {
        const engine::SceneObject* label = Find(path);
        return label ? label->GetComponent<stage::Label>()->text : "";
    }

    // The order of the checks is their priority: a dialog to dismiss comes before a choice, which
    // comes before controls and running. An empty text means that there is nothing to do.
    std::string ReadTask() const
    {
        for (const char* part : {"GuideDialog", "GuideFinish", "GuideSkip"})
            if (Find(part)) return "tap";
        if (Find("GuideChoice")) return Text("GuideChoice/Title");
        const bool isFree = Find("GuideMask/BtnTips"); // in free play, highlighted controls are only hints
        if (isFree && Launch::Instance()->userInput.Layout().Type() == ControlType::OwnRestart) return "kick";
        // The first ring is enough to name the task, though TouchControls serves all of them. The
        // parent's name is part of the text so that the same instruction on another control counts
        // as a new task.
        for (const engine::SceneObject* ring : Rings())
            if (device == Device::Touch && !isFree) return RingText(*ring) + ": " + ring->Parent()->name;
        if (Find("GuideInfo")) return Text("GuideInfo/Text") + ": " + Text("GuideInfo/miniBtn/btnName");
        if (Find("Guide_Tips") || Find("GuideArrow2")) return "run";
        return "";
    }

    void Do(const std::string& task)
    {
        // Buttons alternate between 0.4 seconds up and 0.4 seconds down, starting with up: at 1.0
        // seconds the remainder is 0.2, so up, and at 1.3 it is 0.5, so down. As a choice isn't
        // clicked during the first 0.4 seconds either, a test has time to set `exercise` once the
        // choice appears.
        const bool isDown = std::fmod(taskTime, 0.8) > 0.4;
        if (Find("GuideChoice")) {
            const auto& rows = Find("GuideChoice/Rows")->Children();
            if (isDown) engine.Get<stage::Pointer>().Click(*rows[size_t(exercise) % rows.size()]);
        } else if (task == "tap") {
            Press(device == Device::Keys ? "Return" : "Pitch", isDown);
            // Only a change of isDown begins or ends the touch, so that the two calls strictly
            // alternate.
            if (device == Device::Touch && isDown != isTouching) {
                isTouching ? engine.input.EndTouch(1) : engine.input.BeginTouch(1, {400, 300});
                isTouching = isDown;
            }
        } else if (task == "kick") {
            Press(device == Device::Keys ? "D" : "Shot2", isDown);
        } else if (task == "run") {
            // The direction to run depends on the view: to the right in the plain one, otherwise
            // up.
            const bool isUp = Launch::Instance()->userInput.view.kind != PitchView::Plain;
            device == Device::Keys ? Press(isUp ? "Up" : "Right", true) : PushStick(isUp ? 90 : 0);
        } else {
            device == Device::Keys ? PressKeys(task, isDown) : TouchControls(isDown);
        }
    }
    /// Presses the keys in a task such as "Pass (hold): ↑ + S".
    void PressKeys(const std::string& task, bool isDown)
    {
        // Arrows are held throughout, while letters are tapped unless the task says "(hold)".
        // "Pass (hold): ↑ + S" thus holds Up and S. The words "Pass", "(hold):" and "+" press
        // nothing, and neither does "↑" in the second loop, since it is several bytes long in
        // UTF-8.
        for (const auto& [sign, key] : {std::pair("→", "Right"), {"←", "Left"}, {"↑", "Up"}, {"↓", "Down"}})
            if (task.find(sign) != std::string::npos) Press(key, true);
        engine::TextFields words(task, ' ');
        for (std::string_view word; words.Next(word);)
            if ((word.size() == 1 && std::isalpha(word[0])) || word == "Space")
                Press(std::string(word), isDown || task.find("(hold)") != std::string::npos);
    }
    /// Returns the rings around the controls that the user has to touch.
    static std::vector<engine::SceneObject*> Rings()
    {
        std::vector<engine::SceneObject*> rings;
        const MatchPanelView* screen = MatchPanelView::Instance();
        if (!screen) return rings;
        for (const stage::Widget* part : screen->Root(MatchRoot::Controls).GetComponentsBelow<stage::Widget>())
            if (part->Object().name.starts_with("GuideRing") && part->Object().IsActive())
                rings.push_back(&part->Object());
        return rings;
    }
    static std::string RingText(const engine::SceneObject& ring)
    {
        // A hidden "Act" gives an empty text. The task then starts with ": ", so it still counts
        // as one that names a button.
        const engine::SceneObject* act = ring.Find("Act");
        return act->IsActive() ? act->Find("Text")->GetComponent<stage::Label>()->text : "";
    }
    void TouchControls(bool isDown)
    {
        for (const engine::SceneObject* ring : Rings()) {
            // A ring with a visible arrow asks for the stick, not for a press. The arrow's
            // rotation about z is the direction in degrees.
            const engine::SceneObject& arrow = *ring->Find("Way");
            if (arrow.IsActive()) {
                PushStick(arrow.transform.LocalRotation().ToEuler().z);
                continue;
            }
            const std::string text = RingText(*ring);
            // A swipe is pressed together with the ring's own control. For other texts these calls
            // release the swipe.
            Press("SwipeUp", isDown && text.starts_with("Swipe up"));
            Press("SwipeDown", isDown && text.starts_with("Swipe down"));
            Press(ring->Parent()->name, isDown || text.starts_with("Hold"));
        }
    }
    void PushStick(float degrees)
    {
        // 0 degrees is right and 90 is up, which gives a Horizontal of about 0 and a Vertical of
        // 1.
        const float angle = degrees / 180 * std::numbers::pi_v<float>;
        Press("Pitch", true);
        engine.input.SetAxis("Horizontal", std::cos(angle));
        engine.input.SetAxis("Vertical", std::sin(angle));
    }
    void Hammer()
    {
        static constexpr std::array<const char*, 8> kKeys = {"S", "D", "W", "A", "E", "Space", "F", "Left"},
                                                    kControls = {"Pass2",    "Shot2",  "Through2", "Sliding",
                                                                 "Pressure", "Sprint", "Switch3",  "Pitch"};
        // Each key changes its state every 1/7 second, and the parity of its first letter decides
        // which half it starts with. At 0.1 seconds, "S" (83) gives 83.7, cut to 83, and is up;
        // "D" (68) gives 68 and is down.
        for (const char* key : device == Device::Keys ? kKeys : kControls)
            Press(key, int(taskTime * 7 + key[0]) % 2 == 0);
    }
    void Press(const std::string& key, bool on)
    {
        if (on == engine.input.IsHeld(key)) return;
        on ? engine.input.Press(key) : engine.input.Release(key);
        // Remembers keys that this class has changed, even if they are up again. "Touch screen",
        // which Start presses directly, isn't among them and so survives ReleaseAll.
        held.insert(key);
    }
    void ReleaseAll()
    {
        for (const std::string& key : std::exchange(held, {}))
            engine.input.Release(key);
        for (const char* axis : {"Horizontal", "Vertical"})
            engine.input.SetAxis(axis, 0);
        if (std::exchange(isTouching, false)) engine.input.EndTouch(1);
    }

    engine::Engine& engine;
    const Device device;
    const int rate;
    std::string lastTask;
    double taskTime = 0;
    bool hasIdled = false;
    std::set<std::string> held;
    bool isTouching = false;
};

/// Plays tutorials in the real game.
class TutorialTest : public testing::Test {
protected:
    void Start(const std::string& kind, Pupil::Device device, int camera)
    {
        // Destroys the game of the previous pupil before it builds the next, so pointers into the
        // old one, such as `recorder`, end here.
        game.emplace();
        if (device == Pupil::Device::Touch)
            game->engine.input.Press("Touch screen"); // tells the game that there is one
        game->engine.settings.SetString(AppConst::SettingKey("SystemLanguage"), "en");
        game->root->destination = "match/" + kind;
        ASSERT_TRUE(game->RunUntil([] { return Launch::Instance() && Launch::Instance()->Clocks().simTime > 0; }));
        recorder = Launch::Instance()->Object().GetComponent<MatchRecorder>();
        MatchSetting::Instance().SetCameraMoveType(camera);
    }
    /// Runs frames until the condition holds, but fewer than `frames`. Returns whether it does.
    bool RunUntil(Pupil& pupil, int frames, const std::function<bool()>& condition)
    {
        // The condition is checked before each frame, so one that already holds costs no frame.
        while (--frames > 0 && !condition())
            pupil.Frame();
        return condition();
    }

    std::optional<RealGame> game;
    MatchRecorder* recorder = nullptr;
};

// Covers both devices, several frame rates, long waits and wild key presses. The wait of 360
// seconds at 10 frames per second takes 3600 frames, which fit into the 10000 that the first match
// allows.
constexpr struct {
    Pupil::Device device;
    int rate;
    double idleFor;
    bool hammers;
    int camera = PitchView::Vertical;
} kPupils[] = {
    {Pupil::Device::Keys, 30, 0, false},
    {Pupil::Device::Touch, 60, 0, false},
    {Pupil::Device::Keys, 10, 360, false},
    {Pupil::Device::Touch, 10, 5, true, PitchView::Follow},
    {Pupil::Device::Keys, 30, 5, true, PitchView::Follow},
};

TEST_F(TutorialTest, AUserCanCompleteTheFirstMatch)
{
    for (const auto& [device, rate, idleFor, hammers, camera] : kPupils) {
        Start("first", device, camera);
        Pupil pupil(game->engine, device, rate);
        pupil.idleFor = idleFor;
        pupil.hammers = hammers;
        EXPECT_TRUE(RunUntil(pupil, 10000, [&] { return !recorder->Enable; })) << rate;
        const uint64_t time = Launch::Instance()->Clocks().simTime;
        // 87.5 seconds of play are 35 minutes on the match clock.
        EXPECT_GT(time, 87500) << "the last record began at minute 35";
        const auto* teams = game->engine.facade->GetManager<MatchDataManager>("MatchDataManager");
        EXPECT_EQ(teams->GetTeamID(0), 103) << "the team that the records were made with";
        EXPECT_EQ(teams->MatchData()->GetGoalCount(0), 2) << "one each in the records Cross and Shot";
        // The match has to go on after the tutorial: its clock must advance by more than 3 more
        // seconds.
        EXPECT_TRUE(RunUntil(pupil, 2000, [&] { return Launch::Instance()->Clocks().simTime > time + 3000; }));
    }
}

TEST_F(TutorialTest, AUserCanCompleteATrainingSession)
{
    for (const auto& [device, rate, idleFor, hammers, camera] : kPupils) {
        SCOPED_TRACE(rate);
        Start("training", device, camera);
        Pupil pupil(game->engine, device, rate);
        pupil.idleFor = idleFor;
        pupil.hammers = hammers;
        const auto isChoosing = [&] { return pupil.Task() == "Choose a drill"; };
        // In its middle, exercise 2 asks the user how to go on. There `team` is the number of the answer.
        for (const auto& [exercise, team] : {std::pair(0, 0), {1, 0}, {2, 0}, {2, 1}}) {
            pupil.exercise = exercise;
            EXPECT_TRUE(RunUntil(pupil, 33 * rate, isChoosing)) << exercise;
            EXPECT_TRUE(RunUntil(pupil, 33 * rate, [&] { return !isChoosing(); })) << exercise;
            // Set while the drill is running, so that the question in the middle of exercise 2
            // gets this answer. For the other exercises it has no effect until the next round
            // overwrites it.
            pupil.exercise = team;
            // The limit includes one full wait: for the pupil that idles for 360 seconds, it is
            // 530 seconds or 5300 frames.
            EXPECT_TRUE(RunUntil(pupil, (170 + int(idleFor)) * rate, isChoosing)) << exercise;
        }
        pupil.exercise = 3; // leaves the training
        EXPECT_TRUE(RunUntil(pupil, 4 * rate, [] { return Launch::Instance()->IsOver(); }));
    }
}

} // namespace
