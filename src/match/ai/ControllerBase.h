#pragma once

#include "match/ai/ActionCandidate.h"
#include "math/Rollback.h"

namespace drevan {

class Match;
class MatchPlayerBase;

/// All that minds keep from tick to tick, whoever's they are.
struct ControllerState {
    PlayerIndex person = kNobody; ///< whom it controls
    int32_t crossIntent = -1;     ///< 1 when the user wants a cross, 0 when not, -1 when he said nothing
    SFix keeperDamage;            ///< what the shot that is being saved costs
    bool rushingOut = false;

    // What it knows about the ball, and where it wants to go
    IntVector3 moveDirection{0, -10000, 0};
    SFix moveSpeed;
    PlayerIndex opponentChaser = kNobody;
    SFix ownReachTime;
    uint64_t controlStartMs = 4294966296;
    uint32_t controlFadeMs = 0;
    bool hasBallInReach = false, hasSoleBallReach = false;
    bool teamHasBallInReach = false, teamHasSoleBallReach = false;
    bool opponentHasBallInReach = false, opponentHasSoleBallReach = false;
    bool controlsBall = false, ownSidePossesses = false;
    SFix reachAdvantage = SFix::kDotNine, teamReachRatio = 1, momentum = 1;
    int32_t ownReachMs = 100, opponentReachMs = 100;
    bool isActivePlayer = false;

    // The computer's
    IntVector3 lastDirection;
    int64_t lastSpeed = 0;
    PlayerAction setPieceAction = PlayerAction::None;
    IntVector3 setPieceTarget;
    int32_t orderState = 0; ///< 1 a defensive, 2 an attacking order of the user
    int32_t orderAgeMs = 0;
    ButtonFunction orderButton = e_ButtonFunction_Up;
    bool orderHoldStopped = false;
    SwipeDirection orderSwipe = SwipeDirection::None;
    bool shortPassOrder = false, throughPassOrder = false, shootOrder = false, dribbleOrder = false, pressOrder = false,
         slideOrder = false;

    // A user's
    int32_t mode = 0; ///< 1 defending, 2 attacking
    ButtonFunction button = e_ButtonFunction_ShortPass;
    int32_t sinceReleaseMs = 0, chargeMs = 0;
    IntVector3 stickDirection{0, -10000, 0}, kickAim;
    PlayerIndex receiver = kNobody;
    bool kickIssued = false, stickIdle = false;
    SwipeDirection swipe = SwipeDirection::None;

    bool highPassAllowed = true, shortPassAllowed = true, longPassAllowed = true, shotAllowed = true;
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
    virtual void Reset() { state.rushingOut = false; }
    /// The ball has been played, or the side has another active player.
    virtual void OnActiveChanged() {}

    virtual int32_t ReactionDelayMs() const;
    virtual IntVector3 AimPoint() const { return {}; }
    virtual SFix WishedSpeed() const { return 0; } ///< m/s

    virtual void RequestRushOut() { state.rushingOut = true; }
    void SetRushingOut(bool on) { state.rushingOut = on; }
    bool IsRushingOut() const { return state.rushingOut; }
    int32_t CrossIntent() const { return state.crossIntent; }

    /// The device by which a user steers; -1 for none.
    int32_t Device() const { return device; }
    void SetDevice(int32_t newDevice) { device = newDevice; }

    /// Whom it controls; null for nobody.
    MatchPlayerBase* Person() const;

protected:
    Match& match;

private:
    int32_t device = -1;
};

} // namespace drevan
