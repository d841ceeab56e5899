#pragma once

#include "match/ai/PlayerController.h"

namespace drevan {

/// The computer's mind for one footballer.
class AiController : public PlayerController {
public:
    explicit AiController(Match& match) : PlayerController(match) {}

    void Tick() override;
    void Think(ActionCandidateList& list) override;
    void Reset() override;
    void OnActiveChanged() override;
    IntVector3 AimPoint() const override { return state.lastDirection; }
    SFix WishedSpeed() const override;

    void ClearTeamFocus();
};

} // namespace drevan
