#pragma once

#include "driver/ByteBuffer.h"
#include "driver/PooledByteBuffer.h"

#include <functional>

namespace drevan {

namespace engine {
class Engine;
}
class Lockstep;
class Match;
struct InputFrame;

/// The way to the relay.
struct RelayLine {
    std::function<void(PooledByteBuffer)> send;
    std::function<void()> receive;           ///< has the Launch told of each message
    std::function<void(ByteBuffer)> sendTcp; ///< to the game server
};

/// The line to a rival while a match is played in step with him: what is sent and heard there, and who waits for whom.
class RivalLine {
public:
    RivalLine(engine::Engine& engine, const RelayLine& relay, Match& match, Lockstep& lockstep);

    /// This user's next step.
    void Send(const InputFrame& frame);
    /// The next step of both sides.
    void OnPlayerInput(ByteBuffer message);
    /// Tells the user when he has to wait. False once the rival or the relay has gone.
    bool Watch();
    void ShowWaitRival(bool isWaiting);

    /// A time-out that has been granted begins for both clients with an input step, as nothing else reaches them at the
    /// same moment of the match. Before each batch, which would begin it here alone.
    void TakeTimeouts();

    /// This user has seen a goal again, or has had enough of a time-out. The match goes on when the rival has, too.
    void EndReplay(bool wasReplay)
    {
        hasEndedReplay = true;
        waitsForWatcher = wasReplay;
    }
    bool HasEndedReplay() const { return hasEndedReplay; }
    void Continue();

private:
    engine::Engine& engine;
    const RelayLine& relay;
    Match& match;
    Lockstep& lockstep;
    double lastHeard;       ///< when inputs came last
    bool hasCome = false;   ///< the rival, at the beginning
    double countsUntil = 0; ///< what the user sees while he waits; 0 when he doesn't
    bool hasEndedReplay = false;
    bool waitsForWatcher = false; ///< who still sees a goal again; a time-out has a clock of its own
    bool hasTimeout = false;      ///< to be sent
};

} // namespace drevan
