#pragma once

#include "match/bodies/SHumanoidBase.h"

namespace drevan {

class MatchPlayer;

/// The body of a footballer: it also meets the ball, and can hold it.
class SHumanoid : public SHumanoidBase {
public:
    SHumanoid(Match& match, MatchPlayer& player);

    void Process() override;

    // The contact of the clip that plays
    int32_t ContactFrame() const { return state.plan.contactFrame; }
    bool HasBallContact() const { return state.plan.HasBallContact(); }
    bool IsBeforeBallContact() const;
    IntVector3 ContactPosition() const { return state.plan.contactPosition; }
    uint64_t LastTouchTime() const { return state.LastTouchTime; }

    /// Stands with the ball under the arm.
    void StartBallHoldIdle();
    void ResetSituation(IntVector3 position);

private:
    MatchPlayer& player;
};

} // namespace drevan
