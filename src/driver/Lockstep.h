#pragma once

#include "driver/InputFrame.h"
#include "math/LogicClock.h"

#include <optional>
#include <vector>

namespace drevan {

/// Lockstep with rollback: runs the ticks of a match with the right inputs. With a rival, every 30 ms of play need an
/// input step of both sides, which a relay sends to both clients. While steps are late, the match is predicted with the
/// previous inputs, and ticks that turn out to be wrong are rolled back and run again. A client that predicted ends in
/// exactly the same state as one that never had to.
class Lockstep {
public:
    using Inputs = std::array<InputFrame, 2>; ///< one input step of each side
    static constexpr int32_t kStepTicks = 3;

    explicit Lockstep(Match& match) : match(match) { clock.Reset(); }

    /// Starts the lockstep: from now on ticks need inputs. `autoMode` says for each side whether the computer takes
    /// over when its user is idle.
    void Begin(std::array<bool, 2> autoMode);
    void SetAutoMode(int32_t side, bool on) { autoMode[side == 1] = on; }
    /// Ends the lockstep when the rival has gone: ticks no longer need inputs.
    void End();

    /// Queues an input step from the relay. No step may be skipped, not even while the match is paused, because both
    /// clients have to use the same inputs in the same order.
    void Add(const Inputs& inputs) { arrived.push_back(inputs); }
    /// Compares predicted steps with the inputs that have arrived since, and rolls back if they differ. To be called
    /// before each batch.
    void Reconcile();
    /// Sets the number of ticks per frame. With a rival it is overridden by the number of queued inputs.
    void SetTicksPerFrame(int32_t ticks) { ticksPerFrame = ticks; }
    /// Runs the ticks of one frame. `seconds` is the wall-clock time.
    void RunBatch(double seconds);
    /// Runs one tick. Returns false if no further one may run in this batch: inputs are missing, or a pause or the end
    /// of the match needs a hand-over.
    bool RunTick();

    /// Returns the next check value, by which the relay can tell whether both clients are in the same state. Empty if
    /// no new one is certain yet.
    std::optional<uint8_t> TakeCheckValue();

private:
    static constexpr size_t kMaxPredictions = 3;
    struct CheckValue {
        uint64_t time;
        uint8_t value;
    };

    // A tick
    bool ChooseInputs();
    bool RunFirstHalf(bool isPredicted);
    void KeepSnap();
    /// Passes the next inputs to the match, or the previous ones again if the next haven't arrived.
    void ApplyInputs();
    void KeepCheckValue();

    // Rollback
    int32_t PredictedTicks() const; ///< ticks that have run in the oldest predicted step
    int32_t CorrectTicks(const Inputs& predicted, const Inputs& actual) const;
    void RollBack(int32_t tick);
    void SetSticks(const Inputs& inputs);

    void ChoosePace();

    Match& match;
    LogicClock clock; ///< the program's LogicClock; unlike the match's clock it also runs during pauses
    bool isOn = false;
    std::array<bool, 2> autoMode = {true, true};
    int32_t stepTick = 0;   ///< ticks that have run with the current inputs
    bool isHalfway = false; ///< the first half of the next tick has run
    std::vector<Inputs> arrived;
    Inputs last;                     ///< the inputs used last
    std::vector<Inputs> predictions; ///< predicted steps, the oldest first
    /// For each predicted tick the devices whose sticks were read, as bits. Snapshots are taken in the middle of a
    /// tick, so an entry covers the time from there to the middle of the next tick.
    std::vector<uint32_t> sticksRead;
    std::vector<CheckValue> checkValues;

    // Pace
    int32_t ticksPerFrame = kStepTicks;
    double now = 0;
    double windowStart = 0;   ///< when the current measuring window began
    int32_t shortest = -1;    ///< shortest input queue in this window; -1 at its start
    int32_t shortestSeen = 0; ///< how often the queue was that short
    int32_t lagAllowance = 0; ///< steps that are kept queued to even out the latency
};

} // namespace drevan
