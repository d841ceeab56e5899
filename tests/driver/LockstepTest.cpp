/*
 * Drives a lockstep client by hand through a real match and checks when it predicts, rolls back
 * and hurries. Inputs come in steps of 30 ms, each covering three ticks. Add queues a step that
 * has arrived, RunTick and RunBatch advance the match, and Reconcile compares arrived steps with
 * the predicted ones. SnapCount is the number of ticks that still rest on predictions, so at zero
 * the state is final.
 */
#include "driver/Lockstep.h"
#include "data/ConfigMgr.h"
#include "match/PosedMatch.h"

#include <random>

using namespace drevan;

namespace {

using Inputs = Lockstep::Inputs;

/// A client in a lockstep match, without its window.
struct Client {
    explicit Client(DemoMatch& world)
        : match(world.MakeMatch([](MatchConstants& constants) { constants.isLockstep = true; }))
    {
        match->AttachUserInputs();
        lockstep.Begin({true, true}); // the computer takes over from idle users
    }
    void Frame() { lockstep.RunBatch(time += 1 / 30.0); }
    /// Runs a step whose inputs arrive in time.
    void Step(const Inputs& inputs)
    {
        lockstep.Add(inputs);
        for (int i = 0; i < 3; ++i)
            lockstep.RunTick();
    }

