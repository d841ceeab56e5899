/*
 * Finds the clip with which a player can touch the ball and the frame at which to start it.
 * ChooseBallActionAnim() tries the given clips in order; for each start frame, MeetsBall()
 * collects the clip's contact keys, predicts body and ball at each key and scores the gap against
 * tolerances that depend on the action. Actions played on the run continue the current pose along
 * the clip's own path, while the others start at frame 0 on a path from the planner. Complete()
 * turns a hit into world directions and times. A dive that narrowly misses is kept in `miss` and
 * used only if no clip hits.
 */
#include "match/bodies/ContactSearch.h"

#include "animation/AnimationDatabase.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixSegment.h"

namespace drevan {

using enum PlayerAction;

namespace {

// A touch still counts as recent at exactly this age.
constexpr uint64_t kTouchCooldownMs = 400;
/// The farthest that a body shifts from the clip's path over to the ball. If the ball is farther away, the player runs
/// on first.
constexpr int64_t kMaxGlide = 5000;

// Chooses between two ways of searching. The listed actions match the clip's legs to the current
// stride and may enter the clip late; others, such as Deflect, Interfere or Sliding, use frame 0
// and a path from the planner.
bool IsInStride(PlayerAction action)
{
    return action == BallControl || action == Trap || action == ShortPass || action == ThroughPass ||
           action == HighPass || action == CrossPass || action == Shot;
}

/// Returns whether a goalkeeper is rushing out for a ball that will be in the goal before he reaches it.
bool ComesTooLate(const MatchPlayer& player)
{
    const IntVector3 ball = player.GetMatch().ball.PredictL(static_cast<int32_t>(player.BallReachTime()));
    // OwnGoalSide() flips x so that it grows towards the player's own goal, which lets one
    // comparison serve both ends of the pitch.
    return player.Controller().IsRushingOut() && ball.x * player.GetTeam().OwnGoalSide() > GameDefines::pitchHalfWL;
}

/// Returns the factor on the reach for a contact at that frame: the later the contact, the less exact the prediction.
SFix Allowance(int32_t contactFrame)
{
    // Frame 15 gives 1. Frame 30 gives 2 to the power of 0.7, about 1.62, and halving the part
    // above 1 leaves 1.31. Before frame 15 the factor is below 1, so an early contact has to be
    // more exact.
    const SFix scale = SFix::Pow(SFix(contactFrame) / 15, 0.7_fix);
    return scale > 1 ? 1 + (scale - 1) / 2 : scale;
}

/// Returns whether the clip may play faster, to be in time for the ball.
bool MayPlayFaster(const HumanoidAnimation& clip)
{
    // The clip's own type decides, not the action of the command.
    const AnimationTag type = clip.AnimationType();
    return type == AnimationTag::trap || type == AnimationTag::deflect || type == AnimationTag::shortpass ||
           type == AnimationTag::shot || type == AnimationTag::highpass;
}

} // namespace

// Keeps references to the body, the planner and the command, so these must outlive the search, but
// copies the view. Some initialisers read members set before them, as `match` reads `player`, so
// the order of the declarations in the class matters.
ContactSearch::ContactSearch(const SHumanoid& body, const PerceptionFrame& view, const PathPlanner& planner,
                             const ActionCandidate& command, SFix yaw, bool kickSeen)
    : body(body), player(body.Player()), match(player.GetMatch()), view(view), planner(planner), command(command),
      yaw(yaw), kickSeen(kickSeen), isInStride(IsInStride(command.action)),
      holdsBall(match.ForcedBallOwner() == &player), slowness(player.InverseAgilityFactor()),
      bodyVelocity(body.Velocity().RotatedXY(-yaw)), acceptsMiss(ComesTooLate(player))
{
    if (!isInStride) return;
    // Index 0 is the right ankle and index 1 the left one. Without a stride the ankles are not
    // filled in, so FindPoseMatchFrame() may only be called if isInStride is set.
    for (const bool left : {false, true})
        ankles[left] = {body.CurrentAnklePosition(left), body.CurrentAnkleVelocity(left)};
}

// The order of `clips` is the order of preference, as the search stops at the first hit. `path` is
// also working space for clips that fail, so it is meaningful only if a contact is returned.
std::optional<BallContact> ContactSearch::ChooseBallActionAnim(std::span<const int> clips, RootPath& path)
{
    if (match.ForcedBallOwner() && !holdsBall) return std::nullopt;
    for (const int index : clips) {
        const HumanoidAnimation& clip = match.content.animations.GetAnimation(index);
        if (!MayPlay(clip)) continue;
        const int32_t contactFrame = clip.properties.contactFrame;
        const bool mayEnterLater = isInStride && !clip.properties.Has(ClipWord::head);
        const bool isLowPass = command.action == ShortPass || command.action == ThroughPass;
        // The last possible start is ten frames before the contact. With the contact at frame 30,
        // a short pass tries starts from 10 to 20 and a shot from 0 to 20. Where a late entry is
        // not allowed, an end of 1 leaves just frame 0.
        const int32_t end = mayEnterLater ? std::max(contactFrame - 9, 1) : 1;
        BallContact contact{.clip = index,
                            .startFrame = mayEnterLater && isLowPass ? std::max(0, contactFrame - 20) : 0};
        for (;; contact.startFrame += 2) {
            // Skips ahead to a frame that suits the legs. If a clip that may not be entered late
            // doesn't suit them at frame 0, the result is past `end` and the clip is dropped.
            if (isInStride) contact.startFrame = FindPoseMatchFrame(clip, contact.startFrame);
            if (contact.startFrame >= end) break;
            if (MeetsBall(contact, path)) return contact;
        }
    }
    if (!miss) return std::nullopt;
    // Later clips may have overwritten `path`, so the one stored with the miss is restored first.
    // The turn is computed here because Complete() doesn't run for a miss.
    path = miss->path;
    BallContact contact = miss->contact;
    contact.endTurn = planner.ComputeAnimationPath(path, match.content.animations.GetAnimation(contact.clip)).turn;
    // couldSave may stem from another clip than the stored miss. It means that the ball was within
    // reach although the command asks for a miss, so the vertical correction towards the ball is
    // dropped.
    contact.missesOnPurpose = couldSave;
    if (couldSave) contact.ikOffset.z = 0;
    return contact;
}

/// Forbids two touches in a row with the same foot. Only outfield players use head or chest, and only for high balls.
bool ContactSearch::MayPlay(const HumanoidAnimation& clip) const
{
    const AnimationProperties& properties = clip.properties;
    const BodyState& state = body.State();
    // A touch time of 0 stands for no touch yet. After a touch at 1000 ms, the rule below holds up
    // to and including 1400 ms.
    const bool hasJustTouched = state.lastTouchTime != 0 && match.SimTime() - state.lastTouchTime <= kTouchCooldownMs;
    // Clips with another step count may use the same foot again.
    if (hasJustTouched && properties.steps == 1 && clip.Foot() == state.lastTouchFoot) return false;
    const bool isUpperBody = properties.Has(ClipWord::header) || properties.Has(ClipWord::chest);
    return !isUpperBody || (match.ball.WasHigh() && !player.IsGoalkeeper());
}

/// Returns the next frame at which the clip's legs continue the current movement; at least the contact frame if there
/// is none.
int32_t ContactSearch::FindPoseMatchFrame(const HumanoidAnimation& clip, int32_t frame) const
{
    // The limit applies to the sum of four squared lengths: position and velocity of both ankles.
    // If each of them is off by 3000, the sum is 36 million, which is accepted above walking speed
    // but not below it.
    const int64_t limit = command.desiredSpeed > GameDefines::kWalkVelocity ? 50'000'000 : 32'000'000;
    // The caller also advances by two, so odd frames are tested only if the first one is odd, as
    // for a low pass with its contact at frame 25, which starts at 5.
    for (; frame < clip.properties.contactFrame; frame += 2) {
        int64_t difference = 0;
        for (const bool left : {true, false}) {
            difference += (ankles[left].position - clip.AnklePosition(left, frame)).SqrLength();
            difference += (ankles[left].velocity - clip.AnkleVelocity(left, frame)).SqrLength();
        }
        if (difference < limit) break;
    }
    return frame;
}

// Refills `candidates` with those contact keys of the clip at which the ball may be playable.
// Their order matters, because MeetsBall() takes the first one that works.
void ContactSearch::CollectContactCandidates(const HumanoidAnimation& clip, int32_t startFrame)
{
    candidates.clear();
    const KeyedAnimationExtension& track = *clip.GetExtension("football");
    const bool isDeflect = command.action == Deflect, mayPlayFaster = MayPlayFaster(clip);
    const SFix bodyHeight = player.GetPlayerData().Height / GameDefines::kDefaultPlayerHeight;
    const int32_t count = track.KeyCount();
    // From the middle key back to the first one, then the later ones.
    for (int32_t i = 0; i < count; ++i) {
        ContactCandidate candidate;
        IntVector3 contact;
        // With five keys the order is 2, 1, 0, 3, 4, so the middle of the contact phase is
        // preferred.
        track.GetKeyAt(i <= count / 2 ? count / 2 - i : i, contact, candidate.frame);
        const int32_t frames = candidate.frame - startFrame;
        // A held ball can't leave the pitch on its own path, and a save is still tried when the
        // ball crosses the line.
        if (!holdsBall && !isDeflect && IsBallOutAt(frames)) continue;
        const IntVector3 root = clip.RootPath()[candidate.frame];
        candidate.reach = contact - root;
        // The height is not relative to the root but the clip's own value, scaled to the player:
        // 10000 becomes 11000 for someone a tenth taller than the default.
        candidate.reach.z = SFix::ToLong(bodyHeight * contact.z);
        // Distance and duration are both multiplied by `slowness`, so a slower body takes longer
        // for the clip but also covers more ground, and its speed stays that of the clip.
        candidate.rootMovement = (root - clip.RootPath()[startFrame]) * slowness;
        contact = candidate.rootMovement + candidate.reach;

        const SFix ms = slowness * (frames * kFrameMs);
        candidate.ball = BallAfter(SFix::ToInt(ms), contact, clip);
        // Looks up the ball a second time for the changed duration, rounded to whole frames. The
        // body's movement to the contact is left as it is, so the two predictions differ only in
        // the ball.
        if (mayPlayFaster) {
            const SFix scaledFrames = ms * GameDefines::kAnimPlaySpeedFactor / kFrameMs;
            candidate.ballWhenScaled = BallAfter(SFix::ToInt(SFix::Round(scaledFrames)) * kFrameMs, contact, clip);
        }
        const auto isFar = [&](const BallPrediction& ball) {
            return IntVector3::Distance(ball.position, contact) > 40000;
        };
        // Gives up on all remaining keys, not just on this one. Candidates collected before stay
        // in the list.
        if (isDeflect && clip.StartSpeedKey() == 0 && isFar(candidate.ball) && isFar(candidate.ballWhenScaled)) return;
        // Clips with failedSave above 1 keep their candidates whatever the height of the ball.
        if (candidate.ball.fitsHeight || candidate.ballWhenScaled.fitsHeight || clip.properties.failedSave > 1)
            candidates.push_back(candidate);
        // The list has room for eight entries, so it must not be pushed to once it is full.
        if (candidates.IsFull()) return;
    }
}

/// Uses the referee's limits: a ball that lies on a line has to be played, or the match would get stuck.
bool ContactSearch::IsBallOutAt(int32_t frames) const
{
    // Abs() folds both halves of the pitch into one, so each axis needs a single comparison.
    const IntVector3 ball = match.ball.PredictL(frames * kFrameMs).Abs();
    return ball.x > GameDefines::pitchHalfWL + 2 * GameDefines::kLineHalfWL ||
           ball.y > GameDefines::pitchHalfHL + GameDefines::kLineHalfWL;
}

// Uses the ball as this player perceives it, whereas IsBallOutAt() asks the ball itself. The
// velocity is the movement over one more frame, times 100 to make it per second, which is what
// NearestPoint() relies on.
ContactSearch::BallPrediction ContactSearch::BallAfter(int32_t ms, IntVector3 contact,
                                                       const HumanoidAnimation& clip) const
{
    const IntVector3 ball = view.PredictedBall(ms, &player);
    return {.position = (ball - body.Position()).RotatedXY(-yaw),
            .velocity = ((view.PredictedBall(ms + kFrameMs, &player) - ball) * 100).RotatedXY(-yaw),
            .fitsHeight = FitsContactHeight(ball.z, contact.z, clip)};
}

// Filters by height before the costlier scoring. Example for a plain action: a ball at 0.5 and a
// contact at 0.8 are 0.3 apart; the contact's height takes off 20 %, leaving 0.24, and the ball's
// height 15.6 %, leaving 0.203. That is below 0.22, so it fits.
bool ContactSearch::FitsContactHeight(int64_t ball, int64_t contact, const HumanoidAnimation& clip) const
{
    // Stands before the check for a held ball, so that it applies there too.
    if (clip.properties.Has(ClipWord::header) && contact > ball + 2000) return false;
    if (holdsBall) return true;
    const SFix ground = 0.11_fix;
    const SFix ballHeight = FixMath::Unscaled(ball), contactHeight = FixMath::Unscaled(contact);
    SFix off = SFix::Abs(ballHeight - contactHeight);
    off *= 1 - SFix::Clamp((contactHeight - ground) * 0.3_fix, 0, 0.2_fix);
    // Together the two factors go down to 0.8 * 0.7 = 0.56, so high up a gap of about 0.39 still
    // passes.
    off *= 1 - SFix::Clamp((ballHeight - ground) * 0.4_fix, 0, 0.3_fix);
    if (command.action == Deflect) off *= 0.8_fix;
    if (ball < 5000 && clip.properties.baseAnim) off -= 0.15_fix;
    return off < 0.22_fix;
}

/// Returns whether the clip, started at the contact's start frame, meets the ball. If so, fills in the contact and the
/// path.
bool ContactSearch::MeetsBall(BallContact& contact, RootPath& path)
{
    const HumanoidAnimation& clip = match.content.animations.GetAnimation(contact.clip);
    CollectContactCandidates(clip, contact.startFrame);
    if (candidates.empty()) return false;
    PathPlanner::End end;
    if (!isInStride) {
        const auto last = std::ranges::max_element(candidates, {}, &ContactCandidate::frame);
        // PredictOnPath() indexes the path by the candidate's frame, so the path has to extend
        // past the latest candidate. It is computed once and shared by all candidates of the clip.
        const int32_t contactFrame = std::max(last->frame, clip.properties.contactFrame);
        path.clear();
        end = planner.ComputeAnimationPath(path, clip, contactFrame * kFrameMs + 30);
    }
    const bool wantsMiss = command.action == Deflect && command.touchQuality == TouchQuality::Miss;
    for (const ContactCandidate& candidate : candidates) {
        const BodyPrediction predicted = isInStride ? PredictInStride(clip, candidate, contact.startFrame)
                                                    : PredictOnPath(clip, candidate, path, end);
        IntVector3 ball = NearestPoint(candidate.ball, predicted.contact);
        Tolerances tolerances;
        ComputeReachTolerances(tolerances, ball.z, candidate.frame);
        tolerances.horizontal *= Allowance(candidate.frame);
        SFix score = candidate.ball.fitsHeight
                         ? BallControlReachScore(clip, predicted, ball, candidate.ball.velocity, tolerances)
                         : SFix::kZero;
        // `contact` is reused for further candidates and start frames, so a value from an earlier
        // attempt has to be cleared.
        contact.timeScaled = false;
        if (score < 1 && !wantsMiss && candidate.ballWhenScaled.fitsHeight) { // perhaps if the clip plays faster
            const BallPrediction& sooner = candidate.ballWhenScaled;
            const IntVector3 soonerBall = NearestPoint(sooner, predicted.contact);
            // This adapts the vertical tolerance a second time, but keeps the horizontal one.
            const SFix horizontal = tolerances.horizontal;
            // For a shot at a low ball, without a special move or a recent touch, the vertical
            // tolerance grows from 0.15 to 0.3.
            ComputeReachTolerances(tolerances, soonerBall.z, candidate.frame);
            tolerances.horizontal = horizontal;
            contact.timeScaled = BallControlReachScore(clip, predicted, soonerBall, sooner.velocity, tolerances) >= 1;
            if (contact.timeScaled) ball = soonerBall;
        }
        contact.frame = candidate.frame;
        // A player who holds the ball passes whatever the score. For the others only the first
        // acceptable miss is kept.
        if (score < 1 && !contact.timeScaled && !holdsBall) {
            if (acceptsMiss && !miss) ConsiderMiss(contact, score, predicted, ball, path);
        } else if (wantsMiss) {
            // The search goes on, as the command needs a dive that fails. This only records that a
            // regular save would have worked.
            couldSave |= clip.properties.failedSave == 0;
        } else {
            Complete(contact, predicted, ball, path);
            // On the run, a contact that needs too long a shift is rejected and the next candidate
            // tried. Complete() has already written to `contact` and `path` by then, but a later
            // success overwrites both.
            if (!isInStride || contact.approachOffset.Length() <= kMaxGlide) return true;
        }
    }
    return false;
}

// A ball moving at 200000 per second gives a segment from 1200 behind its predicted position to
// 600 ahead of it. Clamping the parameter keeps the result on that segment.
IntVector3 ContactSearch::NearestPoint(const BallPrediction& ball, IntVector3 contact)
{
    const IntVector3 from = ball.position - ball.velocity * 6 / 1000, path = ball.velocity * 9 / 1000;
    return from + path * SFix::Clamp(FixSegment(from, from + path).ProjectParameter(contact), 0, 1);
}

/// On the run, the body follows the clip's own path. A difference in speed fades out before the contact.
ContactSearch::BodyPrediction ContactSearch::PredictInStride(const HumanoidAnimation& clip,
                                                             const ContactCandidate& candidate,
                                                             int32_t startFrame) const
{
    const int64_t speedDifference = bodyVelocity.Length() - SamplePath(clip.RootPath(), startFrame, 0).Length();
    const SFix frames = slowness * std::min(9, candidate.frame - startFrame);
    IntVector3 root = candidate.rootMovement;
    // The body gains two thirds of what the difference would amount to over at most nine frames:
    // 15000 per second over nine frames at a slowness of 1 adds 900 instead of 1350. A negative
    // difference shortens the movement. A zero movement has no direction to extend.
    if (root != IntVector3::Zero) root = root.ExtendedBy(SFix::ToLong(frames * (speedDifference * 2) / 300));
    return {root, root + candidate.reach, SamplePath(clip.RootPath(), candidate.frame, 1), clip.EndVelocity(),
            clip.EndMoveAngle()};
}

// The path holds offsets from the body in world directions, so turning by -yaw is enough to
// compare them with the ball. The turn from the planner comes on top of the clip's end angle.
ContactSearch::BodyPrediction ContactSearch::PredictOnPath(const HumanoidAnimation& clip,
                                                           const ContactCandidate& candidate, const RootPath& path,
                                                           PathPlanner::End end) const
{
    const IntVector3 root = path[candidate.frame].RotatedXY(-yaw);
    return {root, root + candidate.reach, SamplePath(path, candidate.frame, 0).RotatedXY(-yaw),
            end.velocity.RotatedXY(-yaw), clip.EndMoveAngle() + end.turn};
}

// Changes the tolerances in place, so effects add up over repeated calls. The caller starts each
// candidate with fresh ones.
void ContactSearch::ComputeReachTolerances(Tolerances& tolerances, int64_t ballHeight, int32_t frame) const
{
    SFix& horizontal = tolerances.horizontal;
    SFix& vertical = tolerances.vertical;
    switch (command.action) {
    case ShortPass:
    case ThroughPass:
    case ChipPass:
    case HighPass:
    case CrossPass:
    case Shot:
    case ChipShot:
        horizontal *= 1.3_fix;
        vertical += 0.15_fix;
        break;
    case Interfere:
    case Sliding:
    case FakeShot:
        horizontal *= 1.4_fix;
        vertical += 0.2_fix;
        break;
    case Deflect: {
        // A stat of 0.7 is neutral. At 0.9 the factor is 1.2, so a horizontal tolerance of 0.3
        // becomes 0.432 and a vertical one of 0 becomes 0.24.
        const SFix skill = 1 + (player.GetStat(PlayerStat::KeeperAssault) * 100 - 70) / 100;
        horizontal *= 1.2_fix * skill;
        vertical = (vertical + 0.2_fix) * skill;
        break;
    }
    default: break;
    }
    if (command.action != Deflect && ballHeight > 15000) {
        horizontal *= 1.3_fix;
        vertical += 0.25_fix;
    }
    if (command.specialMove != SpecialMove::None) {
        horizontal *= 1.5_fix;
        vertical += 1.5_fix;
    }
    // A player who would rather kick the ball only controls it if it comes straight to him.
    if ((command.action == BallControl || command.action == Trap) && kickSeen) horizontal *= 0.3_fix;

    // A player who has just touched the ball needs a moment until he can reach it again.
    const SFix recency = FixMath::SineEase(player.TouchRecency(600, false, match.SimTime() + frame * kFrameMs), 1);
    if (recency <= 0) return;
    const SFix skill = 1 - player.GetStat(PlayerStat::TechBallControl) * 0.1_fix;
    // At a recency of 1, a player with a ball control of 0 keeps 3 % of his reach, and one with 1
    // keeps 12.7 %.
    const SFix rest = 1 - recency * 0.97_fix * skill;
    horizontal *= rest;
    vertical *= rest;
}

// Converts to whole ticks before multiplying, so the result is a multiple of kFrameMs.
int32_t ContactSearch::MsToContact(int32_t frames, SFix slowness, bool timeScaled)
{
    const SFix ticks = slowness * frames;
    return SFix::ToInt(timeScaled ? ticks * GameDefines::kAnimPlaySpeedFactor : ticks) * kFrameMs;
}

// Turns a hit into the result: the time, the ball's position and the corrections in world
// directions. `ball` and `predicted` are still relative to the heading.
void ContactSearch::Complete(BallContact& contact, const BodyPrediction& predicted, IntVector3 ball,
                             RootPath& path) const
{
    const HumanoidAnimation& clip = match.content.animations.GetAnimation(contact.clip);
    const int32_t ms = MsToContact(contact.frame - contact.startFrame + 1, slowness, contact.timeScaled);
    // Puts the contact at least one frame ahead of the current time.
    contact.time = match.SimTime() + std::max(kFrameMs, ms);
    contact.ballPosition = view.PredictedBall(ms, &player);

    IntVector3 toBall = ball - predicted.contact;
    if (isInStride) {
        planner.BuildWorldPath(path, clip, contact.startFrame);
        // PredictInStride() only estimated the root. Now that the real path is known, its
        // deviation from the estimate is taken out of the offset. The path begins at the start
        // frame, hence the subtraction in the index.
        toBall -= path[contact.frame - contact.startFrame].RotatedXY(-yaw) - predicted.root;
    } else {
        contact.endTurn = planner.ComputeAnimationPath(path, clip).turn;
    }
    contact.ikOffset = toBall.RotatedXY(yaw);
    // With a held ball the body has nothing to approach, and the offset keeps its default.
    if (!holdsBall) contact.approachOffset = ApproachOffset(contact.ikOffset.Flat(), ball.z);
}

/// Returns how far the body shifts towards the ball. The leg has to bridge the rest, or the touch gets less accurate.
IntVector3 ContactSearch::ApproachOffset(IntVector3 toBall, int64_t ballHeight) const
{
    const SFix length = FixMath::Unscaled(toBall.Length());
    SFix kept = length;
    if (command.action != Deflect && ballHeight < 15000) {
        const SFix slack = 0.02_fix + (command.action == Interfere ? 0.1_fix : SFix::kZero);
        SFix shrink = 0.4_fix;
        if (command.action != BallControl) shrink *= 0.8_fix;
        if (ballHeight > 5000) shrink *= 0.7_fix;
        if (ballHeight > 10000) shrink *= 0.7_fix;
        // Ball control at a low ball: a gap of 0.3 gives 0.28 * 0.6 = 0.168, so the leg bridges
        // 0.132. At 0.6 the first term would be 0.348, but the second one raises it to 0.4, as the
        // leg never has to bridge more than 0.2 here.
        kept = SFix::Max(SFix::Max(length - slack, 0) * (1 - shrink), length - 0.2_fix);
    }
    const SFix room = FixMath::InverseLerpToSFix(player.NearestOpponentDistance(), 6000, 12000);
    // An opponent within 6000 cuts the shift to 70 %; at 9000 it is 85 %, and from 12000 on it is
    // complete.
    return toBall.NormalizedOr(IntVector3::Zero) * (kept * (0.7_fix + 0.3_fix * room));
}

/// Remembers a dive that just misses, in case no clip reaches the ball. The score is that of DeflectReach().
void ContactSearch::ConsiderMiss(BallContact contact, SFix score, const BodyPrediction& predicted, IntVector3 ball,
                                 const RootPath& path)
{
    if (match.content.animations.GetAnimation(contact.clip).properties.failedSave < 1) return;
    // A score of exactly 0.1 rules out a deliberate miss for the rest of the search, including
    // later clips.
    if (score == 0.1_fix) acceptsMiss = false;
    const bool isNear = IntVector3::Distance(ball.Flat(), predicted.contact.Flat()) < 10000;
    // A score of 0.5 is accepted at any distance. Others need at least 0.3 and a ball less than
    // 10000 away horizontally.
    if (score != 0.5_fix && (score < 0.3_fix || !isNear)) return;
    contact.ikOffset = (ball - predicted.contact).RotatedXY(yaw);
    miss = {contact, path};
}

} // namespace drevan
