/*
 * Runs matches from the command line and gives the result as the exit code: 0 for success, 1 for a
 * failed run, 2 for wrong arguments or a folder that can't be written. The main function checks
 * the options and the folder before Run creates the engine, whose settings are kept in that
 * folder.
 */
#include "app/MainManager.h"
#include "app/MatchReport.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"

#include <cerrno>
#include <cstring>
#include <optional>

#include <unistd.h>

namespace drevan {
namespace {

struct Options {
    std::string folder; ///< holds all that the game keeps
    uint32_t seed = 1;
    int32_t matches = 1;
};

/// Nothing when an argument is wrong.
std::optional<Options> ReadOptions(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        // Steps on to the argument after the name and fails if it is missing, not a number or too
        // small. The limit is cast to the value's own type, so signed and unsigned numbers aren't
        // compared.
        const auto number = [&](auto& value, int least) {
            return ++i < count && engine::ParseNumber(arguments[i], value) && value >= decltype(+value)(least);
        };
        if (name == "--seed"      ? number(options.seed, 0)
            : name == "--matches" ? number(options.matches, 1)
                                  : name == "--report")
            continue;
        // An option whose number was refused also ends up here, since its name starts with "-".
        if (name.starts_with("-") || !options.folder.empty()) return std::nullopt;
        options.folder = name;
    }
    return options.folder.empty() ? std::nullopt : std::optional(options);
}

/// Starts the game without a display, lets the computer play the match that the scripts prepare, and tells how it went.
int Run(const Options& options)
{
    engine::Engine engine(options.folder + "/settings");
    engine.persistentFolder = options.folder;
    bool good = false;
    MainManager& root = MainManager::CreateScene(engine.scene);
    // Has to be set before engine.Run(), which returns after this callback has called Quit.
    root.whenStarted = [&](bool started) {
        good = started && ReportMatches(*root.MatchDataManager(), options.seed, options.matches);
        engine.Quit();
    };
    engine.Run();
    return good && engine.settings.Save() ? 0 : 1;
}

} // namespace
} // namespace drevan

int main(int count, char** arguments)
{
    using drevan::engine::Log;
    Log::least = drevan::engine::LogLevel::Warning;
    const auto options = drevan::ReadOptions(count, arguments);
    if (!options) {
        Log::Error("usage: drevan [--report] [--seed N] [--matches N] <folder>");
        return 2;
    }
    // The added slash makes the check fail for a plain file.
    if (access((options->folder + "/").c_str(), W_OK) != 0) {
        Log::Error("{}: {}", options->folder, std::strerror(errno));
        return 2;
    }
    return drevan::Run(*options);
}
