#pragma once

#include "match/ai/PerceptionFrame.h"
#include "match/bodies/SHumanoidBase.h"

#include <optional>

namespace drevan {

class MatchPlayer;
struct BallContact;

/// The body of a footballer, which can also play and hold the ball.
class SHumanoid : public SHumanoidBase {
public:
    SHumanoid(Match& match, MatchPlayer& player);

    void Process() override;
    SFix PlaySpeed() const override;
    AnimationPlayState PlayState() const override;

    MatchPlayer& Player() const { return player; }

    // The current clip's contact with the ball
    int32_t ContactFrame() const { return state.plan.contactFrame; }
    bool HasBallContact() const { return state.plan.HasBallContact(); }
    bool IsBeforeBallContact() const;
    IntVector3 ContactPosition() const { return state.plan.contactPosition; }
    uint64_t LastTouchTime() const { return state.lastTouchTime; }

    /// Makes the player stand still with the ball under his arm.
    void StartBallHoldIdle();

private:
    // The steps of a tick
    void Perceive();
    void AdvancePlan();
    bool PeriodicReselectDue() const;
    void SelectCommand();
    void ControlledCollision();
    void ResolveContactTouch();
    void HoldBallInHands();
    void ApplyRootCorrections();
    void KeepHeldBallInBox();

    // Choice of the next clip. `yaw` is the heading at which it starts; `kickSeen` is true if this command or a
    // preferred one is a kick.
    bool TryCommand(ActionCandidate& command, bool kickSeen);
    bool SelectAnim(ActionCandidate& command, SFix yaw, bool kickSeen);
    bool CanStartCommand(const ActionCandidate& command) const;
    bool IsBallWorthPlaying(PlayerAction action) const;
    bool ShouldTurnOnTheSpot(const ActionCandidate& command) const;
    bool IsWorthInterrupting(const ActionCandidate& command) const;
    AnimationQuery BuildAnimationQuery(const ActionCandidate& command, SFix yaw) const;
    void KeepBestDirections(const ActionCandidate& command, SFix yaw);
    int32_t IdleLevelFor(const ActionCandidate& command) const;
    std::optional<BallContact> ChooseClip(const ActionCandidate& command, SFix yaw, bool kickSeen,
                                          RootPath& path) const;
    bool AllowsBallControlStart(const HumanoidAnimation& clip, const ActionCandidate& command, SFix yaw) const;
    bool RepeatsCurrentAnim(const BallContact& contact, const RootPath& path, PlayerAction action) const;
    void StartAnimationPlan(const ActionCandidate& command, SFix yaw, const RootPath& path, const BallContact& contact);
    IntVector3 ComputeDribbleCorrection() const;
    void OnCommandStarted(const ActionCandidate& command);
    void PayForAction(PlayerAction action);

    PerceptionFrame Perception() const;
    bool IsContactNow() const;
    bool HoldsBall() const;
    bool IsSlowMovement() const;
    /// Returns the centre of a ball that is held with the given bone.
    IntVector3 HeldBallPosition(std::string_view bone) const;

    MatchPlayer& player;
};

} // namespace drevan
