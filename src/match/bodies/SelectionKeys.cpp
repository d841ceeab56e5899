/*
 * Scores animation clips against a wanted movement and narrows a list of them to those that end
 * like the best one. A MoveTarget holds the wish in the body's own frame, and the key functions
 * turn a clip and that wish into one integer. ClipRanking sorts by such keys with stable sorts, so
 * the key sorted last matters most and the earlier ones break its ties. Its two narrowing methods
 * sort first and then measure the other clips against the new front clip. Integer angles are in
 * 1/10000 rad, SFix angles in rad.
 */
#include "match/bodies/SelectionKeys.h"

#include "animation/AnimationQuery.h"
#include "data/GameplayUtil.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

constexpr SFix PartOfPi(int thousandths) { return SFix::FromRatio(thousandths, 1000) * SFix::kPi; }

Gait StartGaitOf(const HumanoidAnimation& clip) { return AnimationDatabase::GaitOfSpeedKey(clip.StartSpeedKey()); }
Gait EndGaitOf(const HumanoidAnimation& clip) { return AnimationDatabase::GaitOfSpeedKey(clip.EndSpeedKey()); }

/// Returns the share of the speed that a turn costs, in 1/10000: 0 straight on, and more at higher speeds.
int64_t TurnWeight(IntVector3 velocity, IntVector3 wanted)
{
    const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(wanted.NormalizedOr(velocity), velocity));
    // Equals (1 - cos turn) / 2: 0 straight on, 0.5 at 90 degrees, 1 at a full reversal. At 7.5
    // m/s or more, a turn of 90 degrees therefore costs 0.5 * 0.9, or 4500.
    const SFix share = SFix::Sin(turn - SFix::kPiOver2) / 2 + 0.5_fix;
    const SFix pace = SFix::Clamp(SFix(velocity.Length()) / 75000, 0, 1);
    return FixMath::Scaled(pace * share * 0.9_fix);
}

int64_t WrapAngleL(int64_t angle) { return FixMath::Wrap(-FixMath::kPiL, FixMath::kPiL, angle); }

template <size_t n>
SFix Nearest(const std::array<SFix, n>& angles, SFix angle)
{
    // On a tie the earlier entry wins. The difference isn't wrapped, so angles just either side of
    // a half turn count as far apart.
    return *std::ranges::min_element(angles, {}, [angle](SFix entry) { return SFix::Abs(entry - angle); });
}

/// Returns the yaw at which the clip leaves the body, rounded to the common angles.
SFix SnappedEndAngle(const HumanoidAnimation& clip)
{
    static constexpr std::array<SFix, 7> kFacingAngles = {
        0, PartOfPi(250), -PartOfPi(250), SFix::kPiOver2, -SFix::kPiOver2, PartOfPi(750), -PartOfPi(750)};
    return Nearest(kFacingAngles, clip.EndYawOffset()) + SnapToNearestAngle(clip.EndMoveAngle());
}

} // namespace

MoveTarget::MoveTarget(IntVector3 direction, Gait gait, SFix speedNow, IntVector3 offset)
    : direction(direction), endAngle(IntVector3::SignedAngleXYL(direction, IntVector3::NegAxisY)), offset(offset)
{
    // The target is relative to the body, so the current speed points along the clips' forward
    // axis.
    const IntVector3 velocity{0, -FixMath::Scaled(speedNow), 0};
    const IntVector3 wanted = direction * AnimationDatabase::GaitSpeedKey(gait) / FixMath::kUnit;
    endVelocity = wanted * (FixMath::kUnit - TurnWeight(velocity, wanted)) / FixMath::kUnit;
}

IntVector3 SnapToReferenceDirection(IntVector3 direction)
{
    constexpr IntVector3 forward = IntVector3::NegAxisY;
    static const std::array<IntVector3, 7> kDirections = {
        forward,
        forward.RotatedXYL(-7854),
        forward.RotatedXYL(7854),
        forward.RotatedXYL(-15708),
        forward.RotatedXYL(15708),
        forward.RotatedXYL(-23562),
        forward.RotatedXYL(23562),
    };
    // All entries have the same length, so the largest dot product means the smallest angle. A
    // zero direction yields straight ahead, the first of the equals.
    return *std::ranges::max_element(kDirections, {}, [&](IntVector3 d) { return IntVector3::Dot(d, direction); });
}

SFix SnapToNearestAngle(SFix angle)
{
    static constexpr std::array<SFix, 11> kEndAngles = {
        0,
        PartOfPi(111),
        -PartOfPi(111),
        PartOfPi(250),
        -PartOfPi(250),
        PartOfPi(500),
        -PartOfPi(500),
        PartOfPi(750),
        -PartOfPi(750),
        PartOfPi(999),
        -PartOfPi(999),
    };
    return Nearest(kEndAngles, angle);
}

int64_t SelectionKeys::EndDirection(const HumanoidAnimation& clip, const MoveTarget& target)
{
    constexpr int64_t kCorrectable = 3141; // how far a path can be bent away from its clip
    const int64_t end = FixMath::Scaled(clip.EndMoveAngle());
    const int64_t off = WrapAngleL(target.endAngle - end);
    // Only the part of the error that bending can't remove counts for the facing. If the target
    // and the point to face are both at 15708 and the clip ends at 7854 without a yaw offset, the
    // path reaches 10995; the key is 7854 / 30 + 4713 / 20 = 496.
    const int64_t reached = end + FixMath::Clamp(off, -kCorrectable, kCorrectable);
    const IntVector3 toPoint = (target.offset - clip.EndRootOffset()).NormalizedOr(IntVector3::NegAxisY);
    const int64_t toLook = IntVector3::SignedAngleXYL(toPoint, IntVector3::NegAxisY);
    return std::abs(off) / 30 + std::abs(WrapAngleL(reached + FixMath::Scaled(clip.EndYawOffset()) - toLook)) / 20;
}

