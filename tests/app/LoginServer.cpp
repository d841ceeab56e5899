/*
 * Answers the clients of the demonstration's scripts over sockets, on a single thread that starts
 * in the constructor. Run waits for data, Read collects it into frames, Handle acts on each
 * message and Send frames the answer. A login goes from hello through challenge and proof to
 * welcome, and everything after the welcome is encrypted with a key that both sides derive from
 * the password. The clients belong to that thread, while the mutex guards the texts and keys that
 * tests read from another.
 */
#include "app/LoginServer.h"

#include "data/AppConst.h"
#include "engine/Digest.h"

#include <arpa/inet.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fmt/format.h>

namespace drevan {

namespace {

using Bytes = std::vector<uint8_t>;

/// The ids of the messages, as in logic/Account.lua.
enum : int { kServers = 2001, kHello, kChallenge, kProof, kWelcome, kRefused, kTeam, kTime, kLogout, kLog = 65444 };

// Being fixed, it leaves the client's nonce as the only part that can make the digests of two
// logins by the same user differ.
constexpr const char* kNonce = "00112233445566778899aabbccddeeff"; ///< a real server would use a random one

ByteBuffer Message(int id)
{
    ByteBuffer message;
    message.WriteShort(static_cast<uint16_t>(id));
    return message;
}

} // namespace

LoginServer::LoginServer(std::map<std::string, std::string> accounts) : accounts(std::move(accounts))
{
    const int process = getpid();
    // Spreads the process id over three parts, so that programs running side by side can use the
    // same port. Process 123456 gives 3, 13 and 207.
    host = fmt::format("127.{}.{}.{}", 1 + process / 60000 % 250, process / 250 % 240, 1 + process % 250);
    listener = socket(AF_INET, SOCK_STREAM, 0);
    const int on = 1;
    // Lets a new server bind while closed connections of an earlier one still linger at this
    // address.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(AppConst::LoginServerPort);
    inet_pton(AF_INET, host.c_str(), &address.sin_addr);
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) std::abort();
    listen(listener, 8);
    // Comes last, as Run uses the listener from its first pass.
    thread = std::thread([this] { Run(); });
}

LoginServer::~LoginServer()
{
    isEnding = true;
    // Run notices the flag after at most one wait of 5 ms, unless it is busy with a message. The
    // sockets may only be closed once it has ended, as it still uses them until then.
    thread.join();
    for (const Client& client : clients)
        close(client.socket);
    close(listener);
}

std::string LoginServer::Traffic() const
{
    const std::lock_guard lock(mutex);
    return traffic;
}

std::string LoginServer::Reported() const
{
    const std::lock_guard lock(mutex);
    return reported;
}

std::vector<std::string> LoginServer::Keys() const
{
    const std::lock_guard lock(mutex);
    return keys;
}

void LoginServer::Run()
{
    constexpr int kPollTimeoutMs = 5;
    while (!isEnding) {
        // Built anew in each pass: entry 0 is the listener, and the clients follow in the order of
        // their list.
        std::vector<pollfd> waiting = {{listener, POLLIN, 0}};
        for (const Client& client : clients)
            waiting.push_back({client.socket, POLLIN, 0});
        poll(waiting.data(), waiting.size(), kPollTimeoutMs);
        // Takes the request and clears it in one step, so that one call of DropClients closes the
        // connections once. It sets the number of refusals before this flag, so that number is
        // already in place here.
        const bool dropsAll = drops.exchange(false);
        size_t i = 1;
        std::erase_if(clients, [&](Client& client) {
            // The index stays in step because erase_if visits the list once from front to back.
            // While the server is silent, the data isn't read but waits in the socket, and is
            // answered later.
            const bool stays = !dropsAll && (isSilent || !waiting[i].revents || Read(client));
            ++i;
            if (!stays) close(client.socket);
            return !stays;
        });
        // Newcomers are added only after the loop above, as they have no entry in `waiting` yet.
        if (!waiting[0].revents) continue;
        const int newcomer = accept(listener, nullptr, nullptr);
        // The first comparison keeps the counter from falling below zero when there is nothing to
        // refuse.
        if (toRefuse > 0 && toRefuse-- > 0)
            close(newcomer);
        else
            clients.emplace_back().socket = newcomer;
    }
}

/// Returns false if the client has disconnected.
bool LoginServer::Read(Client& client)
{
    std::array<uint8_t, 4096> bytes;
    const ssize_t count = recv(client.socket, bytes.data(), bytes.size(), 0);
    if (count <= 0) return false;
    {
        // The lock must end with this block: Handle leads to Send, which locks the same mutex and
        // would otherwise wait for itself.
        const std::lock_guard lock(mutex);
        traffic.append(bytes.begin(), bytes.begin() + count);
    }
    client.reader.Append(std::span(bytes).first(static_cast<size_t>(count)));
    // A single read may bring several frames or only a part of one. The reader keeps an unfinished
    // frame for the next call.
    while (auto frame = client.reader.Next())
        Handle(client, std::move(*frame));
    return true;
}

