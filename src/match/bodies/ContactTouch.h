#pragma once

#include "match/bodies/BallTouchSolver.h"
#include "match/Outbox.h"

namespace drevan {

class Ball;
class HumanoidAnimation;
class MatchTeam;
class SHumanoid;

inline constexpr int64_t kMetre = 10000;

/// Plays the ball in the tick in which a body touches it.
class ContactTouch {
public:
    ContactTouch(SHumanoid& body, AnimationPlan& plan);

    /// Makes the touch for which the clip was chosen, unless the ball turns out to be too far away.
    void Resolve();
    /// Makes the player bring the ball under control without a clip for it, such as after it has hit him.
    void Control();

    /// Returns the error of a touch: 0 for a ball exactly where the clip expects it, 1 at the tolerance.
    static SFix Error(int64_t distance, int64_t tolerance);
    /// Limits a kick to `maxSpeed`, in m/s, and turns some of the excess into height.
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
    /// Returns the velocity of a ball that merely bounces off the player.
    IntVector3 ReboundVelocity() const;
    IntVector3 Boosted(IntVector3 velocity) const;
    void Send(IntVector3 velocity, Spin spin, SFix spinWeight);

    // After the touch
    void TakePossession();
    void RunWithBall();
    void KeepBall();
    void LetHeaderThrough();
    void SendKickSound(MatchSound sound, IntVector3 velocity, SFix exponent);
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