int64_t SelectionKeys::EndVelocity(const HumanoidAnimation& clip, const MoveTarget& target)
{
    // The bonus for ending along the wanted line can push the key below zero; only the order of
    // the keys matters.
    return (target.endVelocity - clip.EndVelocity()).Length() -
           4 * std::abs(IntVector3::Dot(target.direction, clip.SnappedEndDirection()));
}

int64_t SelectionKeys::TargetAlignment(const HumanoidAnimation& clip, const MoveTarget& target)
{
    const SFix limit = 0.1_fix * SFix::kPi;
    const IntVector3 toPoint = (target.offset - clip.EndRootOffset()).NormalizedOr(IntVector3::NegAxisY);
    const SFix turn = IntVector3::SignedAngleXY(target.direction, clip.EndMoveDirection());
    const IntVector3 end = clip.EndMoveDirection().RotatedXY(SFix::Clamp(turn, -limit, limit));
    const IntVector3 look =
        clip.EndYawOffsetDirection().RotatedXY(IntVector3::SignedAngleXY(end, IntVector3::NegAxisY));
    const SFix radians = SFix::ToInt(IntVector3::SignedAngleXY(look, toPoint));
    // The yaw offset adds at most about 0.16 for a half turn, so it decides only between clips
    // with the same whole radians. The raw value keeps that fraction in the integer key.
    return (SFix::Abs(radians) + SFix::Abs(clip.EndYawOffset()) / 20).rawValue;
}

int64_t SelectionKeys::Foot(const HumanoidAnimation& clip, FootSide side)
{
    return clip.Foot() != side && StartGaitOf(clip) != Gait::Idle;
}

/// The direction has to come from SnapToReferenceDirection().
int64_t SelectionKeys::StartDirection(const HumanoidAnimation& clip, IntVector3 direction)
{
    // A clip that starts from standing fits any direction.
    if (StartGaitOf(clip) == Gait::Idle) return 0;
    return std::abs(IntVector3::SignedAngleXYL(SnapToReferenceDirection(clip.StartFacing()), direction));
}

int64_t SelectionKeys::StartGait(const HumanoidAnimation& clip, Gait gait)
{
    const auto level = [](Gait g) { return GameplayUtil::GaitLevel(g, false); };
    // With wanted level 3, start 1 and end 2 the key is 2 * 2 + 1 = 5; with end 1 it is 4.
    const int32_t wanted = level(gait), start = level(StartGaitOf(clip)), end = level(EndGaitOf(clip));
    // Half a level extra for a start outside the range between the wanted gait and the end gait.
    return std::abs(start - wanted) * 2 + (start > std::max(wanted, end)) + (start < std::min(wanted, end));
}

int64_t SelectionKeys::BumpDirection(const HumanoidAnimation& clip, IntVector3 direction)
{
    return -IntVector3::Dot(clip.properties.bumpDirection, direction);
}

void ClipRanking::KeepBestDirectionAnims(const MoveTarget& target, PlayerAction action, SFix tolerance, bool strict,
                                         int32_t levelTolerance)
{
    if (clips.empty()) return;
    StableSortByKey([&](const HumanoidAnimation& clip) { return SelectionKeys::EndVelocity(clip, target); });
    // Usual clips move to the front, and the order by velocity survives within both groups. This
    // has to happen before First() is read, as that clip sets the standard for the rest.
    if (strict && action != PlayerAction::Movement) StableSortByKey(SelectionKeys::BaseAnim);
    const DirectionSector& best = database.GetSector(First().properties.endSector);
    const auto level = [](const DirectionSector& sector) { return GameplayUtil::GaitLevel(sector.level, true); };
    KeepLike([&](const HumanoidAnimation& clip) {
        const DirectionSector& sector = database.GetSector(clip.properties.endSector);
        if (strict) return sector.id == best.id;
        // Last-ditch clips are excused from the speed check, but not from the one on the angle.
        return (clip.properties.lastDitch || std::abs(level(sector) - level(best)) <= levelTolerance) &&
               SFix::Abs(sector.angle - best.angle) <= tolerance;
    });
}

void ClipRanking::KeepBestDirectionByAngle(const MoveTarget& target, PlayerAction action, SFix tolerance, bool strict)
{
    if (clips.empty()) return;
    StableSortByKey([&](const HumanoidAnimation& clip) { return SelectionKeys::EndDirection(clip, target); });
    if (strict && action != PlayerAction::Movement) StableSortByKey(SelectionKeys::BaseAnim);
    // About 11 degrees, which absorbs small gaps between sums of rounded angles, such as 0.999 pi
    // against 0.75 pi + 0.25 pi, yet is less than the 20-degree step next to straight on.
    const SFix limit = strict ? PartOfPi(60) : tolerance;
    const SFix best = SnappedEndAngle(First());
    KeepLike([&](const HumanoidAnimation& clip) { return SFix::Abs(SnappedEndAngle(clip) - best) <= limit; });
}

} // namespace drevan
