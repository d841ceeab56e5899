/*
 * Renders a small scene twice and judges single pixels by their rough colour. Look turns a pixel
 * into one of a few kinds, so the test doesn't depend on exact shades. The same painter draws both
 * pictures, which also shows that nothing from the first is left in the second.
 */
#include "developer/Painter.h"

#include "developer/Figure.h"
#include "Folders.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::Picture;

namespace {

enum class Seen { Sky, Grass, Red, White, Other };

// Mostly compares the channels with each other, so shading matters little. A pixel of 76, 128, 76
// is grass because 128 is more than 76 * 5 / 4 = 95. White comes after the coloured kinds and
// needs all channels above 120.
Seen Look(const Picture& picture, int x, int y)
{
    const uint8_t* pixel = picture.Pixel(x, y);
    const int red = pixel[0], green = pixel[1], blue = pixel[2];
    if (blue > green && green > red) return Seen::Sky;
    if (green > red * 5 / 4 && green > blue * 5 / 4) return Seen::Grass;
    if (red > 2 * green && red > 2 * blue) return Seen::Red;
    if (std::min({red, green, blue}) > 120) return Seen::White;
    return Seen::Other;
}

} // namespace

/// Everything is seen from the touchline, with x to the right. Nearer things cover those farther away.
TEST(Painter, DrawsGroundPersonAndBallWhereTheyAre)
{
    constexpr int kWidth = 200, kHeight = 100;
    Painter painter(DREVAN_SOURCE_DIR "/content");
    // The centre of the picture, pixel 100, 50, shows x = 0 at a height of 1 m. The person at x =
    // -2 is thus at column 100 - 2 * 25 = 50.
    const Painter::View view{{0, 1, -10}, {0, 1, 0}, 4}; // 25 pixels per metre

    engine::FigurePose person;
    // The heights of the joints, in the order of engine::Joint.
    const float heights[] = {0,    0.95f, 1.07f, 1.25f, 1.52f, 1.44f, 1.15f, 0.95f,
                             0.5f, 0.08f, 1.44f, 1.15f, 0.95f, 0.5f,  0.08f};
    for (size_t i = 0; i < person.size(); ++i)
        person[i].position = {-2, heights[i], 0};
    const auto draw = [&](float ballDistance) {
        painter.AddStrip({-20, 0, 0}, {20, 0, 0}, 15, {0.3f, 0.5f, 0.3f});
        AddFigure(painter.solids, person, {});
        // The colour applies to whatever is added next, so the ball needs the default, which
        // appears white.
        painter.solids.colour = {};
        painter.solids.AddBall({-2 + ballDistance, 1.25f, -1}, 0.3f);
        return *painter.Draw(view, kWidth, kHeight);
    };

    const Picture apart = draw(4);
    EXPECT_EQ(Look(apart, 50, 44), Seen::Red); // the person's chest
    EXPECT_EQ(Look(apart, 154, 42), Seen::White);
    EXPECT_EQ(Look(apart, 125, 10), Seen::Sky);
    EXPECT_EQ(Look(apart, 125, 95), Seen::Grass);

    const Picture inFront = draw(0);
    EXPECT_EQ(Look(inFront, 47, 42), Seen::White);
    // The ball was here in the first picture; sky shows that Draw starts afresh.
    EXPECT_EQ(Look(inFront, 154, 42), Seen::Sky);
}
