#pragma once

#include "match/bodies/BallTouchSolver.h"
#include "match/Outbox.h"

namespace drevan {

class Ball;
class HumanoidAnimation;
class MatchTeam;
class SHumanoid;

inline constexpr int64_t kMetre = 10000;

/// What a body makes of the ball in the tick in which it meets it.
class ContactTouch {
public:
    ContactTouch(SHumanoid& body, AnimationPlan& plan);

    /// The touch for which the clip was chosen. Only now it shows whether the ball is near enough.
    void Resolve();
    /// Takes along a ball into which the body has run.
    void Control();

    /// From 0 for a ball just where the clip has it to 1 for one as far off as may be.
    static SFix Error(int64_t distance, int64_t tolerance);
    /// Turns what a kick is faster than the speed, in m/s, into some height.
    static IntVector3 CapKickPower(IntVector3 velocity, SFix maxSpeed);

private:
    using Spin = BallTouchSolver::Spin;

    void Receive();
    void Dribble();
    void Pass();
    void Shoot();
    void PokeAway();
    void Save();
    void Slide();

    IntVector3 PassVelocity(const ActionTarget& kick, IntVector3 target) const;
    IntVector3 ApplyKickError(IntVector3 velocity) const;
    IntVector3 ParryVelocity(TouchQuality quality) const;
    bool HasLargeSpeedChange() const;

    BallTouchSolver::Touch SolverTouch() const;
    /// How the ball goes on by itself when it is hardly met.
    IntVector3 ReboundVelocity() const;
    IntVector3 Boosted(IntVector3 velocity) const;
    void Send(IntVector3 velocity, Spin spin, SFix spinWeight);

    // Afterwards
    void TakeOver();
    void RunWithBall();
    void TakeAlong();
    void LeaveHead();
    void AnnounceKick(MatchSound sound, IntVector3 velocity, SFix exponent);
    void RegisterKick();
    void RegisterTouch(TouchIntent intent);

    SHumanoid& body;
    AnimationPlan& plan;
    MatchPlayer& player;
    MatchTeam& team;
    Match& match;
    Ball& ball;
    const HumanoidAnimation& clip;
    const MotionState& motion;
    const IntVector3 ballPosition, ballVelocity;
    SFix error;
};

} // namespace drevan
