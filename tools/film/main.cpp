/*
 * Drives whole matches from a list of text steps and saves pictures of them. Constructing Film
 * registers the managers and scripts and starts a first match; main then hands over the steps,
 * each of which changes a setting, plays frames or draws. Settings live in Film and in
 * MatchSetting, and Begin builds a new match from them, so steps that need a new match make their
 * change first and then call Begin. While frames run, callbacks collect the names of events in a
 * list that RunUntil searches.
 */
#include "app/scripts/ScriptClasses.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/TestWatcher.h"
#include "Folders.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"
#include "match/DemoMatch.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "presentation/SHumanoidInfo.h"
#include "services/MatchDataManager.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/screen/Pointer.h"
#include "Steps.h"
#include "ui/PanelManager.h"

#include <chrono>
#include <ctime>

using namespace drevan;

namespace {

constexpr const char* kUsage = R"(film NAME [STEP...]
    Plays a match between the demonstration squads, and carries out the steps in order:
seed:N          Starts a new match with that seed.
match:N         Starts a new match with that row of MatchDefine; 4 is small-sided.
kind:NAME       Starts a new match of that kind, such as league (content/scripts/logic/MatchKinds.lua).
weather:KIND    Starts a new match in that weather: 1 is day, 2 cloudy, 3 night.
quality:N       Starts a new match with that picture quality, from 0 (best) to 2 (fastest).
play            Starts a new match with an idle user on side 0. Without this step the computer plays both sides.
screen          Starts a new match with the match screen.
language:N      Starts a new match with texts in Chinese (1), English (2) or Korean (3). Has to come before "kind".
rate:N          Runs at N frames per second from now on, instead of 30.
wide            Makes later pictures show a 19.5:9 screen with a notch.
run:SECONDS     Plays on for that long.
touch:X:Y       Taps the screen at that point, in units from its top left corner.
click:NAME      Clicks a button of the match screen, such as BtnPause.
send:NAME:N     Sends a message with a number, such as ShowWaitRival:12.
hold:KEY        Presses a key, such as Up or S. The same step again releases it.
until:WHAT      Plays until the next kick-off, goal-kick, free-kick, corner, throw-in, penalty, shot, save, goal,
                effect, stop (of play), replay, advantage, card (or injury), routine (side 0 completes a tactic
                routine), strategy (the effect of a tactic routine), recovery (of a player's stamina), defeat (side 0 is
                three goals behind) or failed (a story). Starts further matches if necessary.
restart:KIND:X:Y
                Gives side 0 a kick-off, goal-kick, free-kick, corner, throw-in or penalty at that place, in metres from
                the centre spot.
timeout         Starts a time-out for both sides, as in an online match.
view:KIND       Changes the camera view: classic, vertical, dynamic, follow, back, scorer, close, goal, corner,
                free-kick, penalty or tv.
effect:NAME:PLAYER:PLACE:OTHER
                Shows that effect on a player for five seconds; player -1 is the ball. PLACE is a number of
                EffectAttachPoint, such as 15 for the back or 16 for the whole picture. With OTHER, the effect is a line
                to that player.
near:METRES     Looks at the ball from that distance from now on; 0 returns to the game's own camera.
at:PLAYER       Makes "near" look at that player; -1 for the ball.
take:N:FRAMES   Takes N pictures, FRAMES frames apart, and saves them side by side in NAME-1.png; the next time in
                NAME-2.png, and so on.
time            Measures how long frames and pictures take.
)";

/// The names of views, in the order of CameraViewType.
constexpr std::string_view kViews[] = {"",       "classic", "vertical", "dynamic", "follow",    "",        "back",
                                       "scorer", "close",   "goal",     "corner",  "free-kick", "penalty", "tv"};

// Keeps one match running at a time. The settings outlast a match, while launch, view and watcher
// are replaced by each Begin.
class Film : public DemoMatch {
public:
    Film()
    {
        // Has to come first, because Begin uses the MatchDataManager that is registered here.
        AddMenus();
        Begin();
    }

    /// Returns false if the step isn't understood.
    bool Do(Step step, const std::string& name);

private:
    void AddMenus();
    void Begin();
    // Moves the engine on by one frame; a lower rate means more time in each.
    void Frame() { engine.Frame(1.0 / rate); }
    void RunUntil(std::string_view what);
    void AwardRestart(SetPieceType kind, IntVector3 place);
    void Touch(double x, double y);
    engine::Picture Render(int width, int height);
    bool Take(int count, int frames, const std::string& path);
    void MeasureTime();

