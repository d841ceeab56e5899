#pragma once

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include <unistd.h>

namespace drevan {

/// Returns true if any other thread of this process is running or ready to run.
inline bool IsAnotherThreadBusy()
{
    return std::ranges::any_of(std::filesystem::directory_iterator("/proc/self/task"), [](const auto& thread) {
        if (thread.path().filename() == std::to_string(gettid())) return false;
        std::ifstream file(thread.path() / "stat");
        std::string stat;
        std::getline(file, stat); // doesn't throw if the thread has ended in the meantime
        const size_t nameEnd = stat.rfind(") ");
        return nameEnd != std::string::npos && stat[nameEnd + 2] != 'S'; // neither ended nor asleep
    });
}

/// Waits until all other threads are idle. To be called between two frames: as frames take next to no time in a test,
/// threads that read files would otherwise fall behind, especially on a busy machine.
inline void AwaitOtherThreads()
{
    for (int i = 0; i < 10000 && IsAnotherThreadBusy(); ++i)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}

} // namespace drevan
