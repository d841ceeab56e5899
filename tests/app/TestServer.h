#pragma once

#include "app/TestTls.h"

#include <asio/ip/tcp.hpp>

#include <functional>
#include <iostream>
#include <string>
#include <thread>

namespace drevan {

/// A server on the loopback address, whose answers come from the test.
class TestServer {
public:
    /// Gets the head of a request, and writes the whole answer to the client.
    using Answer = std::function<void(const std::string& request, std::iostream& client)>;

    /// With a greeting, the server works like one for FTP: it sends the greeting first, and then answers each line.
    explicit TestServer(Answer answer, std::string greeting = "", const TestTls* tls = nullptr)
        : answer(std::move(answer)), greeting(std::move(greeting)), tls(tls), thread([this] { Serve(); })
    {
    }
    ~TestServer()
    {
        ending = true;
        asio::ip::tcp::iostream(acceptor.local_endpoint()).close(); // wakes the thread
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
        if (!head.empty()) answer(head, client); // empty if the client has disconnected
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
