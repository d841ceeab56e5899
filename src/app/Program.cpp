#include "app/Program.h"

#include "app/boot/BootCanvas.h"
#include "app/MainManager.h"
#include "app/MatchReport.h"
#include "driver/NetworkManager.h"
#include "engine/Log.h"
#include "services/MatchDataManager.h"
#include "stage/Prefab.h"
#include "stage/Window.h"

#include <utility>

namespace drevan {

Program::Program(ProgramOptions theOptions) : engine(theOptions.folder + "/settings"), options(std::move(theOptions))
{
    engine.persistentFolder = options.folder;
    engine.resources.AddFolder(options.folder + "/resources");
    const bool hasRival = !options.host.empty();
    if (!options.isReport && !(window = stage::Window::Open(engine, "Drevan"))) {
        // The computer has to play, against a rival at normal speed and otherwise as fast as possible.
        (hasRival ? options.isWatched : options.isReport) = true;
        engine::Log::Warning("Without a window, the computer plays a match and the result is printed");
    }
    // Only a user who plays alone gets a different match each time.
    if (options.seed == 0 && (options.isReport || options.isWatched || hasRival)) options.seed = 1;

    root = &MainManager::CreateScene(engine.scene);
    if (options.IsMatch())
        root->destination = "match/" + (options.match.empty() ? "friendly" : options.match);
    else if (!options.entry.empty())
        root->destination = "show/" + options.entry;
    if (window && root->StartsInMenu())
        BootCanvas::Create(engine.scene);
    else
        engine.clock.targetFrameRate = 1000; // makes the start-up quicker; a match sets its own frame rate
    root->matchSeed = options.seed;
    root->mySide = options.side;
    root->isWatched = options.isWatched;
    root->hasGraphics = !options.isReport;
    root->hasRival = hasRival;
    if (hasRival) {
        root->IP = options.host;
        root->port = options.port;
    }
    root->onStarted = [this](bool started) { OnStarted(started); };
    root->onMatchOver = [this] { OnMatchOver(); };
}

Program::~Program() = default;

int Program::Run()
{
    engine.Run();
    return isGood && engine.settings.Save() ? 0 : 1;
}

bool Program::Restarts() const { return root->restarts; }

void Program::OnStarted(bool started)
{
    isGood = started;
    if (started && options.isReport)
        isGood = ReportMatches(*root->MatchDataManager(), options.seed, options.matchCount);
    if (!isGood || options.isReport) return engine.Quit();
    if (std::exchange(options.hasTools, false)) AddTools(); // only once: they survive another start-up
    if (root->hasRival) WatchServer();
}

void Program::AddTools()
{
    if (const auto tools = engine.resources.Load<stage::Prefab>("Tools"))
        tools->Instantiate(root->DontDestoryRoot);
    else
        engine::Log::Error("The prefab \"Tools\" is missing");
}

/// Checks once a second whether the program is still connected. Ends it if the server can't be reached, or the relay
/// doesn't answer, within ten seconds; the rival may take any time to join. If the connection is lost during the match,
/// the game asks the user what to do. Without a window nobody could answer that, so the program ends.
void Program::WatchServer()
{
    constexpr int kMaxWait = 10; // seconds
    NetworkManager& network = *root->NetManager();
    hasJoined |= network.HasMatchChannel();
    if (hasJoined && window) return;
    if (!hasJoined) {
        if (network.IsClosed()) network.SendConnectTo(options.host, options.port, false);
        ++secondsWaited;
        if (network.IsConnected() && !std::exchange(hasServer, true)) secondsWaited = 0;
    }
    if (hasJoined ? !network.IsClosed() : secondsWaited <= kMaxWait) {
        timer = engine.timers.After(1, [this] { WatchServer(); });
        return;
    }
    const bool isRefused = hasServer && !hasJoined;
    engine::Log::Error("Can't connect to {}:{}{}", options.host, options.port,
                       isRefused ? " over UDP, or that side is taken" : "");
    isGood = false;
    engine.Quit();
}

void Program::OnMatchOver()
{
    if (!options.isWatched) return;
    PrintResult(*root->MatchDataManager()->MatchData());
    engine.Quit();
}

} // namespace drevan
