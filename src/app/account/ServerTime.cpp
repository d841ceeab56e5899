/*
 * Estimates the game server's clock from its answers to time requests. Sync stores the difference
 * between that estimate and the local clock, which later readings of the server's time add to the
 * local time.
 */
#include "app/account/ServerTime.h"

#include "engine/Engine.h"
#include "engine/Text.h"
#include "script/Value.h"
#include "services/Util.h"

#include <cmath>

namespace drevan {

namespace {

double ParseTime(const std::string& text)
{
    constexpr double kLatest = 1e15; // in ms: some 30,000 years ahead
    double time = 0;
    if (engine::ParseNumber(text, time) && std::abs(time) < kLatest) return time; // false for "nan", too
    throw script::Error("\"" + text + "\" isn't a valid time");
}

} // namespace

double ServerTime::ClientNow() const
{
    return std::chrono::duration<double, std::milli>(engine.clock.Now().time_since_epoch()).count();
}

// A server time of 10000, asked for at 9000 and received at 9100 by the client's clock, gives a
// ping of 100, an estimate of 10050 and a difference of 950. Both texts are parsed before the
// first member changes, so an invalid one leaves the last result intact.
void ServerTime::Sync(const std::string& serverTime, const std::string& askedAt, int timeZone)
{
    const double sent = ParseTime(serverTime), now = ClientNow();
    PingTime = static_cast<int>(static_cast<int64_t>(now - ParseTime(askedAt)));
    const double estimate = sent + PingTime / 2; // the answer took half of the round trip
    timeDifferencems = estimate - now;
    SyncServerTime = static_cast<int64_t>(estimate);
    SyncClientTime = static_cast<int64_t>(now);
    ServerTimeZone = timeZone;
}

void ServerTime::StartHeartBeat()
{
    heartBeat = engine.timers.Every(5, [] { Util::CallMethod("Network", "OnCSSyncTime"); });
}

} // namespace drevan
