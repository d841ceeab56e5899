#pragma once

#include "match/ai/ActionCandidate.h"
#include "match/ai/Course.h"
#include "math/Rollback.h"

namespace drevan {

class Match;
class MatchPlayerBase;

/// An order from the user to a player whom the computer controls.
enum class UserOrder { None, ShortPass, ThroughPass, Shoot, Dribble, Press, Slide };

/// An action that was started with a button, and lasts until the body has carried it out.
struct ButtonAction {
    enum class Mode { None, Defending, Attacking } mode = Mode::None;
    ButtonFunction button = e_ButtonFunction_Size; ///< e_ButtonFunction_Size if there is none
    int32_t sinceReleaseMs = 0;
    SwipeDirection swipe = SwipeDirection::None;
    int32_t crossIntent = -1; ///< 1 for a cross, 0 for another pass, -1 if undecided
    UserOrder order = UserOrder::None;

    // A kick
    int32_t chargeMs = 0;
    IntVector3 aim{};               ///< zero until the user aims
    PlayerIndex receiver = kNobody; ///< found at the first attempt, and kept for the next ones
    bool isIssued = false;          ///< the kick has been proposed to the body
};

/// The state of any controller, whether a user's or the computer's.
struct ControllerState {
    PlayerIndex person = kNobody; ///< the controlled player or official
    int32_t perceptionMs = 0;     ///< the delay with which this person sees the match
    bool rushingOut = false;      ///< only for goalkeepers: a shot is flying at the goal
    ButtonAction action{};

    // Only for the computer
    Course lastCourse{};
    PlayerAction setPieceAction = PlayerAction::None;
    IntVector3 setPieceTarget{};

    // Only for users
    int64_t controlStartMs = 0; ///< SimTime at which the user took over the player, or play resumed
    bool hasSentRunner = false; ///< the held button has already sent a team-mate on a run
};

/// Decides what a person on the pitch does. Reads the match, but changes only its own state, apart from a few requests.
class ControllerBase : public Rollback<ControllerState> {
public:
    explicit ControllerBase(Match& match) : match(match) {}
    virtual ~ControllerBase() = default;

    /// Called once a tick, before the body may call Think.
    virtual void Tick() {}
    /// Adds the actions to propose to the body, in order of preference.
    virtual void Think(ActionCandidateList& list) { (void)list; }

    virtual void Attach(MatchPlayerBase& person);
    virtual void Reset() {}
    /// Called when the ball has been played, or when the team gets a new active player.
    virtual void OnActiveChanged() {}

    virtual int32_t ReactionDelayMs() const;
    /// The direction in which the person aims or wants to run, of length 10000.
    virtual IntVector3 AimPoint() const { return {}; }
    virtual SFix WishedSpeed() const { return 0; } ///< m/s

    bool IsRushingOut() const { return state.rushingOut; }
    int32_t CrossIntent() const { return state.action.crossIntent; }

    /// The input device of the user who steers or gives orders; -1 if there is none.
    int32_t Device() const { return device; }
    void SetDevice(int32_t newDevice) { device = newDevice; }

    /// The controlled player or official, or null.
    MatchPlayerBase* Person() const;

protected:
    Match& match;

private:
    /// Needs no rollback: a user's device never changes, and the computer's controllers get theirs again in each tick.
    int32_t device = -1;
};

} // namespace drevan
