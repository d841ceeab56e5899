/*
 * Plays a recorded scene inside the real game and reports on the console how it goes. main reads
 * the arguments, starts the game with a match of the chosen kind and waits until that match's
 * clock has moved. That match then serves as the source of further ones: Lesson::Play makes a
 * fresh match for a run, feeds it the record and ticks it itself. The process ends from inside the
 * callback given to Launch, with exit code 0 whether or not a goal fell.
 */
#include "app/RealGame.h"
#include "data/MatchData.h"
#include "driver/Launch.h"
#include "match/Match.h"
#include "RecordText.h"
#include "Steps.h"
#include "tutorial/RecordPlayback.h"

using namespace drevan;

namespace {

constexpr const char* kUsage = R"(lesson NAME [STEP...]
    Plays the recorded scene content/tutorials/NAME.txt as the game does, and prints what happens.
kind:NAME       Plays it in that kind of match, such as training (content/scripts/logic/MatchKinds.lua).
seeds:N         Tries the seeds 1 to N, and prints those with which the scene ends in a goal.
nopass          The computer's players don't pass, as in tutorials with NoPass.
)";

/// How long play continues after the last step, in ms.
constexpr uint64_t kAfterwards = 4000;

// Holds what stays the same between runs, so that one record can be tried with many seeds.
class Lesson {
public:
    Lesson(InputRecord record, bool forbidsPasses)
        : record(std::make_shared<InputRecord>(std::move(record))), forbidsPasses(forbidsPasses)
    {
    }

    /// Plays the record, and prints what happens if `isVerbose`. Returns true if the recorded side scores.
    bool Play(std::unique_ptr<Match>& match, uint32_t seed, bool isVerbose);

private:
    // Shared because a run hands it to its own RecordPlayback while the lesson keeps it for the
    // next run.
    std::shared_ptr<InputRecord> record;
    const bool forbidsPasses;
};

/// Prints an event with the time on the displayed clock, as minutes and in seconds, and with the ball's position.
void Print(const Match& match, const std::string& event)
{
    // A clock of 754 s is printed as 12:34 = 754 s, from 754 / 60 and 754 % 60.
    const int32_t shown = GameDefines::ShownSeconds(match.ShownClock());
    const IntVector3 ball = match.ball.CurrentPos();
    fmt::print("{:3}:{:02} = {:5} s  ball at {:5.1f} {:5.1f}  {}\n", shown / 60, shown % 60, shown, ball.x / 10000.0,
               ball.y / 10000.0, event);
}

bool Lesson::Play(std::unique_ptr<Match>& match, uint32_t seed, bool isVerbose)
{
    // The new match is made from the old one, which is destroyed by the assignment, so `match`
    // must not be null on entry.
    match = match->CreateForRecording(seed, record->difficulty);
    match->inputs.recorderLeads = true;
    match->inputs.recorder = RecorderState::Playing;
    match->inputs.forbidsPasses = forbidsPasses;
    record->Begin(*match, RecordPlayback::kDevice, false);
    RecordPlayback playback(record);
    const MatchPlayer* owner = nullptr;
    bool hasScored = false, hasEnded = false;
    // The limit follows from the record's length: 100 steps give 100 * kMs + 4000 ms from the
    // start. A goal by the recorded side ends the run sooner, one by the other side doesn't.
    const uint64_t end = match->SimTime() + record->steps.size() * InputFrame::kMs + kAfterwards;
    while (match->SimTime() < end && !hasScored) {
        match->StopSlowMotion();
        match->AdvanceTimeTarget();
        // The record is applied before PreTick and Tick, so that the tick works with the input
        // meant for it.
        playback.Play(*match);
        match->PreTick();
        match->Tick();
        match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
            const auto* goal = std::get_if<GoalScored>(&entry);
            // Set ahead of the check of isVerbose, because a quiet run needs the result too.
            hasScored |= goal && goal->side == record->side;
            const auto* sound = std::get_if<PlaySound>(&entry);
            if (!isVerbose) return;
            if (goal) Print(*match, goal->side == record->side ? "GOAL" : "goal for the other side");
            if (sound && sound->sound == MatchSound::Shot) Print(*match, "shot");
            if (sound && sound->sound == MatchSound::Pass) Print(*match, "pass");
            if (sound && sound->sound == MatchSound::Whistle) Print(*match, "whistle");
        });
        if (!isVerbose) continue;
        // While nobody has the ball, `owner` keeps the last player, so one who loses it and gets
        // it back is not printed again.
        if (match->BallOwner() != owner && match->BallOwner()) {
            owner = match->BallOwner();
            Print(*match, fmt::format("{} {} of side {}", owner->GetPlayerData().DatabaseID,
                                      owner->GetPlayerData().LastName, owner->TeamIndex()));
        }
        if (!hasEnded && playback.HasEnded(*match)) {
            hasEnded = true;
            Print(*match, "the record has ended");
        }
    }
    return hasScored;
}

} // namespace

int main(int count, char** arguments)
{
    int seeds = 0;
    std::string kind = "first";
    bool isGood = count > 1, forbidsPasses = false;
    // Argument 1 is the scene's name, so the steps begin at 2. In "seeds:20" the first word picks
    // the case, and the rest is its value.
    for (int i = 2; i < count; ++i) {
        Step step(arguments[i]);
        const std::string_view word = step.Word();
        if (word == "kind")
            kind = step.Word();
        else if (word == "seeds")
            seeds = static_cast<int>(step.Number());
        else if (word == "nopass")
            forbidsPasses = true;
        else
            isGood = false;
    }
    if (!isGood) {
        fmt::print(stderr, "{}", kUsage);
        return 2;
    }
    RealGame game;
    game.root->destination = "match/" + kind;
    if (!game.RunUntil([] { return Launch::Instance() && Launch::Instance()->Clocks().simTime > 0; })) return 1;
    const auto record = ReadRecordText(std::string(DREVAN_SOURCE_DIR "/content/tutorials/") + arguments[1] + ".txt");
    if (!record) return 1;

    Lesson lesson(*record, forbidsPasses);
    Launch::Instance()->Do([&](Match& first) {
        // Only a starting point for Play, which replaces it with a match of the right seed and
        // difficulty before anything ticks.
        std::unique_ptr<Match> match = first.CreateForRecording(1, SFix::kHalf);
        // With seeds at 0 the loop below doesn't run, which leaves one run with the record's own
        // seed, printed in full.
        if (seeds == 0) lesson.Play(match, record->seed, true);
        for (uint32_t seed = 1; seed <= static_cast<uint32_t>(seeds); ++seed)
            if (lesson.Play(match, seed, false)) fmt::print("a goal with seed {}\n", seed);
        // _Exit doesn't flush the C streams, so without this the output still in the buffer would
        // be lost, for instance when it goes to a pipe.
        std::fflush(stdout);
        std::_Exit(0); // skips the destructors, which fail since the lesson's matches took over the game's match data
    });
    game.engine.Frame(0.1);
}
