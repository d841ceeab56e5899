#include "app/util/ServerClock.h"

namespace drevan {

void ServerClock::Sync(int64_t serverSeconds)
{
    constexpr int64_t kHour = 3600, kDay = 24 * kHour;
    serverTime = serverSeconds;
    realTimeAtSync = clock.RealTime();
    offset = std::chrono::floor<std::chrono::seconds>(clock.Now().time_since_epoch()).count() - serverSeconds;
    const int64_t resetOfDay = (24 - zoneHours) % 24 * kHour; // seconds after midnight UTC
    const int64_t wait = resetOfDay - serverSeconds % kDay;
    nextReset = serverSeconds + (wait > 0 ? wait : wait + kDay);
}

std::chrono::local_seconds ServerClock::ServerLocalNow() const
{
    return std::chrono::local_seconds(std::chrono::seconds(Now()) + std::chrono::hours(zoneHours));
}

} // namespace drevan