    // RunUntil raises it whenever a match ends, so later matches go on from the raised number.
    uint32_t seed = 7;
    std::string matchKind = "friendly"; ///< in MatchKinds.lua; decides which squads play
    // Once the steps have changed one of these, it stays so for all later matches.
    bool isWatched = true, hasScreen = false, isWide = false;
    int rate = 30;  ///< frames per second
    float near = 0; ///< distance in metres; 0 for the game's own camera
    // Nobody stands for the ball: the camera looks at it if the view has no player of this index.
    PlayerIndex target = kNobody;
    int sheets = 0; ///< pictures saved so far
    std::shared_ptr<MatchData> data;
    // Empty until the first Begin, which tells by it whether there is a match to take down.
    Launch* launch = nullptr;
    MatchView* view = nullptr;
    // Optional because it can't exist before there is a launch to watch.
    std::optional<TestWatcher> watcher;
    // Filled by the watcher's callbacks. RunUntil empties it before each frame, so that an earlier
    // event can't end the wait.
    std::vector<std::string> events; ///< of the last frame
};

/// Adds the menus that a match opens, with the few parts of the application that they need.
void Film::AddMenus()
{
    AddScreenPackages(engine);
    RegisterScriptClasses(state);
    engine.facade->AddManager<PanelManager>("PanelManager");
    engine.facade->AddManager<MatchDataManager>("MatchDataManager");
    PanelManager::CreateScreen(engine.scene);
    state.Run("LuaHelper.GetAtalsManager = function() return {AddPackage = function() end} end "
              "local ignoresCalls = {__index = function() return function() end end} "
              "Network, Game = setmetatable({}, ignoresCalls), setmetatable({match = {side = 0}}, ignoresCalls) "
              "require 'view/Panels' Game.OpenPanel = Panels.Open",
              "film");
}

void Film::Begin()
{
    // The panel and the view were built on the launch, so they are destroyed before it, and a
    // frame passes before the next launch is created.
    if (launch) {
        if (MatchPanelView::Instance()) MatchPanelView::Instance()->Object().Destroy();
        view->Object().Destroy();
        launch->Object().Destroy();
        Frame();
    }
    launch = &engine.scene.Create("Launch").AddComponent<Launch>();
    // The callbacks below add to events without a lock, so the match mustn't run on a thread of
    // its own.
    launch->threaded = false;
    // A kind may bring its own squads; otherwise the home and away squads play. The squads are
    // handed to the manager before its match data is fetched for InitGame.
    state.Run(fmt::format("local kind, squads = require('logic/MatchKinds')['{}'], require('logic/Squads') "
                          "local own, other = (kind.own or squads.Home)(), (kind.other or squads.Away)() "
                          "own.Side, other.Side = 0, 1 LuaHelper.GetMatchDataManager():InitMatchTeamData(own, other)",
                          matchKind),
              "film");
    data = engine.facade->GetManager<MatchDataManager>("MatchDataManager")->MatchData();
    launch->InitGame(*data, DemoContent(), {.seed = seed, .isWatched = isWatched});
    view = &MatchView::Create(engine.scene, *launch);
    // The callback remembers the last restart and whether the ball was in play, so that it reports
    // changes instead of states.
    watcher.emplace(*launch, [this, last = SetPieceType::None, wasInPlay = false](Match& match) mutable {
        // The exchange stores the new state and returns the old one, so this is true only at the
        // moment when play stops.
        if (std::exchange(wasInPlay, match.IsBallInPlay()) && !match.IsBallInPlay()) events.emplace_back("stop");
        // Without a running set piece the kind falls back to None, so a second corner counts as a
        // new one once the first is over.
        const SetPieceType kind = match.IsSetPieceRunning() ? match.GetSetPieceType() : SetPieceType::None;
        if (kind != last && static_cast<size_t>(kind) < std::size(kRestarts))
            events.emplace_back(kRestarts[static_cast<size_t>(kind)]);
        last = kind;
        // This may add the same event many times during one save, which does no harm, since
        // RunUntil only asks whether it is there at all.
        for (const int32_t side : {0, 1}) {
            const MatchPlayer* keeper = match.TeamAt(side).Goalkeeper();
            if (keeper && keeper->CurrentAction() == PlayerAction::Deflect && match.IsOpenPlay())
                events.emplace_back("save");
        }
    });
    watcher->On<PlaySound>([this](const PlaySound& played) {
        if (played.sound == MatchSound::Shot) events.emplace_back("shot");
    });
    watcher->On<GoalScored>([this](const GoalScored&, const Match& match) {
        events.emplace_back("goal");
        // Both names are added for such a goal, so either can be waited for. A score of 1:4 is a
        // defeat, 1:3 isn't.
        if (match.GoalCount(1) >= match.GoalCount(0) + 3) events.emplace_back("defeat");
    });
    watcher->On<EffectShown>([this](const EffectShown&) { events.emplace_back("effect"); });
    watcher->On<ReplayRequested>([this](const ReplayRequested&) { events.emplace_back("replay"); });
    // Recovery has a name of its own; all other kinds count as the effect of a tactic.
    watcher->On<StrategyEvent>([this](const StrategyEvent& event) {
        events.emplace_back(event.kind == StrategyEventKind::ResumeFatigue ? "recovery" : "strategy");
    });
    watcher->On<AdvantageShown>([this](const AdvantageShown&) { events.emplace_back("advantage"); });
    // Goals are left out here because they have their own event. All other kinds count as a card,
    // injuries included.
    watcher->On<PlayerEvent>([this](const PlayerEvent& event) {
        if (event.kind != PlayerEventKind::Goal) events.emplace_back("card");
    });
    watcher->On<StoryProgress>([this](const StoryProgress& story) {
        if (story.kind == StoryProgress::Kind::Failed) events.emplace_back("failed");
    });
    // Routines of the other side are ignored.
    watcher->On<RoutineShown>([this](const RoutineShown& routine) {
        if (routine.side == launch->Options().mySide) events.emplace_back("routine");
    });
    MatchSetting::Instance().SetCursorModeEx(true); // as in the game
    MatchSetting::Instance().SetAutoModeFlag(false);
    // The panel needs both the launch and the view, so it comes after them, but before the match
    // starts.
    if (hasScreen) MatchPanelView::Create(engine.scene, *launch, view);
    launch->GameStart();
}

