/*
 * Stamps an error message with the local date and time and passes both to the engine's log.
 */
#include "math/GameLog.h"

#include "engine/Log.h"

#include <chrono>
#include <ctime>

namespace drevan {

void GameLog::WriteError(std::string_view text)
{
    const auto now = std::chrono::system_clock::now();
    // std::tm has no field for milliseconds, so they are taken from the time since the epoch.
    const auto ms = std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count() % 1000;
    const std::time_t seconds = std::chrono::system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    // tm_mon counts from 0, so January needs the + 1.
    const std::string stamp = fmt::format(" [ {}-{} {:02}:{:02}:{:02}.{:03} ]", local.tm_mon + 1, local.tm_mday,
                                          local.tm_hour, local.tm_min, local.tm_sec, ms);
    engine::Log::Write(engine::LogLevel::Error, text, stamp);
}

} // namespace drevan
