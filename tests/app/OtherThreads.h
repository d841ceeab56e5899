#pragma once

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include <unistd.h>

namespace drevan {

/// Whether a thread of this process works or waits for its turn; the calling one doesn't count.
inline bool IsAnotherThreadBusy()
{
    return std::ranges::any_of(std::filesystem::directory_iterator("/proc/self/task"), [](const auto& thread) {
        if (thread.path().filename() == std::to_string(gettid())) return false;
        std::ifstream file(thread.path() / "stat");
        std::string stat;
        std::getline(file, stat); // throws nothing when the thread ends meanwhile
        const size_t nameEnd = stat.rfind(") ");
        return nameEnd != std::string::npos && stat[nameEnd + 2] != 'S'; // one that is gone is idle, too
    });
}

/// For the pause between two frames. A test's frames take next to no time, and would run away from those who read files
/// meanwhile, the further the busier the machine is.
inline void AwaitOtherThreads()
{
    for (int i = 0; i < 10000 && IsAnotherThreadBusy(); ++i)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}

} // namespace drevan
