#pragma once

#include "driver/MatchWatcher.h"
#include "driver/StickMapping.h"
#include "engine/Component.h"
#include "engine/Handle.h"
#include "hud/GuideLayer.h"
#include "match/MatchTypes.h"
#include "tutorial/TutorialProcess.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <utility>

namespace drevan {

class InputDevice;
class RecordPlayback;
struct InputState;

/// Leads a match through a tutorial or a training session by playing records: situations with recorded inputs. At the
/// events of a record the match stops or slows down until the user has done what the screen asks for, and after a
/// record the user may play freely. Each record starts a new match, since only that makes it play out the same way
/// every time.
///
/// The recorder also makes records of what a developer does from a set piece on.
class MatchRecorder : public engine::Component, public MatchWatcher {
public:
    /// Without a process, the recorder leaves the match alone until it is asked to make a record.
    MatchRecorder(Launch& launch, std::shared_ptr<const TutorialProcess> process);
    ~MatchRecorder() override;

    bool Enable; ///< the recorder leads the match
    RecorderState State() const { return state; }

    // These take effect at the next hand-over
    /// Ends the record that is playing and continues with whatever follows it.
    void StopPlay() { EndPlay(false); }
    /// Continues with the next record without saying how this one went.
    void SkipRecord() { EndPlay(true); }
    /// Lets the user choose an exercise.
    void OnClickTrainingReward();
    /// Restarts the current record if the user is playing freely.
    void OnBallOwnerTeamSwitch();
    /// Stops recording and writes the record to a file.
    void StopRecord();
    /// Writes the record and starts recording again from the same situation.
    void RestartRecord();
    /// Gives the user the other team.
    void ExchangeControllerTeam();

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

private:
    using Act = void (MatchRecorder::*)(Match&);

    void SetState(Match& match, RecorderState next);
    void Hold(bool on); ///< stops or resumes the match
    double Now() const;
    /// Runs `act` after some seconds, during which the recorder does nothing else. The time is longer if a menu stops
    /// the match.
    void After(double seconds, Act act);
    /// Runs the action at the next hand-over. Used for requests from the screen and the keys.
    void Do(std::function<void(Match&)> action);
    /// Converts a time on the shown clock to match time in ms.
    static uint64_t ToMatchTime(int32_t shownSeconds);

    // The screen
    /// Null in a match without a GuideLayer. The user then doesn't see what they are asked to do.
    static GuideLayer* Screen();
    /// Calls a method of the GuideLayer, if there is one.
    template <class Result, class... Parameters, class... Args>
    static void CallScreen(Result (GuideLayer::*method)(Parameters...), Args&&... args)
    {
        if (GuideLayer* screen = Screen()) (screen->*method)(std::forward<Args>(args)...);
    }
    static std::string TextOf(const std::string& key);
    void ConnectScreen();

    // Playing records
    void StartPlay(Match& match);
    void BeginPlayback(Match& match);
    void ShowClock(const Match& match) const;
    void ProcessPlaying(Match& match);
    void EndPlay(bool isSkipped);
    void GiveMatchToUser(Match& match);
    void BeginNext(Match& match);
    void UpdateNextRecord(Match& match);
    void DisableRecorder(Match& match);
    void PrepareSetPiece(Match& match);

    // Events of a record
    const TutorialEvent* Event() const;
    bool IsDue(const Match& match) const;
    void UpdateNextEvent(const Match& match);
    void Begin(const TutorialEvent& event, Match& match);

    // Tasks for the user
    void Pause(Match& match);
    bool ShowCloseUp(const Match& match);
    void ShowTask(Match& match);
    void ProcessPaused(Match& match);
    bool CheckDirection(const TutorialEvent& event, const InputState& input) const;
    static bool IsReleased(const InputState& input, ButtonFunction button);
    bool HasDone(const TutorialEvent& event, const InputState& input) const;
    void Continue(Match& match);

    // Slow motion
    void StartSlowMotion(const TutorialEvent& event, Match& match);
    void UpdateTips(const Match& match);
    void StopSlowMotion(Match& match);

    // Dialogue and choices
    void BeginGuide(Match& match);
    void ShowDialogue(Match& match);
    void ChooseTeam(Match& match, int32_t team);
    void OnTap(Match& match);
    void GuideToPlay(Match& match);

    // Phases in which the user plays freely
    void BeginFreePhase(const TutorialEvent& event, const Match& match);
    void ShowKeys(const TutorialEvent& event);
    void HideGuideTips();
    void EndFreePhase();
    void ProcessDefault(Match& match);
    void RepeatRecord(Match& match);
    static bool HasWonBall(const Match& match);
    static bool HasArrived(const TutorialEvent& event, const Match& match);
    bool IsPhaseOver(const TutorialEvent& event, const Match& match) const;

    // Training
    void PrepareTraining(Match& match);
    void UpdateTraining(Match& match);
    void ShowPerformance(Match& match);
    void ShowChoice(Match& match);
    void Train(Match& match, int32_t exercise);

    // Making records
    void StartRecord(Match& match);
    void MakeRecord();
    void PrepareRecord(Match& match);
    void ProcessPrepare(Match& match);
    void ProcessRecording(Match& match);
    void WriteRecord();

    const std::shared_ptr<const TutorialProcess> process;
    RecorderState state = RecorderState::None;
    bool isBeginning = false; ///< the next hand-over starts a new match
    SFix defaultDifficulty;   ///< the match's own, used while no record plays
    Act pending = nullptr;    ///< scheduled by After, or null
    double pendingTime = 0;

    const TutorialRecord* record = nullptr; ///< the current record, even after it has ended
    std::string nextRecord;
    std::shared_ptr<RecordPlayback> playback; ///< null if no record is playing
    size_t eventIndex = 0;
    uint64_t preEventTime = 0, nextEventTime = 0; ///< of the last and the next event, on the shown clock, in ms
    bool success = false;                         ///< the user has scored or won the ball, if asked to

    bool continueCheck = false;          ///< the user sees the task, and their input is checked
    const InputDevice* device = nullptr; ///< the user's device when the task was shown
    PitchView::Kind view{};              ///< the camera's view of the pitch when the task was shown
    bool needsButton = false;            ///< a free phase still waits for its button
    SwipeDirection swipeDirection{};     ///< the user's swipe at the last hand-over
    uint64_t slowUntil = 0;              ///< end of slow motion in ms of SimTime, or 0
    std::span<const TutorialEvent::Tip> tipsToCome;
    PlayerIndex targetPlayer = kNobody; ///< the player marked by an arrow
    float usualFOVChangeSpeed = 0;      ///< the camera's usual FOVChangeSpeed
    int32_t dialogID = 0;               ///< row of FirstMatchGuide, or 0 if nobody talks
    double tapTime = 0;                 ///< earlier taps don't count
    double guideTipsTime = 0;           ///< since when a free phase waits for the user to begin, or 0
    int32_t doneExercises = 0;          ///< one bit for each completed exercise
    int32_t lastExercise = -1;

    InputRecord recording; ///< the record that a developer is making
};

} // namespace drevan
