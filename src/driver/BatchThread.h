#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>

namespace drevan {

/// A thread that runs the same work in batches. Between Wait and Start, everything that the work touches belongs to the
/// caller.
class BatchThread {
public:
    /// If `isThreaded` is false, there is no thread, and each batch runs within Start.
    BatchThread(std::function<void()> batch, bool isThreaded);
    ~BatchThread();

    void Start();
    /// Waits until the current batch is done.
    void Wait();

private:
    void Run();
    /// Runs a batch and logs its exception, so that the next one can run all the same.
    void RunBatch();

    const std::function<void()> batch;
    std::mutex mutex;
    std::condition_variable changed;
    uint64_t started = 0, done = 0; ///< counts of batches
    bool isEnding = false;
    std::thread thread;
};

} // namespace drevan
