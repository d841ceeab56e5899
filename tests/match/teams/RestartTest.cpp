/*
 * Places the ball for a restart, has the AI of both teams position their players for it, and
 * checks where everybody ends up. Restart does this for team 0 and then team 1, and Taker tells
 * which player a team has chosen to go to the ball. The first tests compare fixed examples and
 * count the random draws. The last one sweeps the ball over the pitch and tests general rules
 * instead of exact places.
 */
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class RestartTest : public PosedMatch {
protected:
    // `side` is the team that takes the restart. Both teams are told the same kind and side, so
    // the other one places itself to defend and has no taker.
    void Restart(SetPieceType kind, int32_t side, IntVector3 ball)
    {
        PlaceBall(ball);
        for (int32_t team : {0, 1})
            match->TeamAt(team).GetTeamAi().PlaceForSetPiece(kind, side);
    }
    const MatchPlayer* Taker(int32_t side) const { return match->TeamAt(side).GetTeamAi().SetPieceTaker(); }
};

TEST_F(RestartTest, PutsTheTakerAtTheBall)
{
    // The taker's place depends on the kind. At a corner he waits 19402 behind the goal line and
    // 12346 outside the touchline, about 23000 from the ball. At a penalty he stands 40000 back
    // and 20000 to one side.
    struct {
        SetPieceType kind;
        IntVector3 ball, taker;
    } const cases[] = {
        {SetPieceType::Corner, {550000, 350000, 0}, {569402, 362346, 0}},
        {SetPieceType::FreeKick, {350000, 0, 0}, {323681, 14397, 0}},
        {SetPieceType::KickOff, {0, 0, 0}, {0, 3000, 0}},
        {SetPieceType::Penalty, {440000, 0, 0}, {400000, 20000, 0}},
    };
    for (const auto& test : cases) {
        Restart(test.kind, 0, test.ball);
        EXPECT_EQ(Taker(0)->Position(), test.taker);
        EXPECT_EQ(Taker(1), nullptr);
    }
}

TEST_F(RestartTest, SizesTheWallByDistance)
{
    // The distance is measured from the goal line at x = 550000: 200000 puts the ball at x =
    // 350000 and asks for five men, while 410000 puts it at 140000 and asks for none.
    for (const auto& [distance, size] :
         {std::pair(200000, 5), std::pair(250000, 4), std::pair(350000, 3), std::pair(410000, 0)})
    {
        const IntVector3 ball = {550000 - distance, 0, 0};
        Restart(SetPieceType::FreeKick, 0, ball);
        int men = 0;
        for (const MatchPlayer* player : match->TeamAt(1).Players()) {
            // A defender counts as part of the wall if he is less than 13000 to the side of the
            // ball and 91500 away from it. The tolerance of 20 leaves room for rounding.
            const IntVector3 place = player->Position() - ball;
            men += std::abs(place.y) < 13000 && std::abs(place.Length() - 91500) <= 20;
        }
        EXPECT_EQ(men, size) << distance;
    }
}

TEST_F(RestartTest, DrawsAFixedCountOfRandomNumbers)
{
    // Counts the draws by replaying them: a copy taken before the placement is advanced until its
    // state matches the shared generator's. The limit of 100 ends the loop if the two never meet.
    const auto steps = [&](int32_t side) {
        FixRandom counter = FixMath::SharedRandom();
        match->TeamAt(side).GetTeamAi().PlaceForSetPiece(SetPieceType::KickOff, 0);
        int count = 0;
        for (; counter.GetState() != FixMath::SharedRandom().GetState() && count < 100; ++count)
            counter.Range(0, 1);
        return count;
    };
    PlaceBall({});
    // Each player draws where his idle clip starts, and each outfield player also his place. The two players who then
    // go to the ball draw the start of another clip.
    EXPECT_EQ(steps(0), 23);
    // 11 clips and 10 places make 21. The side that kicks off needs two more, hence 23 above.
    EXPECT_EQ(steps(1), 21);
}

