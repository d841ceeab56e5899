#include "driver/SocketThread.h"

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/post.hpp>

namespace drevan {

SocketThread::SocketThread() : context(std::make_unique<asio::io_context>())
{
    thread = std::thread([this, work = asio::make_work_guard(*context)] { context->run(); });
}

SocketThread::~SocketThread()
{
    asio::post(*context, [this] { context->stop(); });
    thread.join();
    // The end of the context waits for a look-up that is under way, and that for an answer that may never come.
    std::thread([context = std::move(context)] {}).detach();
}

} // namespace drevan
