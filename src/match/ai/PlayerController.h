#pragma once

#include "match/ai/ControllerBase.h"
#include "match/ai/PerceptionFrame.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;
struct InputState;

/// The common part of the users' and the computer's controllers: judges who gets to the ball, proposes actions for a
/// player's desired course, and reads buttons.
class PlayerController : public ControllerBase {
public:
    using ControllerBase::ControllerBase;

    void Reset() override;
    void OnActiveChanged() override;

    MatchPlayer& Player() const;
    MatchTeam& Team() const;
    MatchTeam& Opponent() const;
    IntVector3 OwnGoal() const;

    /// The match as the player sees it in this tick.
    PerceptionFrame Perception() const;
    /// Where the player expects the ball to be in `ms`.
    IntVector3 BallSeen(int32_t ms) const;

    /// Compares the player's time to the ball with the fastest opponent's: 1 if they are equal, more if the player is
    /// faster.
    SFix ReachAdvantage() const;
    /// The momentum of the player's team, from 0.5 to 1.5, or less near a ball that the opponents will clearly reach
    /// first.
    SFix Momentum() const;

protected:
    /// A player only prepares to play the ball if he can reach it within this time.
    static constexpr uint32_t kPlayableMs = 999;

    /// Updates the delay with which the player sees the match. Call this before each decision.
    void UpdatePerceptionDelay();

    bool ControlsBall() const;
    bool OwnSidePossesses() const;
    bool IsActivePlayer() const;
    bool IsSetPieceTaker() const;
    bool IsThrowingIn() const; ///< shots aren't possible then
    bool IsBallFarAway() const;
    /// The opponent who is going for the ball; null if no opponent is on the pitch.
    MatchPlayer* OpponentChaser() const;
    /// How free the player's way to the ball is: 0 if the opponents' active player stands in between, up to 1 if he
    /// doesn't.
    SFix InterfereUrgency() const;
    IntVector3 AttackVector() const;

    // Proposed actions. Those that involve the ball are only added if they make sense at the moment.
    /// Adds a run on which the player turns to the point `look`.
    void AddRunCandidate(ActionCandidateList& list, const Course& course, IntVector3 look) const;
    void AddRunCandidate(ActionCandidateList& list, const Course& course) const; ///< turns to the ball
    /// Adds a run that leads to the ball if the situation calls for it, always with `pursuesBall`, and never with
    /// `ignoresBall`.
    void AddMovementCandidate(ActionCandidateList& list, const Course& desired, bool pursuesBall,
                              bool ignoresBall) const;
    void AddDribbleCandidate(ActionCandidateList& list, const Course& desired, bool facesGoal, bool turnsInSteps) const;
    void AddTrapCandidate(ActionCandidateList& list, const Course& desired, bool facesGoal, bool knocksOn) const;
    void AddInterfereCandidate(ActionCandidateList& list, const Course& desired, bool isForced) const;
    /// Adds two kicks that get the ball far away from the player's own goal.
    void AddClearanceCandidates(ActionCandidateList& list, SFix highPower) const;
    /// Returns the index of the player's SkillEventRecord that affects the action, or -1 if there is none.
    int32_t SkillEventFor(PlayerAction action) const;

    // Buttons
    const InputState& Input() const;
    bool Pressed(ButtonFunction button) const;
    bool IsNewlyPressed(ButtonFunction button) const;
    bool IsAnyPressed(auto... buttons) const { return (Pressed(buttons) || ...); }
    /// True if the buttons have their attacking functions at the moment.
    bool IsAttackLayout() const;
    bool StartSkillAction();
    void StartAction(ButtonAction::Mode mode, ButtonFunction button);
    /// Starts a kick if it's allowed and its button has just been pressed. Returns whether it did.
    bool StartKick(ButtonFunction button, bool isAllowed);
    /// True if the body has carried out the action that a button started, or if the action has become pointless.
    bool IsActionOver() const;
    /// Reads the swipe that can change the kind of a kick while its button is held.
    void WatchHeldKick();

    /// Falls from 1 to 0 in the first moments after a user has taken over the player. 0 for the computer's players.
    virtual SFix ControlFreshness() const { return 0; }

private:
    struct Guidance;
    Guidance Guide(const Course& desired, bool pursuesBall) const;
    void GoRoundCarrier(Course& course) const;
    IntVector3 TurnToBall(const Course& desired) const;
    Guidance ShadowOpponent(const Course& desired) const;
    SFix PullOfBall(const Course& desired, IntVector3 direction) const;
    SFix ForwardShare(const Course& desired) const;
    bool GoesForBall() const;
};

} // namespace drevan
