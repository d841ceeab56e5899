#include "tutorial/MatchRecorder.h"

#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "hud/GuideLayer.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "math/FixMath.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "services/LTLocalization.h"
#include "services/SceneBattleResManager.h"
#include "tutorial/DisableNotifier.h"
#include "tutorial/RecordPlayback.h"
#include "ui/ScreenParts.h"

#include <utility>

namespace drevan {

namespace {

constexpr float kMetre = 10000;
constexpr double kCloseUp = 3;   // seconds, as in its prefab
constexpr float kNamePlate = 64; // what stands over a player's head, in units

/// A time on the clock that people see, in ms of the match.
uint64_t ToMatchTime(int32_t shownSeconds)
{
    return static_cast<uint64_t>(std::max(shownSeconds, 0)) * 1000 / GameDefines::kMatchTimeSpeed;
}

/// The user plays himself. That begins once the record has run out.
bool IsFreePhase(RecorderEventType type)
{
    using enum RecorderEventType;
    return type == FreeControl || type == MoveTo || type == Goal;
}

/// Lines are parted by a backslash and an n.
std::string TextOf(const std::string& key)
{
    std::string text = key.empty() ? key : LTLocalization::GetText(key);
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;)
        text.replace(at, 2, "\n");
    return text;
}

/// Null in a match without a screen that teaches: nobody sees then what is asked.
GuideLayer* Screen()
{
    const MatchPanelView* view = MatchPanelView::Instance();
    return view ? view->Guide() : nullptr;
}

template <class Result, class... Parameters, class... Args>
void Show(Result (GuideLayer::*what)(Parameters...), Args&&... args)
{
    if (GuideLayer* screen = Screen()) (screen->*what)(std::forward<Args>(args)...);
}

} // namespace

MatchRecorder::MatchRecorder(Launch& launch, std::shared_ptr<const TutorialProcess> process)
    : MatchWatcher(launch), Enable(process != nullptr), process(std::move(process))
{
}
MatchRecorder::~MatchRecorder() = default;

void MatchRecorder::OnCreate()
{
    On<RecorderCalled>([this](const RecorderCalled& call, Match& match) {
        using For = RecorderCalled::For;
        if (call.what == For::Recording) StartRecord(match);
        if (!Enable || !process || isBeginning || due) return;
        if (call.what == For::Training) PrepareTraining(match);
        if (call.what == For::SetPiece) PrepareSetPiece(match);
    });
    On<EventHeard>([this](const EventHeard& event, Match& match) {
        if (event.trigger != SkillTrigger::SetPiece || !Enable || !process || record || match.constants.isTraining)
            return;
        record = &process->records.front(); // the match has begun
        StartPlay(match);
    });
    On<GoalScored>([this](const GoalScored& goal, Match& match) { success |= goal.side == match.UserSide(); });
    Watch();
    HearScreen();
    if (process && MatchSetting::Instance().IsTraining)
        GetEngine().facade->SendMessageCommand("MatchPhaseEvent", false);
}

/// What the user answers.
void MatchRecorder::HearScreen()
{
    GuideLayer* screen = Screen();
    if (!screen || !process) return;
    const auto hear = [recorder = engine::Handle(this)](auto act) {
        return [recorder, act](auto... answer) {
            if (recorder)
                recorder->Do([recorder, act, answer...](Match& match) { ((*recorder).*act)(match, answer...); });
        };
    };
    screen->onTouchUp = hear(&MatchRecorder::OnTap);
    screen->onFinishSeen = hear(&MatchRecorder::ShowChoice);
    screen->onGuideChoice = hear(&MatchRecorder::Train);
    screen->onTeamChoice = hear(&MatchRecorder::ChooseTeam);
    std::vector<std::string> texts;
    for (const TutorialProcess::Exercise& exercise : process->exercises)
        texts.push_back(exercise.text);
    screen->InitGuideChoice(std::move(texts));
}

void MatchRecorder::OnDestroy() { WriteRecord(); }

