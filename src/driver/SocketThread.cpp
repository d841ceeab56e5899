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
}

} // namespace drevan
