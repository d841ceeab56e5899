#include "engine/Text.h"
#include "relay/MatchServer.h"

#include <chrono>
#include <cstdio>
#include <thread>

/// Connects two users for a match over the network, and after it the next two.
int main(int count, char** arguments)
{
    int port = 0;
    if (count != 2 || !drevan::engine::ParseNumber(arguments[1], port) || port < 1 || port > 65535) {
        std::fprintf(
            stderr,
            "relay PORT\n    Connects two users of ./play --join HOST:PORT, one with --side 0, one with --side 1.\n");
        return 2;
    }
    const drevan::MatchServer server(port);
    while (server.Port() != 0)
        std::this_thread::sleep_for(std::chrono::hours(1));
    std::fprintf(stderr, "The port %d can't be used\n", port);
    return 1;
}
