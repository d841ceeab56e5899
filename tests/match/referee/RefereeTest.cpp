#include "match/PosedMatch.h"

using namespace drevan;

namespace {

/// Matches in open play; the players stand where they are put.
class RefereeTest : public PosedMatch {
protected:
    RefereeTest()
    {
        Run(301);
        OpenPlay();
    }
    void OpenPlay()
    {
        if (match->IsSetPieceRunning()) match->referee.EndSetPiece();
        State(match->referee).throwInGraceMs = 0;
    }
    void TouchBy(PlayerIndex player, TouchIntent intent = TouchIntent::IntentionalKicked)
    {
        const int32_t side = player / 11;
        State(match->TeamAt(side)).lastToucher = player;
        match->RegisterTouch(side, intent);
    }
};

TEST_F(RefereeTest, PlayStopsWhereTheBallLeavesThePitch)
{
    struct Case {
        IntVector3 ball;
        PlayerIndex toucher;
        SetPieceType kind;
        int32_t side;
        IntVector3 spot;
    };
    const Case cases[] = {
        {{551200, 100000, 1599}, 3, SetPieceType::None, 0, {}},
        {{551201, 100000, 1599}, 3, SetPieceType::GoalKick, 1, {506000, 0, 0}},
        {{551201, 100000, 1599}, 14, SetPieceType::Corner, 0, {550000, 350000, 0}},
        {{-551201, -100000, 1599}, 3, SetPieceType::Corner, 1, {-550000, -350000, 0}},
        {{100000, 350600, 1599}, 3, SetPieceType::None, 0, {}},
        {{100000, 350601, 1599}, 3, SetPieceType::ThrowIn, 1, {100000, 350000, 0}},
        {{549000, -350601, 1599}, 14, SetPieceType::ThrowIn, 0, {544000, -350000, 0}},
    };
    for (const Case& expected : cases) {
        OpenPlay();
        TouchBy(expected.toucher);
        match->ball.SetPosition(expected.ball);
        match->referee.Tick();
        const RefereeState& state = match->referee.State();
        ASSERT_EQ(match->IsBallInPlay(), expected.kind == SetPieceType::None) << expected.ball.ToString();
        if (match->IsBallInPlay()) continue;
        EXPECT_EQ(state.setPieceType, expected.kind) << expected.ball.ToString();
        EXPECT_EQ(state.side, expected.side);
        EXPECT_EQ(state.position, expected.spot);
        EXPECT_EQ(state.placeTime, match->SimTime() + 1000);
        EXPECT_EQ(state.resumeTime, match->SimTime() + 2000);
        match->SetBallInPlay();
        match->referee.EndSetPiece();
    }
}

TEST_F(RefereeTest, AGoalCountsOnceAndTheOtherSideKicksOff)
{
    TouchBy(9);
    match->ball.SetPosition({549000, 0, 5000});
    for (int64_t x : {551200, 553400, 555600}) {
        Run(1);
        match->ball.SetPosition({x, 0, 5000});
    }
    Run(1);
    EXPECT_EQ(match->GoalCount(0), 1);
    EXPECT_EQ(match->referee.State().setPieceType, SetPieceType::KickOff);
    EXPECT_EQ(match->referee.State().side, 1);
}

} // namespace
