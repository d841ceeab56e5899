/*
 * Repeats a pass and a shot between two players for three agilities and eight headings, and
 * measures how far the ball is from the body part that should meet it.
 */
#include "match/Drill.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class DrillTest : public testing::Test, public Drill {
protected:
    using Drill::Run;
};

TEST_F(DrillTest, PlayersMeetTheBallWithTheirFeet)
{
    double sum = 0;
    int count = 0;
    for (const int agility : {80, 85, 90}) {
        for (int heading = 0; heading < 8; ++heading) {
            SCOPED_TRACE(fmt::format("agility {}, heading {}", agility, heading * 45));
            // Angles are in ten-thousandths of a radian, so 7854 is 45 degrees.
            Play(heading * 7854, SFix::FromRatio(agility, 100));
            for (int tick = 0; tick < 1000 && Touches(kSecond, Shot) == 0; ++tick)
                Step();
            // Exactly one contact each: a second attempt by the passer fails as well.
            EXPECT_EQ(Touches(kFirst, ShortPass), 1);
            EXPECT_EQ(Touches(kSecond, Shot), 1);
            for (const Contact& contact : contacts) {
                EXPECT_LT(contact.distance, 0.7) << contact.clip;
                sum += contact.distance;
                ++count;
            }
        }
    }
    EXPECT_LT(sum / count, 0.4);
}

} // namespace