void MatchRecorder::OnMatch(Match& match)
{
    if (defaultDifficulty == SFix()) defaultDifficulty = match.GetDifficulty();
    match.inputs.recorderLeads = Enable;
}

void MatchRecorder::OnHandOver(Match& match)
{
    if (!Enable || isBeginning || !match.HasKickedOff() || match.IsPaused() || launch->IsPaused()) return;
    if (due) {
        if (Now() >= dueTime) (this->*std::exchange(due, nullptr))(match);
        return;
    }
    switch (state) {
    case RecorderState::None: return ProcessDefault(match);
    case RecorderState::Playing: return ProcessPlaying(match);
    case RecorderState::Paused: return ProcessPaused(match);
    case RecorderState::Prepare: return ProcessPrepare(match);
    case RecorderState::Recording: return ProcessRecording(match);
    case RecorderState::Guide: return;
    }
}

/// The arrow follows the player whom it marks.
void MatchRecorder::OnLateFrame()
{
    const MatchPanelView* view = targetPlayer == kNobody ? nullptr : MatchPanelView::Instance();
    const BodyView* body = view && view->GetPicture() ? view->GetPicture()->Player(targetPlayer) : nullptr;
    if (!body) return;
    engine::Vector3 place = body->Object().transform.Position();
    place.y = 2 * body->Object().transform.LocalScale().y;
    Show(&GuideLayer::ShowTargetArrow, place, kNamePlate);
}

void MatchRecorder::SetState(Match& match, RecorderState next) { match.inputs.recorder = state = next; }
void MatchRecorder::Hold(bool on) { launch->ProcessNum = on ? 0 : Lockstep::kStepTicks; }
double MatchRecorder::Now() const { return GetEngine().clock.UnscaledTime(); }

void MatchRecorder::After(double seconds, Act act)
{
    due = act;
    dueTime = Now() + seconds;
}

void MatchRecorder::Do(std::function<void(Match&)> action)
{
    if (launch)
        launch->Do([recorder = engine::Handle(this), action = std::move(action)](Match& match) {
            if (recorder && !recorder->isBeginning) action(match);
        });
}

// Records that play

void MatchRecorder::StartPlay(Match&)
{
    isBeginning = true;
    Hold(true);
    launch->BeginAnew(record->input.seed, record->input.difficulty, [recorder = engine::Handle(this)](Match& next) {
        if (recorder) recorder->BeginRecord(next);
    });
}

void MatchRecorder::BeginRecord(Match& match)
{
    isBeginning = false;
    nextRecord = record->next;
    MatchInputs& inputs = match.inputs;
    inputs.recorderLeads = true;
    inputs.coachMode = record->isCoached;
    inputs.forbidsPasses = record->forbidsPasses;
    inputs.forbidsRoutines = record->forbidsRoutines;
    SetState(match, RecorderState::Playing);
    if (record->isCoached) {
        InputState& hands = inputs.devices[RecordPlayback::kDevice];
        hands.manualControl = hands.manualRequest = hands.appliedManualControl = false;
    }
    record->input.Begin(match, RecordPlayback::kDevice, record->isCoached);
    playback = std::make_shared<RecordPlayback>(std::shared_ptr<const InputRecord>(process, &record->input));
    inputs.beforeTick = [&match, played = playback] { played->Play(match); };

    if (record->goals) {
        for (const int32_t side : {0, 1})
            match.data.SetGoalCount(side, (*record->goals)[side]);
        GetEngine().facade->SendMessageCommand("GoalScored");
    }
    if (!record->hidesTime) ShowClock(match);
    Show(&GuideLayer::ShowCtrlBtn, record->hidesButtons ? 0 : GuideLayer::kAllButtons);
    Show(&GuideLayer::HideUIBg);
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(false);

    preEventTime = match.ShownClock();
    eventIndex = SIZE_MAX; // before the first
    UpdateNextEvent(match);
    Hold(false);
}

