#pragma once

#include "driver/MatchWatcher.h"
#include "driver/StickMapping.h"
#include "engine/Component.h"
#include "engine/Handle.h"
#include "hud/GuideLayer.h"
#include "match/Words.h"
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

/// Leads a match through a tutorial or a training. Records of situations play by themselves; at their events the match
/// stands still or goes slowly until its user has done what the screen asks of him, and after them he may play himself.
/// Each record begins in a match that is made anew, since only there it always brings the same play.
///
/// It also makes records, of what a developer does from a set piece on.
class MatchRecorder : public engine::Component, public MatchWatcher {
public:
    /// Without a process it leaves the match alone until a record is to be made.
    MatchRecorder(Launch& launch, std::shared_ptr<const TutorialProcess> process);
    ~MatchRecorder() override;

    bool Enable; ///< it leads the match
    RecorderState State() const { return state; }

    // At the next hand-over
    /// Ends the record that plays; what follows it comes at once.
    void StopPlay() { EndPlay(false); }
    /// The next record follows at once, and nothing is said about how this one went.
    void SkipRecord() { EndPlay(true); }
    /// Lets the user choose a training.
    void OnClickTrainingReward();
    /// The current record begins again if its user plays on his own.
    void OnBallOwnerTeamSwitch();
    /// Ends the record that is made, and writes it.
    void StopRecord();
    /// Makes that record anew, from the same situation.
    void RestartRecord();
    /// From now on the user plays the other side.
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
    void Hold(bool on); ///< has the match stand still, or lets it go on
    double Now() const;
    /// After some seconds, in which nothing else happens. A menu that holds the match makes them longer.
    void After(double seconds, Act act);
    /// At the next hand-over: for what screen and keys want.
    void Do(std::function<void(Match&)> action);
    /// A time on the clock that people see, in ms of the match.
    static uint64_t ToMatchTime(int32_t shownSeconds);

    // The screen
    /// Null in a match without one that teaches: nobody sees then what is asked.
    static GuideLayer* Screen();
    template <class Result, class... Parameters, class... Args>
    static void Show(Result (GuideLayer::*what)(Parameters...), Args&&... args)
    {
        if (GuideLayer* screen = Screen()) (screen->*what)(std::forward<Args>(args)...);
    }
    static std::string TextOf(const std::string& key);
    void HearScreen();

    // Records that play
    void StartPlay(Match& match);
    void BeginRecord(Match& match);
    void ShowClock(const Match& match) const;
    void ProcessPlaying(Match& match);
    void EndPlay(bool isSkipped);
    void GiveMatchToUser(Match& match);
    void GoOn(Match& match);
    void UpdateNextRecord(Match& match);
    void DisableRecorder(Match& match);
    void PrepareSetPiece(Match& match);

    // Their events
    const TutorialEvent* Event() const;
    bool IsDue(const Match& match) const;
    void UpdateNextEvent(const Match& match);
    void Begin(const TutorialEvent& event, Match& match);

    // What the user is asked for
    void Pause(Match& match);
    bool ShowCloseUp(const Match& match);
    void Ask(Match& match);
    void ProcessPaused(Match& match);
    bool CheckDirection(const TutorialEvent& event, const InputState& hands) const;
    static bool IsReleased(const InputState& hands, ButtonFunction button);
    bool HasDone(const TutorialEvent& event, const InputState& hands) const;
    void Continue(Match& match);

    // Slow motion
    void StartSlowMotion(const TutorialEvent& event, Match& match);
    void UpdateTips(const Match& match);
    void StopSlowMotion(Match& match);

    // People who talk, and choices
    void BeginGuide(Match& match);
    void ShowDialogue(Match& match);
    void ChooseTeam(Match& match, int32_t team);
    void OnTap(Match& match);
    void GuideToPlay(Match& match);

    // The user plays
    void BeginFreePhase(const TutorialEvent& event, const Match& match);
    void NameKeys(const TutorialEvent& event);
    void HideGuideTips();
    void EndFreePhase();
    void ProcessDefault(Match& match);
    void TryAgain(Match& match);
    static bool HasWonBall(const Match& match);
    static bool HasArrived(const TutorialEvent& event, const Match& match);
    bool IsPhaseOver(const TutorialEvent& event, const Match& match) const;

    // Training
    void PrepareTraining(Match& match);
    void UpdateTraining(Match& match);
    void ShowPerformance(Match& match);
    void ShowChoice(Match& match);
    void Train(Match& match, int32_t exercise);

    // Records that are made
    void StartRecord(Match& match);
    void MakeRecord();
    void PrepareRecord(Match& match);
    void ProcessPrepare(Match& match);
    void ProcessRecording(Match& match);
    void WriteRecord();

    const std::shared_ptr<const TutorialProcess> process;
    RecorderState state = RecorderState::None;
    bool isBeginning = false; ///< the next hand-over makes another match
    SFix defaultDifficulty;   ///< of the match while no record plays
    Act due = nullptr;
    double dueTime = 0;

    const TutorialRecord* record = nullptr; ///< the current one, also after it has been played
    std::string nextRecord;
    std::shared_ptr<RecordPlayback> playback; ///< null when none plays
    size_t eventIndex = 0;
    uint64_t preEventTime = 0, nextEventTime = 0; ///< on the shown clock, in ms
    bool success = false;                         ///< he has scored or won the ball, where that is asked for

    bool continueCheck = false;          ///< he has been told what to do
    const InputDevice* device = nullptr; ///< for which
    PitchView::Kind view{};              ///< and from where he saw the pitch then
    bool needsButton = false;            ///< in a free phase, and hasn't pressed it yet
    SwipeDirection swipeDirection{};     ///< of his hands, at the last hand-over
    uint64_t slowUntil = 0;              ///< in ms of SimTime; 0 without slow motion
    std::span<const TutorialEvent::Tip> tipsToCome;
    PlayerIndex targetPlayer = kNobody; ///< whom an arrow marks
    float usualFOVChangeSpeed = 0;      ///< of the camera
    int32_t dialogID = 0;               ///< 0 when nobody talks
    double tapTime = 0;                 ///< from then on a tap counts
    double guideTipsTime = 0;           ///< since when the match waits for him to begin; 0 when it doesn't
    int32_t doneExercises = 0;          ///< by bits
    int32_t lastExercise = -1;

    InputRecord made;
};

} // namespace drevan
