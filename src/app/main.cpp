#include "app/MainManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"

/// Starts the game without a display and ends when the start is over. The folder holds all that the game keeps.
int main(int count, char** arguments)
{
    using namespace drevan;
    if (count != 2) {
        engine::Log::Error("usage: drevan <folder>");
        return 2;
    }
    const std::filesystem::path folder = arguments[1];
    engine::Engine engine(folder / "settings");
    engine.persistentFolder = folder;

    bool started = false;
    MainManager::CreateScene(engine.scene).whenStarted = [&](bool good) {
        started = good;
        engine.Quit();
    };
    engine.Run();
    return started ? 0 : 1;
}
