#pragma once

#include "engine/Engine.h"

#include <memory>
#include <string>

namespace drevan {

namespace stage {
class Window;
}
class MainManager;

/// The options on the command line.
struct ProgramOptions {
    std::string folder; ///< holds the game's settings and data
    uint32_t seed = 0;  ///< 0 if not given: random for a user who plays alone, otherwise 1
    int32_t matchCount = 1;
    bool isReport = false;  ///< the computer plays as fast as possible, and only the results are printed
    bool isWatched = false; ///< the computer plays for the user, and the result is printed at the end
    std::string match = {}; ///< the kind of match to play at once; empty for a friendly or the menu
    std::string entry = {}; ///< the main menu's entry to open first
    bool hasTools = false;  ///< adds the developers' tools to every scene
    // The server of a match against a rival; an empty host if there is none
    std::string host = {};
    int32_t port = 0, side = 0;

    /// True if the program only plays matches, without a menu before or after them.
    bool IsMatch() const { return isReport || isWatched || seed != 0 || !match.empty() || !host.empty(); }
};

/// The whole program: opens a window and runs the game in it. Without a display, it lets the computer play a match and
/// prints the result.
class Program {
public:
    explicit Program(ProgramOptions options);
    ~Program();

    /// Runs until the game ends. Returns the program's exit status.
    int Run();
    /// True if the program is to start again after it has ended.
    bool Restarts() const;

    engine::Engine engine;

private:
    void OnStarted(bool started);
    void AddTools();
    void OnMatchOver();
    void WatchServer();

    ProgramOptions options;
    std::unique_ptr<stage::Window> window;
    MainManager* root = nullptr;
    bool isGood = true;
    int secondsWaited = 0;  ///< spent waiting for the server, then for the match relay
    bool hasServer = false; ///< the server has been reached
    bool hasJoined = false; ///< the match relay has accepted this program
    engine::Timer timer;
};

} // namespace drevan
