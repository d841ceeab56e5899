/*
 * Decides which team-mate a pass is meant for, where it should meet him, and how likely it is to
 * get there. The receiver is the team-mate with the lowest mismatch. The two safety ratings add up
 * a risk for each opponent near the path and turn the sum into a value from 1 down to 0; one also
 * weighs the receiver's run and can rule a pass out at once, the other knows only the target.
 * Opponents arrive as spots, so the caller decides whether they are true or perceived.
 */
#include "match/ai/Receivers.h"

#include "animation/HumanoidAnimation.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace AiEvaluator {

namespace {

/// Rates how badly a team-mate at this place suits the intended pass. The team-mate with the lowest value gets the
/// ball.
int64_t Mismatch(const PassRequest& request, int64_t end, IntVector3 place)
{
    // Some special moves go to whoever is nearest to a fixed point at the far end of the pitch.
    const int64_t farLine = GameDefines::pitchHalfWL * end;
    if (request.move == SpecialMove::DiagonalHighPass) {
        // The flank opposite the kick; a kick from the exact middle goes to the positive side.
        const int64_t otherFlank = request.from.y < 1 ? GameDefines::pitchHalfHL : -GameDefines::pitchHalfHL;
        return IntVector3::Distance(place, {farLine, otherFlank, 0});
    }
    if (request.move == SpecialMove::HighPassCounterAttack) return IntVector3::Distance(place, {farLine, 0, 0});

    const IntVector3 toPlace = (place - request.from).NormalizedOr({});
    SFix turn = SFix::Abs(IntVector3::SignedAngleXY(toPlace, request.direction)) / SFix::kPi; // 1 is straight behind
    // Rises from 0 at the target to 0.5 at 70 m and beyond; at 35 m it is about 0.29.
    SFix away =
        SFix::Pow(FixMath::InverseLerpToSFix(IntVector3::Distance(place, request.target), 0, 700000), 0.8_fix) / 2;
    const bool isThrough = request.action == PlayerAction::ThroughPass;
    SFix turnWeight = 0.4_fix;
    switch (request.move) {
    case SpecialMove::None:
        if (request.action != PlayerAction::ShortPass && !isThrough) break;
        // Within 18 degrees of the aim, direction makes no difference and the distance decides.
        turn = SFix::Max(turn, 0.1_fix);
        // The order matters, as each later test overrides the one before. A team-mate at a right
        // angle has a turn of 0.5 and gets 0.5 * 2 = 1, more than any distance can add, so an
        // aimed pass hardly ever goes sideways or back.
        if (turn >= 0.3_fix) turnWeight = 0.7_fix;
        if (turn >= 0.5_fix) turnWeight = 2;
        if (turn >= 0.7_fix) turnWeight = 4;
        break;
    case SpecialMove::ThroughPass:
    case SpecialMove::CrossPass:
    case SpecialMove::HighPass: break;
    default:
        // Doubled, the distance from the target counts for up to 1, so a through pass with a
        // special move keeps closer to its aim.
        if (isThrough) away *= 2;
        if (request.action == PlayerAction::ShortPass)
            turnWeight = 0.5_fix;
        else if (!request.isUserKick || (!isThrough && request.action != PlayerAction::HighPass))
            turnWeight = 1;
    }
    // Comparable only within one request, since the special moves above return a length instead of
    // this raw fixed-point value.
    return (away + turn * turnWeight).rawValue;
}

bool IsOutsidePitch(IntVector3 point)
{
    return std::abs(point.x) > GameDefines::pitchHalfWL || std::abs(point.y) > GameDefines::pitchHalfHL;
}

/// Whether an opponent beside the path of a pass can intercept it. `along` is 0 at the start of the path and 1 at its
/// end.
bool IsOpenToInterception(PlayerAction action, SFix along)
{
    if (along < 0.1_fix || along > 1.2_fix) return false;
    // A high pass is over the opponents' heads until the last quarter of its path.
    return action != PlayerAction::HighPass || along > 0.75_fix;
}

} // namespace

MatchPlayer* ChooseReceiver(const MatchPlayer& kicker, const PassRequest& request)
{
    MatchPlayer* best = nullptr;
    int64_t least = INT64_MAX;
    for (MatchPlayer* player : kicker.GetTeam().Players()) {
        if (!player->IsActive() || player == &kicker) continue;
        const int64_t miss = Mismatch(request, kicker.GetTeam().AttackSide(), player->Position());
        // Equal values keep the first in the team's order. Without another active team-mate, the
        // result is null.
        if (miss >= least) continue;
        least = miss;
        best = player;
    }
    return best;
}

