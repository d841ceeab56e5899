#pragma once

#include "driver/ByteBuffer.h"
#include "driver/FrameReader.h"
#include "engine/DesCipher.h"

#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

namespace drevan {

/// The login server and the one game server of the demonstration's scripts, over real sockets. It works on a thread of
/// its own, at the usual port of an address that only this process has.
class LoginServer {
public:
    /// Names with their passwords.
    explicit LoginServer(std::map<std::string, std::string> accounts);
    ~LoginServer();

    const std::string& Host() const { return host; }
    /// All connections end, as when a cable is pulled. So do as many of the next ones; more are welcome.
    void DropClients(int next = 0)
    {
        toRefuse = next;
        drops = true;
    }
    /// All that has gone over the wire, in both directions.
    std::string Traffic() const;
    /// The last error that a client has told: its kind and text.
    std::string Reported() const;
    /// The keys with which it was encrypted.
    std::vector<std::string> Keys() const;

private:
    struct Client {
        int socket = -1;
        FrameReader reader;
        std::string name, nonces; ///< of who logs in
        std::optional<engine::DesCipher> cipher;
        uint16_t sent = 0; ///< messages since the cipher was agreed on
    };

    void Run();
    bool Read(Client& client);
    void Take(Client& client, std::vector<uint8_t> frame);
    void Send(Client& client, const ByteBuffer& message);
    std::string Proof(const Client& client, const std::string& role) const;

    const std::map<std::string, std::string> accounts;
    std::string host;
    int listener = -1;
    std::list<Client> clients;
    mutable std::mutex mutex;
    std::string traffic, reported;
    std::vector<std::string> keys;
    std::atomic<bool> isEnding = false, drops = false;
    std::atomic<int> toRefuse = 0;
    std::thread thread;
};

} // namespace drevan
