/*
 * Turns the command line into ProgramOptions, checks the game folder and runs the program.
 * ReadOptions first reads each argument by itself, then checks the combination, so the order of
 * the options doesn't matter as long as the folder comes last. Wrong arguments or an unusable
 * folder end with status 2, missing resources with 1; otherwise the status comes from Run, unless
 * the program restarts itself.
 */
#include "app/Program.h"
#include "developer/Tools.h"
#include "engine/Log.h"
#include "engine/Text.h"

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <optional>

#include <unistd.h>

namespace drevan {
namespace {

constexpr const char* kUsage = R"(usage: drevan [OPTION...] FOLDER
FOLDER has the game's settings and data; ./play adds it by itself.
  --watch                       watch the computer play both sides
  --report                      play a match as fast as possible and print the result
  --matches N                   print statistics over N matches
  --seed N                      play one particular match
  --match KIND                  choose the kind of match (see content/scripts/logic/MatchKinds.lua)
  --join HOST:PORT --side 0|1   play online
  --show NAME                   open the menu at one of its entries, such as Settings
  --tools                       add the developers' tools to every scene
)";

bool ReadAddress(std::string_view text, ProgramOptions& options)
{
    // The last colon separates the port, so a host may contain colons itself: "::1:7000" gives the
    // host "::1" and port 7000.
    const size_t colon = text.rfind(':');
    if (colon == std::string_view::npos || colon == 0) return false;
    options.host = text.substr(0, colon);
    return engine::ParseNumber(text.substr(colon + 1), options.port) && options.port > 0 && options.port < 65536;
}

/// Returns nothing if an argument is wrong, after logging the reason.
std::optional<ProgramOptions> ReadOptions(int count, char** arguments)
{
    ProgramOptions options;
    bool hasSide = false;
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        // These read the value that follows the option, and return false if it is missing or invalid.
        const auto readNumber = [&](auto& value, int least, int64_t most) {
            // The cast gives least the promoted type of value, so that an unsigned value isn't
            // compared with a signed one.
            return ++i < count && engine::ParseNumber(arguments[i], value) && value >= decltype(+value)(least) &&
                   value <= most;
        };
        const auto readText = [&](std::string& value) {
            // A leading dash is refused, so "--match --watch" is an error and not a match of the
            // kind "--watch".
            return ++i < count && !(value = arguments[i]).empty() && !value.starts_with("-");
        };
        bool isGood = true;
        if (name == "--watch") {
            options.isWatched = true;
        } else if (name == "--report") {
            options.isReport = true;
        } else if (name == "--matches") {
            // A valid count also turns the report on, so --matches works without --report.
            isGood = options.isReport = readNumber(options.matchCount, 1, 1000000);
        } else if (name == "--seed") {
            isGood = readNumber(options.seed, 1, UINT32_MAX);
        } else if (name == "--join") {
            isGood = ++i < count && ReadAddress(arguments[i], options);
        } else if (name == "--match") {
            isGood = readText(options.match);
        } else if (name == "--show") {
            isGood = readText(options.entry);
        } else if (name == "--tools") {
            options.hasTools = true;
        } else if (name == "--side") {
            isGood = hasSide = readNumber(options.side, 0, 1);
        } else {
            // The folder has to be the last argument; an option after it makes the folder itself
            // the reported error.
            isGood = !name.starts_with("-") && i == count - 1;
            options.folder = name;
        }
        if (!isGood) {
            engine::Log::Error("Unknown option {}, or its value is missing or invalid", name);
            return std::nullopt;
        }
    }
    const bool joins = !options.host.empty();
    // --join and --side need each other. A report excludes both --join and --watch, and --show is
    // refused if the options already ask for a match.
    const bool isPossible = joins == hasSide && !(options.isReport && (joins || options.isWatched)) &&
                            (options.entry.empty() || !options.IsMatch());
    if (isPossible && !options.folder.empty()) return options;
    engine::Log::Error("{}", isPossible ? "No folder given" : "These options can't be combined, or one is missing");
    return std::nullopt;
}

} // namespace
} // namespace drevan

int main(int count, char** arguments)
{
    using drevan::engine::Log;
    Log::minLevel = drevan::engine::LogLevel::Warning;
    if (count > 1 && arguments[1] == std::string_view("--help")) {
        fmt::print("{}", drevan::kUsage);
        return 0;
    }
    const auto options = drevan::ReadOptions(count, arguments);
    if (!options) {
        fmt::print(stderr, "{}", drevan::kUsage);
        return 2;
    }
    // The slash makes the check fail for a plain file, even a writable one.
    if (access((options->folder + "/").c_str(), W_OK) != 0) {
        Log::Error("{}: {}", options->folder, std::strerror(errno));
        return 2;
    }
    if (const std::string resources = options->folder + "/resources"; !std::filesystem::is_directory(resources)) {
        Log::Error("{} is missing; build the game first", resources);
        return 1;
    }
    // Held in an optional so that it can be destroyed before the end of main.
    std::optional<drevan::Program> program(*options);
    if (options->hasTools) drevan::Tools::Register(program->engine);
    const int status = program->Run();
    const bool restarts = program->Restarts();
    program.reset();
    // execv replaces the process without running destructors, hence the reset before it and the
    // copy of Restarts() before that. The new process gets the same arguments. If execv fails, it
    // returns and the status is passed on.
    if (restarts) execv("/proc/self/exe", arguments);
    return status;
}
