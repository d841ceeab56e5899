#pragma once

#include "engine/Timers.h"

#include <cstdint>
#include <string>

namespace drevan {

namespace engine {
class Engine;
}

/// What the clock of the game server says, as far as its last answer tells. All times are in ms since 1970.
class ServerTime {
public:
    explicit ServerTime(engine::Engine& engine) : engine(engine) {}

    double ClientNow() const;
    double Now() const { return ClientNow() + timeDifferencems; }
    /// The server has answered with its time, and with that at which it was asked. Throws when these are no numbers.
    void Sync(const std::string& serverTime, const std::string& askedAt, int timeZone);

    /// Has the scripts ask for the time every five seconds.
    void StartHeartBeat();
    void StopHeartBeat() { heartBeat.Stop(); }

    int64_t SyncClientTime = 0, SyncServerTime = 0; ///< at the last answer
    int ServerTimeZone = 0;                         ///< in hours
    int PingTime = 0;                               ///< there and back, in ms

private:
    engine::Engine& engine;
    double timeDifferencems = 0; ///< the server's time less that of this machine
    engine::Timer heartBeat;
};

} // namespace drevan