void Film::RunUntil(std::string_view what)
{
    // At the usual 30 frames per second this is 50 minutes of play; at 60 it is 25.
    constexpr int kMax = 30 * 3000;
    for (int i = 0; i < kMax; ++i) {
        events.clear();
        Frame();
        // Looked at before the end of the match is, so an event in its last frame still counts.
        if (std::ranges::count(events, what)) return;
        if (!launch->IsOver()) continue;
        // With the same seed the next match would only repeat the one that has just ended.
        ++seed;
        Begin();
    }
    fmt::print(stderr, "{} never happened\n", what);
}

void Film::AwardRestart(SetPieceType kind, IntVector3 place)
{
    // The kind and the place are captured by value, so the function stays valid whenever the
    // launch carries it out.
    launch->Do([=](Match& match) {
        const uint64_t time = match.SimTime();
        match.ClearBallInPlay();
        // Resetting the whole state first removes what is left of an earlier restart. The new one
        // is then timed from now: placed after 1000 units of the match's time, and resumed after
        // 2000.
        RefereeState& referee = State(match.referee) = {};
        referee.setPieceType = kind;
        referee.position = place;
        referee.stopTime = time;
        referee.placeTime = time + 1000;
        referee.resumeTime = time + 2000;
        referee.startsPhase = referee.phaseStartPending = false;
    });
}

void Film::Touch(double x, double y)
{
    Render(isWide ? 1560 : 1280, 720); // lays out the screen
    engine.Get<stage::Pointer>();      // touches reach widgets only after the first call of this
    // Steps count y from the top, but the input counts it from the bottom: 100 becomes 620.
    const engine::Vector2 place{static_cast<float>(x), static_cast<float>(720 - y)};
    // The touch begins and ends in different frames, so that the widgets see it pressed for a
    // whole frame.
    engine.input.BeginTouch(1, place);
    Frame();
    engine.input.EndTouch(1);
    Frame();
}

