#pragma once

#include "match/ai/PlayerController.h"

namespace drevan {

/// A user's control of one player: the stick steers him, and held buttons charge his kicks.
class UserController : public PlayerController {
public:
    UserController(Match& match, int32_t device) : PlayerController(match) { SetDevice(device); }

    void Tick() override;
    void Think(ActionCandidateList& list) override;
    void Attach(MatchPlayerBase& person) override;
    IntVector3 AimPoint() const override;
    SFix WishedSpeed() const override;

    int32_t PassButtonReleasedMs() const { return state.action.sinceReleaseMs; }
    /// The charge of the current kick for display, 0 to 1, or -1 if there is none. At a set piece it stays until the
    /// kick.
    SFix ShownCharge() const;

private:
    struct Kick;

    SFix ControlFreshness() const override;
    IntVector3 StickDirection() const;
    bool IsStickIdle() const;
    Course ReadStick() const;
    SFix ChargeFraction() const;
    SFix KickCharge() const;
    bool IsCorner() const;

    void ReadButtons();

    void Defend(ActionCandidateList& list, const Course& desired);
    void Attack(ActionCandidateList& list, const Course& desired);
    const Kick* ChooseKick(SpecialMove move) const;
    void AddKick(ActionCandidateList& list, const Kick& kick, SpecialMove move);
    void AddShot(ActionCandidateList& list, const Course& desired, SpecialMove move) const;
    void AddSlidingCandidate(ActionCandidateList& list, const Course& desired, SpecialMove move) const;
    void AddBallCandidates(ActionCandidateList& list, Course desired) const;
    void AddUserMovement(ActionCandidateList& list, const Course& desired) const;
    bool Crowds(const MatchPlayer& holder, const Course& desired) const;
    bool IsChasingLooseBall() const;
};

} // namespace drevan
