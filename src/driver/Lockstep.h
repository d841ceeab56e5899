#pragma once

#include "driver/InputFrame.h"
#include "math/LogicClock.h"

#include <optional>
#include <vector>

namespace drevan {

/// Runs the ticks of a match. In step with a rival each 30 ms need an input step of both sides, which a relay sends to
/// both clients. When they are late, the match goes on for a moment with the last ones, and what turns out to be wrong
/// is taken back: a client that guessed ends in exactly the state of one that never did.
class Lockstep {
public:
    using Inputs = std::array<InputFrame, 2>; ///< by side
    static constexpr int32_t kStepTicks = 3;

    explicit Lockstep(Match& match) : match(match) { clock.Reset(); }

    /// From now on the match waits for inputs. A side that idles goes to the computer only where that is allowed.
    void Begin(std::array<bool, 2> mayIdle);
    void SetMayIdle(int32_t side, bool on) { mayIdle[side == 1] = on; }
    /// The rival has gone: the ticks need nobody any more.
    void End();

    /// Both clients use up the same inputs in the same order, whatever else holds the match meanwhile.
    void Add(const Inputs& inputs) { arrived.push_back(inputs); }
    /// Settles the guesses for which the inputs have arrived. Before each batch.
    void Reconcile();
    /// How many ticks a frame has. In step with a rival the inputs that wait decide it.
    void SetTicksPerFrame(int32_t ticks) { ticksPerFrame = ticks; }
    /// The ticks of a frame. The time is the real one.
    void RunBatch(double seconds);
    /// False when the match has to wait, for inputs or for somebody at a hand-over.
    bool RunTick();

    /// A number by which a relay can compare two clients; each comes once.
    std::optional<uint8_t> TakeCheckValue();

private:
    static constexpr size_t kMostGuesses = 3;
    struct CheckValue {
        uint64_t time;
        uint8_t value;
    };

    // A tick
    bool ChooseInputs();
    bool RunFirstHalf(bool isGuess);
    void KeepSnap();
    void TakeInputs();
    void KeepCheckValue();

    // Settling guesses
    int32_t GuessedTicks() const; ///< of the oldest step
    int32_t RightTicks(const Inputs& guess, const Inputs& actual) const;
    void GoBack(int32_t tick);
    void TurnSticks(const Inputs& inputs);

    void ChoosePace();

    Match& match;
    LogicClock clock; ///< of what is drawn; it goes on while a goal is shown again
    bool isOn = false;
    std::array<bool, 2> mayIdle = {true, true};
    int32_t stepTick = 0;   ///< ticks that have run with the current inputs
    bool isHalfway = false; ///< the first half of the next tick has run
    std::vector<Inputs> arrived;
    Inputs last; ///< newest that have been used
    std::vector<Inputs> guesses;
    /// Whose sticks each guessed tick, up to the middle of the next one, has asked for.
    std::vector<uint32_t> sticksRead;
    std::vector<CheckValue> checkValues;

    // How fast it goes
    int32_t ticksPerFrame = kStepTicks;
    double now = 0;
    double windowStart = 0;   ///< of the time in which the queue of inputs is watched
    int32_t shortest = -1;    ///< that queue in this window
    int32_t shortestSeen = 0; ///< in how many frames it was so short
    int32_t lagAllowance = 0; ///< steps that may wait because the line needs them
};

} // namespace drevan