engine::Picture Film::Render(int width, int height)
{
    // The camera is placed anew for each picture, because the player or the ball has moved since
    // the last one.
    if (near > 0) {
        engine::Transform& camera = view->GetCamera().Object().transform;
        const BodyView* player = view->Player(target);
        const engine::Vector3 at = player ? player->Object().transform.Position() + engine::Vector3{0, 0.9f, 0}
                                          : view->GetBall().Object().transform.Position();
        // Normalized, so that the distance to the target is exactly that of the step. The camera
        // stands behind, a little to the side and above.
        const engine::Vector3 toCamera = engine::Vector3{0.2f, 0.35f, -1}.Normalized();
        camera.SetPosition(at + toCamera * near);
        camera.SetRotation(engine::Quaternion::LookRotation(toCamera * -1));
        view->GetCamera().fieldOfView = 40;
        view->GetCamera().near = 0.3f;
    }
    return *engine.Get<stage::Graphics>().TakePicture(width, height);
}

bool Film::Take(int count, int frames, const std::string& path)
{
    // Five pictures get three columns and two rows; ten get five columns.
    const int columns = count == 1 ? 1 : count <= 4 ? 2 : count <= 9 ? 3 : 5;
    // A width that is a multiple of 16 gives a whole height at 16:9: three columns make pictures
    // of 640 x 360. Wide ones are 640 x 295, as 19.5:9 is the same as 39:18.
    const int width = 1920 / columns / 16 * 16, height = isWide ? width * 9 * 2 / 39 : width * 9 / 16;
    engine::Picture sheet(width * columns, height * ((count + columns - 1) / columns));
    for (int i = 0; i < count; ++i) {
        // The frames run before each picture, the first one included, so "take:1:30" shows the
        // match 30 frames later.
        for (int frame = 0; frame < frames; ++frame)
            Frame();
        sheet.Paste(Render(width, height), i % columns * width, i / columns * height);
    }
    return sheet.SavePng(path);
}

void Film::MeasureTime()
{
    using Clock = std::chrono::steady_clock;
    constexpr int kCount = 60;
    std::vector<double> frames, pictures, work;
    for (int i = 0; i < kCount; ++i) {
        const auto start = Clock::now();
        Frame();
        const auto middle = Clock::now();
        // On POSIX systems this counts the processor time of all threads together, so it can be
        // longer than the time that passes on the clock.
        const std::clock_t worked = std::clock();
        engine.Get<stage::Graphics>().TakePicture(1280, 720);
        frames.push_back(std::chrono::duration<double, std::milli>(middle - start).count());
        pictures.push_back(std::chrono::duration<double, std::milli>(Clock::now() - middle).count());
        work.push_back(1000.0 * static_cast<double>(std::clock() - worked) / CLOCKS_PER_SEC);
    }
    // The middle value of each sorted list is printed, so that a few slow frames don't distort the
    // result. The three values may come from different rounds.
    for (auto* times : {&frames, &pictures, &work})
        std::ranges::sort(*times);
    fmt::print("{:.1f} ms for a frame with its ticks; {:.1f} ms for a picture of 1280 x 720, which takes {:.1f} ms of "
               "processor time on all cores together and {} draw calls\n",
               frames[kCount / 2], pictures[kCount / 2], work[kCount / 2], engine.Get<stage::Graphics>().DrawCalls());
}

