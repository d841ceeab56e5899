#pragma once

#include "engine/Timers.h"

#include <cstdint>
#include <string>

namespace drevan {

namespace engine {
class Engine;
}

/// The clock of the game server, estimated from its last answer. All times are in ms since 1970.
class ServerTime {
public:
    explicit ServerTime(engine::Engine& engine) : engine(engine) {}

    double ClientNow() const;
    double Now() const { return ClientNow() + timeDifferencems; }
    /// Handles the server's answer: the server's time, and the client's time at the request. Throws if either isn't a
    /// number.
    void Sync(const std::string& serverTime, const std::string& askedAt, int timeZone);

    /// Has the scripts ask the server for its time every five seconds.
    void StartHeartBeat();
    void StopHeartBeat() { heartBeat.Stop(); }

    int64_t SyncClientTime = 0, SyncServerTime = 0; ///< both times at the last answer
    int ServerTimeZone = 0;                         ///< in hours
    int PingTime = 0;                               ///< round trip in ms

private:
    engine::Engine& engine;
    double timeDifferencems = 0; ///< the server's time minus the client's
    engine::Timer heartBeat;
};

} // namespace drevan