    std::unique_ptr<Match> match;
    Lockstep lockstep{*match};
    double time = 0;
};

class LockstepTest : public PosedMatch {
protected:
    /// Returns a client whose match has reached open play. No button is pressed.
    std::unique_ptr<Client> AtPlay()
    {
        auto client = std::make_unique<Client>(*this);
        for (int i = 0; i < 300; ++i) {
            Inputs inputs;
            // Five steps on and fifteen off give a fresh press every 600 ms until the set piece is
            // taken.
            if (client->match->IsSetPieceRunning() && i % 20 < 5) inputs[0].Press(e_ButtonFunction_ShortPass);
            client->Step(inputs);
        }
        EXPECT_TRUE(client->match->IsOpenPlay() && client->match->PredictionAllowed());
        return client;
    }
};

TEST_F(LockstepTest, PredictsThreeStepsAndRollsBackToTheFirstWrongOne)
{
    const auto playing = AtPlay();
    Client& client = *playing;
    const uint64_t start = client.match->SimTime();
    // No inputs arrive, so each frame predicts one more step, up to three; the fourth frame has to
    // wait at 90 ms.
    for (const int predicted : {30, 60, 90, 90}) {
        client.Frame();
        EXPECT_EQ(client.match->SimTime(), start + predicted);
        EXPECT_EQ(client.match->SnapCount(), predicted / 10);
    }
    const uint64_t reached = client.match->CheckValue();
    // The empty step equals the predicted one, so it only confirms three ticks: 9 - 3 = 6 snaps
    // are left and the state stays as it was.
    client.lockstep.Add({});
    client.lockstep.Reconcile();
    EXPECT_EQ(client.match->SnapCount(), 6);
    EXPECT_EQ(client.match->CheckValue(), reached);

    Inputs pressed;
    pressed[1].Press(e_ButtonFunction_Sprint);
    client.lockstep.Add(pressed);
    client.lockstep.Reconcile();
    // The confirmed 30 ms survive; the six ticks after them are undone, since the sprint button
    // was not predicted.
    EXPECT_EQ(client.match->SimTime(), start + 30);
    EXPECT_EQ(client.match->SnapCount(), 0);
}

/// A wrongly predicted stick matters only from the tick that reads it.
TEST_F(LockstepTest, RollsBackToTheTickThatReadAWrongStick)
{
    for (const bool isStickRead : {false, true}) {
        const auto playing = AtPlay();
        Client& client = *playing;
        for (const int side : {0, 1})
            client.match->TeamAt(side).ReleaseUserControl(true); // so that no player reads the sticks
        const uint64_t start = client.match->SimTime();
        client.Frame();
        // Reading the stick makes this tick depend on it, so the wrong direction undoes just this
        // one: 30 - 10 = 20 ms. An unread stick undoes nothing.
        if (isStickRead) client.match->inputs.devices.Stick(1); // in the last tick
        Inputs turned;
        turned[0].direction = IntVector3::AxisX;
        client.lockstep.Add(turned);
        client.lockstep.Reconcile();
        EXPECT_EQ(client.match->SimTime(), start + (isStickRead ? 20 : 30));
        // The true direction is stored even without a rollback.
        EXPECT_EQ(client.match->inputs.devices[1].direction, IntVector3::AxisX);
    }
}

TEST_F(LockstepTest, KeepsTimeoutRequestsInSlowMotion)
{
    const auto playing = AtPlay();
    Client& client = *playing;
    client.match->StartSlowMotion(client.match->SimTime() + 1000, SFix::kDotTwo, true);
    Inputs timeout;
    timeout[1].request = InputFrame::Request::Timeout;
    for (const Inputs& inputs : {Inputs(), Inputs(), timeout, Inputs(), Inputs()})
        client.lockstep.Add(inputs);
    // This single tick has to count the request, though it is in the third of five queued steps.
    client.lockstep.RunTick();
    EXPECT_EQ(client.match->TeamAt(1).GetTeamData().GetPauseApplyCount(), 1);
}

TEST_F(LockstepTest, SpeedsUpWhenInputsAreQueued)
{
    const auto playing = AtPlay();
    Client& client = *playing;
    const auto add = [&](int steps) {
        for (int i = 0; i < steps; ++i)
            client.lockstep.Add({});
    };
    const auto paces = [&] {
        std::vector<uint64_t> ticks;
        for (int waiting = 2; waiting <= 6; ++waiting) {
            const uint64_t start = client.match->SimTime();
            add(waiting);
            client.Frame();
            ticks.push_back((client.match->SimTime() - start) / 10);
            // Uses up the rest, so that each round starts with an empty queue. In the first call,
            // 4 steps are 12 ticks, of which the frame runs 5 and this loop 7.
            while (client.match->SimTime() < start + 30 * waiting)
                client.lockstep.RunTick();
        }
        return ticks;
    };
    EXPECT_EQ(paces(), (std::vector<uint64_t>{3, 4, 5, 6, 9}));
    while (client.time < 11) // no inputs arrive in two windows of five seconds
        client.Frame();
    // One step settles three predicted ticks, so this many empty steps confirm them all and leave
    // none waiting.
    add(client.match->SnapCount() / 3);
    client.lockstep.Reconcile();
    // After such a gap, the client keeps more inputs in reserve before it speeds up.
    EXPECT_EQ(paces(), (std::vector<uint64_t>{3, 3, 3, 4, 5}));
}

/// Throughout a match, inputs arrive up to three steps late and often differ from the prediction, and frames have any
/// number of ticks.
TEST_F(LockstepTest, EndsLikeAClientThatNeverPredicts)
{
    Client predicting(*this), waiting(*this);
    GameDefines::CalculateMatchTime({.total = 60, .normal = 40});
    std::mt19937 random(5);
    const auto chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };
    std::deque<Inputs> onTheWay;
    Inputs step;
    int predictions = 0, rollbacks = 0;
    while (!predicting.match->referee.State().isMatchOver && !HasFailure()) {
        for (InputFrame& input : step) {
            if (chance(20)) input.direction = IntVector3::AxisX.RotatedXYL(random() % 62832);
            if (chance(10)) input.buttons = 1u << random() % (e_ButtonFunction_Dribble + 1);
            if (chance(20)) input.buttons = 0;
            input.request = static_cast<InputFrame::Request>(chance(1) ? random() % 2 : -1);
        }
        onTheWay.push_back(step);
        // Up to three of the newest steps stay behind; the others arrive in order.
        for (size_t delay = random() % 4; onTheWay.size() > delay; onTheWay.pop_front()) {
            predicting.lockstep.Add(onTheWay.front());
            waiting.lockstep.Add(onTheWay.front());
        }
        const uint64_t before = predicting.match->SimTime();
        predicting.lockstep.Reconcile();
        rollbacks += predicting.match->SimTime() < before;
        for (size_t ticks = 1 + random() % 9; ticks > 0 && predicting.lockstep.RunTick(); --ticks) {
        }
        predictions += predicting.match->SnapCount() > 0;
        // A state that rests on predictions may still be wrong, so only a confirmed one is
        // compared.
        if (predicting.match->SnapCount() > 0) continue;
        // This client stops at the confirmed time, up to which it has been given the inputs, so it
        // needs no predictions.
        while (waiting.match->SimTime() < predicting.match->SimTime())
            waiting.lockstep.RunTick();
        ASSERT_EQ(predicting.match->Difference(*waiting.match), "") << "at " << predicting.match->SimTime();
    }
    // Without enough predictions and rollbacks, equal states would prove little.
    EXPECT_GT(predictions, 100);
    EXPECT_GT(rollbacks, 20);
}

} // namespace
