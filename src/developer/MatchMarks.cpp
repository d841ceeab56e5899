#include "developer/MatchMarks.h"

#include "match/Match.h"

namespace drevan {

void MatchMarks::OnHandOver(Match& match)
{
    DebugTools* marks = DebugTools::Instance();
    DrawArea* areas = DrawArea::Instance();
    if (!marks || !areas) return;
    constexpr float kBall = 0.5f;
    constexpr int64_t kRing = 10000;
    marks->SetYellowPosition(match.ball.CurrentPos(), kBall);
    const MatchPlayer* owner = match.BallOwner();
    if (!owner) return;
    const IntVector3 place = owner->Position();
    marks->DrawBlueCircle(place, kRing);
    marks->DrawWhiteLine(place, {owner->GetTeam().AttackSide() * GameDefines::pitchHalfWL, 0, 0});

    const int64_t line = GameDefines::pitchHalfWL;
    areas->AddLine(std::array{line - GameDefines::boxWidthL, int64_t{0}, line, GameDefines::boxHalfHL}, owner);
}

} // namespace drevan
