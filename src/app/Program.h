#pragma once

#include "engine/Engine.h"

#include <memory>
#include <string>

namespace drevan {

namespace stage {
class Window;
}
class MainManager;

/// What a person asks the program for.
struct ProgramOptions {
    std::string folder; ///< holds all that the game keeps
    uint32_t seed = 0;  ///< 0 for any
    int32_t matches = 1;
    bool reports = false;   ///< the computer plays as fast as it goes, and only the result is told
    bool watches = false;   ///< the computer plays, with a picture, and the result is told
    std::string match = {}; ///< the kind of match that begins at once, without a menu; empty for the usual one
    std::string entry = {}; ///< of the main menu, with which it begins
    bool hasTools = false;  ///< those for developers are there in every scene
    // Where a rival waits; nowhere without a host
    std::string host = {};
    int32_t port = 0, side = 0;

    /// A match is all that it is about: there is no menu before or after it.
    bool IsMatch() const { return reports || watches || seed != 0 || !match.empty() || !host.empty(); }
};

/// The whole program: a window, and in it what the scripts show. Without a display the computer plays a match.
class Program {
public:
    explicit Program(ProgramOptions options);
    ~Program();

    /// Until a person has had enough. Returns the status with which to end.
    int Run();
    /// Somebody has asked for the program to begin again.
    bool Restarts() const;

    engine::Engine engine;

private:
    void OnStarted(bool isGood);
    void AddTools();
    void OnMatchOver();
    void WatchServer();

    ProgramOptions options;
    std::unique_ptr<stage::Window> window;
    MainManager* root = nullptr;
    bool isGood = true;
    int secondsAlone = 0; ///< without the server that a rival comes to
    bool hasServer = false, hasJoined = false;
    engine::Timer timer;
};

} // namespace drevan
