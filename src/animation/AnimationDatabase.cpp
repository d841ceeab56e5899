/*
 * Turns the texts of clips into a numbered list and answers queries on it. The constructor
 * prepares the end directions and sectors that clips are matched with later, so it has to run
 * before Load. Load sorts and parses the files, blends the templates into transitions and hands
 * clips and mirrored copies to Register, which works out their derived properties and then enters
 * them in the index and the list under the same number. Query takes candidates from the index and
 * removes those that AnimationFilter rejects.
 */
#include "animation/AnimationDatabase.h"

#include "animation/AnimationFilter.h"
#include "animation/AnimationQuery.h"
#include "animation/HumanoidRig.h"
#include "animation/SkeletonPose.h"
#include "animation/TransitionGenerator.h"
#include "math/GameLog.h"
#include "math/SVector3.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace drevan {

namespace {

constexpr std::string_view kBall = "football";

SFix ClampToUnit(SFix value) { return SFix::Clamp(value, 0, 1); }
// Gives an angle as a share of half a turn, whatever its sign: a quarter turn to either side gives
// 0.5.
SFix PartOfPi(SFix angle) { return ClampToUnit(SFix::Abs(angle / SFix::kPi)); }

/// Returns how much a clip changes speed and direction, from 0 to 1.
SFix ChangeScore(const HumanoidAnimation& clip)
{
    const SFix sprint = GameDefines::kSprintVelocity;
    const SFix bodyTurn = PartOfPi(IntVector3::SignedAngleXY(clip.StartFacing(), clip.EndYawOffsetDirection()));
    const SFix moveTurn = PartOfPi(IntVector3::SignedAngleXY(IntVector3::NegAxisY, clip.EndMoveDirection()));
    const SFix gain = clip.EndSpeed() - clip.StartSpeed();
    // Speeding up counts twice as much as slowing down, since the second term is 0 for a loss of
    // speed. Gaining half the sprint speed gives 0.25 + 0.25 = 0.5, losing as much gives 0.25.
    const SFix speedChange = ClampToUnit(SFix::Abs(gain) / sprint) / 2 + ClampToUnit(gain / sprint) / 2;
    const SFix meanSpeed = ClampToUnit((clip.StartSpeed() + clip.EndSpeed()) / (sprint * 2));
    const SFix velocityChange = ClampToUnit(SFix((clip.StartVelocity() - clip.EndVelocity()).Length()) / 80000);
    // The terms reach at most 0.5 + 1 + 1 + 4 = 6.5, and dividing by that brings the score back to
    // 1. The change of velocity is weighted by the square of the mean speed: at half the sprint
    // speed, its factor is 1 instead of 4.
    const SFix sum = bodyTurn * SFix::kHalf + moveTurn + speedChange + velocityChange * (meanSpeed * meanSpeed) * 4;
    return ClampToUnit(sum / SFix::FromRatio(65, 10));
}

/// In the last frames before a save, makes the ball move with the bone that will touch it.
void LeadBallToContact(HumanoidAnimation& clip, SkeletonPose& pose, int bone, int contactFrame, IntVector3 ball)
{
    const SVector3 hold{0, 0, SFix::FromRatio(-30, 85)}; // centre of a held ball, relative to the bone
    const auto held = [&](int frame) {
        return IntVector3::FromSVector3(hold * pose.BoneMatrix(bone, {.animation = &clip, .frame = frame}));
    };
    // Shifts the ball by as much as the held point still has to move until contact. For contact in
    // frame 40, the keys go to frames 34, 36 and 38. The shift shrinks to zero at the contact
    // itself, so the path joins the existing key without a jump.
    for (const int lead : {6, 4, 2})
        clip.GetExtension(kBall)->SetKey(contactFrame - lead, ball + held(contactFrame - lead) - held(contactFrame));
}

/// Finds the first frame in which the body touches the ball, and the bone that is nearest to the ball then.
void FindContact(HumanoidAnimation& clip, const HumanoidRig& rig)
{
    IntVector3 ball;
    int frame = 0;
    // Stays -1 for a clip without a key for the ball, which has no contact.
    clip.properties.contactFrame = -1;
    if (!clip.GetExtension(kBall)->FirstKey(ball, frame)) return;

    SkeletonPose pose(rig);
    const auto distance = [&](const BodyPartRef& bone) {
        // The bone's number comes from its address, so the projection must take the element by
        // reference; a copy would give a meaningless number.
        const int node = static_cast<int>(&bone - rig.Nodes().data());
        return IntVector3::Distance(pose.BonePosition(node, {.animation = &clip, .frame = frame}), ball);
    };
    const auto bone = std::ranges::min_element(rig.Nodes(), {}, distance);
    clip.properties.contactBone = bone->name;
    clip.properties.contactFrame = frame;
    if (clip.AnimationType() == AnimationTag::deflect)
        LeadBallToContact(clip, pose, static_cast<int>(bone - rig.Nodes().begin()), frame, ball);
}

// Sets bit i if the name contains word i of kClipWords, also as a part of a longer word. The
// result has room for 32 words.
uint32_t WordsIn(std::string_view name)
{
    uint32_t words = 0;
    for (size_t i = 0; i < kClipWords.size(); ++i)
        words |= static_cast<uint32_t>(name.find(kClipWords[i]) != name.npos) << i;
    return words;
}

HumanoidAnimation Mirrored(HumanoidAnimation clip)
{
    clip.Mirror();
    return clip;
}

} // namespace

