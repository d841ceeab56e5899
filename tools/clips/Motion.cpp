#include "clips/Motion.h"

#include <limits>

namespace drevan::clips {

namespace {

constexpr float kAnkleHeight = 0.08f;
constexpr float kToeAhead = 0.13f; // the ball of the foot, on which it rolls, before the ankle
constexpr float kStepFrames = 27;  // a running step at any speed
constexpr float kAlways = std::numeric_limits<float>::infinity();

/// A curve through values at frames that never swings beyond them: the tangent at a value between its neighbours.
float Tangent(float x0, float y0, float x1, float y1, float x2, float y2)
{
    const float a = (y1 - y0) / (x1 - x0);
    const float b = (y2 - y1) / (x2 - x1);
    return a * b <= 0 ? 0 : 2 * a * b / (a + b);
}

Vec Tangent(float x0, Vec y0, float x1, Vec y1, float x2, Vec y2)
{
    return {Tangent(x0, y0.x, x1, y1.x, x2, y2.x), Tangent(x0, y0.y, x1, y1.y, x2, y2.y),
            Tangent(x0, y0.z, x1, y1.z, x2, y2.z)};
}

/// From a to b in a time of `span` frames, leaving and arriving with the velocities given a frame.
Vec Hermite(Vec a, Vec leaving, Vec b, Vec arriving, float span, float t)
{
    const float t2 = t * t;
    const float t3 = t2 * t;
    return a * (2 * t3 - 3 * t2 + 1) + leaving * (span * (t3 - 2 * t2 + t)) + b * (3 * t2 - 2 * t3) +
           arriving * (span * (t3 - t2));
}

} // namespace

Motion::Motion(const Score& score, const ClipPlan& plan, const Skeleton& skeleton)
    : score(score), plan(plan), skeleton(skeleton)
{
    PlanWay();
    PlaceBall();
    PlanStances();
    for (const Side side : {Left, Right})
        PlanSwings(side);
}

void Motion::PlanWay()
{
    const float end = float(plan.LastFrame());
    std::vector<std::pair<int, float>> paces{{0, plan.fromSpeed}};
    paces.insert(paces.end(), plan.paces.begin(), plan.paces.end());
    paces.emplace_back(plan.LastFrame(), plan.toSpeed);

    const Quat ahead = TurnZ(plan.turn);
    const float turnFrom = plan.ball && plan.turn != 0 ? std::max(1.0f, plan.ball->frame - 8.0f) : 1.0f;
    Vec place;
    for (int frame = 0; frame <= plan.LastFrame(); ++frame) {
        way.push_back(place);
        yaws.push_back(plan.face + plan.turn * Smooth(float(frame), turnFrom, end * 0.9f));
        const float middle = frame + 0.5f;
        Vec velocity;
        if (plan.paces.empty()) { // a sharp turn slows down by itself
            velocity = Mix(Vec{0, -plan.fromSpeed, 0}, ahead * Vec{0, -plan.toSpeed, 0}, Smooth(middle, 2, end - 2));
        } else {
            size_t i = 1;
            while (i + 1 < paces.size() && middle > paces[i].first)
                ++i;
            const float speed = Mix(paces[i - 1].second, paces[i].second,
                                    Smooth(middle, paces[i - 1].first + 1.0f, paces[i].first - 1.0f));
            velocity = TurnZ(plan.turn * Smooth(middle, 2, end - 2)) * Vec{0, -speed, 0};
        }
        place = place + velocity * 0.01f;
    }
    if (!plan.keys[size_t(Part::Shift)].empty())
        for (int frame = 0; frame <= plan.LastFrame(); ++frame) {
            float weight = 0;
            const Vec shift = Keyed(Part::Shift, float(frame), weight);
            way[frame] = way[frame] + Vec{Sign(plan.playing) * shift.y, -shift.x, shift.z};
        }
}

void Motion::PlaceBall()
{
    if (!plan.ball) return;
    const Ball& ball = *plan.ball;
    const Vec root = way[ball.frame];
    if (ball.fixed) {
        ballPlace = Vec{Sign(plan.playing) * ball.fixed->y, -ball.fixed->x, ball.fixed->z};
        return;
    }
    const float reach = ball.reach.value_or(0.34f + 0.08f * Length(VelocityAt(float(ball.frame))));
    ballPlace =
        root + TurnZ(Sign(plan.playing) * ball.angle) * Vec{0, -reach, ball.height ? *ball.height - root.z : 0.16f};
}

Vec Motion::RootAt(float frame) const
{
    const float at = std::clamp(frame, 0.0f, float(plan.LastFrame()));
    const size_t i = std::min(size_t(at), way.size() - 2);
    return Mix(way[i], way[i + 1], at - float(i));
}

float Motion::YawAt(float frame) const
{
    const float at = std::clamp(frame, 0.0f, float(plan.LastFrame()));
    const size_t i = std::min(size_t(at), yaws.size() - 2);
    return Mix(yaws[i], yaws[i + 1], at - float(i));
}

Vec Motion::VelocityAt(float frame) const
{
    const float end = float(plan.LastFrame());
    const float from = std::clamp(frame - 0.5f, 0.0f, end - 1);
    return Flat(RootAt(from + 1) - RootAt(from)) * 100;
}

Vec Motion::FromRoot(Vec seen, Side side, float frame) const
{
    return Flat(RootAt(frame)) + TurnZ(YawAt(frame)) * Vec{Sign(side) * seen.y, -seen.x, seen.z};
}

Vec Motion::ToRoot(Vec place, Side side, float frame) const
{
    const Vec seen = TurnZ(-YawAt(frame)) * (place - Flat(RootAt(frame)));
    return {-seen.y, Sign(side) * seen.x, seen.z};
}

float Motion::StepPhase(float frame) const
{
    float before = 0;
    for (size_t i = 0; i < plan.steps.size(); ++i) {
        const float step = float(plan.steps[i]);
        if (frame <= step) return float(i) + (frame - before) / (step - before);
        before = step;
    }
    return float(plan.steps.size());
}

// ---- feet

Vec Motion::FootPlace(Side side, float frame) const
{
    const GaitStyle style = StyleAt(frame);
    const Vec place = FromRoot({-0.02f - 0.011f * style.speed, style.width, 0}, side, frame);
    return {place.x, place.y, kAnkleHeight};
}

void Motion::PlanStances()
{
    const auto add = [&](Side side, float centre, float from, float to) {
        std::vector<Stance>& list = stances[side];
        const Stance stance{from, to, FootPlace(side, centre), YawAt(centre)};
        const bool stays = !list.empty() && Length(list.back().place - stance.place) < 0.03f &&
                           std::abs(list.back().yaw - stance.yaw) < 10;
        if (stays)
            list.back().to = to;
        else
            list.push_back(stance);
    };
    std::vector<float> centres{0};
    for (const int step : plan.steps)
        centres.push_back(float(step));
    const int last = int(centres.size()) - 1;
    const auto half = [&](int i) {
        const GaitStyle style = StyleAt(centres[i]);
        const float period = i == 0      ? centres[1]
                             : i == last ? centres[i] - centres[i - 1]
                                         : std::min(centres[i] - centres[i - 1], centres[i + 1] - centres[i]);
        return std::min(50 * style.stride / std::max(style.speed, 0.1f), 0.6f * period);
    };

    Side side = plan.firstSwing == Left ? Right : Left;
    if (plan.fromSpeed == 0) add(plan.firstSwing, 0, -kAlways, std::max(2.0f, centres[1] - half(1) - 15));
    for (int i = 0; i <= last; ++i) {
        add(side, centres[i], i == 0 ? -kAlways : centres[i] - half(i), i == last ? kAlways : centres[i] + half(i));
        side = side == Left ? Right : Left;
    }
    if (plan.toSpeed == 0) add(side, centres[last], centres[last] - 4, kAlways);
    for (const Side lifted : {Left, Right})
        for (const auto& [from, to] : plan.lifted[lifted])
            Lift(lifted, from, to);
}

void Motion::Lift(Side side, int from, int to)
{
    std::vector<Stance> kept;
    for (const Stance& stance : stances[side]) {
        if (stance.from < from && from > 0)
            kept.push_back({stance.from, std::min(stance.to, float(from)), stance.place, stance.yaw});
        if (stance.to > to && to < plan.LastFrame()) {
            Stance rest{std::max(stance.from, float(to)), stance.to, stance.place, stance.yaw};
            if (stance.from < from) { // it came down somewhere else
                const float centre = std::min((rest.from + rest.to) / 2, float(plan.LastFrame()));
                rest.place = FootPlace(side, centre);
                rest.yaw = YawAt(centre);
            }
            kept.push_back(rest);
        }
    }
    stances[side] = kept;
}

void Motion::PlanSwings(Side side)
{
    const std::vector<Stance>& list = stances[side];
    const std::vector<Key>& keys = plan.keys[size_t(Part::LeftFoot) + side];
    const float end = float(plan.LastFrame());
    for (size_t i = 0; i <= list.size(); ++i) {
        const float from = i == 0 ? 0 : list[i - 1].to;
        const float to = i == list.size() ? end : list[i].from;
        std::vector<SwingPoint> points;
        const auto stand = [&](const Stance& stance, float frame, float rise) {
            const Vec velocity = ToRoot(stance.place, side, frame + 0.5f) - ToRoot(stance.place, side, frame - 0.5f);
            points.push_back({frame, ToRoot(stance.place, side, frame), velocity + Vec{0, 0, rise}});
        };
        const auto pass = [&](float frame) {
            const GaitStyle style = StyleAt(frame);
            const float span = 0.6f * kStepFrames;
            points.push_back({frame,
                              {style.passAhead, style.width, kAnkleHeight + style.passUp},
                              Vec{style.reachAhead + style.heelBack, 0, style.reachUp - style.heelUp} * (1 / span)});
        };
        if (from < to) {
            if (i > 0) stand(list[i - 1], from, 0.006f);
            bool keyed = false;
            for (const Key& key : keys) {
                if (key.frame < from || key.frame > to) continue;
                const Vec place = key.fromBall ? ToRoot(ballPlace, side, key.frame) + key.value : key.value;
                points.push_back({key.frame, place, std::nullopt});
                keyed = true;
            }
            if (i == 0 && (!keyed || keys.front().frame > 0)) {
                pass(0);
                std::rotate(points.begin(), points.end() - 1, points.end());
            }
            if (!keyed) {
                float passing = (from + to) / 2;
                float before = kStepFrames, after = kStepFrames;
                for (size_t s = 0; s < plan.steps.size(); ++s) {
                    const float step = float(plan.steps[s]);
                    const float previous = s == 0 ? 0 : float(plan.steps[s - 1]);
                    if (step <= from + 3 || step >= to - 3) continue;
                    passing = step;
                    before = step - previous;
                    if (s + 1 < plan.steps.size()) after = plan.steps[s + 1] - step;
                }
                const bool first = i == 0;
                const bool last = i == list.size();
                if (first) passing = 0;
                if (last) passing = end;
                const GaitStyle style = StyleAt(passing);
                const float recover = passing - 0.3f * before;
                const float reach = passing + 0.3f * (first ? float(plan.steps[0]) : after);
                if (!first && recover > from + 2)
                    points.push_back(
                        {recover, {-style.heelBack, style.width, kAnkleHeight + style.heelUp}, std::nullopt});
                if (!first && !last) pass(passing);
                if (!last && reach < to - 2)
                    points.push_back(
                        {reach, {style.reachAhead, style.width, kAnkleHeight + style.reachUp}, std::nullopt});
            }
            if (i < list.size())
                stand(list[i], to, -0.006f);
            else if (!keyed || keys.back().frame < end)
                pass(end);
        }
        swings[side].push_back(std::move(points));
    }
}

// ---- the pose of a frame

/// The value of the keys at a frame, and how much it counts against the run that goes on beneath it.
Vec Motion::Keyed(Part part, float frame, float& weight) const
{
    const std::vector<Key>& keys = plan.keys[size_t(part)];
    weight = 0;
    if (keys.empty()) return {};
    const bool isShift = part == Part::Shift;
    const bool isHand = part == Part::LeftHand || part == Part::RightHand;
    const Side side = Side((size_t(part) - size_t(Part::LeftArm)) % 2);
    const auto value = [&](const Key& key) {
        return key.fromBall && isHand ? ToRoot(ballPlace, side, key.frame) + key.value : key.value;
    };
    const float end = float(plan.LastFrame());
    const Key& first = keys.front();
    const Key& last = keys.back();
    weight = frame < first.frame  ? Smooth(frame, std::max(0.0f, first.frame - 14), first.frame)
             : frame > last.frame ? 1 - Smooth(frame, last.frame, std::min(end, last.frame + 25))
                                  : 1;
    if (frame >= last.frame) return value(last);
    if (frame <= first.frame) return isShift ? value(first) * weight : value(first);
    size_t i = 1;
    while (keys[i].frame < frame)
        ++i;
    const Key& a = keys[i - 1];
    const Key& b = keys[i];
    const Vec leaving =
        i < 2 ? Vec{} : Tangent(keys[i - 2].frame, value(keys[i - 2]), a.frame, value(a), b.frame, value(b));
    const Vec arriving = i + 1 == keys.size()
                             ? Vec{}
                             : Tangent(a.frame, value(a), b.frame, value(b), keys[i + 1].frame, value(keys[i + 1]));
    const float span = b.frame - a.frame;
    return Hermite(value(a), leaving, value(b), arriving, span, (frame - a.frame) / span);
}

Motion::Trunk Motion::TrunkAt(float frame) const
{
    const float end = float(plan.LastFrame());
    const GaitStyle style = StyleAt(frame);
    const float phase = StepPhase(frame) * std::numbers::pi_v<float>;
    const float legs = std::sin(phase) * (plan.firstSwing == Right ? 1.0f : -1.0f); // 1: the right one is ahead
    const float side = Sign(plan.playing);

    Trunk trunk;
    trunk.root = RootAt(frame) + Vec{0, 0, style.bounce * std::sin(phase) * std::sin(phase)};

    // The body leans into what changes its way, but starts and ends as the run of that speed does.
    const Vec change = TurnZ(-YawAt(frame)) * (VelocityAt(frame + 4) - VelocityAt(frame - 4)) * (1 / 0.08f);
    const float free = Smooth(frame, 0, 8) * (1 - Smooth(frame, end - 8, end));
    const float tip = std::clamp(-change.y * 0.9f, -14.0f, 16.0f) * free;
    const float tilt = std::clamp(change.x * 0.9f, -14.0f, 14.0f) * free;

    float weight;
    const Vec hips = Keyed(Part::Hips, frame, weight);
    const Vec run{style.lean + tip, tilt, style.twist * legs};
    trunk.hips = TurnZ(YawAt(frame) + Mix(run.z, side * hips.z, weight)) * TurnX(Mix(run.x, hips.x, weight)) *
                 TurnY(Mix(run.y, side * hips.y, weight));

    const Vec chest = Keyed(Part::Chest, frame, weight);
    const Vec half = Vec{Mix(style.lean * 0.5f, chest.x, weight), Mix(-run.y * 0.4f, side * chest.y, weight),
                         Mix(-1.7f * run.z, side * chest.z, weight)} *
                     0.5f;
    trunk.middle = trunk.chest = TurnZ(half.z) * TurnX(half.x) * TurnY(half.y);
    const Quat middleWorld = trunk.hips * trunk.middle;
    trunk.chestWorld = middleWorld * trunk.chest;
    trunk.chestPlace = trunk.root + skeleton.Offset(Joint::Body) + trunk.hips * skeleton.Offset(Joint::Middle) +
                       middleWorld * skeleton.Offset(Joint::Spine);
    return trunk;
}

/// People look ahead, and at a ball that they are about to play.
Quat Motion::Neck(const Trunk& trunk, float frame) const
{
    Quat gaze = TurnZ(YawAt(frame)) * TurnX(5);
    if (plan.ball) {
        const float contact = float(plan.ball->frame);
        const float eyes = 0.75f * Smooth(frame, 0, 8) * (1 - Smooth(frame, contact + 2, contact + 14));
        const Vec place = trunk.chestPlace + trunk.chestWorld * (skeleton.Offset(Joint::Neck) + Vec{0, 0, 0.15f});
        const Vec seen = TurnZ(-YawAt(frame)) * (ballPlace - place);
        const float turn = std::clamp(std::atan2(seen.x, -seen.y) / kDegree, -60.0f, 60.0f);
        const float down = std::atan2(-seen.z, Length(Flat(seen))) / kDegree;
        gaze = Mix(gaze, TurnZ(YawAt(frame) + turn) * TurnX(std::clamp(down, -50.0f, 50.0f)), eyes);
    }
    const Quat neck = Mix(Quat{}, Inverse(trunk.chestWorld) * gaze, 0.7f);
    float weight;
    const Vec head = Keyed(Part::Head, frame, weight);
    const float side = Sign(plan.playing);
    return Mix(neck, TurnZ(side * head.z) * TurnX(head.x) * TurnY(side * head.y), weight);
}

void Motion::PoseArm(Pose& pose, const Trunk& trunk, Side side, float frame) const
{
    const float s = Sign(side);
    const GaitStyle style = StyleAt(frame);
    const float legs =
        std::sin(StepPhase(frame) * std::numbers::pi_v<float>) * (plan.firstSwing == Right ? 1.0f : -1.0f);
    float weight;
    const Vec keyed = Keyed(Part(size_t(Part::LeftArm) + side), frame, weight);
    const float swing = s * legs * style.armSwing;
    const Vec arm = Mix(Vec{style.armCarry + swing, 14, style.elbow + 0.45f * swing}, keyed, weight);
    Quat upper = trunk.chestWorld * TurnX(-arm.x) * TurnY(-s * arm.y) * TurnZ(-s * 18);
    Quat lower = upper * TurnX(-arm.z);

    const Vec shoulder = trunk.chestPlace +
                         trunk.chestWorld * skeleton.Offset(side == Left ? Joint::LeftShoulder : Joint::RightShoulder);
    const Vec out = trunk.chestWorld * Vec{s * 0.7f, 0.3f, -0.65f};
    const auto reach = [&](Vec hand, float share) {
        const LimbTurn turn = skeleton.ArmTo(shoulder, hand, out);
        upper = Mix(upper, turn.upper, share);
        lower = Mix(lower, turn.lower, share);
    };
    const Vec hold = Keyed(Part(size_t(Part::LeftHold) + side), frame, weight);
    if (weight > 0) reach(trunk.chestPlace + trunk.chestWorld * Vec{s * hold.y, -hold.x, hold.z}, weight);
    const Vec hand = Keyed(Part(size_t(Part::LeftHand) + side), frame, weight);
    if (weight > 0) reach(FromRoot(hand, side, frame), weight);

    const size_t joint = size_t(side == Left ? Joint::LeftShoulder : Joint::RightShoulder);
    pose.turned[joint] = Inverse(trunk.chestWorld) * upper;
    pose.turned[joint + 1] = Inverse(upper) * lower;
}

void Motion::PoseLeg(Pose& pose, const Trunk& trunk, Side side, float frame) const
{
    const float s = Sign(side);
    const size_t joint = size_t(side == Left ? Joint::LeftThigh : Joint::RightThigh);
    const Vec hip = trunk.root + skeleton.Offset(Joint::Body) + trunk.hips * skeleton.Offset(Joint(joint));
    const Vec ahead = trunk.hips * Vec{s * 0.12f, -1, 0};

    /// The ankle and the foot's turn while it stands; the heel rises when the leg can't reach or pushes off.
    const auto stand = [&](const Stance& stance, float at, Quat& foot) {
        const Quat yaw = TurnZ(stance.yaw + s * 6);
        const Vec toe = stance.place + yaw * Vec{0, -kToeAhead, -kAnkleHeight};
        const float speed = Length(VelocityAt(at));
        float heel = stance.to < float(plan.LastFrame()) ? 6 * speed * Smooth(at, stance.to - 7, stance.to) : 0;
        for (;; heel += 2) {
            foot = yaw * TurnX(heel);
            const Vec ankle = toe + foot * Vec{0, kToeAhead, kAnkleHeight};
            if (heel >= 70 || Length(ankle - hip) < skeleton.LegLength() * 0.99f) return ankle;
        }
    };

    const std::vector<Stance>& list = stances[side];
    size_t next = 0; // the first stance that isn't over
    while (next < list.size() && list[next].to < frame)
        ++next;
    Quat foot;
    Vec ankle;
    const bool stands = next < list.size() && list[next].from <= frame;
    if (stands) {
        ankle = stand(list[next], frame, foot);
    } else {
        const std::vector<SwingPoint>& points = swings[side][next];
        size_t i = 1;
        while (i + 1 < points.size() && points[i].frame < frame)
            ++i;
        if (points.size() < 2) {
            ankle = FromRoot(points.empty() ? Vec{0, 0.1f, 0.1f} : points[0].place, side, frame);
        } else {
            const auto velocity = [&](size_t at) {
                if (points[at].velocity) return *points[at].velocity;
                if (at == 0 || at + 1 == points.size()) return Vec{};
                const SwingPoint& before = points[at - 1];
                const SwingPoint& after = points[at + 1];
                return (after.place - before.place) * (1 / (after.frame - before.frame));
            };
            const SwingPoint& a = points[i - 1];
            const SwingPoint& b = points[i];
            const float span = b.frame - a.frame;
            const float t = std::clamp((frame - a.frame) / span, 0.0f, 1.0f);
            ankle = FromRoot(Hermite(a.place, velocity(i - 1), b.place, velocity(i), span, t), side, frame);
        }
    }

    const LimbTurn leg = skeleton.LegTo(hip, ankle, ahead);
    if (!stands) {
        float weight;
        const Vec keyed = Keyed(Part(size_t(Part::LeftToe) + side), frame, weight);
        const Vec toe = Mix(Vec{22, 4, 0}, keyed, weight);
        foot = leg.lower * TurnZ(s * toe.y) * TurnX(toe.x);
        Quat standing;
        if (next > 0) {
            stand(list[next - 1], list[next - 1].to, standing);
            foot = Mix(standing, foot, Smooth(frame, list[next - 1].to, list[next - 1].to + 6));
        }
        if (next < list.size()) {
            standing = TurnZ(list[next].yaw + s * 6);
            foot = Mix(foot, standing, Smooth(frame, list[next].from - 6, list[next].from));
        }
    }
    pose.turned[joint] = Inverse(trunk.hips) * leg.upper;
    pose.turned[joint + 1] = Inverse(leg.upper) * leg.lower;
    pose.turned[joint + 2] = Inverse(leg.lower) * foot;
}

Pose Motion::At(int frame) const
{
    const Trunk trunk = TrunkAt(float(frame));
    Pose pose;
    pose.root = trunk.root;
    pose.turned[size_t(Joint::Body)] = trunk.hips;
    pose.turned[size_t(Joint::Middle)] = trunk.middle;
    pose.turned[size_t(Joint::Spine)] = trunk.chest;
    pose.turned[size_t(Joint::Neck)] = Neck(trunk, float(frame));
    for (const Side side : {Left, Right}) {
        PoseArm(pose, trunk, side, float(frame));
        PoseLeg(pose, trunk, side, float(frame));
    }
    return pose;
}

} // namespace drevan::clips
