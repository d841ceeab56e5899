#pragma once

#include "driver/BatchThread.h"
#include "driver/ControlLayout.h"
#include "driver/FrameRateWatchdog.h"
#include "driver/InputDevice.h"
#include "driver/Lockstep.h"
#include "driver/PooledByteBuffer.h"
#include "driver/StickMapping.h"
#include "engine/Component.h"
#include "engine/Timers.h"
#include "match/Match.h"

#include <memory>
#include <optional>

namespace drevan {

/// How a match is started.
struct LaunchOptions {
    int32_t mySide = 0;
    int32_t difficulty = 50;   ///< percent
    bool otherSideAuto = true; ///< the computer may take over from an idle rival
    uint32_t seed = 1;
    bool isWatched = false; ///< the computer plays for this user, too
};

/// Drives a match: for each frame it lets some ticks run on a thread of their own. Between two such batches it hands
/// over: the user's hands and the network bring in what is new, and what the match has to say goes out.
class Launch : public engine::Component {
public:
    /// Frames of a match in a second: each hands over once and runs three ticks.
    static constexpr int32_t kFrameRate = 30;

    /// The one that lives; null without one.
    static Launch* Instance() { return instance; }

    // What others do at each hand-over, on the main thread and while the match stands still. One that fails is logged.
    /// Copies what is drawn beside the ticks, and may change the match.
    std::vector<std::function<void(Match&)>> onHandOver;
    /// Hears all that the match says, once no rollback can take it back.
    std::vector<std::function<void(const OutboxEntry&)>> onNews;

    /// Makes the match that the settings describe, in place of the one before. Not to be called at a hand-over.
    void InitGame(Match::Parts parts, const LaunchOptions& options);
    void GameStart();
    /// Null before InitGame. To be touched at a hand-over only.
    Match* GetMatch() const { return match.get(); }
    bool IsOver() const { return isOver; }
    /// The match goes on in step with a rival: nobody can stop it.
    bool HasRival() const { return lockstep && lockstep->IsOn(); }
    const LaunchOptions& Options() const { return options; }

    // What its user does beside playing
    /// While a menu holds the match, nothing ticks; not with a rival. Going on also ends the pause between the halves.
    void Pause(bool on);
    bool IsPaused() const { return isSetting || isHalfTime; }
    /// From now on he plays himself, or the computer does it for him.
    void ModeSwitched(bool isManual) { pendingSwitch = isManual; }
    /// A goal has been shown again. In step with a rival the match goes on when both have seen it.
    void CloseReplay();
    bool IsShowingReplay() const { return isShowingReplay; }
    /// Asks the server to end the match.
    void ForceMatchEnd();
    /// Ticks in a frame, as long as no rival plays. With 0 the match stands still and still reads its user's hands: a
    /// tutorial waits for what they do.
    int32_t ProcessNum = Lockstep::kStepTicks;
    /// Does that at the next hand-over.
    void Do(std::function<void(Match&)> action) { actions.push_back(std::move(action)); }
    /// The clocks of the match in ms, as they were at the last hand-over.
    struct MatchClocks {
        uint64_t simTime = 0, shownClock = 0;
    };
    MatchClocks Clocks() const { return clocks; }

    // His hands
    const ControlLayout& Layout() const { return layout; }
    StickMapping stick;
    PitchView view; ///< from where he sees the pitch
    bool UseJoystick() const { return hands == &gamepad; }
    /// Whether a button was pressed in this frame that kicks the ball; it also ends what is shown between play.
    bool IsKickPressed() const;

    // Messages of the relay
    void OnPlayerInput(ByteBuffer message);
    void Continue();
    /// The rival or the relay has gone: the match goes on against the computer.
    void EndLockstep();
    /// How long the rival's bad line keeps this user waiting, as the server says. He is told from level 2 on.
    void SetDelayMode(int32_t level, int32_t wait);
    /// Whether the computer may take over when that side's user idles. All clients are told the same.
    void SetRemoteAutoMode(int32_t side, bool mayIdle);

    /// The way to the relay; set in a test, else that of the NetworkManager.
    struct Line {
        std::function<void(PooledByteBuffer)> send;
        std::function<void()> receive;           ///< has the messages above called
        std::function<void(ByteBuffer)> sendTcp; ///< to the game server
    } line;
    /// Whether the ticks have a thread of their own; to be set before InitGame.
    bool threaded = true;
    /// Somebody shows goals again, and calls CloseReplay.
    bool showsReplays = false;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    /// The computer plays both sides, and no rival is there.
    bool IsAlone() const { return options.isWatched && !match->constants.isOnline; }
    void WatchFrameRate();
    int32_t FramesDue();
    void HandOver();
    void ReadHands();
    InputFrame NextStep();
    void SendLocalInput(const InputFrame& frame);
    void WatchLine();
    void ShowWaitRival(bool isWaiting);
    void NotifyFirstEnter();
    void TellNews();
    void Tell(const OutboxEntry& entry);
    void EndMatch(MatchEndType type);
    /// Begins a match of a story anew that its user has lost.
    void RetryAfterDefeat();
    void Leave();

    static inline Launch* instance = nullptr;

    std::unique_ptr<Match> match;
    std::optional<Lockstep> lockstep;
    MatchClocks clocks;
    LaunchOptions options;
    bool hasStarted = false, isOver = false;
    bool isSetting = false;  ///< a menu holds the match
    bool isHalfTime = false; ///< the match itself wants a pause
    std::vector<std::function<void(Match&)>> actions;
    std::vector<OutboxEntry> news;
    bool isShowingReplay = false;
    engine::Timer retry; ///< of a story

    double framesOwed = 0; ///< part of a frame that has not been played yet
    FrameRateWatchdog frameRate;
    bool isSlowMotion = false; ///< at the last hand-over
    bool hasTipped = false;    ///< told the user what to change
    KeyboardInputDevice keyboard;
    GamepadInputDevice gamepad;
    InputDevice* hands = &keyboard;
    ControlLayout layout;
    uint64_t lastStep = 0; ///< match time of the last input step offline
    uint64_t keeperHoldsSince = 0;
    std::optional<bool> pendingSwitch;

    double lastHeard = 0; ///< when inputs came last
    bool hasCome = false; ///< the rival, at the beginning
    bool isWaiting = false;
    bool hasSeenReplay = false;          ///< and waits for the rival, who may still watch it
    std::unique_ptr<BatchThread> thread; ///< uses all above
};

} // namespace drevan
