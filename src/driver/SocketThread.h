#pragma once

#include <memory>
#include <thread>

namespace asio {
class io_context;
}

namespace drevan {

/// The thread on which all sockets run. The destructor lets it finish the work posted so far.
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
