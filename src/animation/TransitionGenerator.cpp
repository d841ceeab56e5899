/*
 * Makes new clips that lead from the movement at the start of one template to the movement at the
 * end of another. GenerateTransitions tries each ordered pair of templates, including a template
 * with itself, with nine turns, so two templates give 36 candidates. IsPossible drops those that
 * are too abrupt, and Fill blends the others track by track. The root's path is summed up from
 * velocities instead of being blended from positions, and the body gets the turn and a lean on top
 * of its blend.
 */
#include "animation/TransitionGenerator.h"

#include "animation/AnimationDatabase.h"
#include "data/GameplayUtil.h"
#include "math/GameLog.h"
#include "math/SVector3.h"

#include <fmt/core.h>

#include <set>

namespace drevan {

namespace {

/// The angles by which a body can turn during a transition, in 1/100 of pi.
constexpr int kTurns[] = {0, 25, -25, 50, -50, 75, -75, 99, -99};

constexpr SFix PartOfPi(int hundredths) { return SFix::Lerp(SFix::kPi, hundredths, 100); }

/// Frames in which the root always gets a key, even if the templates have none.
constexpr int kRootFrames[] = {1, 2, 6, 10, 14, 18, 22, 23};
/// The length of the blend, which starts at frame 1.
constexpr int kBlendFrames = 22;

class Transition {
public:
    // Keeps references to both templates, so they must outlive it. Members are initialised in
    // order of declaration: bodyTurn needs `from` and `to`, and pace needs both levels.
    Transition(const HumanoidAnimation& from, const HumanoidAnimation& to, SFix turn)
        : from(from), to(to), turn(turn), startVelocity(from.StartVelocity()),
          endVelocity(to.EndVelocity().RotatedXY(turn)), startLevel(Level(from.StartSpeed())),
          endLevel(Level(to.EndSpeed())), pace(FixMath::InverseLerp(startLevel + endLevel, 0, 6))
    {
    }

    bool IsPossible() const
    {
        const auto isWithin = [](SFix angle, SFix limit) { return SFix::Abs(angle) <= limit + SFix::kDot01; };
        const bool isStraight = isWithin(turn, PartOfPi(25)), looksAhead = isWithin(to.EndYawOffset(), PartOfPi(25));
        const int gain = endLevel - startLevel;
        if (gain > 1 || gain < -2) return false;        // no sudden sprint, and no dead stop from one
        if (endLevel == 2 && !looksAhead) return false; // no fast running sideways
        if (startLevel == 3 && endLevel == 1 && !(isStraight && looksAhead)) return false;
        if (startLevel + endLevel >= 5 && !isStraight) return false;
        if (startLevel > 0 && endLevel > 0 && !isWithin(turn, PartOfPi(50))) return false;
        // Both turns add up in the body: 135 and 90 degrees make 225, more than half a turn, and
        // are rejected, while -135 and 90 pass.
        return isWithin(turn + bodyTurn, SFix::kPi);
    }

    std::string Name() const
    {
        const auto degrees = [](SFix angle) { return (angle / SFix::kPi * 180).ToString(); };
        return fmt::format("autogen [v{} b{}] => [v{} b{} a{}]", startLevel, degrees(from.StartYaw()), endLevel,
                           degrees(to.EndYawOffset()), degrees(turn));
    }

    /// Replaces the keys of a clip.
    void Fill(HumanoidAnimation& clip) const
    {
        // Only tracks that the clip already has are filled. UpdateDerived comes last because it
        // reads the new keys.
        clip.ClearKeys();
        for (size_t i = 0; i < clip.Tracks().size(); ++i)
            FillTrack(clip, static_cast<int>(i));
        clip.ikClips = to.ikClips;
        clip.UpdateDerived();
    }

private:
    static int Level(SFix speed) { return GameplayUtil::GaitLevel(AnimationDatabase::GaitOfSpeed(speed), false); }