void MatchRecorder::ShowClock(const Match& match) const
{
    const uint64_t time = match.ShownClock();
    if (time == 0) return;
    const std::string minute = std::to_string(time * GameDefines::kMatchTimeSpeed / 60000);
    const std::string text = TextWith(time < GameDefines::kFirstHalfTime ? "Game3" : "Game4", minute);
    GetEngine().facade->SendMessageCommand("MatchEventNotify", std::vector<std::string>{text, "3", "0"});
}

void MatchRecorder::ProcessPlaying(Match& match)
{
    const TutorialEvent* event = Event();
    if (event && IsDue(match)) {
        preEventTime = match.ShownClock();
        return Begin(*event, match);
    }
    if (slowUntil != 0) {
        if (!tipsToCome.empty()) UpdateTips(match);
        if (match.SimTime() < slowUntil) return;
        StopSlowMotion(match); // nothing was asked
        if (!std::exchange(tipsToCome, {}).empty()) UpdateNextEvent(match);
    }
    if (!playback->HasEnded(match)) return;
    GiveMatchToUser(match);
    GoOn(match);
}

/// No record plays any more: his own hands steer.
void MatchRecorder::GiveMatchToUser(Match& match)
{
    if (!playback) return;
    playback.reset();
    StopSlowMotion(match);
    Show(&GuideLayer::HideGuideInfo);
    MatchInputs& inputs = match.inputs;
    inputs.beforeTick = nullptr;
    inputs.forbidsPasses = inputs.forbidsRoutines = false;
    match.SetDifficulty(defaultDifficulty);
    SetState(match, RecorderState::None);
    match.LocalInput() = {};
    launch->hands.Forget(); // he has pressed something for the record
    launch->hands.AskFor(e_ButtonFunction_Size);
    match.AttachUserInputs();
    if (inputs.coachMode) launch->hands.ModeSwitched(false);
}

/// What needs no record follows, else the next record.
void MatchRecorder::GoOn(Match& match)
{
    using enum RecorderEventType;
    const TutorialEvent* event = Event();
    const RecorderEventType type = event ? event->type : None;
    if (IsFreePhase(type) && match.IsBallInPlay()) return BeginFreePhase(*event);
    if (type == Dialog || type == TeamChoice || type == CountDown) return Begin(*event, match);
    UpdateNextRecord(match);
}

/// It begins after a moment. Without one the tutorial is over.
void MatchRecorder::UpdateNextRecord(Match& match)
{
    if (const TutorialRecord* next = process->Find(nextRecord)) {
        record = next;
        Hold(true);
        Show(&GuideLayer::HideSkip);
        Show(&GuideLayer::ActivateCanvasMask);
        return After(1, &MatchRecorder::StartPlay);
    }
    const bool endsPhase = nextRecord == TutorialRecord::kNextPhase;
    if (match.constants.isTraining && !endsPhase) return UpdateTraining(match);
    DisableRecorder(match);
    if (endsPhase) match.referee.NextPhase(true);
}

/// The match goes on as any other.
void MatchRecorder::DisableRecorder(Match& match)
{
    GiveMatchToUser(match);
    SetState(match, RecorderState::None);
    Enable = match.inputs.recorderLeads = match.inputs.coachMode = false;
    match.SetAllowChangeControl(true);
    Hold(false);
    Show(&GuideLayer::DeactiveGuideUI);
}

/// Play has been stopped, and the recorder says how it goes on.
void MatchRecorder::PrepareSetPiece(Match& match)
{
    if (!record) return;
    EndFreePhase();
    const TutorialEvent* event = Event();
    if (playback) { // its situation is over
        GiveMatchToUser(match);
        UpdateNextRecord(match);
    } else if (event && event->type == RecorderEventType::Goal && success) {
        UpdateNextEvent(match);
        GoOn(match);
    } else {
        StartPlay(match); // he tries again
    }
}

void MatchRecorder::EndPlay(bool isSkipped)
{
    Do([isSkipped, this](Match& match) {
        if (!playback || due) return;
        if (state == RecorderState::Paused) Continue(match);
        GiveMatchToUser(match);
        if (!isSkipped) return GoOn(match);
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
        if (Enable && state == RecorderState::None && record && !due && match.IsBallInPlay()) StartPlay(match);
    });
}

