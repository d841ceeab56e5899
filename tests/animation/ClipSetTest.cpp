/*
 * Asks the game's animation database for the moves a match can demand and fails if any request
 * finds no clip. MakeQuery sets the flags that suit an action, the test adds details such as a
 * ball direction, and Request runs the query. Misses are gathered in one string that is compared
 * only at the end, so a single run lists all the gaps.
 */
#include "animation/AnimationDatabase.h"
#include "animation/AnimationPackage.h"
#include "animation/AnimationQuery.h"
#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "Folders.h"

#include <gtest/gtest.h>

using namespace drevan;
using enum PlayerAction;

namespace {

/// The clips of the game.
class ClipSetTest : public testing::Test {
protected:
    AnimationDatabase database;
    std::string unanswered;

    void SetUp() override
    {
        const auto package = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
        ASSERT_TRUE(package);
        const auto rig = AnimationPackage::ReadRig(*package);
        ASSERT_TRUE(rig);
        EXPECT_EQ(rig->Nodes().size(), 15u);
        EXPECT_EQ(rig->GetColliders().size(), 13u);
        // The capture has to start before Load to catch what it logs. Any line fails the test, and
        // the first is read for the message only when there is one.
        engine::LogCapture log;
        database.Load(AnimationPackage::ReadClips(*package), *rig);
        EXPECT_TRUE(log.Lines().empty()) << log.Lines()[0].text;
    }
    // Only whether the query finds anything matters here, not which clips. A miss is noted instead
    // of failing at once, so later requests still run.
    void Request(const AnimationQuery& query, std::string_view what)
    {
        std::vector<int> found;
        database.Query(found, query);
        if (found.empty())
            unanswered += fmt::format("\naction {} at gait {}, {}", int(query.action), int(query.gait), what);
    }
};

// Zero degrees is straight ahead, along negative y. Multiplying before dividing keeps the rounding
// error of a single degree from adding up.
IntVector3 Direction(int degrees) { return IntVector3::NegAxisY.RotatedXYL(degrees * FixMath::kPiL / 180); }

/// Returns the query of a body that performs an action while it moves. `turned` tells how many degrees it faces to the
/// left of its direction of movement.
AnimationQuery MakeQuery(PlayerAction action, Gait gait, int turned = 0)
{
    const bool isKick = action == ShortPass || action == HighPass || action == CrossPass || action == Shot;
    const bool keepsGait = action == Movement || action == BallControl || action == FakeShot;
    // Only movement is asked for at a dribble; Deflect falls back to idle and the rest to a walk.
    // A miss is therefore reported with the replaced gait, not the one the caller passed.
    if (gait == Gait::Dribble && action != Movement) gait = action == Deflect ? Gait::Idle : Gait::Walk;
    const bool isFree = keepsGait || action == Deflect;
    // Movement, for instance, gets the strict gait and none of the three start and end speed
    // limits, a shot gets only noSprintStartFromDribble, and a trap gets all three. Designated
    // initializers must keep the order in which the fields are declared.
    return {.useAction = true,
            .action = action,
            .useGait = true,
            .strictGait = keepsGait,
            .idleStartOnlyIdle = !isFree && !isKick,
            .noSprintStartFromDribble = !isFree,
            .endSpeedBetween = !isFree && !isKick,
            .gait = gait,
            .useDirection = true,
            .relativeDirection = Direction(turned),
            .strictStartDirection = action == Movement,
            .checkStartFacing = action != Movement && action != BallControl && action != Deflect};
}

} // namespace

TEST_F(ClipSetTest, AnswersEveryRequest)
{
    for (const Gait gait : {Gait::Idle, Gait::Dribble, Gait::Walk, Gait::Sprint}) {
        // The faster a body moves, the less it can face away from its direction of movement.
        const int maxTurn = gait == Gait::Dribble ? 135 : gait == Gait::Walk ? 90 : 0;
        // At a dribble this makes seven angles times 13 actions, or 91 requests; at idle and
        // sprint the loop runs once, with no turn.
        for (int turned = -maxTurn; turned <= maxTurn; turned += 45)
            for (const PlayerAction action : {Movement, BallControl, Trap, ShortPass, HighPass, CrossPass, Shot,
                                              Deflect, Interfere, Sliding, Dash, Charge, FakeShot})
                Request(MakeQuery(action, gait, turned), fmt::format("turned {} degrees", turned));

        for (int level = 1; level <= 3; ++level) {
            AnimationQuery trip = MakeQuery(Trip, gait);
            trip.useTripLevel = true;
            trip.tripLevel = level;
            Request(trip, fmt::format("level {}", level));
        }
        for (const Gait end : {Gait::Idle, Gait::Dribble, Gait::Walk, Gait::Sprint}) {
            // Only the same gait and its direct neighbours are asked for, which relies on the
            // numbering of Gait.
            if (std::abs(int(end) - int(gait)) > 1) continue;
            AnimationQuery change = MakeQuery(Movement, gait);
            change.useEndGait = true;
            change.endGait = end;
            Request(change, fmt::format("to gait {}", int(end)));
        }
        // The ball may come from any direction, and be played in any.
        for (int degrees = -180; degrees < 180; degrees += 15) {
            // The loop covers 24 directions and stops before 180, which is the same as -180.
            for (const PlayerAction action : {Trap, Interfere, Deflect}) {
                AnimationQuery catching = MakeQuery(action, gait);
                catching.useIncomingBallDirection = true;
                // The angle tells where the ball comes from, while the query takes the way it
                // travels, hence the minus. A kick's target needs none.
                catching.incomingBallDirection = -Direction(degrees);
                Request(catching, fmt::format("ball from {} degrees", degrees));
            }
            for (const PlayerAction action : {ShortPass, HighPass, Shot}) {
                AnimationQuery kick = MakeQuery(action, gait);
                kick.useTargetDirection = true;
                kick.targetDirection = Direction(degrees);
                Request(kick, fmt::format("target at {} degrees", degrees));
            }
        }
    }
    AnimationQuery held = MakeQuery(Deflect, Gait::Idle);
    held.touchQuality = TouchQuality::HoldBall;
    Request(held, "to hold the ball");
    for (const PlayerAction action : {Movement, ShortPass, HighPass}) {
        AnimationQuery withBall = MakeQuery(action, Gait::Idle);
        withBall.retainState = "right_elbow";
        Request(withBall, "with the ball in hand");
    }
    AnimationQuery card = MakeQuery(Special, Gait::Idle);
    card.specialVar1 = 3;
    Request(card, "to show a card");
    // A body can get up from every posture in which a clip leaves it.
    for (const HumanoidAnimation& clip : database.Animations()) {
        AnimationQuery next = MakeQuery(Movement, Gait::Idle);
        next.specialState = clip.properties.outgoingSpecialState;
        Request(next, "after " + clip.Name());
    }
    // Comparing with an empty string, rather than calling empty(), makes a failure print the whole
    // list.
    EXPECT_EQ(unanswered, "");
}