AnimationDatabase::AnimationDatabase()
{
    // Directions in thousandths of pi: 250 is 45 degrees. At 1000, both signs would give the same
    // direction, while 999 keeps left and right apart.
    for (const int thousandths : {0, 111, -111, 250, -250, 500, -500, 750, -750, 999, -999})
        endDirections.push_back(IntVector3::NegAxisY.RotatedXY(SFix::Lerp(SFix::kPi, thousandths, 1000)));

    // Sector 0 keeps its defaults and stands for idling. The others follow by gait and then by
    // angle, so that walking at 45 degrees gets 1 + 11 + 2 = 14. GetSector relies on the id being
    // the position in the list.
    sectors.emplace_back();
    for (const Gait gait : {Gait::Dribble, Gait::Walk, Gait::Sprint}) {
        for (const int degrees : {0, 20, 45, 90, 135, 179, -20, -45, -90, -135, -179}) {
            const SFix angle = SFix::kPi / 180 * degrees;
            const IntVector3 velocity = IntVector3::NegAxisY.RotatedXY(angle) * GaitSpeedKey(gait) / 10000;
            sectors.push_back({static_cast<int>(sectors.size()), velocity, gait, angle});
        }
    }
}

void AnimationDatabase::Load(std::vector<AnimationText> files, const HumanoidRig& rig)
{
    // Sorting makes the numbers of the clips independent of the order of the files and puts equal
    // names side by side for the check below. As the sort is stable, the first of two namesakes in
    // the input is the one that is kept.
    std::ranges::stable_sort(files, {}, &AnimationText::name);
    std::vector<HumanoidAnimation> templates, clips;
    std::string_view lastName;
    for (const auto& [name, text] : files) {
        if (name == std::exchange(lastName, name)) {
            GameLog::Error("There are two animations named {}; the second one is ignored", name);
            continue;
        }
        const bool isTemplate = name.find("templates") != name.npos;
        HumanoidAnimation clip;
        if (!isTemplate) clip.AddExtension(kBall);
        if (clip.Parse(name, text)) (isTemplate ? templates : clips).push_back(std::move(clip));
    }

    for (HumanoidAnimation& clip : GenerateTransitions(templates)) {
        // Templates are parsed without this extension, but FindContact uses it unchecked. It is
        // added before copying, so the mirrored clip has it too.
        clip.AddExtension(kBall);
        // The mirrored copy gets the lower number here, whereas the loop below registers the
        // original first. Changing either order renumbers the clips.
        Register(Mirrored(clip), rig);
        Register(std::move(clip), rig);
    }
    for (HumanoidAnimation& clip : clips) {
        // Clips for standing still, whose names contain "000_idlelevel1", have no mirrored copy.
        std::optional<HumanoidAnimation> mirrored; // made first, since registering adds keys for the ball
        if (clip.Name().find("000_idlelevel1") == std::string::npos) mirrored = Mirrored(clip);
        Register(std::move(clip), rig);
        if (mirrored) Register(std::move(*mirrored), rig);
    }
}

void AnimationDatabase::Register(HumanoidAnimation clip, const HumanoidRig& rig)
{
    FindContact(clip, rig);
    clip.PrecomputeAnkles(rig);
    clip.SnapEndDirection(endDirections);
    clip.properties.words = WordsIn(clip.Name());
    clip.properties.changeScore = ChangeScore(clip);
    clip.properties.endSector = NearestSector(clip.EndVelocity());
    // The size before push_back is the number that the clip is about to get. The index reads the
    // clip, so this has to come before the move.
    index.Insert(static_cast<int>(animations.size()), clip);
    animations.push_back(std::move(clip));
}

// Replaces the speed by the standard speed of its gait before comparing, so that small differences
// in speed don't matter. A velocity of zero stays zero, and the lowest id wins a tie.
int AnimationDatabase::NearestSector(IntVector3 velocity) const
{
    const IntVector3 snapped = velocity.NormalizedOr(IntVector3::Zero) * SpeedKey(velocity.Length()) / 10000;
    const auto distance = [&](const DirectionSector& sector) {
        return IntVector3::Distance(sector.referenceVelocity, snapped);
    };
    return std::ranges::min_element(sectors, {}, distance)->id;
}

void AnimationDatabase::Query(std::vector<int>& result, const AnimationQuery& query) const
{
    // The caller's list may already hold clips, which must stay untouched. If it holds 3 and the
    // index adds 5, just positions 3 to 7 are filtered.
    const size_t first = result.size();
    index.Query(result, query);
    const AnimationFilter filter(query);
    const auto unfit = [&](int clip) { return !filter.Accepts(animations[clip]); };
    result.erase(std::remove_if(result.begin() + first, result.end(), unfit), result.end());
}

} // namespace drevan