void MatchRecorder::ExchangeControllerTeam()
{
    Do([](Match& match) {
        match.SetUserSide(1 - match.UserSide());
        match.AttachUserInputs();
    });
}

// Their events

const TutorialEvent* MatchRecorder::Event() const
{
    return record && eventIndex < record->events.size() ? &record->events[eventIndex] : nullptr;
}

bool MatchRecorder::IsDue(const Match& match) const
{
    return !IsFreePhase(Event()->type) && preEventTime <= nextEventTime && nextEventTime < match.ShownClock();
}

void MatchRecorder::UpdateNextEvent(const Match& match)
{
    ++eventIndex;
    const TutorialEvent* event = Event();
    nextEventTime = event && event->time ? ToMatchTime(*event->time) : match.PlayingTime();
    success = !event || event->type != RecorderEventType::Goal;
}

void MatchRecorder::Begin(const TutorialEvent& event, Match& match)
{
    switch (event.type) {
    case RecorderEventType::Stop: GiveMatchToUser(match); return UpdateNextRecord(match);
    case RecorderEventType::ShowSkip: Show(&GuideLayer::ShowSkip); return UpdateNextEvent(match);
    case RecorderEventType::SlowMotion: return StartSlowMotion(event, match);
    case RecorderEventType::Dialog:
        BeginGuide(match);
        dialogID = event.dialogue;
        return After(1, &MatchRecorder::ShowDialogue);
    case RecorderEventType::TeamChoice: BeginGuide(match); return Show(&GuideLayer::ShowTeamChoice, event.dialogues);
    case RecorderEventType::CountDown:
        BeginGuide(match);
        Show(&GuideLayer::ShowGuideCD, event.seconds, TextOf(event.text));
        return After(event.seconds, &MatchRecorder::GuideToPlay);
    default: return Pause(match);
    }
}

// What the user is asked for

void MatchRecorder::Pause(Match& match)
{
    SetState(match, RecorderState::Paused);
    if (slowUntil == 0) Hold(true);
    continueCheck = false;
    if (Event()->player == 0 || !ShowCloseUp(match)) Ask(match);
}

/// From before, until the camera switches itself off. False when he can't be seen.
bool MatchRecorder::ShowCloseUp(const Match& match)
{
    const MatchPlayer* man = match.UserTeam().PlayerByDatabaseId(Event()->player);
    MatchPanelView* view = MatchPanelView::Instance();
    const BodyView* body =
        man && view && view->GetPicture() ? view->GetPicture()->Player(man->GetPlayerIndex()) : nullptr;
    const auto* resources = SceneBattleResManager::inst;
    const auto rig = resources ? resources->GetObj<stage::Prefab>("CloseUp.prefab", resources->SceneFirstMatchPath)
                               : engine::Asset<stage::Prefab>();
    if (!body || !rig) return false;
    engine::SceneObject& camera = rig->Instantiate(&Object());
    const IntVector3 facing = man->FacingDirection();
    camera.transform.SetPosition(body->Object().transform.Position());
    camera.transform.SetRotation(engine::Quaternion::LookRotation({facing.x / kMetre, 0, facing.y / kMetre}));
    camera.GetComponent<DisableNotifier>()->Subscribe([this, &camera] {
        camera.Destroy();
        Do([this](Match& now) {
            if (state == RecorderState::Paused) Ask(now);
        });
    });
    view->HideFor(kCloseUp);
    return true;
}

