#include "clips/Footwork.h"

#include "clips/Curve.h"

#include <limits>

namespace drevan::clips {

namespace {

constexpr float kAnkleHeight = 0.08f;
constexpr float kToeAhead = 0.13f; // from the ankle to the ball of the foot, on which it rolls
constexpr float kToesOut = 6;
constexpr float kAlways = std::numeric_limits<float>::infinity();

constexpr float kStepFrames = 27;     // length of a step at full speed
constexpr float kHalfReach = 0.3f;    // from passing the other leg to the widest reach, as a share of a step
constexpr float kLongestStand = 0.6f; // before and after the middle of a stance, as a share of the step on that side
constexpr float kSwingFromRest = 15;
constexpr float kRollFrames = 7; // in which a foot leaves the ground or comes down

Side Other(Side side) { return side == Left ? Right : Left; }

} // namespace

Footwork::Footwork(const ClipPlan& plan, const RootMotion& rootMotion, float legLength, HipAt hipAt)
    : plan(plan), rootMotion(rootMotion), legLength(legLength), hipAt(std::move(hipAt))
{
    PlanStances();
    for (const Side side : {Left, Right})
        for (size_t next = 0; next <= stances[side].size(); ++next)
            swings[side].push_back(PlanSwing(side, next));
}

/// A run puts one foot down at each step. Clips that start or end at rest have the other foot on the ground as well.
void Footwork::PlanStances()
{
    const float end = rootMotion.End();
    std::vector<float> centres{0};
    centres.insert(centres.end(), plan.steps.begin(), plan.steps.end());
    const size_t last = centres.size() - 1;
    if (plan.toSpeed == 0) centres[last] = std::min(end, std::max(rootMotion.StopFrame() + 6, centres[last - 1] + 14));

    // A foot stands while the body travels over it by one stride: half before the middle of the stance, half after.
    const auto passed = [&](float frame) { return Flat(rootMotion.RootAt(frame)) - rootMotion.GroundOffsetAt(frame); };
    const auto stand = [&](size_t i, int direction) {
        const float centre = centres[i];
        const float longest = kLongestStand * std::abs(centres[i + direction] - centre);
        const float half = rootMotion.StyleAt(centre).stride / 2;
        float frames = 0;
        while (frames < longest && (passed(centre + direction * (frames + 0.5f)) - passed(centre)).Length() < half)
            frames += 0.5f;
        return centre + direction * frames;
    };

    Side side = Other(plan.firstSwing);
    if (plan.fromSpeed == 0) AddStance(Other(side), 0, -kAlways, std::max(2.0f, stand(1, -1) - kSwingFromRest));
    for (size_t i = 0; i <= last; ++i, side = Other(side))
        AddStance(side, i == last ? end : centres[i], i == 0 ? -kAlways : stand(i, -1),
                  i == last ? kAlways : stand(i, 1));
    if (plan.toSpeed == 0) AddStance(side, end, std::min(centres[last] + 10, end - 4), kAlways);

    for (const Side foot : {Left, Right}) {
        for (const auto& [from, to] : plan.lifted[foot])
            Lift(foot, float(from), float(to));
        StandWithinReach(foot);
    }
}

Stance Footwork::StanceFor(Side side, float centre, float from, float to) const
{
    const GaitStyle style = rootMotion.StyleAt(centre);
    const Vec behind{-0.02f - 0.012f * style.speed, 0, 0};
    const Vec place = rootMotion.FromRoot(FromRun({0, style.width, 0}, side, centre) + behind, side, centre);
    // Feet point between where the body faces and where it goes, unless it goes backwards.
    const Vec direction = rootMotion.DirectionAt(centre);
    const float yaw = rootMotion.YawAt(centre) - 20 * direction.y * Smooth(direction.x, -0.7f, 0);
    return {from, to, Vec{place.x, place.y, kAnkleHeight} - rootMotion.GroundOffsetAt(centre), yaw};
}

void Footwork::AddStance(Side side, float centre, float from, float to)
{
    std::vector<Stance>& list = stances[side];
    const Stance stance = StanceFor(side, centre, from, to);
    const bool stays = !list.empty() && (list.back().position - stance.position).Length() < 0.03f &&
                       std::abs(list.back().yaw - stance.yaw) < 10;
    if (stays)
        list.back().to = to;
    else
        list.push_back(stance);
}

void Footwork::Lift(Side side, float from, float to)
{
    std::vector<Stance> kept;
    for (const Stance& stance : stances[side]) {
        if (stance.from < from && from > 0)
            kept.push_back({stance.from, std::min(stance.to, from), stance.position, stance.yaw});
        if (stance.to <= to || to >= rootMotion.End()) continue;
        if (stance.from < from)
            kept.push_back(StanceFor(side, std::min((to + stance.to) / 2, rootMotion.End()), to, stance.to));
        else
            kept.push_back({std::max(stance.from, to), stance.to, stance.position, stance.yaw});
    }
    stances[side] = kept;
}

void Footwork::StandWithinReach(Side side)
{
    for (Stance& stance : stances[side]) {
        const auto cut = [&](float& edge, float by) {
            while (edge > 0 && edge < rootMotion.End() && stance.from + 1 < stance.to &&
                   !Standing(stance, side, edge).reaches)
                edge += by;
        };
        cut(stance.from, 0.5f);
        cut(stance.to, -0.5f);
    }
}

size_t Footwork::NextStance(Side side, float frame) const
{
    size_t next = 0;
    while (next < stances[side].size() && stances[side][next].to < frame)
        ++next;
    return next;
}

const Stance* Footwork::StanceAt(Side side, float frame) const
{
    const size_t next = NextStance(side, frame);
    return next < stances[side].size() && stances[side][next].from <= frame ? &stances[side][next] : nullptr;
}

/// The heel rises when the leg can't reach the ground, or when it pushes off.
Foot Footwork::Standing(const Stance& stance, Side side, float frame) const
{
    const Vec hip = hipAt(side, frame);
    const Quat yaw = TurnZ(stance.yaw + Sign(side) * kToesOut);
    const Vec toe = stance.position + rootMotion.GroundOffsetAt(frame) + yaw * Vec{0, -kToeAhead, -kAnkleHeight};
    float heel = 5 * rootMotion.VelocityAt(frame).Length() * Smooth(frame, stance.to - kRollFrames, stance.to);
    for (;; ++heel) {
        const Quat turn = yaw * TurnX(heel);
        const Vec ankle = toe + turn * Vec{0, kToeAhead, kAnkleHeight};
        const bool reaches = (ankle - hip).Length() < legLength * 0.992f;
        if (reaches || heel >= 60) return {ankle, turn, reaches};
    }
}

Vec Footwork::FromRun(Vec foot, Side side, float frame) const
{
    const Vec direction = rootMotion.DirectionAt(frame);
    const float aside = direction.y * Sign(side);
    const float lift = std::max(0.8f, 0.5f + 0.5f * direction.x); // feet stay low in a run backwards
    // Sideways, the foot that follows crosses in front of the other one.
    return {foot.x * direction.x + 0.09f * aside, foot.y - foot.x * aside, kAnkleHeight + foot.z * lift};
}

/// Returns the point where a foot passes the standing leg. Clips that start or end in a run do so at this point.
Footwork::SwingPoint Footwork::Passing(Side side, float frame) const
{
    const GaitStyle style = rootMotion.StyleAt(frame);
    const Vec behind = FromRun({-style.heelBack, 0, style.heelUp}, side, frame);
    const Vec ahead = FromRun({style.reachAhead, 0, style.reachUp}, side, frame);
    return {frame, FromRun({style.passAhead, style.width, style.passUp}, side, frame),
            (ahead - behind) * (1 / (2 * kHalfReach * kStepFrames))};
}

/// Returns the point where a foot leaves its stance or comes down on it. `inside` is -1 if the stance ends at `frame`,
/// and 1 if it begins there.
Footwork::SwingPoint Footwork::Touching(const Stance& stance, Side side, float frame, float inside) const
{
    const Vec place = rootMotion.ToRoot(Standing(stance, side, frame).ankle, side, frame);
    const Vec near = rootMotion.ToRoot(Standing(stance, side, frame + inside).ankle, side, frame + inside);
    return {frame, place, (near - place) * (1 / inside)};
}

/// Plans the swing that leads to the stance with the index `next`, or the one after the last stance. The first swing
/// begins with the clip, and the last one ends with it. The foot moves through the clip's keys for that time if there
/// are any, otherwise as in a run.
Footwork::Swing Footwork::PlanSwing(Side side, size_t next) const
{
    const std::vector<Stance>& list = stances[side];
    const bool isFirst = next == 0;
    const bool isLast = next == list.size();
    const float from = isFirst ? 0 : list[next - 1].to;
    const float to = isLast ? rootMotion.End() : list[next].from;
    if (from >= to) return {};

    Swing keyed;
    for (const Key& key : rootMotion.LimbKeys(Part::LeftFoot, side))
        if (key.frame >= from && key.frame <= to) keyed.push_back({key.frame, key.value});

    Swing swing;
    if (!isFirst)
        swing.push_back(Touching(list[next - 1], side, from, -1));
    else if (keyed.empty() || keyed.front().frame > from)
        swing.push_back(Passing(side, from));
    if (keyed.empty())
        AddRun(swing, side, next, from, to);
    else
        swing.insert(swing.end(), keyed.begin(), keyed.end());
    if (!isLast)
        swing.push_back(Touching(list[next], side, to, 1));
    else if (keyed.empty() || keyed.back().frame < to)
        swing.push_back(Passing(side, to));
    return swing;
}

/// Adds the points of a run: the heel comes up behind, the foot passes the standing leg and reaches ahead.
void Footwork::AddRun(Swing& swing, Side side, size_t next, float from, float to) const
{
    const bool isFirst = next == 0;
    const bool isLast = next == stances[side].size();
    float passing = isFirst ? from : isLast ? to : (from + to) / 2;
    float before = kStepFrames;
    float after = isFirst ? float(plan.steps[0]) : kStepFrames;
    for (size_t i = 0; i < plan.steps.size(); ++i) {
        const float step = float(plan.steps[i]);
        if (isFirst || step <= from + 3 || step >= to + (isLast ? 1 : -3)) continue;
        passing = step;
        before = step - (i == 0 ? 0 : float(plan.steps[i - 1]));
        if (i + 1 < plan.steps.size()) after = float(plan.steps[i + 1]) - step;
    }
    const GaitStyle style = rootMotion.StyleAt(passing);
    const float behind = passing - kHalfReach * before;
    const float ahead = passing + kHalfReach * after;
    if (!isFirst && behind > from + 2)
        swing.push_back({behind, FromRun({-style.heelBack, style.width, style.heelUp}, side, behind)});
    if (!isFirst && !isLast) swing.push_back(Passing(side, passing));
    if (!isLast && ahead < to - 2)
        swing.push_back({ahead, FromRun({style.reachAhead, style.width, style.reachUp}, side, ahead)});
}

Vec Footwork::Swinging(Side side, float frame) const
{
    const Swing& points = swings[side][NextStance(side, frame)];
    const auto velocity = [&](size_t i) {
        if (points[i].velocity) return *points[i].velocity;
        if (i == 0 || i + 1 == points.size()) return Vec{};
        return (points[i + 1].position - points[i - 1].position) * (1 / (points[i + 1].frame - points[i - 1].frame));
    };
    size_t next = 1;
    while (next + 1 < points.size() && points[next].frame < frame)
        ++next;
    if (next >= points.size())
        return rootMotion.FromRoot(points[0].position, side, frame); // a single key holds the foot
    const SwingPoint& a = points[next - 1];
    const SwingPoint& b = points[next];
    const float span = b.frame - a.frame;
    const float t = std::clamp((frame - a.frame) / span, 0.0f, 1.0f);
    return rootMotion.FromRoot(Hermite(a.position, velocity(next - 1), b.position, velocity(next), span, t), side,
                               frame);
}

Quat Footwork::SwingingTurn(Quat free, Side side, float frame) const
{
    const std::vector<Stance>& list = stances[side];
    const size_t next = NextStance(side, frame);
    if (next > 0) {
        const float lift = list[next - 1].to;
        free = Mix(Standing(list[next - 1], side, lift).turn, free, Smooth(frame, lift, lift + kRollFrames));
    }
    if (next < list.size()) {
        const float land = list[next].from;
        free = Mix(free, Standing(list[next], side, land).turn, Smooth(frame, land - kRollFrames, land));
    }
    return free;
}

} // namespace drevan::clips
