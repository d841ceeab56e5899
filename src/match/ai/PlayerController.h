#pragma once

#include "match/ai/ControllerBase.h"
#include "match/ai/PerceptionFrame.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;
struct InputState;

/// What the computer's and the users' minds have in common: how they judge the fight for the ball, the wishes that
/// follow from the way that a player wants to go, and the buttons.
class PlayerController : public ControllerBase {
public:
    using ControllerBase::ControllerBase;

    void Reset() override;
    void OnActiveChanged() override;

    MatchPlayer& Player() const;
    MatchTeam& Team() const;
    MatchTeam& Opponent() const;
    IntVector3 OwnGoal() const;

    /// The match as he sees it in this tick.
    PerceptionFrame Perception() const;
    /// Where he believes the ball to be in that time.
    IntVector3 BallSeen(int32_t ms) const;

    /// How much sooner than any opponent he gets to the ball; 1 when both come at once.
    SFix ReachAdvantage() const;
    /// That of his side, from 0.5 to 1.5; near the ball it matters more who gets there.
    SFix Momentum() const;

protected:
    /// To be called before he decides: finds out how late he sees the match.
    void LookAround();

    bool ControlsBall() const;
    bool OwnSidePossesses() const;
    bool IsActivePlayer() const;
    bool IsSetPieceTaker() const;
    bool IsThrowingIn() const; ///< nobody does that with a shot
    bool IsBallFarAway() const;
    /// The opponent who goes for the ball; null when nobody of them is on the pitch.
    MatchPlayer* OpponentChaser() const;
    /// 1 when he is between the ball and the opponent who leads the others, 0 when that one is in between.
    SFix InterfereUrgency() const;
    IntVector3 AttackVector() const;

    // Wishes. Those for the ball are added only where they make sense.
    /// Goes there, and turns to the point.
    void AddRunCandidate(ActionCandidateList& list, const Course& course, IntVector3 look) const;
    void AddRunCandidate(ActionCandidateList& list, const Course& course) const; ///< and looks at the ball
    /// A run that meets the ball where the situation asks for it; always when he pursues it.
    void AddMovementCandidate(ActionCandidateList& list, const Course& wish, bool pursuesBall, bool ignoresBall) const;
    void AddDribbleCandidate(ActionCandidateList& list, const Course& wish, bool facesGoal, bool turnsInSteps) const;
    void AddTrapCandidate(ActionCandidateList& list, const Course& wish, bool facesGoal, bool knocksOn) const;
    void AddInterfereCandidate(ActionCandidateList& list, const Course& wish, bool isForced) const;
    /// Two ways to get the ball far from the own goal.
    void AddClearanceCandidates(ActionCandidateList& list, SFix highPower) const;
    /// What an ability adds to the action: the number of the player's record, -1 for nothing.
    int32_t SkillEventFor(PlayerAction action) const;

    // Buttons
    const InputState& Input() const;
    bool Pressed(ButtonFunction button) const;
    bool IsNewlyPressed(ButtonFunction button) const;
    bool IsAnyPressed(auto... buttons) const { return (Pressed(buttons) || ...); }
    /// Whether the buttons mean what they do in attack.
    bool IsAttackLayout() const;
    bool StartSkillAction();
    void StartAction(ButtonAction::Mode mode, ButtonFunction button);
    /// Whether that button has been pressed for a kick that he may make now.
    bool StartKick(ButtonFunction button, bool isAllowed);
    /// Whether the body has done what the buttons have started, or it makes no sense any more.
    bool IsActionOver() const;
    /// Looks for the swipe that may go with a kick while its button is held.
    void WatchHeldKick();

    /// How fresh a user's hands are on the player: from 1, when he took him over, to 0.
    virtual SFix ControlFreshness() const { return 0; }

private:
    struct Guidance;
    Guidance Guide(const Course& wish, bool pursuesBall) const;
    void GoRoundCarrier(Course& course) const;
    IntVector3 TurnToBall(const Course& wish) const;
    Guidance ShadowOpponent(const Course& wish) const;
    SFix PullOfBall(const Course& wish, IntVector3 direction) const;
    SFix ForwardShare(const Course& wish) const;
    bool GoesForBall() const;
};

} // namespace drevan
