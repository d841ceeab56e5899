#include "driver/Lockstep.h"

#include "data/ConfigMgr.h"
#include "match/Match.h"

namespace drevan {

void Lockstep::Begin(std::array<bool, 2> theAutoMode)
{
    autoMode = theAutoMode;
    isOn = true;
}

void Lockstep::End()
{
    isOn = false;
    match.ResetSnap();
    match.SetPredicting(false);
    predictions.clear();
    sticksRead.clear();
    arrived.clear();
    checkValues.clear();
}

// Ticks

void Lockstep::RunBatch(double seconds)
{
    now = seconds;
    // A step may change the pace: a higher one counts at once, a lower one from the next frame on.
    int32_t ticks = ticksPerFrame;
    for (int32_t i = 0; i < ticks && RunTick(); ++i)
        ticks = std::max(ticks, ticksPerFrame);
}

bool Lockstep::RunTick()
{
    const bool isDue = match.AdvanceTimeTarget();
    if (match.IsPaused() || !isDue) {
        match.Tick();
        if (isDue) clock.Tick();
        return true;
    }
    if (match.inputs.beforeTick) match.inputs.beforeTick();
    const bool beginsStep = isOn && stepTick == 0;
    if (beginsStep && !isHalfway && !ChooseInputs()) return false;
    const bool isPredicted = isOn && (beginsStep ? arrived.empty() : !predictions.empty());
    match.SetPredicting(isPredicted);

    if (!isHalfway && !RunFirstHalf(isPredicted)) return false;
    if (beginsStep) ApplyInputs();
    if (isOn) stepTick = (stepTick + 1) % kStepTicks;
    match.Tick();
    clock.Tick();
    isHalfway = false;
    if (!isPredicted && match.IsOpenPlay()) match.AllowPrediction(); // whatever couldn't be predicted has happened
    if (isOn) KeepCheckValue();
    return !match.IsInLoneTimeout() && !match.referee.State().isMatchOver;
}

/// Returns whether the next step can run. In slow motion it uses up several inputs: buttons and sticks come from the
/// first, and one-off requests (`request`) from any of them.
bool Lockstep::ChooseInputs()
{
    ChoosePace();
    const int32_t needed = std::max(1, SFix::ToInt(1 / match.SlowMotionFactor()));
    if (static_cast<int32_t>(arrived.size()) >= needed) {
        for (int32_t i = 1; i < needed; ++i) {
            for (int32_t side = 0; side < 2; ++side)
                if (arrived[i][side].request != InputFrame::Request::None)
                    arrived[0][side].request = arrived[i][side].request;
        }
        arrived.erase(arrived.begin() + 1, arrived.begin() + needed);
        return true;
    }
    return !match.IsSlowMotion() && predictions.size() < kMaxPredictions && match.PredictionAllowed();
}

/// Runs the tick up to its middle. Returns false if it turns out that the tick can't be predicted: it is undone and
/// waits for its inputs.
bool Lockstep::RunFirstHalf(bool isPredicted)
{
    if (!isPredicted) {
        match.PreTick();
        return true;
    }
    match.TakeSnap();
    match.PreTick();
    const bool canPredict = match.PredictionAllowed();
    if (!canPredict) match.RestoreSnap(false);
    match.DiscardSnap(false);
    if (canPredict) KeepSnap();
    return canPredict;
}

void Lockstep::KeepSnap()
{
    const uint32_t read = match.inputs.devices.TakeSticksRead();
    if (!sticksRead.empty()) sticksRead.back() |= read;
    sticksRead.push_back(0);
    match.TakeSnap();
}

void Lockstep::ApplyInputs()
{
    if (arrived.empty()) {
        predictions.push_back(last);
    } else {
        last = arrived.front();
        arrived.erase(arrived.begin());
    }
    for (int32_t side = 0; side < 2; ++side) {
        StepDevice(match, side, side + 1, last[side], autoMode[side]);
        last[side].request = InputFrame::Request::None; // a one-off request isn't repeated in predictions
    }
}

// Rollback

void Lockstep::Reconcile()
{
    if (!predictions.empty()) sticksRead.back() |= match.inputs.devices.TakeSticksRead();
    while (!predictions.empty() && !arrived.empty()) {
        const int32_t ticks = PredictedTicks();
        const int32_t correct = CorrectTicks(predictions.front(), arrived.front());
        for (int32_t i = 0; i < correct; ++i)
            match.DiscardSnap(true);
        if (correct < ticks) return RollBack(correct);

        last = arrived.front();
        arrived.erase(arrived.begin());
        predictions.erase(predictions.begin());
        sticksRead.erase(sticksRead.begin(), sticksRead.begin() + ticks);
        if (predictions.empty()) SetSticks(last);
    }
}

int32_t Lockstep::PredictedTicks() const
{
    const bool isRunning = predictions.size() == 1 && stepTick != 0;
    return isRunning ? stepTick : kStepTicks;
}

/// Returns how many ticks of a predicted step are right with the actual inputs. A different stick matters only from the
/// tick that first read it; any other difference makes the whole step wrong.
int32_t Lockstep::CorrectTicks(const Inputs& predicted, const Inputs& actual) const
{
    uint32_t turned = 0; // the devices whose sticks differ, as bits
    for (int32_t side = 0; side < 2; ++side) {
        if (!predicted[side].HasSameButtons(actual[side])) return 0;
        if (predicted[side] != actual[side]) turned |= 2u << side; // the sides have the devices 1 and 2
    }
    const int32_t ticks = PredictedTicks();
    const auto wrong = std::find_if(sticksRead.begin(), sticksRead.begin() + ticks,
                                    [turned](uint32_t read) { return (read & turned) != 0; });
    return static_cast<int32_t>(wrong - sticksRead.begin());
}

/// Rolls back to the middle of the given tick of the oldest predicted step, whose inputs have arrived.
void Lockstep::RollBack(int32_t tick)
{
    match.RestoreSnap(true);
    match.ResetSnap();
    std::erase_if(checkValues, [&](const CheckValue& value) { return value.time > match.SimTime(); });
    predictions.clear();
    sticksRead.clear();
    stepTick = tick;
    isHalfway = true;
    if (tick == 0) return;
    last = arrived.front();
    arrived.erase(arrived.begin());
    SetSticks(last);
}

void Lockstep::SetSticks(const Inputs& inputs)
{
    for (int32_t side = 0; side < 2; ++side)
        match.inputs.devices[side + 1].direction = inputs[side].direction;
}

// Pace

/// Runs more ticks per frame the more inputs are queued. If the queue keeps running dry, some inputs are held back as a
/// reserve.
void Lockstep::ChoosePace()
{
    constexpr double kWindowSeconds = 5;
    constexpr int32_t kMaxAllowance = 5;
    const auto waiting = static_cast<int32_t>(arrived.size());
    if (now - windowStart > kWindowSeconds) {
        windowStart = now;
        const bool ranDry = shortest == 0 && shortestSeen > 10;
        const int32_t change = shortest >= 2 ? -shortest : ranDry ? 1 : 0;
        lagAllowance = std::clamp(lagAllowance + change, 0, kMaxAllowance);
        shortest = -1;
        shortestSeen = 0;
    } else {
        if (shortest == -1 || waiting < shortest) {
            shortest = waiting;
            shortestSeen = 0;
        }
        if (waiting == shortest) ++shortestSeen;
    }

    const auto table = ConfigMgr::Instance().Table();
    const std::vector<int32_t>& paces = table->Variables.FrameIndexStrategy;
    const int32_t index = SFix::ToInt(SFix(waiting) * match.SlowMotionFactor() - lagAllowance);
    const int32_t maxIndex = static_cast<int32_t>(paces.size()) - 1;
    ticksPerFrame = maxIndex < 0 ? kStepTicks : std::max(1, paces[std::clamp(index, 0, maxIndex)]);
}

// Check values

void Lockstep::KeepCheckValue()
{
    constexpr uint64_t kInterval = 100;
    if (match.SimTime() % kInterval != 0) return;
    const IntVector3 ball = match.ball.PredictL(0);
    checkValues.push_back({match.SimTime(), static_cast<uint8_t>(ball.x + ball.y)});
}

std::optional<uint8_t> Lockstep::TakeCheckValue()
{
    if (checkValues.empty() || checkValues.front().time > match.ConfirmedTime()) return std::nullopt;
    const uint8_t value = checkValues.front().value;
    checkValues.erase(checkValues.begin());
    return value;
}

} // namespace drevan