void MatchRecorder::Ask(Match& match)
{
    using enum RecorderEventType;
    const TutorialEvent& event = *Event();
    if (event.type == ShowPlayerInfo) return Continue(match);
    continueCheck = true;
    swipeDirection = SwipeDirection::None;
    launch->WaitFor(event.button ? event.button->function : e_ButtonFunction_Size);
    if (event.type == ClickScreen) {
        tapTime = Now() + 1;
        return Show(&GuideLayer::ShowSkip);
    }
    const GuideGesture gesture = event.type == SwipeUp      ? GuideGesture::SwipeUp
                                 : event.type == SwipeDown  ? GuideGesture::SwipeDown
                                 : event.type == HoldButton ? GuideGesture::Hold
                                                            : GuideGesture::Press;
    Show(&GuideLayer::ShowGuideInfo, gesture, event.button ? event.button->index : -1, event.direction,
         record->isCoached);
}

void MatchRecorder::ProcessPaused(Match& match)
{
    if (slowUntil != 0 && match.SimTime() >= slowUntil) Hold(true);
    if (!continueCheck) return;
    const TutorialEvent& event = *Event();
    const InputState& hands = match.LocalInput();
    if (CheckDirection(event, hands) && HasDone(event, hands)) return Continue(match);
    swipeDirection = hands.swipe;
}

/// Whether the stick points where it shall. Who doesn't touch it is reminded.
bool MatchRecorder::CheckDirection(const TutorialEvent& event, const InputState& hands) const
{
    if (event.direction < 0) return true;
    if (hands.direction == IntVector3()) {
        Show(&GuideLayer::ShowGuideJoystick);
        return event.type == RecorderEventType::ClickButton;
    }
    Show(&GuideLayer::HideGuideJoystick);
    if (event.type != RecorderEventType::Joystick) return true;
    const SFix angle = hands.direction.RotatedXY(-SFix(event.direction) * SFix::kPiOver2).Heading();
    return SFix::Abs(FixMath::WrapSFix(-SFix::kPi, SFix::kPi, angle)) < SFix::kPiOver2 / 3;
}

/// Whether his hands have just done what he is asked for.
bool MatchRecorder::HasDone(const TutorialEvent& event, const InputState& hands) const
{
    using enum RecorderEventType;
    const ButtonFunction button = event.button ? event.button->function : e_ButtonFunction_Size;
    const auto isReleased = [&](ButtonFunction which) { return hands.WasPressed(which) && !hands.Pressed(which); };
    switch (event.type) {
    case Joystick: return true;
    case ClickButton: return isReleased(button);
    case HoldButton: return hands.holdMs[button] > 500;
    // Keyboards and controllers have buttons for what a finger swipes there.
    case SwipeUp:
        return (isReleased(button) && swipeDirection == SwipeDirection::Up) ||
               (button == e_ButtonFunction_ShortPass && isReleased(e_ButtonFunction_HighPass));
    case SwipeDown:
        return (isReleased(button) && swipeDirection == SwipeDirection::Down) ||
               (button == e_ButtonFunction_Sprint && isReleased(e_ButtonFunction_Skill));
    default: return false;
    }
}

void MatchRecorder::Continue(Match& match)
{
    StopSlowMotion(match);
    Show(&GuideLayer::HideGuideInfo);
    Show(&GuideLayer::HideSkip);
    launch->hands.AskFor(e_ButtonFunction_Size);
    SetState(match, RecorderState::Playing);
    Hold(false);
    UpdateNextEvent(match);
}

// Slow motion

void MatchRecorder::StartSlowMotion(const TutorialEvent& event, Match& match)
{
    const uint64_t end = ToMatchTime(event.endTime);
    if (end <= match.PlayingTime()) return UpdateNextEvent(match);
    StopSlowMotion(match);
    match.StopSlowMotion(); // an ability may have begun one
    slowUntil = match.SimTime() + end - match.PlayingTime();
    match.StartSlowMotion(slowUntil, event.playRate, false);
    if (auto* camera = CameraFollow::Instance()) {
        usualFOVChangeSpeed = std::exchange(camera->FOVChangeSpeed, 0.3f);
        camera->FOVOffset = -4;
    }
    tipsToCome = event.tips;
    if (tipsToCome.empty()) UpdateNextEvent(match);
}