    void FillTrack(HumanoidAnimation& clip, int track) const
    {
        const std::string name = clip.Tracks()[track].name;
        // The set sorts the frames of both templates. The order matters, as `place` and, on the
        // body track, `change` carry over from key to key.
        std::set<int> frames;
        for (const HumanoidAnimation* source : {&from, &to})
            if (const PoseTrack* keyed = source->FindTrack(name))
                for (const PoseKey& key : keyed->keys)
                    frames.insert(key.frame);
        if (track == 0) frames.insert(std::begin(kRootFrames), std::end(kRootFrames));

        IntVector3 change = (endVelocity - startVelocity) * 4;
        IntVector3 place;
        int lastFrame = 0;
        for (const int frame : frames) {
            // Frame 1 gives 0, frame 12 gives 0.5, and from frame 23 on it stays at 1.
            const SFix progress = SFix(FixMath::ClampInt(frame - 1, 0, kBlendFrames)) / kBlendFrames;
            // The smaller the exponent, the earlier the blend rises. A pace of 0.5 and a change of
            // 100000 give 0.3 + 0.2 + 0.15 = 0.65, which lifts a progress of 0.5 to about 0.64.
            const SFix exponent = SFix::kDotThree + SFix::kDotFour * pace +
                                  SFix::kDotThree * FixMath::InverseLerpToSFix(change.Length(), 0, 200000);
            const SFix weight = FixMath::SineEase(SFix::Pow(progress, exponent), SFix::kDotSeven);

            BonePose a, b;
            from.SampleBone(name, frame, a);
            to.SampleBone(name, frame, b);
            BonePose pose;
            if (track == 1) {
                // Blends the body's turn separately: over half a turn, a Slerp could go the other way round than
                // IsPossible() has checked.
                const auto turned = [](SFix angle) { return IntQuaternion::FromAngleAxis(angle, SVector3::SV001); };
                // Weight 0 still gives a, and weight 1 gives b, since the two opposite turns then
                // cancel out.
                pose.rotation = turned(bodyTurn * weight) * a.rotation.Slerp(turned(-bodyTurn) * b.rotation, weight);
                // Turn and lean are multiplied on the left, so that they act along the axes of the
                // ground and not those of the turned body.
                pose.rotation = Lean(progress, weight, change) * (Turn(progress, weight) * pose.rotation);
            } else {
                pose.rotation = a.rotation.Slerp(b.rotation, weight);
            }
            if (track == 0) {
                const int passed = frame - lastFrame;
                // 100 frames make a second, so a velocity of 40000 over 4 frames adds 1600, or 16
                // cm.
                place += startVelocity * passed / 100 * (1 - weight) + endVelocity * passed / 100 * weight;
                // Replaces the summed height with a blend of the templates' heights, so that it
                // can't drift.
                place.z = (a.position * (1 - weight) + b.position * weight).z;
                pose.position = place;
                lastFrame = frame;
            }
            clip.AddKey(name, frame, pose);
        }
    }

    IntQuaternion Turn(SFix progress, SFix weight) const
    {
        // Both parts reach 1 at the end, which completes the turn. A weight of 0.8 and a progress
        // of 0.5 give 0.56 + 0.15 = 0.71 of it.
        const SFix angle = turn * (weight * SFix::kDotSeven + progress * SFix::kDotThree);
        return IntQuaternion::FromAngleAxis(angle, SVector3::SV001);
    }

    /// Leans the body into the change of velocity, most of all halfway through. `change` decreases with each frame.
    IntQuaternion Lean(SFix progress, SFix weight, IntVector3& change) const
    {
        const IntVector3 velocity = startVelocity * (1 - weight) + endVelocity * weight;
        // Halves the change at rest and keeps three quarters of it at 4 m/s. This alters the
        // caller's value, so it must run once per key, in frame order.
        change *= SFix::kHalf + SFix::kHalf * velocity.Length() / 80000;
        const SFix angle = FixMath::Unscaled(change.Length()) * SFix::FromRatio(1, 1000) *
                           (SFix::kHalf + SFix::kHalf * SFix::Sin(progress * SFix::kPi));
        const SFix heading = change.NormalizedOr(IntVector3::Zero).Heading();
        return IntQuaternion::FromAngleAxis(angle, SVector3::SV010.GetRotated2D(heading));
    }

    const HumanoidAnimation& from;
    const HumanoidAnimation& to;
    const SFix turn;
    // Wrapped to the shorter way round: 135 - (-135) = 270 degrees becomes -90.
    const SFix bodyTurn = FixMath::WrapSFix(-SFix::kPi, SFix::kPi, to.EndYawOffset() - from.StartYaw());
    const IntVector3 startVelocity;
    const IntVector3 endVelocity;
    const int startLevel;
    const int endLevel;
    const SFix pace; ///< 0 at rest, 1 for a sprint throughout
};

} // namespace

std::vector<HumanoidAnimation> GenerateTransitions(std::span<const HumanoidAnimation> templates)
{
    std::vector<HumanoidAnimation> transitions;
    if (templates.size() < 2) {
        if (!templates.empty()) GameLog::Error("Transitions between animations need at least two templates");
        return transitions;
    }
    for (const HumanoidAnimation& from : templates) {
        for (const HumanoidAnimation& to : templates) {
            for (const int turn : kTurns) {
                const Transition transition(from, to, PartOfPi(turn));
                if (!transition.IsPossible()) continue;
                // The copy supplies the list of tracks for Fill and whatever isn't replaced below.
                // As it is the second template, there must be at least two.
                HumanoidAnimation& clip = transitions.emplace_back(templates[1]);
                transition.Fill(clip);
                clip.SetName(transition.Name());
                clip.properties.priority = 1;
            }
        }
    }
    return transitions;
}

} // namespace drevan
