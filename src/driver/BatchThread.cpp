/*
 * Runs one stored function again and again, on a worker thread or, without one, directly in the
 * caller. Start raises one counter and the worker raises the other after each batch, so Wait
 * returns once they are equal. Both sides share one mutex and one condition variable.
 */
#include "driver/BatchThread.h"

#include "engine/Log.h"

#include <exception>

namespace drevan {

BatchThread::BatchThread(std::function<void()> theBatch, bool isThreaded) : batch(std::move(theBatch))
{
    if (isThreaded) thread = std::thread([this] { Run(); });
}

BatchThread::~BatchThread()
{
    if (!thread.joinable()) return;
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    changed.notify_all();
    thread.join();
}

void BatchThread::Start()
{
    if (!thread.joinable()) return RunBatch();
    {
        const std::lock_guard lock(mutex);
        ++started;
    }
    changed.notify_all();
}

void BatchThread::Wait()
{
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return done == started; });
}

void BatchThread::Run()
{
    std::unique_lock lock(mutex);
    while (true) {
        changed.wait(lock, [this] { return isEnding || done != started; });
        if (isEnding) return;
        // The batch runs without the lock, so that Start and the destructor can take it meanwhile.
        lock.unlock();
        RunBatch();
        lock.lock();
        ++done;
        changed.notify_all();
    }
}

void BatchThread::RunBatch()
{
    try {
        batch();
    } catch (const std::exception& error) {
        engine::Log::Info("TeamThreadError: {}", error.what());
    }
}

} // namespace drevan
