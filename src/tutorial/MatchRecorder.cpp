/*
 * Runs a state machine that takes one step per hand-over and alternates between playing a record
 * and letting the user play. StartPlay asks for a new match, BeginPlayback sets it up, and
 * ProcessPlaying feeds events to Begin until the playback ends. GiveMatchToUser then detaches the
 * playback, and BeginNext picks the next event or record. Waits go through the single slot of
 * After, and requests from outside go through Do, so both act on the match at a hand-over. While
 * isBeginning is set, the old match is about to be replaced and is left alone.
 */
#include "tutorial/MatchRecorder.h"

#include "data/MatchData.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "services/LTLocalization.h"
#include "tutorial/RecordPlayback.h"
#include "ui/ScreenParts.h"

#include <utility>

namespace drevan {

// Enable tests the parameter before it is moved from, because the header declares Enable ahead of
// the member process. With the declarations swapped, the parameter would already be empty and
// Enable would be false.
MatchRecorder::MatchRecorder(Launch& launch, std::shared_ptr<const TutorialProcess> process)
    : MatchWatcher(launch), Enable(process != nullptr), process(std::move(process))
{
}
MatchRecorder::~MatchRecorder() = default;

void MatchRecorder::OnCreate()
{
    On<RecorderCalled>([this](const RecorderCalled& call, Match& match) {
        using For = RecorderCalled::For;
        // Comes before the check because a recorder without a process, which isn't enabled, must
        // still be able to make records.
        if (call.what == For::Recording) StartRecord(match);
        if (!Enable || !process || isBeginning || pending) return;
        if (call.what == For::Training) PrepareTraining(match);
        if (call.what == For::SetPiece) PrepareSetPiece(match);
    });
    On<SetPieceBegun>([this](const SetPieceBegun&, Match& match) {
        // Once a record is set, later set pieces don't start the first one again. A process must
        // contain at least one record for front() to be valid.
        if (!Enable || !process || record || match.constants.isTraining) return;
        record = &process->records.front(); // the kick-off starts the first record
        StartPlay(match);
    });
    On<GoalScored>([this](const GoalScored& goal, Match& match) { success |= goal.side == match.UserSide(); });
    Watch();
    ConnectScreen();
}

GuideLayer* MatchRecorder::Screen()
{
    const MatchPanelView* view = MatchPanelView::Instance();
    return view ? view->Guide() : nullptr;
}

/// Returns the translated text. Translations write line breaks as the two characters "\n".
std::string MatchRecorder::TextOf(const std::string& key)
{
    std::string text = key.empty() ? key : LTLocalization::GetText(key);
    // The search goes on from the line break just inserted, which can't be the start of another
    // match. Each replacement shortens the text by one character.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;)
        text.replace(at, 2, "\n");
    return text;
}

/// Connects the user's answers on the screen to this recorder.
void MatchRecorder::ConnectScreen()
{
    GuideLayer* screen = Screen();
    if (!screen || !process) return;
    // The answer is copied and waits for the next hand-over. The inner action needs no check of
    // the handle, since Do makes one right before running it.
    const auto callLater = [recorder = engine::Handle(this)](auto method) {
        return [recorder, method](auto... answer) {
            if (recorder)
                recorder->Do([recorder, method, answer...](Match& match) { ((*recorder).*method)(match, answer...); });
        };
    };
    screen->onTouchUp = callLater(&MatchRecorder::OnTap);
    screen->onFinishSeen = callLater(&MatchRecorder::ShowChoice);
    screen->onGuideChoice = callLater(&MatchRecorder::Train);
    screen->onTeamChoice = callLater(&MatchRecorder::ChooseTeam);
    std::vector<std::string> texts;
    for (const TutorialProcess::Exercise& exercise : process->exercises)
        texts.push_back(exercise.text);
    screen->InitGuideChoice(std::move(texts));
}

// Keeps a recording that is still under way when the recorder goes. In other states WriteRecord
// does nothing.
void MatchRecorder::OnDestroy() { WriteRecord(); }

void MatchRecorder::OnMatch(Match& match)
{
    // SFix() stands for "not yet known". Later matches begin with the difficulty of a record, so
    // the value is taken from the first match and kept.
    if (defaultDifficulty == SFix()) defaultDifficulty = match.GetDifficulty();
    match.inputs.recorderLeads = Enable;
}

void MatchRecorder::OnHandOver(Match& match)
{
    if (!Enable || isBeginning || !match.HasKickedOff() || match.IsPaused() || launch->IsHeld()) return;
    if (pending) {
        // The slot is emptied before the call, because the act may fill it again. GuideToPlay, for
        // instance, can lead to UpdateNextRecord, which schedules StartPlay; emptying the slot
        // afterwards would lose that.
        if (Now() >= pendingTime) (this->*std::exchange(pending, nullptr))(match);
        return;
    }
    switch (state) {
    case RecorderState::None: return ProcessDefault(match);
    case RecorderState::Playing: return ProcessPlaying(match);
    case RecorderState::Paused: return ProcessPaused(match);
    case RecorderState::Prepare: return ProcessPrepare(match);
    case RecorderState::Recording: return ProcessRecording(match);
    // Nothing to poll: the user's taps and choices arrive through Do, and countdowns through
    // After.
    case RecorderState::Guide: return;
    }
}

/// Moves the arrow along with the player whom it marks.
void MatchRecorder::OnLateFrame()
{
    constexpr float kNamePlate = 64; // height of the name above the player, in units
    const MatchPanelView* view = targetPlayer == kNobody ? nullptr : MatchPanelView::Instance();
    const BodyView* body = view && view->GetMatchView() ? view->GetMatchView()->Player(targetPlayer) : nullptr;
    if (!body) return;
    engine::Vector3 place = body->Object().transform.Position();
    // The height comes from the body's scale and replaces that of its position, so the arrow
    // doesn't follow the player up and down.
    place.y = 2 * body->Object().transform.LocalScale().y;
    CallScreen(&GuideLayer::ShowTargetArrow, place, kNamePlate);
}

// The match's inputs hold a copy of the state. Change it through this method, or the two will
// differ.
void MatchRecorder::SetState(Match& match, RecorderState next) { match.inputs.recorder = state = next; }
// Calls aren't counted: one Hold(false) ends any number of Hold(true).
void MatchRecorder::Hold(bool on) { launch->ProcessNum = on ? 0 : Lockstep::kStepTicks; }
// Unscaled, so that waits last equally long in slow motion.
double MatchRecorder::Now() const { return GetEngine().clock.UnscaledTime(); }
uint64_t MatchRecorder::ToMatchTime(int32_t shownSeconds)
{
    // Negative times become 0, since the cast would turn them into huge ones. If the clock ran at
    // 10 times the speed, 60 shown seconds would be 60 * 1000 / 10 = 6000 ms.
    return static_cast<uint64_t>(std::max(shownSeconds, 0)) * 1000 / GameDefines::kMatchTimeSpeed;
}

void MatchRecorder::After(double seconds, Act act)
{
    // There is one slot, so a second call replaces an act that is still waiting.
    pending = act;
    pendingTime = Now() + seconds;
}

void MatchRecorder::Do(std::function<void(Match&)> action)
{
    if (launch)
        launch->Do([recorder = engine::Handle(this), action = std::move(action)](Match& match) {
            // Checked when the action runs, not when it is requested. A request that meets a match
            // about to be replaced is dropped, not postponed.
            if (recorder && !recorder->isBeginning) action(match);
        });
}

// Playing records

void MatchRecorder::StartPlay(Match&)
{
    isBeginning = true;
    Hold(true);
    // The same seed and difficulty as in the recording are needed for the recorded inputs to lead
    // to the same play.
    launch->BeginAnew(record->input.seed, record->input.difficulty, [recorder = engine::Handle(this)](Match& next) {
        if (recorder) recorder->BeginPlayback(next);
    });
}

void MatchRecorder::BeginPlayback(Match& match)
{
    isBeginning = false;
    // Just the default: ChooseTeam may replace it with the record of the chosen team.
    nextRecord = record->next;
    MatchInputs& inputs = match.inputs;
    inputs.recorderLeads = true;
    inputs.coachMode = record->isCoached;
    inputs.forbidsPasses = record->forbidsPasses;
    inputs.forbidsRoutines = record->forbidsRoutines;
    SetState(match, RecorderState::Playing);
    if (record->isCoached) {
        InputState& input = inputs.devices[RecordPlayback::kDevice];
        input.manualControl = input.manualRequest = input.appliedManualControl = false;
    }
    record->input.Begin(match, RecordPlayback::kDevice, record->isCoached);
    // This pointer refers to the inputs inside the record but shares ownership of the whole
    // process, which keeps them alive without a copy.
    playback = std::make_shared<RecordPlayback>(std::shared_ptr<const InputRecord>(process, &record->input));
    inputs.beforeTick = [&match, playback = playback] { playback->Play(match); };

    if (record->goals) {
        // Sets the score without a goal being scored, so the message has to announce it.
        for (const int32_t side : {0, 1})
            match.data.SetGoalCount(side, (*record->goals)[side]);
        GetEngine().facade->SendMessageCommand("GoalScored");
    }
    if (!record->hidesTime) ShowClock(match);
    CallScreen(&GuideLayer::ShowCtrlBtn, record->hidesButtons ? 0 : GuideLayer::kAllButtons);
    CallScreen(&GuideLayer::HideUIBg);
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(false);

    preEventTime = match.ShownClock();
    eventIndex = SIZE_MAX; // UpdateNextEvent moves on to the first one
    // Stays true if the record has no events, because UpdateNextEvent then leaves it alone.
    success = true;
    UpdateNextEvent(match);
    // Comes last, so that the match can't advance before the playback and the first event are in
    // place.
    Hold(false);
}

/// Announces for three seconds in which minute and half the record begins.
void MatchRecorder::ShowClock(const Match& match) const
{
    const uint64_t time = match.ShownClock();
    if (time == 0) return;
    // Converts match time to shown minutes. If the clock ran at 10 times the speed, 120000 ms
    // would give 120000 * 10 / 60000 = 20.
    const std::string minute = std::to_string(time * GameDefines::kMatchTimeSpeed / 60000);
    const std::string text = TextWith(time < GameDefines::kFirstHalfTime ? "Game3" : "Game4", minute);
    GetEngine().facade->SendMessageCommand("MatchEventNotify", std::vector<std::string>{text, "3", "0"});
}

void MatchRecorder::ProcessPlaying(Match& match)
{
    const TutorialEvent* event = Event();
    // Due events go first, so one that falls on the end of the record still takes place.
    if (event && IsDue(match)) {
        preEventTime = match.ShownClock();
        return Begin(*event, match);
    }
    if (slowUntil != 0) {
        if (!tipsToCome.empty()) UpdateTips(match);
        if (match.SimTime() < slowUntil) return;
        StopSlowMotion(match); // it has ended without a task for the user
        // Tips not yet shown are dropped, and the recorder moves on to the next event in their
        // place.
        if (!std::exchange(tipsToCome, {}).empty()) UpdateNextEvent(match);
    }
    if (!playback->HasEnded(match)) return;
    GiveMatchToUser(match);
    BeginNext(match);
}

/// Ends the playback and lets the user steer.
void MatchRecorder::GiveMatchToUser(Match& match)
{
    // Makes repeated calls harmless, such as the one from DisableRecorder after PrepareSetPiece
    // has already called this. A second pass would wipe input that the user has given since.
    if (!playback) return;
    playback.reset();
    StopSlowMotion(match);
    CallScreen(&GuideLayer::HideGuideInfo);
    MatchInputs& inputs = match.inputs;
    // The callback owns a share of the playback, so resetting the member alone wouldn't stop it
    // from feeding inputs.
    inputs.beforeTick = nullptr;
    inputs.forbidsPasses = inputs.forbidsRoutines = false;
    match.SetDifficulty(defaultDifficulty);
    SetState(match, RecorderState::None);
    match.LocalInput() = {};
    launch->userInput.Forget(); // the last press was meant for the record
    launch->userInput.AwaitButton(e_ButtonFunction_Size);
    match.AttachUserInputs();
    if (inputs.coachMode) launch->userInput.ModeSwitched(false);
}

/// Begins the next event if it can take place without a record, and otherwise the next record.
void MatchRecorder::BeginNext(Match& match)
{
    using enum RecorderEventType;
    const TutorialEvent* event = Event();
    const RecorderEventType type = event ? event->type : None;
    // With the ball out of play, a free phase is passed over and the next record starts.
    if (event && event->IsFreePhase() && match.IsBallInPlay()) return BeginFreePhase(*event, match);
    if (type == Dialog || type == TeamChoice || type == CountDown) return Begin(*event, match);
    UpdateNextRecord(match);
}

/// Starts the next record behind a mask. Without a next record, a tutorial ends and a training session shows its
/// exercises again.
void MatchRecorder::UpdateNextRecord(Match& match)
{
    constexpr double kUntilCovered = 0.35;
    if (const TutorialRecord* next = process->Find(nextRecord)) {
        record = next;
        Hold(true);
        CallScreen(&GuideLayer::HideSkip);
        CallScreen(&GuideLayer::ActivateCanvasMask);
        // The match is held meanwhile, and the new one begins once the mask has had time to cover
        // the screen.
        return After(kUntilCovered, &MatchRecorder::StartPlay);
    }
    const bool endsPhase = nextRecord == TutorialRecord::kNextPhase;
    if (match.constants.isTraining && !endsPhase) return UpdateTraining(match);
    DisableRecorder(match);
    // Follows DisableRecorder so that the recorder no longer reacts to what the new phase brings.
    if (endsPhase) match.referee.NextPhase(false);
}

/// Ends the tutorial. The match continues as an ordinary one.
void MatchRecorder::DisableRecorder(Match& match)
{
    GiveMatchToUser(match);
    // Needed although GiveMatchToUser sets the same state, because that method returns early when
    // no record is playing. The coach mode is cleared after it, since it still reads that flag.
    SetState(match, RecorderState::None);
    Enable = match.inputs.recorderLeads = match.inputs.coachMode = false;
    match.SetAllowChangeControl(true);
    Hold(false);
    CallScreen(&GuideLayer::DeactiveGuideUI);
}

/// Called instead of an ordinary restart when play has stopped. Continues with the next record or event, or repeats the
/// current record.
void MatchRecorder::PrepareSetPiece(Match& match)
{
    if (!record) return;
    EndFreePhase();
    const TutorialEvent* event = Event();
    if (playback) { // the situation of the record is over
        GiveMatchToUser(match);
        UpdateNextRecord(match);
    } else if (event && event->type == RecorderEventType::Goal && success) {
        // A goal by the user's side fulfils the task. After a goal by the other side, success is
        // still false and the record is repeated.
        UpdateNextEvent(match);
        BeginNext(match);
    } else {
        RepeatRecord(match);
    }
}

void MatchRecorder::EndPlay(bool isSkipped)
{
    Do([isSkipped, this](Match& match) {
        if (!playback || pending) return;
        if (state == RecorderState::Paused) Continue(match);
        GiveMatchToUser(match);
        if (!isSkipped) return BeginNext(match);
        // Drops the events that are left, which BeginNext would otherwise still consider. The way
        // on isn't lost, since nextRecord holds the name.
        record = nullptr;
        UpdateNextRecord(match);
    });
}

void MatchRecorder::OnClickTrainingReward()
{
    Do([this](Match& match) { ShowChoice(match); });
}

void MatchRecorder::OnBallOwnerTeamSwitch()
{
    Do([this](Match& match) {
        // The record is still known after its end, which makes the restart possible. State None
        // with a record means that the user is playing.
        if (Enable && state == RecorderState::None && record && !pending && match.IsBallInPlay()) StartPlay(match);
    });
}

void MatchRecorder::ExchangeControllerTeam()
{
    Do([](Match& match) {
        match.SetUserSide(1 - match.UserSide());
        match.AttachUserInputs();
    });
}

// Events of a record

const TutorialEvent* MatchRecorder::Event() const
{
    // The comparison also covers SIZE_MAX, the value before the first event.
    return record && eventIndex < record->events.size() ? &record->events[eventIndex] : nullptr;
}

bool MatchRecorder::IsDue(const Match& match) const
{
    // Callers must make sure that there is an event. If the last one was at 5000, an event at 6000
    // is due from 6001 on, but one at 4000 isn't due at all and is left to BeginNext. Free phases
    // wait for the end of the record too.
    return !Event()->IsFreePhase() && preEventTime <= nextEventTime && nextEventTime < match.ShownClock();
}

void MatchRecorder::UpdateNextEvent(const Match& match)
{
    ++eventIndex;
    const TutorialEvent* event = Event();
    // An event without a time gets the current playing time and is due as soon as the shown clock
    // has passed it.
    nextEventTime = event && event->time ? ToMatchTime(*event->time) : match.PlayingTime();
    if (event) success = event->type != RecorderEventType::Goal;
}

void MatchRecorder::Begin(const TutorialEvent& event, Match& match)
{
    switch (event.type) {
    case RecorderEventType::Stop: GiveMatchToUser(match); return UpdateNextRecord(match);
    case RecorderEventType::ShowSkip: CallScreen(&GuideLayer::ShowSkip); return UpdateNextEvent(match);
    case RecorderEventType::SlowMotion: return StartSlowMotion(event, match);
    case RecorderEventType::Dialog:
        BeginGuide(match);
        dialogID = event.dialogue;
        // Until this second is over, OnTap ignores the user because an act is pending.
        return After(1, &MatchRecorder::ShowDialogue);
    case RecorderEventType::TeamChoice:
        BeginGuide(match);
        return CallScreen(&GuideLayer::ShowTeamChoice, event.dialogues, event.text);
    case RecorderEventType::CountDown:
        BeginGuide(match);
        CallScreen(&GuideLayer::ShowGuideCD, event.seconds, TextOf(event.text));
        return After(event.seconds, &MatchRecorder::GuideToPlay);
    // The remaining types stop the match for a task.
    default: return Pause(match);
    }
}

} // namespace drevan
