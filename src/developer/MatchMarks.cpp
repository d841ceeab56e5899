/*
 * Passes the current state of a match to the debug marks and the area outline at each handover.
 * Without an owner of the ball, only the ball is marked.
 */
#include "developer/MatchMarks.h"

#include "match/Match.h"

namespace drevan {

void MatchMarks::OnHandOver(Match& match)
{
    DebugTools* marks = DebugTools::Instance();
    DrawArea* areas = DrawArea::Instance();
    if (!marks || !areas) return;
    constexpr float kDotSize = 0.5f;         // in metres
    constexpr int64_t kCircleRadius = 10000; // in 0.1 mm
    marks->SetYellowPosition(match.ball.CurrentPos(), kDotSize);
    const MatchPlayer* owner = match.BallOwner();
    if (!owner) return;
    const IntVector3 place = owner->Position();
    marks->DrawBlueCircle(place, kCircleRadius);
    marks->DrawWhiteLine(place, {owner->GetTeam().AttackSide() * GameDefines::pitchHalfWL, 0, 0});

    const int64_t goalLine = GameDefines::pitchHalfWL;
    // Given as if the attack went towards +x, since DrawArea does the turning. Half the box is
    // enough, because DrawArea adds its mirror image.
    areas->AddLine(std::array{goalLine - GameDefines::boxWidthL, int64_t{0}, goalLine, GameDefines::boxHalfHL}, owner);
}

} // namespace drevan
