/*
 * Plays the remote end of a connection for a test, on a loopback port that the system picks. Its
 * calls block, but waiting is limited by the timeout. TCP serves one accepted client at a time,
 * while UDP answers whoever sent the last datagram, so there Receive has to come before Send.
 */
#include "driver/LoopbackServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

void LoopbackServer::LimitWaiting(int socket) const
{
    // Splits milliseconds into seconds and microseconds: 1500 becomes 1 and 500000. Zero would
    // mean no limit.
    const timeval limit{timeout.count() / 1000, timeout.count() % 1000 * 1000};
    setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
}

LoopbackServer::LoopbackServer(Kind kind, std::chrono::milliseconds timeout) : kind(kind), timeout(timeout)
{
    listener = socket(AF_INET, kind == Kind::Tcp ? SOCK_STREAM : SOCK_DGRAM, 0);
    LimitWaiting(listener);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    // Binding to port 0 chose a free port, which is known only now.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    if (kind == Kind::Tcp) listen(listener, 8);
}

LoopbackServer::~LoopbackServer()
{
    CloseClient();
    close(listener);
}

bool LoopbackServer::Accept()
{
    CloseClient();
    client = accept(listener, nullptr, nullptr);
    if (client < 0) return false;
    LimitWaiting(client);
    const int on = 1;
    setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    return true;
}

void LoopbackServer::CloseClient()
{
    if (client >= 0) close(client);
    client = -1;
}

LoopbackServer::Bytes LoopbackServer::Receive(size_t count)
{
    Bytes bytes(count);
    socklen_t size = sizeof sender;
    // TCP waits for all the bytes unless the stream ends or time runs out; UDP takes one datagram
    // and cuts it off at count.
    const ssize_t received =
        kind == Kind::Tcp ? recv(client, bytes.data(), count, MSG_WAITALL)
                          : recvfrom(listener, bytes.data(), count, 0, reinterpret_cast<sockaddr*>(&sender), &size);
    bytes.resize(received > 0 ? received : 0);
    return bytes;
}

void LoopbackServer::Send(const Bytes& bytes)
{
    // MSG_NOSIGNAL turns writing to a closed connection into an error instead of a signal that
    // ends the process.
    if (kind == Kind::Tcp)
        send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    else
        sendto(listener, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&sender), sizeof sender);
}