/// Checks every kind of restart from all over the pitch, on two sizes of pitch, for both sides and at both ends.
TEST_F(RestartTest, FollowsTheRules)
{
    const auto check = [&](SetPieceType kind, int32_t side, IntVector3 ball) {
        Restart(kind, side, ball);
        const MatchTeam& defence = match->TeamAt(1 - side);
        // Multiplying x by this sign makes it grow towards the defended goal, so one comparison
        // serves both ends.
        const int32_t toGoal = defence.OwnGoalSide();
        const bool isFreeKick = kind == SetPieceType::FreeKick;
        const bool isInBox = std::abs(ball.x) > GameDefines::pitchHalfWL - GameDefines::boxWidthL &&
                             std::abs(ball.y) < GameDefines::boxHalfHL;
        std::vector<int64_t> depths;
        for (const MatchPlayer* player : defence.Players())
            depths.push_back(player->Position().x * toGoal);
        std::ranges::sort(depths, std::greater());
        // The limit is the furthest forward of the second-last defender, the ball and the halfway
        // line. With defenders at 540000 and 300000 and the ball at 200000, it is 300000.
        const int64_t offside = std::max({depths[1], ball.x * toGoal, int64_t{0}});

        for (int32_t team : {0, 1}) {
            // The set starts afresh for each team, so opponents may share a spot but team-mates
            // may not.
            std::set<std::pair<int64_t, int64_t>> spots;
            for (const MatchPlayer* player : match->TeamAt(team).Players()) {
                const IntVector3 place = player->Position();
                // ADD_FAILURE doesn't stop the test, so one run reports all the misplaced players.
                const auto fails = [&](const char* how) {
                    ADD_FAILURE() << how << ": " << player->GetPlayerIndex() << " at " << place.ToString() << ", kind "
                                  << int(kind) << " for side " << side << " at " << ball.ToString();
                };
                if (!spots.emplace(place.x, place.y).second) fails("on a team-mate's spot");
                // The taker may stand outside the pitch, as at a corner. His spot is already in
                // the set by now, so a team-mate on it is still reported.
                if (player == Taker(side)) continue;
                if (std::abs(place.x) > GameDefines::pitchHalfWL || std::abs(place.y) > GameDefines::pitchHalfHL)
                    fails("outside");
                if (isFreeKick && !isInBox && team != side && IntVector3::Distance(place, ball) < 91480)
                    fails("too near");
                if ((isFreeKick || kind == SetPieceType::Corner) && team == side && place.x * toGoal > offside)
                    fails("offside");
            }
        }
    };

    for (const PitchSize& pitch : {PitchSize(), PitchSize{800000, 500000, 120000, 300000, 90000}}) {
        // The pitch size is global, so the half length and width have to be read after it is set.
        GameDefines::SetPitchSize(pitch);
        const int64_t halfLength = GameDefines::pitchHalfWL, halfWidth = GameDefines::pitchHalfHL;
        for (MatchPhase period : {MatchPhase::FirstHalf, MatchPhase::SecondHalf}) {
            State(*match).period = period;
            for (int32_t side : {0, 1}) {
                const int32_t end = match->TeamAt(side).AttackSide();
                check(SetPieceType::KickOff, side, {});
                check(SetPieceType::Penalty, side, {end * (halfLength - GameDefines::penaltyMark), 0, 0});
                for (int32_t corner : {-1, 1}) {
                    check(SetPieceType::Corner, side, {end * halfLength, corner * halfWidth, 0});
                    check(SetPieceType::GoalKick, side, {-end * (halfLength - 55000), corner * 91600, 0});
                    for (int64_t x = -halfLength; x <= halfLength; x += 10000)
                        check(SetPieceType::ThrowIn, side, {x, corner * halfWidth, 0});
                }
                // With a half length of 550000 and a half width of 350000, this grid has 23 by 24
                // points, or 552 free kicks for each side and period.
                for (int64_t x = -halfLength; x <= halfLength; x += 50000) {
                    for (int64_t y = -halfWidth; y <= halfWidth; y += 30000)
                        check(SetPieceType::FreeKick, side, {x, y, 0});
                }
            }
        }
    }
}

} // namespace
