#include "app/MainManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"

#include <cerrno>
#include <cstring>

#include <unistd.h>

/// Starts the game without a display and ends when the start is over. The folder holds all that the game keeps.
int main(int count, char** arguments)
{
    using namespace drevan;
    using engine::Log;
    Log::least = engine::LogLevel::Warning;
    if (count != 2) {
        Log::Error("usage: drevan <folder>");
        return 2;
    }
    const std::string folder = arguments[1];
    if (access((folder + "/").c_str(), W_OK) != 0) {
        Log::Error("{}: {}", folder, std::strerror(errno));
        return 2;
    }
    engine::Engine engine(folder + "/settings");
    engine.persistentFolder = folder;

    bool started = false;
    MainManager::CreateScene(engine.scene).whenStarted = [&](bool good) {
        started = good;
        engine.Quit();
    };
    engine.Run();
    return started && engine.settings.Save() ? 0 : 1;
}
