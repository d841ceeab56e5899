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

/// The login server and the game server for the demonstration's scripts, over real sockets. Runs on a thread of its
/// own, at the usual port of a loopback address that only this process uses.
class LoginServer {
public:
    /// `accounts` holds the passwords by user name.
    explicit LoginServer(std::map<std::string, std::string> accounts);
    ~LoginServer();

    const std::string& Host() const { return host; }
    /// Closes all connections, as if a cable had been pulled, and refuses the next `refused` attempts to connect again.
    void DropClients(int refused = 0)
    {
        toRefuse = refused;
        drops = true;
    }
    std::atomic<bool> isSilent = false;       ///< messages are only answered once this is false again
    std::atomic<size_t> maxLogins = SIZE_MAX; ///< the server hangs up on everybody who logs in after that many
    /// Returns all bytes that were sent in either direction.
    std::string Traffic() const;
    /// Returns the kind and the text of the last error that a client has reported.
    std::string Reported() const;
    /// Returns the keys with which the connections were encrypted.
    std::vector<std::string> Keys() const;

private:
    struct Client {
        int socket = -1;
        FrameReader reader;
        std::string name, nonces; ///< of the user who is logging in
        std::optional<engine::DesCipher> cipher;
        uint16_t sent = 0; ///< messages since the cipher was agreed on
    };

    void Run();
    bool Read(Client& client);
    void Handle(Client& client, std::vector<uint8_t> frame);
    void Send(Client& client, const ByteBuffer& message);
    /// Returns a digest that only somebody who knows the user's password can compute, or "" if the user is unknown. The
    /// role makes the digests of the client, the server and the key differ.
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