// The first word chooses the branch, and each further read takes the next part of the step, so the
// order of the reads has to match the usage text. False means that the step isn't understood or
// that its pictures couldn't be saved.
bool Film::Do(Step step, const std::string& name)
{
    const std::string_view kind = step.Word();
    if (kind == "match") {
        MatchSetting::Instance().SetMatchDefine(static_cast<int32_t>(step.Number()));
        Begin();
    } else if (kind == "kind") {
        matchKind = step.Word();
        // Comes before Begin, so that the kind is prepared when the match is built.
        PrepareMatch(state, matchKind);
        Begin();
    } else if (kind == "screen" || kind == "language") {
        // Changing the language also turns the match screen on, since that is where the texts are
        // seen.
        if (kind == "language") SetLanguage(static_cast<int>(step.Number()));
        hasScreen = true;
        Begin();
    } else if (kind == "wide") {
        isWide = true;
        // The notch leaves about 1448 of the 1560 units. The running match goes on; only the size
        // of the pictures changes.
        AppConst::SetScreenParam(true, 1560, 720, 1, 0.928f, 1); // the notch leaves 92.8 % of the width
    } else if (kind == "touch") {
        // Stored first because C++ doesn't fix the order in which the arguments of a call are
        // evaluated, and x has to be read before y.
        const double x = step.Number();
        Touch(x, step.Number());
    } else if (kind == "click") {
        const auto* screen = MatchPanelView::Instance();
        engine::SceneObject* button = screen ? screen->Object().FindBelow(step.Word()) : nullptr;
        // There is no such button, or no match screen at all because "screen" or "language" hasn't
        // been given.
        if (!button) return false;
        Render(isWide ? 1560 : 1280, 720); // fills the lists, whose entries only exist while they are visible
        Frame();
        engine.Get<stage::Pointer>().Click(*button);
        Frame();
    } else if (kind == "send") {
        const std::string message(step.Word());
        engine.facade->SendMessageCommand(message, static_cast<int>(step.Number()));
    } else if (kind == "weather") {
        MatchSetting::Instance().MatchWeather = static_cast<MatchWeather>(step.Number());
        Begin();
    } else if (kind == "quality") {
        MatchSetting::Instance().SetQualitySettings(static_cast<int32_t>(step.Number()));
        Begin();
    } else if (kind == "view") {
        const auto view = std::ranges::find(kViews, step.Word());
        // The empty names mark view types that can't be chosen. They keep the later names at the
        // right index and are refused here.
        if (view == std::end(kViews) || view->empty()) return false;
        CameraFollow::Instance()->ChangeViewType(static_cast<CameraViewType>(view - kViews), true);
    } else if (kind == "effect") {
        // Values in braces are evaluated from left to right, so the name is read before the
        // player.
        EffectShown effect = {.name = step.Word(), .player = static_cast<PlayerIndex>(step.Number())};
        effect.attachPoint = static_cast<int32_t>(step.Number());
        effect.ms = 5000;
        // The last part may be missing; then the effect isn't linked to another player.
        if (const std::string_view other = step.Word(); !other.empty())
            effect.linked = static_cast<PlayerIndex>(Step(other).Number());
        launch->Do([=](Match& match) { match.outbox.Send(effect); });
        Frame();
    } else if (kind == "seed" || kind == "play") {
        if (kind == "seed") seed = static_cast<uint32_t>(step.Number());
        // A new seed leaves this as it is, and "play" turns it off. The user therefore stays on
        // side 0 when a seed is set later.
        isWatched &= kind == "seed";
        Begin();
    } else if (kind == "rate") {
        // Frame divides by the rate, so it can't go below one.
        rate = std::max(1, static_cast<int>(step.Number()));
    } else if (kind == "run") {
        // The number may be a fraction: 1.5 seconds are 45 frames at the usual rate.
        for (int i = static_cast<int>(step.Number() * rate); i > 0; --i)
            Frame();
    } else if (kind == "hold") {
        const std::string_view word = step.Word();
        engine.input.IsHeld(word) ? engine.input.Release(word) : engine.input.Press(word);
    } else if (kind == "timeout") {
        launch->Do([](Match& match) {
            match.outbox.Send(TimeoutAnswered{.side = 1, .answer = 1});
            State(match).isPaused = true;
        });
        Frame();
        engine.facade->SendMessageCommand("MatchPause", 2); // a time-out with a rival
    } else if (kind == "until") {
        RunUntil(step.Word());
    } else if (kind == "restart") {
        const auto restart = FindRestart(step.Word());
        if (!restart) return false;
        // Read before the call for the same reason as in "touch".
        const int64_t x = step.Distance();
        AwardRestart(*restart, {x, step.Distance(), 0});
    } else if (kind == "near") {
        near = static_cast<float>(step.Number());
    } else if (kind == "at") {
        target = static_cast<PlayerIndex>(step.Number());
    } else if (kind == "take") {
        // At least one picture is taken, as Take works out the columns and rows from the count.
        const int count = std::max(1, static_cast<int>(step.Number()));
        return Take(count, std::max(1, static_cast<int>(step.Number())),
                    name + "-" + std::to_string(++sheets) + ".png");
    } else if (kind == "time") {
        MeasureTime();
    } else {
        return false;
    }
    return true;
}

} // namespace

int main(int count, char** arguments)
{
    if (count < 2) {
        fmt::print("{}", kUsage);
        return 1;
    }
    // A match is already running before the first step, so "run" or "take" can come first.
    Film film;
    // The name of the film goes along with each step because "take" builds its file names from it.
    const auto take = [&](Step step) { return film.Do(step, arguments[1]); };
    return DoSteps({arguments + 2, arguments + count}, kUsage, take) ? 0 : 1;
}
