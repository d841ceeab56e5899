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

/// The functions by which a match reaches the relay and the game server.
struct MatchConnection {
    std::function<void(PooledByteBuffer)> send; ///< to the relay
    std::function<void()> receive;              ///< passes each waiting message on to the Launch
    std::function<void(ByteBuffer)> sendTcp;    ///< to the game server
};

/// The connection to the rival in a lockstep match: sends and receives input steps, and keeps track of who waits for
/// whom.
class RivalConnection {
public:
    RivalConnection(engine::Engine& engine, const MatchConnection& connection, Match& match, Lockstep& lockstep);

    /// Sends this user's next input step.
    void Send(const InputFrame& frame);
    /// Takes a message with the next input step of both sides.
    void OnPlayerInput(ByteBuffer message);
    /// Shows the user when they have to wait for the rival. Returns false once the rival or the relay has gone.
    bool CheckConnection();
    /// Shows or hides the countdown for a user who waits for the rival.
    void ShowWaitRival(bool isWaiting);

    /// Picks up a granted time-out, to send it with the next input step: nothing else reaches both clients at the same
    /// moment of the match. To be called before each batch of ticks, which would otherwise start the time-out for this
    /// client alone.
    void CollectTimeouts();

    /// Called when this user has left a replay (`wasReplay`) or a time-out. The match resumes once the rival has, too.
    void LeavePause(bool wasReplay)
    {
        hasLeftPause = true;
        isRivalInReplay = wasReplay;
    }
    bool HasLeftPause() const { return hasLeftPause; }
    void Continue();

private:
    engine::Engine& engine;
    const MatchConnection& connection;
    Match& match;
    Lockstep& lockstep;
    double lastReceived;     ///< when the last inputs arrived
    bool hasJoined = false;  ///< the rival has joined the match
    double countdownEnd = 0; ///< end of the countdown that the user sees while waiting; 0 if there is none
    bool hasLeftPause = false;
    bool isRivalInReplay = false; ///< the rival still watches a replay; a time-out has a clock of its own
    bool hasTimeout = false;      ///< a time-out has to be sent
};

} // namespace drevan