/// After the last text the next event follows.
void MatchRecorder::UpdateTips(const Match& match)
{
    const TutorialEvent::Tip& tip = tipsToCome.front();
    if (tip.target != 0) {
        const MatchPlayer* target = match.UserTeam().PlayerByDatabaseId(tip.target);
        targetPlayer = target ? target->GetPlayerIndex() : kNobody;
    }
    if (match.ShownClock() < ToMatchTime(tip.time)) return;
    std::array<std::string, 5> texts;
    std::ranges::transform(tip.texts, texts.begin(), TextOf);
    int32_t button = tip.texts[2].empty() ? 0 : tip.button.index;
    if (!tip.texts[4].empty()) { // it is about a restart
        const bool isOwn = match.referee.State().side == match.UserSide();
        button = isOwn ? GuideControl::Through : GuideControl::Pressure;
    }
    Show(&GuideLayer::ShowTips, texts, button, record->isCoached);
    tipsToCome = tipsToCome.subspan(1);
    if (tipsToCome.empty()) UpdateNextEvent(match);
}

void MatchRecorder::StopSlowMotion(Match& match)
{
    if (std::exchange(slowUntil, 0) == 0) return;
    match.StopSlowMotion();
    if (auto* camera = CameraFollow::Instance()) {
        camera->FOVChangeSpeed = usualFOVChangeSpeed;
        camera->FOVOffset = 0;
    }
    targetPlayer = kNobody;
    Show(&GuideLayer::HideTargetArrow);
    Show(&GuideLayer::HideTips);
}

// People who talk, and choices

/// The match stands still until he has read or chosen.
void MatchRecorder::BeginGuide(Match& match)
{
    SetState(match, RecorderState::Guide);
    Hold(true);
}

void MatchRecorder::ShowDialogue(Match&)
{
    constexpr double kLeast = 1;
    GuideLayer* screen = Screen();
    tapTime = Now() + (screen ? screen->ShowGuideDialog(dialogID, kLeast) : kLeast);
}

/// Its speaker says something before its record follows.
void MatchRecorder::ChooseTeam(Match& match, int32_t team)
{
    const TutorialEvent* event = Event();
    if (state != RecorderState::Guide || !event || team < 0 || team >= std::ssize(event->choice)) return;
    nextRecord = event->choice[team];
    dialogID = event->dialogues[team];
    ShowDialogue(match);
}

/// He has touched the screen, or a key that goes on.
void MatchRecorder::OnTap(Match& match)
{
    if (due || Now() < tapTime) return;
    const TutorialEvent* event = Event();
    if (state == RecorderState::Paused && event->type == RecorderEventType::ClickScreen) return Continue(match);
    if (state != RecorderState::Guide || dialogID == 0) return;
    const auto table = ConfigMgr::Instance().Table();
    const auto* row = table->GetFirstMatchGuideByID(dialogID);
    if (row && row->Continue) {
        ++dialogID;
        return ShowDialogue(match);
    }
    dialogID = 0;
    Show(&GuideLayer::HideGuideDialog);
    GuideToPlay(match);
}

void MatchRecorder::GuideToPlay(Match& match)
{
    SetState(match, playback ? RecorderState::Playing : RecorderState::None);
    Hold(false);
    Show(&GuideLayer::ShowCtrlBtn, GuideLayer::kAllButtons);
    if (Event()->type == RecorderEventType::TeamChoice) {
        GiveMatchToUser(match);
        return UpdateNextRecord(match);
    }
    UpdateNextEvent(match);
    if (!playback) GoOn(match);
}

// The user plays

void MatchRecorder::BeginFreePhase(const TutorialEvent& event)
{
    if (event.type == RecorderEventType::MoveTo) {
        constexpr float kHeight = 0.2f;
        Show(&GuideLayer::ShowTargetArrow, engine::Vector3{event.target.x / kMetre, kHeight, event.target.y / kMetre},
             0.0f);
    }
    if (event.text.empty()) return;
    Show(&GuideLayer::ShowGuideTips, TextOf(event.text));
    guideTipsTime = Now();
    Hold(true);
}

