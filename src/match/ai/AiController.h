#pragma once

#include "match/ai/PlayerController.h"

#include <optional>

namespace drevan {

/// The computer's control of one player. Decides what he does each time his body needs a new action.
class AiController : public PlayerController {
public:
    explicit AiController(Match& match) : PlayerController(match) {}

    void Tick() override;
    void Think(ActionCandidateList& list) override;
    IntVector3 AimPoint() const override { return state.lastCourse.direction; }
    SFix WishedSpeed() const override;

    // For RoleBehaviour and GoalkeeperBehaviour
    enum class Run { None, Forward, Cross };
    /// Returns the best place for the player near the target: with room around him, onside, and further along if he
    /// makes a run.
    IntVector3 PositionTarget(IntVector3 target, Run run) const;
    /// Reduces the desired speed to save stamina when the player is tired or far away from the play.
    int64_t RunSpeed(int64_t desired) const;
    /// Whether the player should run at all. Target positions shift with the ball all the time, so he ignores any that
    /// are nearer than `minDistance`, unless he is already running towards them.
    bool IsWorthARun(IntVector3 toTarget, int64_t minDistance) const;
    /// Moves the target towards the opponent whom the player marks.
    void PullTowardMark(IntVector3& target, SFix weight) const;
    bool IsBallOutsideOwnBox() const;
    /// How attacking the player's current role is: 0 for a central defender, 1 for a forward.
    SFix AttackFactor() const;

private:
    bool IsOnBall() const;
    bool ShouldRunToBall() const;
    /// Whether the player is quick enough for another action. Always true in a user's team; random in the computer's,
    /// where tired players fail more often.
    bool ReactsInTime() const;

    // Dead balls
    struct SetPieceKick {
        PlayerAction action;
        IntVector3 target; ///< the team-mate nearest to this point gets the ball
        bool isFromHands = false;
    };
    void AddDeadBallCandidates(ActionCandidateList& list);
    void Celebrate(ActionCandidateList& list) const;
    void WalkBack(ActionCandidateList& list) const;
    void TakeSetPiece(ActionCandidateList& list);
    ActionCandidate PenaltyCandidate() const;
    std::optional<ActionCandidate> SetPieceCandidate(SetPieceType kind);
    SetPieceKick ChooseKick(SetPieceType kind) const;
    bool IsPassSafe(const MatchPlayer& receiver) const;

    // On the ball
    class OnBall;
    /// Adds a pass or a shot if it's better than keeping the ball. Returns the course on which the player would
    /// dribble.
    Course ScoreOnBall(ActionCandidateList& list, bool isHigh);
    void PlayPass(ActionCandidateList& list, const MatchPlayer& receiver, PlayerAction kind) const;

    // Protecting the goal
    Course KeeperDecision(ActionCandidateList& list, std::optional<Course>& run);
    void AddDeflectCandidate(ActionCandidateList& list, bool holds) const;
    TouchQuality SaveQuality() const;
    /// How near the player is to his own goal: 1 within 2 m, falling to 0 at `range`.
    SFix OwnGoalCloseness(int64_t range) const;
    void AddClearance(ActionCandidateList& list) const;
    void HeadOrClear(ActionCandidateList& list) const;

    // Defending
    /// Adds the run that the body falls back on if it can't play any of the actions before it.
    void AddMovementTail(ActionCandidateList& list, Course desired, bool runsToBall) const;
    void AddSlidingCandidate(ActionCandidateList& list, bool isForced) const;
    bool CanReachCarrier(const MatchPlayer& carrier) const;
    SFix PressDistance() const;
    bool ShouldHardPress() const;
    void MarkCarrier(const MatchPlayer& carrier, Course& desired) const;
    IntVector3 MarkingPosition(const MatchPlayer& opponent) const;

    // Orders from a user whose team the computer plays
    void ReadOrders();
    void Order(UserOrder order);
    void ReadTeamFocus();
    void ReadCoach();
    bool IsOrderOver() const;
    uint64_t CoachOrderAge() const; ///< ms
    /// True for a moment after the coach has asked for attacks on the left, on the right or through the centre.
    bool HasFreshCoachOrder() const;
};

} // namespace drevan