IntVector3 MeetingPoint(const MatchPlayer& kicker, IntVector3 from, const MatchPlayer& receiver)
{
    const IntVector3 place = receiver.Position();
    const int64_t distance = IntVector3::Distance(place, from);
    // From 12 m/s for passes up to 5 m to 24 m/s from 30 m on. At 17.5 m it is 18 m/s, which makes
    // the flight below about 1.02 s.
    const SFix ballSpeed = (0.5_fix + FixMath::InverseLerpToSFix(distance, 50000, 300000) / 2) * 24;
    const SFix flight = FixMath::Unscaled(distance) / ballSpeed + 0.05_fix;
    const AnimationPlan& plan = receiver.CurrentPlan();
    // Counts the frames until the receiver can change his movement, at most 60. The next line
    // takes 100 frames to a second and adds 10: 30 frames left give 0.4 s.
    const int32_t framesLeft = std::clamp(receiver.Humanoid().CurrentAnimation().FrameCount() - plan.frame, 0, 60);
    const SFix untilNextStep = SFix::FromRatio(framesLeft + 10, 100);

    // The receiver's velocity after his current clip: at least the usual speed of his gait, unless he is turning round.
    const IntVector3 heading = receiver.SnappedMoveDirection();
    int64_t speed = plan.pathEndVelocity.Length();
    IntVector3 direction = plan.pathEndVelocity.NormalizedOr(receiver.FacingDirection());
    if (speed < receiver.GaitBucketSpeed()) {
        speed = receiver.GaitBucketSpeed();
        if (IntVector3::Dot(direction, heading) < 0) direction = heading.NormalizedOr({});
    }
    const int64_t agreement = IntVector3::Dot(direction, heading);
    // A receiver whose movement opposes the way he wants to go is about to brake, so he is led
    // only half as far.
    if (agreement < 0) speed /= 2;
    // Someone moving the way he wants is taken to do at least 1.8 m/s; nobody is credited with
    // more than 6 m/s.
    if (speed < 18000 && agreement > 0) speed = 18000;
    speed = std::min<int64_t>(speed, 60000);

    const SFix time = SFix::Clamp(flight, untilNextStep + 0.2_fix, 0.7_fix);
    const IntVector3 velocity = direction * speed / 10000;
    // A standing receiver gets the ball 10 cm ahead of him.
    IntVector3 lead = direction / 10;
    // Fast runners are led for the whole time, slower ones for less, since they may change course
    // sooner. At 3 m/s, with a time of 0.6 s and 0.4 s to the next step, the lead is 3 * 0.5 = 1.5
    // m.
    if (speed >= 50000)
        lead = velocity * time;
    else if (speed > 18000)
        lead = velocity * ((time + untilNextStep) / 2);
    else if (speed > 0)
        lead = velocity * untilNextStep;

    // Below 1, this draws the point back towards the kicker, by 30% at most.
    const SFix share = SFix::Clamp(time / (untilNextStep + 0.2_fix), 0.7_fix, 1);
    return kicker.Position() + (place + lead - kicker.Position()) * share;
}

SFix PassLaneSafety(const MatchPlayer& kicker, IntVector3 receiver, IntVector3 target, PlayerAction action,
                    const RoleSpots& opponents, SFix margin)
{
    const int64_t ahead = kicker.GetTeam().AttackSide();
    const IntVector3 ball = kicker.GetMatch().ball.CurrentPos().Flat();
    const IntVector3 place = kicker.Position();

    // The kicker can't play the ball through his own body, unless it's at his feet.
    if (ball.x * ahead < place.x * ahead - 5000 && place.x * ahead < target.x * ahead &&
        SFix::Abs(IntVector3::SignedAngleXY(target - place, target - ball)) < 1)
        return 0;

    // Longer passes are hit harder: 24 / 1.5 = 16 m/s up to 10 m, 24 m/s from 30 m on. The target
    // must not coincide with the ball, as the flight time becomes a divisor below.
    const int64_t length = IntVector3::Distance(target, ball);
    // Only passes from a goalkeeper's hands have a negative margin, and they are slower.
    const SFix speed = SFix(margin < 0 ? 16 : 24) / (1.5_fix - FixMath::InverseLerpToSFix(length, 100000, 300000) / 2);
    const SFix receiverTime = FixMath::Unscaled(IntVector3::Distance(target, receiver)) / GameDefines::kSprintVelocity;
    // The receiver's time as a multiple of the ball's. At 1.25, a pass of 20 m is followed on to
    // about 26 m; beyond 1.5 he is too late.
    const SFix lateness = receiverTime / (FixMath::Unscaled(length) / speed);
    if (lateness > 1.5_fix) return 0;

    // The ball rolls on until the receiver gets there.
    const IntVector3 end = ball + (target - ball) * SFix::Pow(SFix::Max(lateness, 1), 1.2_fix);
    // Tests the point where the ball is finally met, so a pass can fail although its target is on
    // the pitch.
    if (IsOutsidePitch(end)) return 0;
    const FixSegment lane(ball, end);
    // A positive margin is a head start in metres for the receiver; a negative one makes opponents
    // near the end count for more.
    int64_t receiverDistance = IntVector3::Distance(end, receiver) - FixMath::Scaled(margin);
    SFix risk;
    for (const RoleSpot& spot : opponents) {
        const IntVector3 opponent = spot.PositionIn(200);
        const int64_t opponentDistance = IntVector3::Distance(end, opponent);
        const bool waitsBehind = opponent.x * ahead > end.x * ahead && opponentDistance < 50000;
        if (spot.role == PlayerRole::GK || waitsBehind) receiverDistance += 20000;
        if (opponentDistance < receiverDistance) return 0;

        SFix along;
        const int64_t beside = lane.ClosestPoint(opponent, along);
        const int64_t ballDistance = IntVector3::Distance(ball, ball + (end - ball) * SFix::Clamp(along, 0, 1));
        // An opponent within 1.4 m of the path blocks it outright, unless he is level with the
        // ball or beyond the end.
        if (beside < 14000 && ballDistance > 5000 && along < 1) return 0;
        if (ballDistance < 14000 || !IsOpenToInterception(action, along)) continue;
        // The time to sprint to the path plus 1 m. Near the kick he has little time to react,
        // which costs him up to 0.2 s: all of it within 3 m of the ball, nothing from 12 m on.
        const SFix opponentTime = FixMath::Unscaled(beside + 10000) / GameDefines::kSprintVelocity +
                                  (1 - FixMath::InverseLerpToSFix(ballDistance, 30000, 120000)) * 0.2_fix;
        const SFix ballTime = FixMath::Unscaled(ballDistance) / speed * along;
        // Risk begins when the opponent is less than 0.3 s behind the ball. A ball time of 0.8 s
        // against 0.9 s adds 0.2 and leaves a safety of 0.6. One opponent can add 0.5, which alone
        // brings the safety to 0.
        risk += SFix::Clamp(ballTime - opponentTime + 0.3_fix, 0, 0.5_fix);
    }
    return 1 - FixMath::InverseLerp(risk, 0, 0.5_fix);
}