void MatchRecorder::EndFreePhase()
{
    guideTipsTime = 0;
    Show(&GuideLayer::HideGuideTips);
    Show(&GuideLayer::HideTargetArrow);
}

void MatchRecorder::ProcessDefault(Match& match)
{
    const TutorialEvent* event = Event();
    if (!event || !IsFreePhase(event->type)) return;
    if (guideTipsTime != 0) { // it begins when he runs
        if (Now() <= guideTipsTime + 1 || match.LocalInput().direction == IntVector3()) return;
        guideTipsTime = 0;
        Show(&GuideLayer::HideGuideTips);
        return Hold(false);
    }
    const bool isWay = event->type == RecorderEventType::MoveTo;
    const bool hasArrived = isWay && HasArrived(*event, match);
    if (!hasArrived && !IsPhaseOver(*event, match)) return;
    EndFreePhase();
    if (isWay && !hasArrived) return StartPlay(match); // he tries again
    if (event->type == RecorderEventType::Goal && match.constants.isTraining) return UpdateTraining(match);
    UpdateNextEvent(match);
    GoOn(match);
}

bool MatchRecorder::HasArrived(const TutorialEvent& event, const Match& match)
{
    constexpr int64_t kNear = 15000;
    const MatchPlayer* owner = match.BallOwner();
    return owner && owner->TeamIndex() == match.UserSide() &&
           IntVector3::Distance(owner->Position(), event.target) < kNear;
}

/// His time is over, or he has lost the ball.
bool MatchRecorder::IsPhaseOver(const TutorialEvent& event, const Match& match) const
{
    constexpr SFix kJustTouched = SFix::FromRatio(1, 10);
    const uint64_t now = match.ShownClock();
    const bool isWay = event.type == RecorderEventType::MoveTo;
    const bool isBeyond = std::abs(match.ball.CurrentPos().x) > GameDefines::pitchHalfWL - GameDefines::boxHalfHL;
    if (isWay && (isBeyond || (preEventTime < nextEventTime && nextEventTime <= now))) return true;
    const int32_t last = match.LastTouchTeamIndex();
    const bool isLost = last >= 0 && last != match.UserSide() && match.LastTouchRecency(1000, false) < kJustTouched;
    return isLost || ToMatchTime(event.timeOut) <= now;
}

// Training

/// A restart is due; none is taken while he trains.
void MatchRecorder::PrepareTraining(Match& match)
{
    if (playback && match.ShownClock() == 0) return match.SetBallInPlay(); // the kick-off of a record
    EndFreePhase();
    const TutorialEvent* event = Event();
    if (event && event->type == RecorderEventType::MoveTo) return StartPlay(match); // he tries again
    const bool hasFailed = event && event->type == RecorderEventType::Goal && !success;
    GiveMatchToUser(match);
    if (!record || nextRecord.empty() || hasFailed) return UpdateTraining(match);
    UpdateNextEvent(match);
    GoOn(match);
}

void MatchRecorder::UpdateTraining(Match& match)
{
    BeginGuide(match);
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(true);
    Show(&GuideLayer::ShowUIBg);
    After(0.5, &MatchRecorder::ShowPerformance);
}

/// How it went, if he has trained already.
void MatchRecorder::ShowPerformance(Match& match)
{
    match.ClearBallInPlay();
    if (success && lastExercise >= 0) doneExercises |= 1 << lastExercise;
    const std::string key = record ? record->performance[success ? 0 : 1] : "";
    if (key.empty()) return ShowChoice(match);
    Show(&GuideLayer::ShowGuideFinish, success, TextOf(key));
}

void MatchRecorder::ShowChoice(Match&) { Show(&GuideLayer::ShowGuideChoice, doneExercises, lastExercise); }

void MatchRecorder::Train(Match& match, int32_t exercise)
{
    const std::string& id = process->exercises[exercise].record;
    if (id == TutorialProcess::kLeave) return launch->EndMatch(MatchEndType::MatchEnd);
    lastExercise = exercise;
    record = process->Find(id);
    StartPlay(match);
}

} // namespace drevan
