#include "driver/Launch.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "driver/BatchThread.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "script/ScriptHost.h"

#include <cmath>

namespace drevan {

namespace {

/// These buttons count when play resumes, even if they have been held since the pause.
constexpr uint32_t kHeldButtons = 1u << e_ButtonFunction_Sprint | 1u << e_ButtonFunction_Pressure;

SFix DifficultyOf(const MatchSetting& setting, int32_t level)
{
    if (setting.IsPractice) {
        const int32_t practice = setting.links.practiceDifficulty();
        return practice >= 1 ? SFix::FromRatio(practice, 100) : SFix::kHalf;
    }
    if (setting.IsChallenge && setting.MatchBG) level = setting.MatchBG->Difficult;
    return level >= 5 ? SFix::FromRatio(level, 100) : SFix(level); // from 5 on, levels are percentages
}

std::string NameOf(const char* what) { return what; }
std::string NameOf(const std::type_info& watcher) { return engine::TypeName(watcher); }

/// Runs an action between two batches of ticks. An exception is logged, so that the next batch starts all the same.
template <class What, class Action>
void Try(const What& what, const Action& action)
{
    try {
        action();
    } catch (const std::exception& error) {
        engine::Log::Error("{} failed between two batches of ticks: {}", NameOf(what), error.what());
    }
}

} // namespace

// Start and end

Launch::Launch() = default;
Launch::~Launch() = default;

void Launch::OnCreate()
{
    instance = this;
    engine::Settings& settings = GetEngine().settings;
    const int rate = settings.GetInt(AppConst::Settings_FrameRate);
    if (rate != 30 && rate != 60) {
        if (settings.Has(AppConst::Settings_FrameRate))
            engine::Log::Error("the stored frame rate of {} isn't supported; using 30", rate);
        settings.SetInt(AppConst::Settings_FrameRate, 30);
        settings.Save();
    }
    GetEngine().clock.targetFrameRate = settings.GetInt(AppConst::Settings_FrameRate);

    auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager");
    if (!network) return;
    connection.send = [network](PooledByteBuffer message) { network->SendUdpMessage(std::move(message)); };
    connection.receive = [network] { network->Process(); };
    connection.sendTcp = [network](const ByteBuffer& message) { network->SendMessage(message); };
}

void Launch::OnDisable()
{
    AwaitTicks();
    MatchSetting::Instance().HasPlayingTime = false; // so the players of the next match begin fresh
}

void Launch::OnDestroy()
{
    DestroyMatch();
    // WatchFrameRate may have lowered the quality for this match. The setting runs from 0, the best, to 2, and the
    // engine's level from 3 down to 1.
    const int32_t quality = MatchSetting::Instance().QualitySettings;
    if (GetEngine().quality.level != 3 - quality) MatchSetting::ShowQuality(quality);
    ConfigMgr::Instance().UnLoadConfigXML(); // it holds the abilities, which the match has read
    if (instance == this) instance = nullptr;
}

void Launch::DestroyMatch()
{
    thread.reset();
    rival.reset();
    lockstep.reset();
    match.reset();
    actions.clear();
    mailbox.Take();
    retry = {};
    timeout = {};
    ProcessNum = Lockstep::kStepTicks;
    hasStarted = isOver = isInLoneTimeout = isShowingReplay = false;
    isHeld = {};
    MatchSetting::Instance().HasMatch = MatchSetting::Instance().HasPlayingTime = false;
    if (auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager"))
        network->SetMatchRunning(false);
}

void Launch::InitGame(MatchData& data, const MatchContent& content, const LaunchOptions& theOptions)
{
    DestroyMatch();
    options = theOptions;
    MatchSetting& setting = MatchSetting::Instance();
    setting.UpdateMatchTypes();
    MatchConstants constants = MatchConstants::SetUp(setting);
    constants.seed = options.seed;
    constants.userSide = options.mySide;
    constants.difficulty = DifficultyOf(setting, options.difficulty);
    constants.skipsKickOff = options.skipsKickOff;
    constants.isWatched = options.isWatched && !constants.isOnline;
    hasTipped = false;
    frameRate.Arm(setting.IsFirstMatch && GetEngine().clock.targetFrameRate == 60,
                  setting.IsFirstMatch && setting.QualitySettings <= 1);
    setting.HasMatch = true;
    SwitchTo(std::make_unique<Match>(std::move(constants), data, content));
}

void Launch::SwitchTo(std::unique_ptr<Match> next, const std::function<void(Match&)>& prepare)
{
    match = std::move(next);
    lockstep.emplace(*match);
    if (!match->constants.isWatched) match->AttachUserInputs();
    userInput.Begin(options.isWatched);
    lastStep = keeperHoldsSince = 0;
    if (prepare) prepare(*match);
    for (size_t i = 0, count = watchers.size(); i < count; ++i)
        if (watchers[i]) ShowMatchTo(*watchers[i]);
}

void Launch::GameStart()
{
    if (!match || hasStarted) return;
    framesOwed = 0;
    if (match->IsLockstep() && !match->constants.isWatched) {
        // Both clients need the same values, whatever their settings say.
        lockstep->Begin({true, true});
        match->inputs.skipsReplays = false;
        lockstep->Add({}); // an empty first step, for which nobody has to wait
        rival = std::make_unique<RivalConnection>(GetEngine(), connection, *match, *lockstep);
    }
    if (auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager"))
        network->SetMatchRunning(true);
    NotifyFirstEnter();
    thread = std::make_unique<BatchThread>([this] { lockstep->RunBatch(GetEngine().clock.RealTime()); }, threaded);
    hasStarted = true;
}

void Launch::NotifyFirstEnter()
{
    engine::Settings& settings = GetEngine().settings;
    const std::string key = AppConst::SettingKey("FirstTimeEnterGame");
    if (settings.Has(key)) return;
    settings.SetInt(key, 1);
    GetEngine().facade->controller.ExecuteCommand({"FirstTimeEnterGame", true});
}

// Frames

void Launch::OnFrame()
{
    if (!hasStarted || isOver) return;
    WatchFrameRate();
    userInput.Poll(GetEngine().input);
    for (int32_t frames = FramesDue(); frames > 0 && !isOver && IsEnabled(); --frames)
        HandOver();
}

/// Lowers the frame rate or the graphics quality if the machine can't keep up in the user's first match.
void Launch::WatchFrameRate()
{
    engine::Engine& engine = GetEngine();
    MatchSetting& setting = MatchSetting::Instance();
    const auto tip = [&](int32_t what) {
        if (!std::exchange(hasTipped, true)) engine.facade->controller.ExecuteCommand({"ShowSettingTips", what});
    };
    switch (frameRate.Watch(engine.clock.UnscaledFrameTime(), engine.clock.targetFrameRate, isSlowMotion)) {
    case FrameRateWatchdog::Advice::None: return;
    case FrameRateWatchdog::Advice::LowerFrameRate:
        if (!HasRival()) engine.settings.SetInt(AppConst::Settings_FrameRate, 30);
        engine.clock.targetFrameRate = 30;
        return tip(1); // says only that the graphics have been adjusted
    case FrameRateWatchdog::Advice::LowerQuality:
        // For this match only; the user is asked whether to keep it.
        const int32_t quality = std::min(setting.QualitySettings + 1, 2);
        MatchSetting::ShowQuality(quality);
        setting.SetGuidPlayerSetting(true);
        engine::Log::Report("checkGraphic {}Phone {}", quality, setting.links.deviceModel);
        return tip(quality);
    }
}

/// Returns how many match frames are due. A rendered frame that took long is followed by several of them; otherwise a
/// slow machine would play in slow motion.
int32_t Launch::FramesDue()
{
    constexpr double kMax = 10;
    framesOwed = std::min(framesOwed + GetEngine().clock.UnscaledFrameTime() * kFrameRate, kMax);
    const double frames = std::round(framesOwed);
    framesOwed -= frames;
    return static_cast<int32_t>(frames);
}

/// Does everything that happens between two batches of ticks. A menu that holds the match stops only ticks and user
/// input; actions and network messages are still handled.
void Launch::HandOver()
{
    thread->Wait();
    std::erase(watchers, nullptr);
    isInLoneTimeout = match->IsInLoneTimeout();
    isSlowMotion = match->IsSlowMotion();
    if (IsHeld() || match->IsPaused()) userInput.ForgetAllBut(kHeldButtons);
    if (!IsHeld()) Try("reading the user's input", [this] { ReadUserInput(); });
    if (connection.receive) Try("reading messages", connection.receive);
    if (rival && !rival->CheckConnection()) EndLockstep();
    lockstep->Reconcile();
    if (const auto end = match->CheckMatchEnd()) Handle(MatchEnded{*end});
    match->outbox.isBetweenTicks = true;
    DeliverOutbox();
    DeliverMessages();
    for (size_t i = 0; i < actions.size(); ++i)
        Try("an action", [action = std::move(actions[i]), this] { action(*match); });
    actions.clear();
    for (size_t i = 0, count = watchers.size(); i < count; ++i)
        if (watchers[i]) Try(typeid(*watchers[i]), [&] { watchers[i]->OnHandOver(*match); });
    match->outbox.isBetweenTicks = false;
    rival ? rival->CollectTimeouts() : ApplySettings();
    if (!isOver && !IsHeld() && IsEnabled()) thread->Start(); // scripts may have begun another match
}

/// Applies the settings that may change at any time while no rival plays.
void Launch::ApplySettings()
{
    const MatchSetting& setting = MatchSetting::Instance();
    lockstep->SetTicksPerFrame(ProcessNum);
    match->inputs.skipsReplays = setting.CanSkipReplay && setting.ReplaySkipSetting;
    match->inputs.isClockRunning = setting.IsTimeEclipse;
}

void Launch::AwaitTicks() const
{
    if (thread) thread->Wait();
}

void Launch::Hold(bool on, Holder holder)
{
    isHeld[static_cast<size_t>(holder)] = on && !HasRival();
    if (!on && holder == Holder::Menu && std::exchange(isInLoneTimeout, false)) match->EndLoneTimeout();
}

void Launch::ForceMatchEnd()
{
    Do([](Match& ended) { ended.NotifyScripts(ScriptEvent::kGaveUp); });
}

void Launch::RetryAfterDefeat()
{
    Do([this](Match& lost) {
        if (!isOver) SwitchTo(lost.RetryAfterDefeat()); // the user may just have skipped the rest
    });
}

void Launch::BeginAnew(uint32_t seed, SFix difficulty, std::function<void(Match&)> prepare)
{
    Do([=, this](Match& last) {
        EndLockstep(); // a rival plays one match only
        SwitchTo(last.CreateForRecording(seed, difficulty), prepare);
    });
}

// The user's input

void Launch::ReadUserInput()
{
    // Nothing is sent during a replay or time-out, so that no input from before it can be taken for one from after it.
    if (match->constants.isWatched || match->IsPaused()) return;
    WaitForUser();
    if (rival) return rival->Send(NextStep());
    if (!match->HasKickedOff() || match->inputs.IsRecorderPlaying())
        return userInput.SkipStep(GetEngine().input, *match);
    if (ProcessNum != 0 && match->SimTime() - lastStep < InputFrame::kMs) return;
    lastStep = match->SimTime();
    const InputFrame frame = NextStep();
    if (frame.request == InputFrame::Request::ComputerPlays) match->SetAllowChangeControl(true);
    StepDevice(*match, match->UserSide(), 0, frame, MatchSetting::Instance().AutoMode);
}

void Launch::WaitForUser()
{
    const bool isAsked = userInput.Layout().awaitedButton != e_ButtonFunction_Size;
    const bool waits = (ProcessNum == 0 || isAsked) && !rival;
    if (match->inputs.waitsForUser == waits) return;
    if (waits) return WaitFor(userInput.Layout().awaitedButton);
    match->inputs.waitsForUser = false;
    userInput.AwaitButton(e_ButtonFunction_Size);
}

/// Buttons that are held already are ignored; otherwise letting go of one would count.
void Launch::WaitFor(ButtonFunction button)
{
    match->inputs.waitsForUser = true;
    userInput.AwaitButton(button);
    userInput.Forget();
    match->LocalInput().ReleaseButtons();
}

InputFrame Launch::NextStep()
{
    InputFrame frame = userInput.NextStep(GetEngine().input, *match);
    if (!match->UserTeam().HasUserControl()) { // the computer plays the side and takes its kicks
        keeperHoldsSince = 0;
        return frame;
    }
    // If the user delays a restart for too long, the kick button is pressed for them.
    const ButtonFunction forced =
        match->referee.ForcedRestartButton(match->UserSide(), userInput.IsIdle(), keeperHoldsSince);
    if (forced != e_ButtonFunction_Size)
        frame.buttons ^= 1u << forced; // releases the button if it is held, so that it can be pressed again
    return frame;
}

// Lockstep with a rival

void Launch::OnPlayerInput(ByteBuffer message)
{
    if (rival) rival->OnPlayerInput(std::move(message));
}

void Launch::SetDelayMode(int32_t level, int32_t wait)
{
    constexpr int32_t kHigh = 2;
    GetEngine().facade->controller.ExecuteCommand({"ShowWaitRival", level == kHigh ? wait : 0});
}

void Launch::LeavePause()
{
    const bool wasReplay = std::exchange(isShowingReplay, false);
    if (wasReplay || IsInSharedTimeout()) EndPause(wasReplay);
}

void Launch::EndPause(bool wasReplay)
{
    timeout = {};
    Do([=, this](Match& shown) {
        if (wasReplay) ReportReplayLeft();
        const bool hasServer = rival || (shown.constants.isOnline && !shown.constants.isLockstep);
        // The message is only its 16-bit id.
        if (hasServer && connection.sendTcp) connection.sendTcp(ByteBuffer({Protocal::Continue, 0}));
        rival ? rival->LeavePause(wasReplay) : shown.EndReplay();
    });
}

void Launch::Continue()
{
    if (!hasStarted || !match->IsPaused()) return;
    match->Reseed();
    match->EndReplay();
    if (rival) rival->Continue();
    timeout = {};
    if (std::exchange(isShowingReplay, false)) ReportReplayLeft(); // the user was still watching
}

void Launch::EndLockstep()
{
    if (!rival) return;
    AwaitTicks(); // this may be called while ticks run
    const std::unique_ptr<RivalConnection> gone = std::move(rival);
    engine::Log::Warning("The match continues against the computer, without the rival");
    lockstep->End();
    match->EndLockstep();
    MatchSetting::Instance().IsOnline = false; // the match doesn't need its server any more
    match->AttachUserInputs();
    if (gone->HasLeftPause()) match->EndReplay();
    gone->ShowWaitRival(false);
}

void Launch::SetRemoteAutoMode(int32_t side, bool autoMode)
{
    Do([=, this](Match&) { lockstep->SetAutoMode(side, autoMode); });
}

// Watchers

void Launch::Add(MatchWatcher& watcher)
{
    watchers.push_back(&watcher);
    if (!match) return;
    AwaitTicks();
    ShowMatchTo(watcher);
}

void Launch::ShowMatchTo(MatchWatcher& watcher)
{
    Try(typeid(watcher), [&] {
        watcher.OnMatch(*match);
        watcher.OnHandOver(*match);
    });
}

// Messages

void Launch::DeliverOutbox()
{
    outboxEntries.clear();
    match->outbox.Take(match->ConfirmedOutboxMark(),
                       [this](const OutboxEntry& entry) { outboxEntries.push_back(entry); });
    for (const OutboxEntry& entry : outboxEntries) {
        Try("handling an outbox entry", [&] { Handle(entry); });
        for (size_t i = 0, count = watchers.size(); i < count; ++i)
            for (size_t j = 0; watchers[i] && j < watchers[i]->entryHandlers.size(); ++j)
                Try(typeid(*watchers[i]), [&] { watchers[i]->entryHandlers[j](entry, *match); });
    }
    MatchSetting::Instance().HasPlayingTime = match->PlayingTime() > 0;
    clocks = {match->SimTime(), match->ShownClock()};
}

/// Passes the waiting messages on to the watchers. Those sent in the meantime wait for the next hand-over, and those
/// after the end of the match are dropped.
void Launch::DeliverMessages()
{
    for (const engine::Message& message : mailbox.Take()) {
        if (isOver) return;
        for (size_t i = 0, count = watchers.size(); i < count; ++i)
            for (size_t j = 0; watchers[i] && j < watchers[i]->listeners.size(); ++j)
                if (watchers[i]->listeners[j].message == message.name)
                    Try(typeid(*watchers[i]), [&] { watchers[i]->listeners[j].handle(message.body, *match); });
    }
}

void Launch::Handle(const OutboxEntry& entry)
{
    if (const auto* call = std::get_if<ScriptCall>(&entry)) {
        if (call->onlineOnly && !match->constants.isOnline) return;
        const std::vector<script::Value> arguments(call->arguments.begin(), call->arguments.begin() + call->count);
        script::ScriptHost::Call("Network." + std::string(call->function), arguments);
    } else if (const auto* aim = std::get_if<FirstAim>(&entry)) {
        if (aim->side == match->UserSide()) userInput.stick.SetAim(aim->direction);
    } else if (const auto* end = std::get_if<MatchEnded>(&entry)) {
        if (retry.IsRunning()) return;
        EndMatch(end->type);
        GetEngine().facade->SendMessageCommand("MatchEnd", static_cast<int>(end->type));
    } else if (const auto* story = std::get_if<StoryProgress>(&entry)) {
        constexpr double kNotice = 2; // seconds for the user to see that the match is lost
        if (story->kind == StoryProgress::Kind::Over) EndMatch(MatchEndType::MatchEnd);
        if (story->kind == StoryProgress::Kind::Failed && !match->IsLockstep()) // with a rival there is no second try
            retry = GetEngine().timers.After(match->constants.isRolePlay ? kNotice : 0, [this] { RetryAfterDefeat(); });
    } else if (const auto* verified = std::get_if<StateVerified>(&entry)) {
        ByteBuffer message;
        message.WriteShort(Protocal::StateVerify);
        message.WriteInt(verified->tick);
        for (const uint32_t checksum : verified->checksums)
            message.WriteUInt(checksum);
        if (connection.sendTcp) connection.sendTcp(message);
    } else if (std::holds_alternative<ReplayRequested>(entry)) {
        isShowingReplay = true;
        match->NotifyScripts(ScriptEvent::kReplayBegun);
        if (!showsPauses) LeavePause();
    } else if (std::holds_alternative<TimeoutBegun>(entry)) {
        if (!match->IsPaused()) return; // the rival may have gone since
        timeout = GetEngine().timers.After(GameDefines::kPauseTime, [this] { EndPause(false); });
        if (!showsPauses) LeavePause();
    }
}

/// Tells the scripts that a replay is over, in matches without a rival, too.
void Launch::ReportReplayLeft()
{
    const auto time = static_cast<uint32_t>(match->SimTime());
    // The event, no player, side 0, the time, and 1 because the match continues
    match->outbox.Send(ScriptCall{"MatchEventNotify", {ScriptEvent::kReplayLeft, 0, 0, time, 1}, 5});
}

void Launch::EndMatch(MatchEndType type)
{
    if (std::exchange(isOver, true)) return;
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchTag(MatchTag::Stats);
    // Whoever leaves loses, whatever the score was.
    if (type == MatchEndType::MatchForceEnd || type == MatchEndType::MatchOppoForceEnd) {
        const auto [winner, loser] = ConfigMgr::Instance().Table()->Variables.ConcedeFailure;
        const bool hasLost = type == MatchEndType::MatchForceEnd;
        match->data.SetGoalCount(match->UserSide(), hasLost ? loser : winner);
        match->data.SetGoalCount(1 - match->UserSide(), hasLost ? winner : loser);
    }
    if (type == MatchEndType::MatchEnd) MatchData::SimGameData(match->ShownMinute());
    match->GameOver(type);
    setting.SetMatchEndType(type);
    script::ScriptHost::Call("Network.OnCSGameResult", {type != MatchEndType::MatchEnd, static_cast<int32_t>(type)});
}

} // namespace drevan
