#include "developer/MatchFigures.h"
#include "developer/Painter.h"
#include "Folders.h"
#include "match/PosedMatch.h"

using namespace drevan;

class MatchFiguresTest : public PosedMatch {};

/// The match is seen from high above, with x to the right.
TEST_F(MatchFiguresTest, StandWhereTheMatchHasThem)
{
    constexpr int kWidth = 1100, kHeight = 700; // 10 pixels per metre
    PlacePlayer(5, {400000, 200000, 0});
    PlacePlayer(17, {-400000, -200000, 0});
    Painter painter(DREVAN_SOURCE_DIR "/content");
    AddMatch(painter, *match);
    const engine::Picture picture = *painter.Draw({{0, 1000, 0}, {0, 0, 0}, 70}, kWidth, kHeight);
    for (const PlayerIndex player : {5, 17}) {
        const IntVector3 edge = Player(player).Position() + IntVector3{7000, 0, 0}; // edge of the player's disc
        const uint8_t* pixel = picture.Pixel(kWidth / 2 + int(edge.x / 1000), kHeight / 2 - int(edge.y / 1000));
        const engine::Colour shirt = Player(player).GetTeam().GetTeamData().ShirtColor;
        EXPECT_NEAR(pixel[0], shirt.red * 255, 3);
        EXPECT_NEAR(pixel[2], shirt.blue * 255, 3);
    }
}
