/*
 * Runs an asio context on its own thread, and on destruction stops it there and frees it without
 * waiting long.
 */
#include "driver/SocketThread.h"

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/post.hpp>

#include <chrono>
#include <future>

namespace drevan {

SocketThread::SocketThread() : context(std::make_unique<asio::io_context>())
{
    // The guard keeps run from returning while there is no work.
    thread = std::thread([this, work = asio::make_work_guard(*context)] { context->run(); });
}

SocketThread::~SocketThread()
{
    asio::post(*context, [this] { context->stop(); });
    thread.join();

    // The context's destructor waits for a pending name look-up, which may never be answered.
    std::promise<void> done;
    const std::future<void> end = done.get_future();
    // This thread owns the context and the promise, so it can finish alone after being detached.
    std::thread ending([context = std::move(context), done = std::move(done)]() mutable {
        context.reset();
        done.set_value();
    });
    if (end.wait_for(std::chrono::milliseconds(100)) == std::future_status::ready)
        ending.join();
    else
        ending.detach();
}

} // namespace drevan
