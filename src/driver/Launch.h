#pragma once

#include "driver/FrameRateWatchdog.h"
#include "driver/Lockstep.h"
#include "driver/MatchMailbox.h"
#include "driver/MatchWatcher.h"
#include "driver/RivalLine.h"
#include "driver/UserHands.h"
#include "engine/Component.h"
#include "engine/Timers.h"
#include "match/MatchParts.h"

#include <array>
#include <memory>
#include <optional>

namespace drevan {

class BatchThread;

/// How a match is started.
struct LaunchOptions {
    int32_t mySide = 0;
    int32_t difficulty = 50; ///< percent
    uint32_t seed = 1;
    bool isWatched = false;    ///< the computer plays for this user, too
    bool skipsKickOff = false; ///< it is taken at once
};

/// Drives a match: for each frame it lets some ticks run on a thread of their own. Between two such batches it hands
/// over: the user's hands and the network bring in what is new, what the match has to say goes out, and whoever watches
/// (MatchWatcher) has it for himself.
class Launch : public engine::Component {
public:
    /// Frames of a match in a second: each hands over once and runs three ticks.
    static constexpr int32_t kFrameRate = 30;

    /// That of the scene; null without one.
    static Launch* Instance() { return instance; }

    Launch();
    ~Launch() override;

    /// Makes the match that the settings describe, in place of the one before. Not to be called at a hand-over.
    void InitGame(const MatchParts& parts, const LaunchOptions& options);
    void GameStart();
    bool HasStarted() const { return hasStarted; }
    bool IsOver() const { return isOver; }
    /// The match goes on in step with a rival: nobody can stop it.
    bool HasRival() const { return rival != nullptr; }
    const LaunchOptions& Options() const { return options; }

    enum class Holder { Menu, Question };
    /// While somebody holds the match, nothing ticks; not with a rival. Each lets go for himself, and the menu also
    /// ends the pause that the match has made for it.
    void Pause(bool on, Holder holder = Holder::Menu);
    bool IsPaused() const { return isHeld[0] || isHeld[1] || isHalfTime; }
    /// A goal has been shown again. In step with a rival the match goes on when both have seen it; they leave a timeout
    /// the same way, or it ends after a minute.
    void CloseReplay();
    bool IsShowingReplay() const { return isShowingReplay; }
    bool IsInTimeout() const { return timeout.IsRunning(); }
    /// Asks the server to end the match.
    void ForceMatchEnd();
    /// Ends the match in that way. At a hand-over, as in an action of `Do`.
    void EndMatch(MatchEndType type);
    /// At the next hand-over the same teams begin another match, as each record does: made and played from there, it is
    /// the same play. `prepare` has that match before those who watch.
    void BeginAnew(uint32_t seed, SFix difficulty, std::function<void(Match&)> prepare = {});
    /// Ticks in a frame, as long as no rival plays. With 0 the match stands still and still reads its user's hands: a
    /// tutorial waits for what they do. `hands.AskFor` says what that is.
    int32_t ProcessNum = Lockstep::kStepTicks;
    /// From now on he is asked for that button, also in slow motion, until `hands.AskFor` asks for none. What he holds
    /// now doesn't count. At a hand-over.
    void WaitFor(ButtonFunction button);
    /// Calls that at the next hand-over, before those who watch. What it refers to has to live until then.
    void Do(std::function<void(Match&)> action) { actions.push_back(std::move(action)); }
    /// The clocks of the match in ms, as they were at the last hand-over.
    struct MatchClocks {
        uint64_t simTime = 0, shownClock = 0;
    };
    MatchClocks Clocks() const { return clocks; }
    /// Until the ticks that run now are done. The next ones begin at a hand-over.
    void AwaitTicks() const;

    UserHands hands;

    // Messages of the relay
    void OnPlayerInput(ByteBuffer message);
    void Continue();
    /// The rival or the relay has gone: the match goes on against the computer.
    void EndLockstep();
    /// How long the rival's bad line keeps this user waiting, as the server says. He is told from level 2 on.
    void SetDelayMode(int32_t level, int32_t wait);
    /// Whether the computer may take over when that side's user idles. All clients are told the same.
    void SetRemoteAutoMode(int32_t side, bool mayIdle);

    /// Set in a test, else that of the NetworkManager.
    RelayLine line;
    /// Whether the ticks have a thread of their own; to be set before InitGame.
    bool threaded = true;
    /// Somebody shows goals again, and timeouts, and calls CloseReplay.
    bool showsReplays = false;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class MatchWatcher;

    /// Plays that one from now on.
    void Take(std::unique_ptr<Match> next, const std::function<void(Match&)>& prepare = {});
    /// Begins a match of a story anew that its user has lost.
    void RetryAfterDefeat();
    void Leave();
    void NotifyFirstEnter();

    void WatchFrameRate();
    int32_t FramesDue();
    void HandOver();
    void TakeSettings();
    void ReadHands();
    void WaitForUser();
    InputFrame NextStep();

    void Add(MatchWatcher& watcher);
    void Show(MatchWatcher& watcher);
    void TellNews();
    void Tell(const OutboxEntry& entry);
    void TellMessages();
    void TellReplayLeft();
    void GoOn(bool wasReplay);

    static inline Launch* instance = nullptr;

    std::unique_ptr<Match> match;
    std::optional<Lockstep> lockstep;
    std::unique_ptr<RivalLine> rival; ///< as long as he plays in step
    MatchClocks clocks;
    LaunchOptions options;
    bool hasStarted = false, isOver = false;
    std::array<bool, 2> isHeld{}; ///< by each Holder
    bool isHalfTime = false;      ///< the match itself wants a pause
    bool isShowingReplay = false;
    std::vector<std::function<void(Match&)>> actions;
    std::vector<MatchWatcher*> watchers; ///< null for who has gone since the last hand-over
    std::vector<OutboxEntry> news;
    MatchMailbox mailbox;
    engine::Timer retry;   ///< of a story
    engine::Timer timeout; ///< while both sides rest; only with a rival

    double framesOwed = 0; ///< part of a frame that has not been played yet
    FrameRateWatchdog frameRate;
    bool isSlowMotion = false; ///< at the last hand-over
    bool hasTipped = false;    ///< told the user what to change
    uint64_t lastStep = 0;     ///< match time of the last input step offline
    uint64_t keeperHoldsSince = 0;
    std::unique_ptr<BatchThread> thread; ///< uses all above
};

} // namespace drevan
