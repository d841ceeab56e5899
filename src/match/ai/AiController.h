#pragma once

#include "match/ai/PlayerController.h"

#include <optional>

namespace drevan {

/// The computer's mind for one footballer. It decides anew whenever his body asks, by the situation that he is in.
class AiController : public PlayerController {
public:
    explicit AiController(Match& match) : PlayerController(match) {}

    void Tick() override;
    void Think(ActionCandidateList& list) override;
    IntVector3 AimPoint() const override { return state.lastCourse.direction; }
    SFix WishedSpeed() const override;

    // What the behaviours of his role ask
    enum class Run { None, Forward, Cross };
    /// Where he is of most use near the target, on the way of his run.
    IntVector3 PositionTarget(IntVector3 target, Run run) const;
    /// The speed at which he should run for one that he wishes: he saves his stamina far away from the play.
    int64_t RunSpeed(int64_t wished) const;
    /// Places come and go with the ball: he neither sets out nor turns back for one that is nearer than that.
    bool IsWorthARun(IntVector3 way, int64_t least) const;
    /// Draws the target toward the opponent whom he marks.
    void PullTowardMark(IntVector3& target, SFix weight) const;
    bool IsBallOutsideOwnBox() const;
    /// 0 for somebody at the back of the side, 1 for one at its front.
    SFix AttackFactor() const;

private:
    bool IsOnBall() const;
    bool ShouldRunToBall() const;
    /// Whether he is awake enough for the next thing that he could do. Players of the computer's side draw for it.
    bool ReactsInTime() const;

    // Dead balls
    struct SetPieceKick {
        PlayerAction action;
        IntVector3 target;
        bool isFromHands = false;
    };
    void AddDeadBallCandidates(ActionCandidateList& list);
    void Celebrate(ActionCandidateList& list) const;
    void WalkBack(ActionCandidateList& list) const;
    void TakeSetPiece(ActionCandidateList& list);
    ActionCandidate ShootPenalty() const;
    std::optional<ActionCandidate> PlaySetPiece(SetPieceType kind);
    SetPieceKick ChooseKick(SetPieceType kind) const;
    bool IsPassSafe(const MatchPlayer& receiver) const;

    // On the ball
    class OnBall;
    Course ScoreOnBall(ActionCandidateList& list, bool isHigh);
    void PlayPass(ActionCandidateList& list, const MatchPlayer& receiver, PlayerAction kind) const;

    // Protecting the goal
    Course KeeperDecision(ActionCandidateList& list, std::optional<Course>& way);
    void AddDeflectCandidate(ActionCandidateList& list, bool holds) const;
    TouchQuality SaveQuality() const;
    SFix DangerAtHome(int64_t range) const;
    void AddClearance(ActionCandidateList& list) const;
    void HeadOrClear(ActionCandidateList& list) const;

    // Defending
    void AddMovementTail(ActionCandidateList& list, Course wish, bool runsToBall) const;
    void AddSlidingCandidate(ActionCandidateList& list, bool isForced) const;
    bool CanReachCarrier(const MatchPlayer& carrier) const;
    SFix PressDistance() const;
    bool ShouldHardPress() const;
    void MarkCarrier(const MatchPlayer& carrier, Course& wish) const;
    IntVector3 MarkingPosition(const MatchPlayer& opponent) const;

    // What a user asks of the side that the computer plays for him
    void ReadOrders();
    void Order(UserOrder order);
    void ReadTeamFocus();
    void ReadCoach();
    bool IsOrderOver() const;
    uint64_t CoachOrderAge() const;
    bool IsCoachShapeActive() const;
};

} // namespace drevan
