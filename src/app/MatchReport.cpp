/*
 * Lets the computer play matches without drawing them and prints what came of them. ReportMatches
 * has the scripts prepare the teams, then spreads the matches over several threads, which play
 * copies of the prepared data with consecutive seeds. Once the threads have ended, a single match
 * is printed as a result with its goals and team figures, and several as a table with a check
 * value at the end.
 */
#include "app/MatchReport.h"

#include "data/MatchSetting.h"
#include "driver/Lockstep.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "match/MatchContent.h"
#include "services/MatchDataManager.h"
#include "services/Util.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <thread>

#include <unistd.h>

namespace drevan {

namespace {

/// The outcome of a match.
struct PlayedMatch {
    std::shared_ptr<MatchData> data;
    // Indexed by the number of the SetPieceType; kinds numbered 7 or higher aren't counted.
    std::array<int32_t, 7> restarts = {}; ///< number of restarts by SetPieceType
    int32_t injuries = 0;
    uint64_t checkValue = 0; ///< checksum over the match's state at each second
    bool hasEnded = false;
};

// Plays one match to its end, or until the simulated time reaches the limit, in which case
// `hasEnded` stays false. May run on several threads at once: the teams are copied, so that no
// match changes the prepared data that the others start from.
PlayedMatch PlayMatch(const MatchContent& content, MatchConstants constants, const MatchData& prepared)
{
    constexpr uint64_t kMaxMs = 600000; // twice as long as a match takes
    PlayedMatch played;
    played.data = std::make_shared<MatchData>(prepared.GetTeamData(0)->Copy(), prepared.GetTeamData(1)->Copy());
    played.data->SendResultToLua = false;
    // A new match reads its players' abilities from a package, which only one thread at a time may do.
    static std::mutex reading;
    // Held just while the match is constructed. Unlocking before the first tick lets the matches
    // themselves run side by side.
    std::unique_lock lock(reading);
    Match match(std::move(constants), *played.data, content);
    lock.unlock();
    Lockstep ticks(match);
    bool wasRestarting = false;
    while (!played.hasEnded && match.SimTime() < kMaxMs) {
        ticks.RunTick();
        // Counts the moment a set piece begins, not the ticks it lasts: a corner that runs for 50
        // ticks in a row adds 1.
        if (match.IsSetPieceRunning() && !wasRestarting) {
            const size_t kind = static_cast<size_t>(match.GetSetPieceType());
            if (kind < played.restarts.size()) ++played.restarts[kind];
        }
        wasRestarting = match.IsSetPieceRunning();
        // The multiplication makes the order matter: the values 5 and 7 give 5 * 31 + 7 = 162, but
        // 7 and 5 give 222. Overflow simply wraps, as the type is unsigned.
        if (match.SimTime() % 1000 == 0) played.checkValue = played.checkValue * 31 + match.CheckValue();
        match.outbox.Take(match.outbox.Mark(), [&](const OutboxEntry& entry) {
            if (std::holds_alternative<MatchEnded>(entry)) played.hasEnded = true;
            const auto* event = std::get_if<PlayerEvent>(&entry);
            if (event && (event->kind == PlayerEventKind::MinorInjury || event->kind == PlayerEventKind::SeriousInjury))
                ++played.injuries;
        });
        if (match.IsInLoneTimeout()) match.EndLoneTimeout();
    }
    // Also closes a match that was cut off by the time limit; `hasEnded` still tells the two
    // apart.
    match.GameOver(MatchEndType::MatchEnd);
    return played;
}

/// Prints the mean, minimum and maximum of a figure over all matches.
void PrintFigure(const char* name, const std::vector<PlayedMatch>& matches, const auto& figure)
{
    // The infinities make the first value replace both limits. Matches with 3, 0 and 6 goals print
    // a mean of 3, a least of 0 and a most of 6.
    double sum = 0, least = INFINITY, most = -INFINITY;
    for (const PlayedMatch& match : matches) {
        const double value = figure(match);
        sum += value;
        least = std::min(least, value);
        most = std::max(most, value);
    }
    std::printf("%-24s %8.3g %8.3g %8.3g\n", name, sum / static_cast<double>(matches.size()), least, most);
}

void PrintFigures(const std::vector<PlayedMatch>& matches)
{
    // Builds a function that adds up a counter over both sides. The counter is captured by value
    // because the function outlives this call.
    const auto both = [](MatchStats::BySide MatchStats::*counter) {
        return [counter](const PlayedMatch& match) {
            const auto& values = match.data->State().*counter;
            return static_cast<double>(values[0] + values[1]);
        };
    };
    // Works out the percentage per match, so the mean weights matches equally: 2 of 4 and 6 of 8
    // give 50 and 75, hence 62.5, not the 66.7 of all shots together. The lower bound of 1 turns a
    // match without shots into 0 instead of a division by zero.
    const auto share = [&](auto part, auto whole) {
        return [=](const PlayedMatch& match) { return 100 * both(part)(match) / std::max(both(whole)(match), 1.0); };
    };
    const auto restarts = [](SetPieceType kind) {
        return
            [kind](const PlayedMatch& match) { return static_cast<double>(match.restarts[static_cast<size_t>(kind)]); };
    };
    // Covers the players of both teams; `mean` chooses between their average, as for stamina, and
    // their sum, as for cards.
    const auto players = [](auto value, bool mean) {
        return [value, mean](const PlayedMatch& match) {
            double sum = 0, count = 0;
            for (int32_t side = 0; side < 2; ++side) {
                for (const auto& player : match.data->GetTeamData(side)->GetPlayers()) {
                    if (player->FormationOrder >= GameDefines::kPlayerNum) continue; // on the bench
                    sum += value(*player);
                    ++count;
                }
            }
            return mean ? sum / count : sum;
        };
    };
    std::printf("%-24s %8s %8s %8s\n", "per match", "mean", "least", "most");
    PrintFigure("goals", matches, both(&MatchStats::goals));
    PrintFigure("shots", matches, both(&MatchStats::shots));
    PrintFigure("on-target-percent", matches, share(&MatchStats::shotsForGoal, &MatchStats::shots));
    PrintFigure("passes", matches, both(&MatchStats::pass));
    PrintFigure("pass-completion-percent", matches, share(&MatchStats::passSuccess, &MatchStats::pass));
    PrintFigure("throw-ins", matches, restarts(SetPieceType::ThrowIn));
    PrintFigure("corners", matches, restarts(SetPieceType::Corner));
    PrintFigure("goal-kicks", matches, restarts(SetPieceType::GoalKick));
    PrintFigure("fouls", matches, both(&MatchStats::fouls));
    PrintFigure("yellow-cards", matches, players([](const PlayerData& player) { return player.YellowCards; }, false));
    PrintFigure("red-cards", matches, players([](const PlayerData& player) { return player.RedCards; }, false));
    PrintFigure("offsides", matches, both(&MatchStats::offsides));
    PrintFigure("injuries", matches, [](const PlayedMatch& match) { return static_cast<double>(match.injuries); });
    PrintFigure("possession-percent", matches,
                [](const PlayedMatch& match) { return static_cast<double>(match.data->GetTeamPossessionPercent(0)); });
    PrintFigure("stamina-percent", matches,
                players(
                    [](const PlayerData& player) {
                        return 100 * player.GetFatigues() / SFix::ToFloat(player.FatigueFactorInvMax);
                    },
                    true));
    // A truth value counts as 1 or 0, so the mean is a share of the matches: 3 home wins in 4
    // print 0.75.
    PrintFigure("home-wins", matches, [](const PlayedMatch& match) { return match.data->WinTeamID == 0; });
    PrintFigure("away-wins", matches, [](const PlayedMatch& match) { return match.data->WinTeamID == 1; });
    PrintFigure("unfinished", matches, [](const PlayedMatch& match) { return !match.hasEnded; });

    // Combined in the order of the seeds, not in the order in which the threads finished, so
    // scheduling doesn't affect the line.
    uint64_t value = 0;
    for (const PlayedMatch& match : matches)
        value = value * 31 + match.checkValue;
    std::printf("check %016llx\n", static_cast<unsigned long long>(value));
}

} // namespace

void PrintResult(const MatchData& data)
{
    const TeamData &home = *data.GetTeamData(0), &away = *data.GetTeamData(1);
    std::printf("\n%s %d : %d %s\n\n", home.Name.c_str(), data.GetGoalCount(0), data.GetGoalCount(1),
                away.Name.c_str());
    for (const TeamData* team : {&home, &away}) {
        // Both lists run in parallel: entry i of each belongs to the same goal.
        for (size_t i = 0; i < team->GoalTime.size(); ++i)
            std::printf("  %s %s (%s)\n", team->GoalTime[i].c_str(), team->GoalPlayName[i].c_str(), team->Name.c_str());
    }
    static constexpr const char* kRows[] = {"Possession", "Shots (on target)", "Fouls (offsides)",
                                            "Corners",    "Free kicks",        "Completed passes"};
    const std::vector<std::string> texts = MatchDataManager::GetMatchEndTeamStatistical(data);
    std::printf("\n");
    // The texts come in pairs, home before away, in the order of kRows: row 2, the fouls, uses
    // texts 4 and 5. A new row needs its pair at the same place.
    for (size_t row = 0; row < std::size(kRows); ++row)
        std::printf("  %-20s %8s %8s\n", kRows[row], texts[2 * row].c_str(), texts[2 * row + 1].c_str());
    std::printf("\n");
}

bool ReportMatches(MatchDataManager& manager, uint32_t seed, int32_t count)
{
    // Has to come before CanPlay and MatchData, since the scripts prepare here what both refer to.
    Util::CallMethod("Game", "InitMatchTeamData");
    if (!manager.CanPlay()) return false;
    const MatchContent* content = manager.Content();
    MatchConstants constants = MatchConstants::SetUp(MatchSetting::Instance());
    constants.isLockstep = true; // neither side gets a handicap

    // Sized in advance, so that the threads write to separate elements and need no lock.
    std::vector<PlayedMatch> matches(count);
    std::atomic<int32_t> next = 0, done = 0;
    const auto play = [&] {
        // The atomic increment gives an index to one thread only. With 3 matches and 2 threads, 0,
        // 1 and 2 are played, and the threads stop on drawing 3 and 4.
        for (int32_t i; (i = next++) < count;) {
            MatchConstants own = constants;
            // Depends on the match's index, not on the thread: seed 7 gives match 2 the seed 9,
            // whoever plays it.
            own.seed = seed + i;
            matches[i] = PlayMatch(*content, std::move(own), *manager.MatchData());
            // Progress goes to stderr, and only if that is a terminal, which keeps it out of the
            // report and out of redirected logs.
            if (++done; count > 1 && isatty(STDERR_FILENO)) std::fprintf(stderr, "\r%d of %d ", done.load(), count);
        }
    };
    std::vector<std::jthread> threads;
    // Starts at 1 because the calling thread plays too: 8 hardware threads and 100 matches make 7
    // extra threads. If the hardware's number is unknown, it is 0, and the calling thread plays
    // everything.
    for (uint32_t i = 1; i < std::min<uint32_t>(std::thread::hardware_concurrency(), count); ++i)
        threads.emplace_back(play);
    play();
    // Destroying a jthread joins it, so all results are complete before they are read below.
    threads.clear();
    if (count > 1 && isatty(STDERR_FILENO)) std::fprintf(stderr, "\n");

    if (count == 1)
        PrintResult(*matches[0].data);
    else
        PrintFigures(matches);
    // Output is buffered, so a failure such as a full disk may not show until the flush.
    if (std::fflush(stdout) == 0) return true;
    engine::Log::Error("The report can't be written: {}", std::strerror(errno));
    return false;
}

} // namespace drevan
