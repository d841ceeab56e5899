#pragma once

#include "match/ai/PlayerController.h"

namespace drevan {

/// A user's hands on one footballer.
class UserController : public PlayerController {
public:
    UserController(Match& match, int32_t device);

    void Tick() override;
    void Think(ActionCandidateList& list) override;
    void Attach(MatchPlayerBase& person) override;
    void Reset() override;
    void OnActiveChanged() override;
    IntVector3 AimPoint() const override;
    SFix WishedSpeed() const override;

    int32_t PassButtonReleasedMs() const { return state.sinceReleaseMs; }
    /// How far the kick is charged, 0 to 1; below 0 when none is.
    SFix ShownCharge() const;
    /// Writes the state of now over the i-th snapshot; false when that belongs to another player.
    bool RewriteSnap(int32_t i);
};

} // namespace drevan