std::string LoginServer::Proof(const Client& client, const std::string& role) const
{
    const auto account = accounts.find(client.name);
    if (account == accounts.end()) return "";
    // An HMAC-SHA256 with the password as its key, over the role, the client's nonce and the
    // server's nonce in this order. The result is 32 raw bytes, which the callers turn into hex
    // where it is sent as text.
    const std::string text = role + client.nonces;
    Bytes digest(32);
    HMAC(EVP_sha256(), account->second.data(), static_cast<int>(account->second.size()),
         reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data(), nullptr);
    return {digest.begin(), digest.end()};
}

void LoginServer::Handle(Client& client, Bytes frame)
{
    if (client.cipher) {
        auto plain = client.cipher->Decrypt(frame);
        // A frame that can't be decrypted is dropped without an answer, and the connection stays
        // open.
        if (!plain) return;
        frame = std::move(*plain);
    }
    ByteBuffer message(std::move(frame));
    switch (message.ReadShort()) {
    case kServers: {
        ByteBuffer answer = Message(kServers);
        answer.WriteByte(1); // the number of servers
        answer.WriteInt(12); // the server's id
        answer.WriteString("Rovers（S12）");
        answer.WriteString(host);
        answer.WriteInt(AppConst::LoginServerPort);
        return Send(client, answer);
    }
    case kHello: {
        client.name = message.ReadString();
        client.nonces = message.ReadString() + kNonce;
        ByteBuffer answer = Message(kChallenge);
        answer.WriteString(kNonce);
        return Send(client, answer);
    }
    case kProof: {
        // Only this thread changes `keys`, so it may read them without the lock. The socket is
        // shut down but not closed: the next read then reports the end, and Run closes it and
        // removes the client.
        if (keys.size() >= maxLogins) return void(shutdown(client.socket, SHUT_RDWR));
        const std::string expected = Proof(client, "client");
        // An unknown user has an empty proof and gets the same refusal as a wrong password.
        if (expected.empty() || message.ReadString() != engine::Hex(expected)) return Send(client, Message(kRefused));
        ByteBuffer answer = Message(kWelcome);
        answer.WriteString(engine::Hex(Proof(client, "server")));
        // Must be sent before the cipher is set, as Send would otherwise encrypt the very message
        // that tells the client to begin.
        Send(client, answer);
        const std::string key = Proof(client, "key").substr(0, engine::DesCipher::kKeySize);
        const Bytes bytes(key.begin(), key.end());
        client.cipher.emplace(std::span<const uint8_t>(bytes).first<engine::DesCipher::kKeySize>());
        // Taken only after Send, which locks the same mutex.
        const std::lock_guard lock(mutex);
        keys.push_back(key);
        return;
    }
    case kTeam: {
        ByteBuffer answer = Message(kTeam);
        answer.WriteString(client.name + " United");
        return Send(client, answer);
    }
    case kTime: {
        const std::string asked = message.ReadString();
        ByteBuffer answer = Message(kTime);
        answer.WriteString("5000"); // the server's time in ms
        answer.WriteString(asked);
        answer.WriteInt(8); // its time zone
        return Send(client, answer);
    }
    case kLogout: return Send(client, Message(kLogout));
    case kLog: {
        const int kind = message.ReadInt();
        const std::lock_guard lock(mutex);
        reported = fmt::format("{} {}", kind, message.ReadString());
    }
    }
}

void LoginServer::Send(Client& client, const ByteBuffer& message)
{
    Bytes bytes = message.ToBytes();
    if (client.cipher) {
        // The count starts at 1 and is encrypted along with the message, low byte first: message
        // 300 ends in 44 and 1. After 65535 it goes on from 0.
        ++client.sent;
        bytes.push_back(static_cast<uint8_t>(client.sent));
        bytes.push_back(static_cast<uint8_t>(client.sent >> 8));
        bytes = client.cipher->Encrypt(bytes);
    }
    // The length comes high byte first, counts only what follows it, and is taken after
    // encryption. 300 bytes give 1 and 44. Two bytes allow for 65535 at most.
    Bytes frame = {static_cast<uint8_t>(bytes.size() >> 8), static_cast<uint8_t>(bytes.size())};
    frame.insert(frame.end(), bytes.begin(), bytes.end());
    // Without the flag, writing to a client that has hung up would raise SIGPIPE and end the whole
    // test program.
    send(client.socket, frame.data(), frame.size(), MSG_NOSIGNAL);
    const std::lock_guard lock(mutex);
    traffic.append(frame.begin(), frame.end());
}

} // namespace drevan
