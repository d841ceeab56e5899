#pragma once

#include <memory>
#include <thread>

namespace asio {
class io_context;
}

namespace drevan {

/// The thread on which sockets work and report. What was handed to it before its end is still done.
class SocketThread {
public:
    SocketThread();
    ~SocketThread();

    asio::io_context& Context() { return *context; }

private:
    std::unique_ptr<asio::io_context> context;
    std::thread thread;
};

} // namespace drevan
