#pragma once

#include "driver/FrameRateWatchdog.h"
#include "driver/Lockstep.h"
#include "driver/MatchMailbox.h"
#include "driver/MatchWatcher.h"
#include "driver/RivalConnection.h"
#include "driver/UserInput.h"
#include "engine/Component.h"
#include "engine/Timers.h"

#include <array>
#include <memory>
#include <optional>

namespace drevan {

class BatchThread;
class MatchData;
struct MatchContent;

/// The options with which a match starts.
struct LaunchOptions {
    int32_t mySide = 0;
    int32_t difficulty = 50; ///< percent
    uint32_t seed = 1;
    bool isWatched = false;    ///< the user only watches: the computer plays both sides
    bool skipsKickOff = false; ///< takes the first kick-off at once
};

/// The driver of a match. Each frame runs a batch of ticks on the simulation thread. The match may be touched only in
/// the hand-over between two batches: user input and network messages go in, outbox entries come out, and each
/// MatchWatcher may read and change the match.
class Launch : public engine::Component {
public:
    /// Match frames per second. Each has one hand-over and three ticks.
    static constexpr int32_t kFrameRate = 30;

    /// The scene's instance, or null if it has none.
    static Launch* Instance() { return instance; }

    Launch();
    ~Launch() override;

    /// Creates the match that MatchSetting describes, in place of the previous one. Must not be called during a
    /// hand-over.
    void InitGame(MatchData& data, const MatchContent& content, const LaunchOptions& options);
    void GameStart();
    bool HasStarted() const { return hasStarted; }
    bool IsOver() const { return isOver; }
    /// True while the match runs in lockstep with a rival. Nobody can hold it then.
    bool HasRival() const { return rival != nullptr; }
    const LaunchOptions& Options() const { return options; }

    /// Question stands for the dialogs about a lost connection.
    enum class Holder { Menu, Question };
    /// Stops the ticks while any holder wants them stopped; has no effect with a rival. Releasing the menu's hold also
    /// ends a time-out.
    void Hold(bool on, Holder holder = Holder::Menu);
    bool IsHeld() const { return isHeld[0] || isHeld[1] || isInLoneTimeout; }
    /// Ends a replay or a time-out. With a rival the match resumes once both users have ended it; a time-out also ends
    /// by itself after a minute.
    void LeavePause();
    bool IsShowingReplay() const { return isShowingReplay; }
    bool IsInSharedTimeout() const { return timeout.IsRunning(); }
    /// Asks the server to end the match.
    void ForceMatchEnd();
    /// Ends the match. To be called during a hand-over, for example in an action of `Do`.
    void EndMatch(MatchEndType type);
    /// Starts another match of the same teams at the next hand-over. Input records are made and replayed in such a
    /// match, because only there the same inputs always lead to the same play. `prepare` gets the match before the
    /// watchers do.
    void BeginAnew(uint32_t seed, SFix difficulty, std::function<void(Match&)> prepare = {});
    /// Ticks per frame, without a rival. With 0 no tick runs, but the user's input is still read: this is how a
    /// tutorial waits for the user to do something. `userInput.AwaitButton` sets the button that it waits for.
    int32_t ProcessNum = Lockstep::kStepTicks;
    /// Waits for the user to press a button, also in slow motion, until `userInput.AwaitButton(e_ButtonFunction_Size)`.
    /// Buttons that are held already don't count. To be called during a hand-over.
    void WaitFor(ButtonFunction button);
    /// Runs an action at the next hand-over, before the watchers. Whatever it refers to has to live until then.
    void Do(std::function<void(Match&)> action) { actions.push_back(std::move(action)); }
    /// The clocks of the match in ms, as they were at the last hand-over.
    struct MatchClocks {
        uint64_t simTime = 0, shownClock = 0;
    };
    MatchClocks Clocks() const { return clocks; }
    /// Waits until the current batch of ticks is done. The next one starts with a hand-over.
    void AwaitTicks() const;

    UserInput userInput;

    // Messages from the relay
    void OnPlayerInput(ByteBuffer message);
    /// Resumes the match after a replay or time-out, on both clients at once.
    void Continue();
    /// Continues the match against the computer after the rival or the relay has gone.
    void EndLockstep();
    /// Takes the server's report about the rival's connection. At level 2 the user is told to wait for `wait` seconds.
    void SetDelayMode(int32_t level, int32_t wait);
    /// Sets whether the computer takes over when a side's user is idle. All clients have to be told the same.
    void SetRemoteAutoMode(int32_t side, bool autoMode);

    /// The connection to the servers: the NetworkManager's, unless a test sets another.
    MatchConnection connection;
    /// Whether ticks run on a thread of their own. To be set before GameStart.
    bool threaded = true;
    /// Whether somebody shows replays and time-outs and calls LeavePause afterwards. Otherwise they end at once.
    bool showsPauses = false;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class MatchWatcher;

    void SwitchTo(std::unique_ptr<Match> next, const std::function<void(Match&)>& prepare = {});
    /// Starts a lost story match again.
    void RetryAfterDefeat();
    /// Destroys the current match and resets everything that belongs to it.
    void DestroyMatch();
    /// Sends the message "FirstTimeEnterGame" at the user's first match.
    void NotifyFirstEnter();

    void WatchFrameRate();
    int32_t FramesDue();
    void HandOver();
    void ApplySettings();
    void ReadUserInput();
    void WaitForUser();
    InputFrame NextStep();

    void Add(MatchWatcher& watcher);
    /// Calls the watcher for the first time with the current match.
    void ShowMatchTo(MatchWatcher& watcher);
    void DeliverOutbox();
    void Handle(const OutboxEntry& entry);
    void DeliverMessages();
    void ReportReplayLeft();
    void EndPause(bool wasReplay);

    static inline Launch* instance = nullptr;

    std::unique_ptr<Match> match;
    std::optional<Lockstep> lockstep;
    std::unique_ptr<RivalConnection> rival; ///< null without a rival
    MatchClocks clocks;
    LaunchOptions options;
    bool hasStarted = false, isOver = false;
    std::array<bool, 2> isHeld{}; ///< by Holder
    bool isInLoneTimeout = false; ///< in a time-out without a rival, until the menu ends it
    bool isShowingReplay = false;
    std::vector<std::function<void(Match&)>> actions;
    std::vector<MatchWatcher*> watchers; ///< null for those destroyed since the last hand-over
    std::vector<OutboxEntry> outboxEntries;
    MatchMailbox mailbox;
    engine::Timer retry;   ///< starts a lost story match again
    engine::Timer timeout; ///< ends a time-out; runs only with a rival

    double framesOwed = 0; ///< part of a frame that has not been played yet
    FrameRateWatchdog frameRate;
    bool isSlowMotion = false;           ///< at the last hand-over
    bool hasTipped = false;              ///< the user has been told which setting was lowered
    uint64_t lastStep = 0;               ///< match time of the last input step offline
    uint64_t keeperHoldsSince = 0;       ///< match time at which a goalkeeper got the ball; 0 if none holds it
    std::unique_ptr<BatchThread> thread; ///< the last member, because it uses all others
};

} // namespace drevan
