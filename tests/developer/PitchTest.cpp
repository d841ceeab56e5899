#include "developer/Pitch.h"
#include "data/GameDefines.h"
#include "developer/Painter.h"
#include "Folders.h"

#include <gtest/gtest.h>

using namespace drevan;

/// The pitch is seen from high above, with x to the right.
TEST(Pitch, HasItsLinesWhereTheyBelong)
{
    constexpr int kWidth = 1100, kHeight = 700; // 10 pixels per metre
    Painter painter(DREVAN_SOURCE_DIR "/content");
    GameDefines::SetPitchSize({});
    AddPitch(painter, 105, 68);
    const engine::Picture picture = *painter.Draw({{0, 1000, 0}, {0, 0, 0}, 70}, kWidth, kHeight);

    const auto isWhite = [&](float x, float z) { // lines are hardly wider than a pixel, so check its neighbours, too
        int brightest = 0;
        for (const int right : {-1, 0, 1})
            for (const int down : {-1, 0, 1})
                brightest = std::max<int>(
                    brightest, picture.Pixel(kWidth / 2 + int(x * 10) + right, kHeight / 2 - int(z * 10) + down)[0]);
        return brightest > 150;
    };
    // In this order: halfway line, centre spot, centre circle, penalty spot, penalty area, its arc, goal line,
    // touchline, goal area, and a place without a line
    struct {
        float x, z;
        bool white;
    } const spots[] = {
        {0, 20, true},      {0, 0, true},      {9.15f, 0, true}, {41.5f, 0, true},  {-36.5f, 15, true},
        {-32.35f, 0, true}, {52.5f, 30, true}, {20, 34, true},   {47, 9.16f, true}, {20, 10, false},
    };
    for (const auto& spot : spots)
        EXPECT_EQ(isWhite(spot.x, spot.z), spot.white) << spot.x << ", " << spot.z;
}
