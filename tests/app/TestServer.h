#pragma once

#include "app/TestTls.h"

#include <asio/ip/tcp.hpp>

#include <functional>
#include <iostream>
#include <string>
#include <thread>

namespace drevan {

/// A server on the loopback address that answers each connection as the test says.
class TestServer {
public:
    /// Gets the head of each request; what it writes is sent as it stands.
    using Answer = std::function<void(const std::string& request, std::iostream& client)>;

    /// With a greeting it speaks first, and then answers line by line.
    explicit TestServer(Answer answer, std::string greeting = "", const TestTls* tls = nullptr)
        : answer(std::move(answer)), greeting(std::move(greeting)), tls(tls), thread([this] { Serve(); })
    {
    }
    ~TestServer()
    {
        ending = true;
        asio::ip::tcp::iostream(acceptor.local_endpoint()).close(); // wakes it
        thread.join();
    }

    std::string Host() const { return "127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()); }
    std::string Address(const std::string& path) const { return (tls ? "https://" : "http://") + Host() + path; }

    /// Keeps the connection open and silent until the client gives up.
    static void Stall(std::iostream& client)
    {
        client.flush();
        client.get();
    }

private:
    void Serve()
    {
        while (true) {
            asio::ip::tcp::iostream client;
            acceptor.accept(client.socket());
            if (ending) return;
            if (!tls) {
                Talk(client);
                continue;
            }
            TestTls::Stream secured(*tls, client.socket().native_handle());
            std::iostream plain(&secured);
            Talk(plain);
        }
    }

    void Talk(std::iostream& client) const
    {
        client << greeting << std::flush;
        std::string head;
        for (std::string line; std::getline(client, line) && line != "\r";) {
            if (greeting.empty())
                head += line + "\n";
            else
                answer(line, client);
        }
        if (!head.empty()) answer(head, client); // else the client has gone
    }

    const Answer answer;
    const std::string greeting;
    const TestTls* const tls;
    std::atomic<bool> ending = false;
    asio::io_context context;
    asio::ip::tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
    std::thread thread;
};

} // namespace drevan