SFix TargetPassSafety(const MatchPlayer& kicker, IntVector3 target, PlayerAction action, const RoleSpots& opponents,
                      SFix scale)
{
    const IntVector3 start = kicker.PositionIn(120);
    const FixSegment lane(start, target);
    const bool isGround = action == PlayerAction::ShortPass || action == PlayerAction::ThroughPass;
    const SFix slow = isGround ? FixMath::InverseLerpToSFix(lane.Length(), 150000, 250000) * 0.4_fix : 0;
    // A through pass runs on past its target, so opponents further behind it still count.
    const SFix end = action == PlayerAction::ThroughPass ? 1.5_fix : 1.2_fix;

    // At low difficulty, the computer's team takes more risks, except near its own goal.
    SFix fear = 0.2_fix;
    const MatchTeam& team = kicker.GetTeam();
    const SFix difficulty = kicker.GetMatch().GetDifficulty();
    // True until the kicker is 30% of the way from the halfway line to his own goal.
    const bool isUpfield = kicker.Position().x * team.OwnGoalSide() * 10 < GameDefines::pitchHalfWL * 3;
    // Gives -1 at a difficulty of 0.3 or less and -0.5 at 0.55. A negative value hides opponents
    // who would only just get there.
    if (!team.IsLocalTeam() && difficulty < 0.8_fix && isUpfield)
        fear = FixMath::InverseLerp(difficulty, 0.3_fix, 0.8_fix) - 1;

    SFix risk;
    for (const RoleSpot& spot : opponents) {
        SFix along;
        const int64_t beside = lane.ClosestPoint(spot.PositionIn(200), along);
        if (along < 0 || along > end) continue;
        const bool isHigh = action == PlayerAction::HighPass;
        // Over this stretch the ball is too high to be reached.
        if (isHigh && along >= 0.1_fix && along <= 0.65_fix) continue;

        const int64_t ballDistance = IntVector3::Distance(start, start + (target - start) * SFix::Clamp(along, 0, 1));
        SFix opponentTime = FixMath::Unscaled(beside + 10000) / 8;
        // Opponents more than 2.5 m from the path react later to a short ball: by 0.5 s up to 5 m,
        // by nothing from 15 m on.
        if (beside > 25000) opponentTime += (1 - FixMath::InverseLerpToSFix(ballDistance, 50000, 150000)) / 2;
        const SFix ballTime =
            0.7_fix + FixMath::Unscaled(ballDistance) * along * 0.04_fix + (isHigh && along > 0.5_fix ? 0.5_fix : slow);
        // A larger scale lowers the risk. For a short pass of 20 m with an opponent 3 m beside its
        // middle, the ball takes 0.7 + 0.2 + 0.2 = 1.1 s and he takes 0.5 + 0.25 = 0.75 s. With a
        // scale of 1 and a fear of 0.2 this adds 0.55, for a safety of 0.45.
        risk += SFix::Clamp(ballTime / scale - opponentTime + fear, 0, 1);
    }
    // A high pass is never rated above 0.7, even with nobody near it.
    if (action == PlayerAction::HighPass) risk += 0.3_fix;
    return 1 - FixMath::InverseLerp(risk, 0, 1);
}

} // namespace AiEvaluator

} // namespace drevan
