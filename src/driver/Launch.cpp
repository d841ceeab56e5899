#include "driver/Launch.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "script/ScriptHost.h"

#include <cmath>

namespace drevan {

namespace {

constexpr int32_t kReplayBegun = 8, kReplayLeft = 9; ///< as the scripts know them

SFix DifficultyOf(const MatchSetting& setting, int32_t level)
{
    if (setting.IsPractice) {
        const int32_t practice = setting.links.practiceDifficulty();
        return practice >= 1 ? SFix::FromRatio(practice, 100) : SFix::kHalf;
    }
    if (setting.IsChallenge && setting.MatchBG) level = setting.MatchBG->Difficult;
    return level >= 5 ? SFix::FromRatio(level, 100) : SFix(level);
}

/// Whatever fails between two batches of ticks, the next one starts all the same.
template <class Action>
void Try(const char* what, const Action& action)
{
    try {
        action();
    } catch (const std::exception& error) {
        engine::Log::Error("{} failed between two batches of ticks: {}", what, error.what());
    }
}

} // namespace

// Life

void Launch::OnCreate()
{
    instance = this;
    engine::Settings& settings = GetEngine().settings;
    const int rate = settings.GetInt(AppConst::Settings_FrameRate);
    if (rate != 30 && rate != 60) {
        if (settings.Has(AppConst::Settings_FrameRate))
            engine::Log::Error("a match can't be shown at the stored {} frames a second", rate);
        settings.SetInt(AppConst::Settings_FrameRate, 30);
        settings.Save();
    }
    GetEngine().clock.targetFrameRate = settings.GetInt(AppConst::Settings_FrameRate);

    auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager");
    if (!network) return;
    line.send = [network](PooledByteBuffer message) { network->SendUdpMessage(std::move(message)); };
    line.receive = [network] { network->Process(); };
    line.sendTcp = [network](const ByteBuffer& message) { network->SendMessage(message); };
}

void Launch::OnDestroy()
{
    Leave();
    if (instance == this) instance = nullptr;
}

void Launch::Leave()
{
    thread.reset();
    lockstep.reset();
    match.reset();
    actions.clear();
    retry = {};
    ProcessNum = Lockstep::kStepTicks;
    hasStarted = isOver = isSetting = isHalfTime = isShowingReplay = hasSeenReplay = hasCome = false;
    MatchSetting::Instance().HasMatch = MatchSetting::Instance().HasPlayingTime = false;
    if (auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager"))
        network->SetMatchRunning(false);
}

void Launch::InitGame(Match::Parts parts, const LaunchOptions& theOptions)
{
    Leave();
    options = theOptions;
    MatchSetting& setting = MatchSetting::Instance();
    setting.AskMatchTypes();
    MatchConstants constants = MatchConstants::FromSettings(setting);
    constants.seed = options.seed;
    constants.userSide = options.mySide;
    constants.difficulty = DifficultyOf(setting, options.difficulty);
    match = std::make_unique<Match>(std::move(constants), parts);
    lockstep.emplace(*match);
    if (!IsAlone()) match->AttachUserInputs();
    setting.HasMatch = true;
    hasTipped = false;
    frameRate.Arm(setting.IsFirstMatch && GetEngine().clock.targetFrameRate == 60,
                  setting.IsFirstMatch && setting.QualitySettings <= 1);
}

void Launch::GameStart()
{
    if (!match || hasStarted) return;
    layout = {};
    stick = {};
    lastStep = keeperHoldsSince = 0;
    framesOwed = 0;
    lastHeard = GetEngine().clock.UnscaledTime();
    pendingSwitch = options.isWatched ? std::optional(false) : std::nullopt;
    if (match->IsLockstep() && !IsAlone()) {
        std::array<bool, 2> mayIdle = {options.otherSideAuto, options.otherSideAuto};
        mayIdle[options.mySide] = MatchSetting::Instance().AutoMode;
        lockstep->Begin(mayIdle);
        lockstep->Restart({{}}); // nobody waits for the first inputs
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
    const engine::Input& input = GetEngine().input;
    for (InputDevice* device : {static_cast<InputDevice*>(&keyboard), static_cast<InputDevice*>(&gamepad)})
        if (device != hands && device->IsTouched(input)) hands = device;
    if (input.controllers.empty() || !MatchSetting::Instance().CheckGameController) hands = &keyboard;
    hands->Watch(input);

    for (int32_t frames = FramesDue(); frames > 0 && !isOver; --frames)
        HandOver();
}

/// In his first match a user learns from this what his machine can do.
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
        engine.settings.SetInt(AppConst::Settings_FrameRate, 30);
        engine.clock.targetFrameRate = 30;
        return tip(1);
    case FrameRateWatchdog::Advice::LowerQuality:
        // For this match only. The user is asked whether it shall stay so.
        const int32_t quality = std::min(setting.QualitySettings + 1, 2);
        engine.quality.level = 3 - quality;
        MatchSetting::SetAntiAliasing((2 - quality) * 4);
        MatchSetting::SetShadows(2 - quality);
        setting.SetGuidPlayerSetting(true);
        engine::Log::Error("checkGraphic {}Phone {}", quality, setting.links.deviceModel);
        return tip(quality);
    }
}

/// Pictures come at their own pace. One that takes long makes up for it, or a slow machine would play in slow motion.
int32_t Launch::FramesDue()
{
    constexpr double kMost = 10;
    framesOwed = std::min(framesOwed + GetEngine().clock.UnscaledFrameTime() * kFrameRate, kMost);
    const double frames = std::round(framesOwed);
    framesOwed -= frames;
    return static_cast<int32_t>(frames);
}

void Launch::HandOver()
{
    thread->Wait();
    isHalfTime = match->WantsPause();
    isSlowMotion = match->IsSlowMotion();
    if (IsPaused() || match->IsPaused()) hands->Forget();
    if (IsPaused()) return TellNews();

    Try("reading the hands", [this] { ReadHands(); });
    if (match->IsSlowMotionOver()) match->StopSlowMotion();
    if (line.receive) Try("reading messages", line.receive);
    WatchLine();
    lockstep->Reconcile();
    match->CheckMatchEnd();
    TellNews();
    for (size_t i = 0; i < actions.size(); ++i)
        Try("an action", [action = std::move(actions[i]), this] { action(*match); });
    actions.clear();
    for (const auto& listener : onHandOver)
        Try("a listener", [&] { listener(*match); });
    if (!lockstep->IsOn()) lockstep->SetTicksPerFrame(ProcessNum);
    if (!isOver && !IsPaused()) thread->Start();
}

void Launch::Pause(bool on)
{
    isSetting = on && !HasRival();
    if (!on && std::exchange(isHalfTime, false)) match->EndPause();
}

void Launch::ForceMatchEnd()
{
    Do([](Match& ended) { ended.NotifyScripts(7, 0, 0, 0); });
}

void Launch::RetryAfterDefeat()
{
    Do([this](Match& lost) {
        match = lost.RetryAfterDefeat();
        lockstep.emplace(*match);
        if (!IsAlone()) match->AttachUserInputs();
        lastStep = keeperHoldsSince = 0;
    });
}

// Hands

void Launch::ReadHands()
{
    if (IsAlone()) return;
    if (lockstep->IsOn()) {
        // Nothing is sent while a goal is shown again, so no input from before it can be taken for one from after it.
        if (!match->IsPaused()) SendLocalInput(NextStep());
        return;
    }
    if (match->IsPaused()) return;
    if (!match->HasKickedOff() || match->inputs.IsRecorderPlaying()) {
        hands->Step(GetEngine().input, layout.IsAttack()); // what is pressed now counts for nothing, also later
        return;
    }
    if (ProcessNum != 0 && match->SimTime() - lastStep < InputFrame::kMs) return;
    lastStep = match->SimTime();
    const InputFrame frame = NextStep();
    if (frame.manual == 0) match->SetAllowChangeControl(true);
    StepDevice(*match, options.mySide, 0, frame, MatchSetting::Instance().AutoMode);
}

bool Launch::IsKickPressed() const { return hands->IsKickPressed(GetEngine().input); }

InputFrame Launch::NextStep()
{
    layout.Update(*match);
    InputFrame frame;
    if (!options.isWatched) frame = hands->Step(GetEngine().input, layout.IsAttack());
    frame.direction = stick.Map(frame.direction, view, *match);
    // A side that is only watched goes to the computer in time for its kick-off.
    if (pendingSwitch && (!options.isWatched || match->IsBallInPlay()))
        frame.manual = *std::exchange(pendingSwitch, std::nullopt);
    // Who keeps the others waiting at a restart has his kick taken.
    const ButtonFunction forced = match->referee.ForcedRestartButton(options.mySide, keeperHoldsSince);
    if (forced != e_ButtonFunction_Size) frame.Press(forced);
    return frame;
}

// In step with a rival

void Launch::SendLocalInput(const InputFrame& frame)
{
    PooledByteBuffer message = PooledByteBuffer::Allocate(16, true);
    message.WriteUShort(Protocal::PlayerInput);
    message.WriteInt(static_cast<int32_t>(match->PlayingTime() / GameDefines::kLogicFrameTime));
    message.WriteUInt(frame.ToFlags());
    message.WriteShort(frame.manual);
    if (const std::optional<uint8_t> value = lockstep->TakeCheckValue()) message.WriteByte(*value);
    if (line.send) line.send(std::move(message));
}

void Launch::OnPlayerInput(ByteBuffer message)
{
    Lockstep::Inputs inputs;
    for (InputFrame& frame : inputs) {
        frame = InputFrame::FromFlags(message.ReadUInt());
        frame.manual = static_cast<int16_t>(message.ReadShort());
    }
    if (message.HasReadPastEnd() || !lockstep || !lockstep->IsOn()) return;
    lastHeard = GetEngine().clock.UnscaledTime();
    hasCome = true;
    lockstep->Add(inputs);
}

void Launch::WatchLine()
{
    constexpr double kLongWait = 0.5, kGone = 10;
    constexpr double kReplayGone = 15; // the relay itself waits ten seconds for who watches
    const double now = GetEngine().clock.UnscaledTime();
    if (!lockstep->IsOn()) return;
    if (match->IsPaused() && !hasSeenReplay) lastHeard = now;
    // Who is first may wait for his rival as long as he likes.
    if (hasCome && now - lastHeard >= (match->IsPaused() ? kReplayGone : kGone)) return EndLockstep();
    ShowWaitRival(now - lastHeard >= kLongWait);
}

void Launch::ShowWaitRival(bool on)
{
    if (std::exchange(isWaiting, on) != on)
        GetEngine().facade->controller.ExecuteCommand({"ShowWaitRival", on ? 10 : 0});
}

void Launch::SetDelayMode(int32_t level, int32_t wait)
{
    constexpr int32_t kHigh = 2;
    GetEngine().facade->controller.ExecuteCommand({"ShowWaitRival", level == kHigh ? wait : 0});
}

void Launch::CloseReplay()
{
    if (!std::exchange(isShowingReplay, false)) return;
    Do([this](Match& shown) {
        shown.NotifyScripts(kReplayLeft);
        if (!lockstep->IsOn()) return shown.EndReplay();
        hasSeenReplay = true;
        ByteBuffer message;
        message.WriteShort(Protocal::Continue);
        if (line.sendTcp) line.sendTcp(message);
    });
}

void Launch::Continue()
{
    if (!hasStarted || !match->IsPaused()) return;
    lastHeard = GetEngine().clock.UnscaledTime(); // nobody sends anything while a goal is shown again
    match->Reseed();
    lockstep->Restart();
    match->EndReplay();
    hasSeenReplay = false;
    if (std::exchange(isShowingReplay, false)) match->NotifyScripts(kReplayLeft); // he was still watching
}

void Launch::EndLockstep()
{
    if (!lockstep || !lockstep->IsOn()) return;
    lockstep->End();
    match->EndLockstep();
    match->AttachUserInputs();
    if (std::exchange(hasSeenReplay, false)) match->EndReplay();
    ShowWaitRival(false);
}

void Launch::SetRemoteAutoMode(int32_t side, bool mayIdle)
{
    Do([=, this](Match&) { lockstep->SetMayIdle(side, mayIdle); });
}

// News

void Launch::TellNews()
{
    news.clear();
    match->outbox.Take(match->ConfirmedOutboxMark(), [this](const OutboxEntry& entry) { news.push_back(entry); });
    for (const OutboxEntry& entry : news) {
        Try("telling the scripts", [&] { Tell(entry); });
        for (const auto& listener : onNews)
            Try("a listener", [&] { listener(entry); });
    }
    MatchSetting::Instance().HasPlayingTime = match->PlayingTime() > 0;
    clocks = {match->SimTime(), match->ShownClock()};
}

void Launch::Tell(const OutboxEntry& entry)
{
    if (const auto* call = std::get_if<ScriptCall>(&entry)) {
        if (call->onlineOnly && !match->constants.isOnline) return;
        const std::vector<script::Value> arguments(call->arguments.begin(), call->arguments.begin() + call->count);
        script::ScriptHost::Call("Network." + std::string(call->function), arguments);
    } else if (const auto* aim = std::get_if<FirstAim>(&entry)) {
        if (aim->side == options.mySide) stick.SetAim(aim->direction);
    } else if (const auto* end = std::get_if<MatchEnded>(&entry)) {
        EndMatch(end->type);
    } else if (const auto* story = std::get_if<StoryProgress>(&entry)) {
        constexpr double kNotice = 2; // seconds in which he sees that he has lost
        if (story->kind == StoryProgress::Kind::Over) EndMatch(MatchEndType::MatchEnd);
        if (story->kind == StoryProgress::Kind::Failed)
            retry = GetEngine().timers.After(match->constants.isRolePlay ? kNotice : 0, [this] { RetryAfterDefeat(); });
    } else if (const auto* verified = std::get_if<StateVerified>(&entry)) {
        ByteBuffer message;
        message.WriteShort(Protocal::StateVerify);
        message.WriteInt(verified->tick);
        for (const uint32_t checksum : verified->checksums)
            message.WriteUInt(checksum);
        if (line.sendTcp) line.sendTcp(message);
    } else if (const auto* heard = std::get_if<EventHeard>(&entry)) {
        match->events.TellOutside(*heard);
    } else if (std::holds_alternative<ReplayWanted>(entry)) {
        isShowingReplay = true;
        match->NotifyScripts(kReplayBegun);
        if (!showsReplays) CloseReplay();
    }
}

void Launch::EndMatch(MatchEndType type)
{
    if (std::exchange(isOver, true)) return;
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchTag(MatchTag::Stats);
    // Who leaves loses, whatever the score was.
    if (type == MatchEndType::MatchForceEnd || type == MatchEndType::MatchOppoForceEnd) {
        const auto [winner, loser] = ConfigMgr::Instance().Table()->Variables.ConcedeFailure;
        const bool hasLost = type == MatchEndType::MatchForceEnd;
        match->data.SetGoalCount(options.mySide, hasLost ? loser : winner);
        match->data.SetGoalCount(1 - options.mySide, hasLost ? winner : loser);
    }
    if (type == MatchEndType::MatchEnd) MatchData::SimGameData(match->ShownMinute());
    match->GameOver(type);
    setting.SetMatchEndType(type);
    script::ScriptHost::Call("Network.OnCSGameResult", {type != MatchEndType::MatchEnd, static_cast<int32_t>(type)});
}

} // namespace drevan
