#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>

namespace drevan {

/// Runs one batch of work after the other on a thread of its own. Between Wait and Start all that the work touches
/// belongs to whoever calls them.
class BatchThread {
public:
    /// Without a thread each batch runs within Start.
    BatchThread(std::function<void()> batch, bool isThreaded);
    ~BatchThread();

    void Start();
    /// Until the last batch is done.
    void Wait();

private:
    void Run();
    /// A batch that fails is logged, and the next one runs all the same.
    void RunBatch();

    const std::function<void()> batch;
    std::mutex mutex;
    std::condition_variable changed;
    uint64_t started = 0, done = 0; ///< batches
    bool isEnding = false;
    std::thread thread;
};

} // namespace drevan
