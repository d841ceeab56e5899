#pragma once

#include "match/ai/ActionCandidate.h"
#include "match/ai/Course.h"
#include "math/Rollback.h"

namespace drevan {

class Match;
class MatchPlayerBase;

/// What a user asks of a player whom the computer plays.
enum class UserOrder { None, ShortPass, ThroughPass, Shoot, Dribble, Press, Slide };

/// What a user's button has started, until the body has done it.
struct ButtonAction {
    enum class Mode { None, Defending, Attacking } mode = Mode::None;
    ButtonFunction button = e_ButtonFunction_Size;
    int32_t sinceReleaseMs = 0;
    SwipeDirection swipe = SwipeDirection::None;
    int32_t crossIntent = -1; ///< 1 when he wants a cross, 0 when not, -1 when he said nothing
    UserOrder order = UserOrder::None;

    // A kick
    int32_t chargeMs = 0;
    IntVector3 aim{};               ///< zero until he aims
    PlayerIndex receiver = kNobody; ///< whom the first try has found
    bool isIssued = false;
};

/// All that minds keep from tick to tick, whoever's they are.
struct ControllerState {
    PlayerIndex person = kNobody; ///< whom it controls
    int32_t perceptionMs = 0;     ///< how late he sees the match
    bool rushingOut = false;
    ButtonAction action{};

    // The computer's
    Course lastCourse{};
    PlayerAction setPieceAction = PlayerAction::None;
    IntVector3 setPieceTarget{};

    // A user's
    int64_t controlStartMs = 0; ///< when he took the player over, or play went on
    bool hasSentRunner = false; ///< since he pressed the button
};

/// Decides what a person does. It sees all of the match and changes nothing but itself, save for a few requests.
class ControllerBase : public Rollback<ControllerState> {
public:
    explicit ControllerBase(Match& match) : match(match) {}
    virtual ~ControllerBase() = default;

    /// Once a tick, before the body asks.
    virtual void Tick() {}
    /// Adds what it wants of the body, the dearest first.
    virtual void Think(ActionCandidateList& list) { (void)list; }

    virtual void Attach(MatchPlayerBase& person);
    virtual void Reset() {}
    /// The ball has been played, or the side has another active player.
    virtual void OnActiveChanged() {}

    virtual int32_t ReactionDelayMs() const;
    virtual IntVector3 AimPoint() const { return {}; }
    virtual SFix WishedSpeed() const { return 0; } ///< m/s

    bool IsRushingOut() const { return state.rushingOut; }
    int32_t CrossIntent() const { return state.action.crossIntent; }

    /// The device by which a user steers; -1 for none.
    int32_t Device() const { return device; }
    void SetDevice(int32_t newDevice) { device = newDevice; }

    /// Whom it controls; null for nobody.
    MatchPlayerBase* Person() const;

protected:
    Match& match;

private:
    int32_t device = -1; ///< the computer's minds get it anew in each tick, so no rollback has to bring it back
};

} // namespace drevan
