// How the computer's players decide what to do with the ball: keep it, pass or shoot.

#include "data/PitchAreaMgr.h"
#include "match/ai/AiController.h"
#include "match/ai/Kicks.h"
#include "match/ai/PlayersNear.h"
#include "match/ai/Receivers.h"
#include "match/ai/Space.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

SFix Square(SFix x) { return x * x; }

/// True in either penalty box.
bool IsInBox(const MatchPlayer& player) { return AiEvaluator::IsInAreas(player, PitchAreaMgr::kPenaltyAreas); }

} // namespace

/// Decides what a player does with the ball. Compares how well he and his team-mates are placed, by the room that each
/// has and his distance to the goal. The longer he has had the ball, the more readily he passes it.
class AiController::OnBall {
public:
    OnBall(AiController& ai, ActionCandidateList& list, bool isHigh);
    // Meant for one call per object, because it builds on values such as shotRange and passPenalty
    // without resetting them.
    Course Decide();

private:
    struct Pass {
        const MatchPlayer* receiver = nullptr;
        PlayerAction kind = PlayerAction::None;
        SFix safety{}, score{};
    };

    void ConsiderFocus();
    void ConsiderShot();
    void ConsiderHighBall();
    void ConsiderKeeping();
    void RateTeammate(const MatchPlayer& mate);
    Pass BestKind(const MatchPlayer& mate, SFix cross) const;
    bool IsCoachsChoice(const MatchPlayer& mate) const;
    void ClearIfPressed();
    void Shoot();

    SFix Worth(const MatchPlayer& mate) const;
    SFix SafetyFor(const MatchPlayer& mate, PlayerAction kind) const;
    bool IsInOpponentsBox() const { return place.x * ahead > 0 && isInBox; }

    // The constructor fills the members in this order, and later ones read earlier ones:
    // `opponents` needs `frame`, `isDeep` needs `place` and `ahead`.
    AiController& ai;
    ActionCandidateList& list;
    const bool isHigh;
    const Match& match;
    const MatchPlayer& player;
    const IntVector3 place;
    const int64_t ahead; ///< sign of x at the opponents' goal
    const PerceptionFrame frame;
    const RoleSpots opponents;
    const bool isInBox;
    const SFix attackFactor; ///< 0 for central defenders, 1 for forwards
    const bool isDeep;       ///< under pressure near his own goal

    SFix haste; ///< grows from 0 to 1 the longer the player has the ball
    /// How much these count when players are compared: room ahead of a player, room around him, nearness to the goal
    SFix aheadWeight, hereWeight, goalWeight;
    SFix margin;                  ///< how much better placed than the player a team-mate has to be to get a pass
    SFix hold;                    ///< how much keeping the ball is worth
    SFix leastSafety, leastScore; ///< minimum values for a pass
    SFix passPenalty;             ///< penalty for passes while the ball is hardly under control
    int64_t ballHeight = 0;       ///< at the moment when the player reaches the ball
    int64_t shotRange = 0;
    SFix shotChance;
    int64_t offsideLine = 0;
    Pass best;
};

AiController::OnBall::OnBall(AiController& ai, ActionCandidateList& list, bool isHigh)
    : ai(ai), list(list), isHigh(isHigh), match(ai.match), player(ai.Player()), place(player.Position()),
      ahead(ai.Team().AttackSide()), frame(ai.Perception()), opponents(frame.TeamRoleSpots(ai.Opponent().TeamIndex())),
      isInBox(IsInBox(player)), attackFactor(ai.AttackFactor()),
      isDeep(player.RangeState().spaceHere < 1 && -place.x * ahead * 10 > GameDefines::pitchHalfWL * 7)
{
    const int64_t sooner = SFix::ToLong((1 - attackFactor) * 2000);
    // A forward gets hasty between 3 and 6 s on the ball, a central defender between 1 and 4 s.
    haste = FixMath::InverseLerpToSFix(player.PossessionTime(), 3000 - sooner, 6000 - sooner);
    const SFix calm = Square(1 - haste);
    aheadWeight = 0.1_fix + calm * 0.4_fix;
    hereWeight = 0.1_fix + calm * 0.2_fix;
    goalWeight = 1 + (2 + attackFactor) * (1 - haste);
    // Without haste a forward accepts a safety above 0.125 and a central defender above 0.375;
    // full haste takes 0.1 off either.
    leastSafety = (1.5_fix - attackFactor) / 4 - Square(haste) / 10;
    leastScore = 0.13_fix - Square(haste) * 0.05_fix;

    // Speed of the ball relative to the player. Up to 3 m/s there is no penalty, and it grows
    // until 20 m/s, though less for good passers.
    const int64_t slip = IntVector3::Distance(match.ball.GetMovementL(), player.Velocity());
    passPenalty = FixMath::InverseLerpToSFix(slip, 30000, 200000) *
                  (1 - (player.GetStat(PlayerStat::TechShortPass) - 0.2_fix) * 0.7_fix);
    if (place.x * ahead < 0 && !isInBox) passPenalty *= 3;
}

// The order matters. ConsiderShot builds on the range that ConsiderFocus set, ConsiderKeeping
// reads the final shot chance, and RateTeammate needs the offside line and the thresholds.
// ClearIfPressed reads the best pass, so it comes after the loop. The list can get a clearance, a
// pass and a shot together; the dribbling course is returned in any case.
Course AiController::OnBall::Decide()
{
    ConsiderFocus();
    ConsiderShot();
    ConsiderHighBall();
    ConsiderKeeping();

    offsideLine = AiEvaluator::OffsideLine(match, frame, ai.Opponent().TeamIndex(), 0);
    for (const MatchPlayer* mate : ai.Team().Players()) {
        if (mate->IsActive() && mate != &player) RateTeammate(*mate);
    }
    if (attackFactor < 0.25_fix) ClearIfPressed();
    if (best.receiver) ai.PlayPass(list, *best.receiver, best.kind);
    if (shotChance > 0.1_fix) Shoot();
    return AiEvaluator::DribbleDirection(player, frame);
}

/// Makes the player pass or shoot more or less readily, by the orders of the user and the coach.
void AiController::OnBall::ConsiderFocus()
{
    const MatchTeam& team = ai.Team();
    const SFix level = SFix::FromRatio(team.FocusLevel(), 100);
    // A negative margin lets a team-mate get the ball although he is placed a little worse than
    // the player. The team's focus goes before the user's order, and that before the coach's.
    margin = 0.06_fix * (1 - attackFactor);
    if (team.Focus() == TeamFocus::focusPass || team.Focus() == TeamFocus::focusThrough) {
        margin = margin * (1 - level) - 0.1_fix;
    } else if (ai.state.action.order == UserOrder::Shoot) {
        margin *= 1 + level;
        shotRange += team.FocusLevel() * 1000 + 50000;
    } else if (ai.state.action.order == UserOrder::Dribble) {
        margin += level;
    } else if (ai.HasFreshCoachOrder()) {
        margin = margin / 2 - 0.1_fix;
    }
    margin += (player.GetStat(PlayerStat::SpecialDribbleBias) + player.GetStat(PlayerStat::SpecialShotBias)) / 5;
}

void AiController::OnBall::ConsiderShot()
{
    // 10 to 16 m from a point in front of the goal, depending on shot power, and less if there is room to run on
    const SFix power = FixMath::InverseLerp(player.GetStat(PlayerStat::PhyShotPower), 0.5_fix, 0.9_fix);
    shotRange += SFix::ToLong(160000 - (1 - power) * 60000);
    const MatchPlayerRangeState& room = player.RangeState();
    if (room.spaceAhead > 0.5_fix && room.spaceHere > 0.3_fix) shotRange -= 20000;
    shotRange += SFix::ToLong(player.GetStat(PlayerStat::SpecialShotBias) * 100000);
    if (match.constants.IsOnSmallPitch()) shotRange /= 2;

    const IntVector3 inFrontOfGoal = {ahead * (GameDefines::pitchHalfWL - 70000), 0, 0};
    // With a range of 16 m, a player 12 m from that point has a chance of 0.25. Decide wants more
    // than 0.1, so a shot is tried from less than 14.4 m.
    shotChance = 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(inFrontOfGoal, place), 0, shotRange);
}

void AiController::OnBall::ConsiderHighBall()
{
    ballHeight = frame.PredictedBall(static_cast<int32_t>(player.EffectiveBallReachTime()), &player).z;
    if (ballHeight <= 15000) return;
    passPenalty = 0;
    if (IsInOpponentsBox()) {
        margin -= 0.2_fix;
        // A low factor makes a pass likelier. Otherwise the chance grows by 0.1, which isn't above
        // Decide's limit by itself but carries even the smallest chance over it.
        if (ai.Player().StrengthDuelFactor(false) < 0.6_fix)
            margin -= 0.2_fix;
        else
            shotChance += 0.1_fix;
    } else if (IntVector3::Distance(match.ball.PredictL(10), place) < 20000) {
        margin -= 0.2_fix;
    }
}

void AiController::OnBall::ConsiderKeeping()
{
    // This changes the controller's own state, so the order to shoot is gone for later decisions
    // too.
    if (shotChance <= 0.1_fix && ai.state.action.order == UserOrder::Shoot) ai.state.action.order = UserOrder::None;
    // Dividing by the sum of the weights puts this on the same scale as a team-mate's worth.
    hold = Worth(player) / (aheadWeight + hereWeight + goalWeight);
    if (attackFactor < 0.25_fix || isDeep) {
        leastScore /= 2;
        leastSafety += 0.1_fix;
        hold *= 0.9_fix;
        if (isInBox) passPenalty = 0;
    }
    // If an opponent gets to a high ball sooner than the team or less than 200 ms later, keeping
    // it is worth nothing and the minimums for a pass are dropped.
    if (isHigh && ai.Opponent().BestBallReachTime() < ai.Team().BestBallReachTime() + 200)
        leastScore = leastSafety = hold = 0;
    if (!isInBox) {
        const SFix offensive =
            ai.Team().GetTeamAi().TacticParam(player.GetFormationEntry().role, TeamTacticParam::DribbleOffensiveness);
        hold *= 0.9_fix + SFix::Clamp(offensive, 0, 1) * 0.2_fix;
    }
}

/// Rates a pass to this team-mate, and keeps it if it's the best so far. A preferred team-mate lowers `leastSafety` and
/// `passPenalty`, also for everybody who is rated after him.
void AiController::OnBall::RateTeammate(const MatchPlayer& mate)
{
    const IntVector3 spot = mate.Position();
    if (ahead * (spot.x - offsideLine) > 15000) return;
    // Directions have a length of 10000, so -5000 means 120 degrees away from where he faces.
    const int64_t cosine = IntVector3::Dot((spot - place).NormalizedOr({}), player.FacingDirection());
    if (cosine < 0 && isHigh) return;
    if (cosine < -5000 && ai.Team().Momentum() < 1.4_fix) return;

    const int64_t distance = IntVector3::Distance(place, spot);
    const bool canCross = IsInBox(mate) && AiEvaluator::IsInAreas(player, PitchAreaMgr::kCrossPass);
    const SFix cross = canCross ? 0.2_fix + haste * 0.2_fix : 0;
    const SFix central = 1 - FixMath::InverseLerpToSFix(std::abs(spot.y), 0, GameDefines::pitchHalfHL);
    // `cross` also counts in the divisor, so it helps central team-mates and lowers wide ones.
    // With weights of 1.2 in all, a Worth of 0.6 and a cross of 0.4, a central one rises from 0.5
    // to 0.625, while one at the touchline drops to 0.375.
    SFix worth = (Worth(mate) + cross * central) / (aheadWeight + hereWeight + goalWeight + cross);
    if (mate.IsGoalkeeper()) worth /= 2;
    if (mate.GetFormationEntry().role == PlayerRole::CB) worth *= 0.9_fix;
    const auto prefer = [&](SFix bonus) {
        worth += bonus;
        leastSafety = 0.01_fix;
        passPenalty = 0;
    };
    // For a long ball out of pressure, the team-mate must be over 30 m away and less than 30% of
    // the way back into his own half.
    if (isDeep && -spot.x * ahead * 10 < GameDefines::pitchHalfWL * 3 && distance > 300000) prefer(0.5_fix);
    if (place.x * ahead < spot.x * ahead + 30000) {
        if (IsCoachsChoice(mate)) prefer(0.3_fix);
        if (ai.Team().CoachSelectedPlayer() == &mate) worth += 0.1_fix;
    }
    if (worth <= hold + margin) return;

    Pass pass = BestKind(mate, cross);
    if (pass.kind == PlayerAction::None) return;
    // Forwards weigh the gain 11 times, central defenders once. Take a gain of 0.4 at safety 0.2
    // and one of 0.2 at safety 0.5, without penalty: a forward gets 0.38 and 0.23 and prefers the
    // first, a central defender gets 0.3 and 0.35 and prefers the second.
    const SFix gainWeight = 1 + Square(attackFactor) * 10;
    pass.score = SFix::Clamp(worth - hold, 0, 1) * gainWeight + pass.safety - passPenalty;
    if (match.SimTime() < mate.LastTouchTime() + 1500) pass.score *= 0.8_fix;
    pass.score /= gainWeight + 1;
    if (pass.score <= best.score) return;
    const bool isGood = pass.safety > leastSafety && pass.score > leastScore;
    if (isGood || ai.state.action.order == UserOrder::ShortPass) best = pass;
}

/// Chooses the safest kind of pass to this team-mate.
AiController::OnBall::Pass AiController::OnBall::BestKind(const MatchPlayer& mate, SFix cross) const
{
    const int64_t distance = IntVector3::Distance(place, mate.Position());
    const bool isFar = distance > 300000;
    SFix shortPass = SafetyFor(mate, PlayerAction::ShortPass);
    SFix through = SafetyFor(mate, PlayerAction::ThroughPass);
    SFix high = isFar ? SafetyFor(mate, PlayerAction::HighPass) : 0;
    if (isFar && isDeep) high = high * 2 + 0.02_fix;

    // The added 0.01 keeps an ordered pass possible even if its safety is 0.
    const auto favour = [](SFix& kind) { kind = kind * 2 + 0.01_fix; };
    const bool canRunOn = mate.CurrentGait() != Gait::Idle && mate.Position().x * ahead > 150000 &&
                          mate.RangeState().spaceAhead > 0.5_fix;
    if (ai.state.action.order == UserOrder::ShortPass) {
        favour(shortPass);
        cross /= 2, through /= 2, high /= 2;
    } else if (ai.state.action.order == UserOrder::ThroughPass) {
        favour(through);
        cross /= 2, shortPass /= 2, high /= 2;
    } else if (canRunOn && distance < 250000 && through != 0) {
        favour(through);
    }
    // Comes after the favouring, so it about cancels the doubling for a far ground pass: 0.3
    // becomes 0.61 and then 0.305.
    if (isFar) shortPass /= 2, through /= 2;

    // The team-mate's bias is added after the kinds are compared, so it affects whether he gets
    // the ball, not how.
    const auto pass = [&](PlayerAction kind, SFix safety, PlayerStat bias) {
        return Pass{&mate, kind, safety + mate.GetStat(bias), 0};
    };
    // `cross` is the bonus from RateTeammate, not a measured safety, and is above 0 only if the
    // player is in a crossing area and the team-mate in a box. It's compared with the short pass
    // alone.
    if (cross > shortPass) return pass(PlayerAction::CrossPass, cross, PlayerStat::SpecialCrossingTargetBias);
    if (shortPass != 0 && shortPass >= through && shortPass >= high)
        return pass(PlayerAction::ShortPass, shortPass, PlayerStat::SpecialShortPassTargetBias);
    if (through != 0 && through >= high)
        return pass(PlayerAction::ThroughPass, through, PlayerStat::SpecialThroughPassTargetBias);
    if (high != 0) return pass(PlayerAction::HighPass, high, PlayerStat::SpecialHighPassTargetBias);
    return {.receiver = &mate};
}

/// True if the coach wants play to go where this team-mate is.
bool AiController::OnBall::IsCoachsChoice(const MatchPlayer& mate) const
{
    const bool isFresh = ai.CoachOrderAge() <= GameDefines::tacticActiveTime;
    const IntVector3 goal = {GameDefines::pitchHalfWL * ahead, 0, 0};
    if (IntVector3::Distance(mate.Position(), goal) < 250000 && !isFresh) return false;

    // Multiplying by `ahead` makes left and right the same for both directions of play.
    const int64_t from = place.y * ahead, to = mate.Position().y * ahead;
    int32_t lane = 1;
    switch (ai.Team().TacticStyle()) {
    case TeamTacticFocus::center:
        if (std::abs(from) <= std::abs(to)) return false;
        break;
    case TeamTacticFocus::right:
        if (from <= to) return false;
        lane = 2;
        break;
    case TeamTacticFocus::left:
        if (from >= to) return false;
        lane = 0;
        break;
    default: return false;
    }
    // A fresh order holds wherever the player is; an older one only until he is in the wanted
    // lane.
    return isFresh || PitchAreaMgr::GetLane(FixMath::Unscaled(place.y), static_cast<int32_t>(ahead)) != lane;
}

/// Lets central defenders and goalkeepers clear a high ball if a pass would be too risky.
void AiController::OnBall::ClearIfPressed()
{
    if (player.IsGoalkeeper()) {
        if (ai.ReachAdvantage() < 3) ai.HeadOrClear(list);
        return;
    }
    const SFix danger = ai.OwnGoalCloseness(160000);
    // The closer his own goal, the safer a pass has to be to make a clearance needless. Clearing
    // doesn't drop the best pass, so Decide still plays it as well.
    if (best.receiver && best.safety >= danger) return;
    if (ai.ReachAdvantage() < 0.9_fix + danger * 0.8_fix) ai.HeadOrClear(list);
}

void AiController::OnBall::Shoot()
{
    const int64_t post = GameDefines::goalHalfWidthL, depth = ahead * (GameDefines::pitchHalfWL + 10000);
    const auto safety = [&](int64_t y) {
        return AiEvaluator::TargetPassSafety(player, {depth, y, 0}, PlayerAction::Shot, opponents, 3);
    };
    SFix safest = safety(0);
    int64_t corner = 0;
    // Each corner is tested 10 cm inside the post but aimed at 20 cm inside. On equal safety the
    // earlier choice stays, at first the centre.
    for (const int64_t side : {-1, 1}) {
        const SFix here = safety(side * (post - 1000));
        if (here <= safest) continue;
        safest = here;
        corner = side * (post - 2000);
    }

    SFix courage = SFix::Random(0.1_fix, 0.5_fix);
    courage += player.GetStat(PlayerStat::SpecialShotBias) / 2;
    if (ai.state.action.order == UserOrder::Dribble) courage = 0;
    if (ai.state.action.order == UserOrder::Shoot) courage = 0.6_fix;
    const IntVector3 goal = {ahead * GameDefines::pitchHalfWL, 0, 0};
    const SFix far = FixMath::InverseLerpToSFix(IntVector3::Distance(goal, place), 0, 320000);
    // From over 19.2 m, 0.8 is needed instead of 0.5. A safety of 0.16 has the root 0.4, so with a
    // courage of 0.2 he shoots from near but not from far. The order to shoot is enough by itself
    // from near.
    if (SFix::Sqrt(safest) + courage <= (far > 0.6_fix ? 0.8_fix : 0.5_fix)) return;

    const SFix clumsiness = 1 - player.GetStat(PlayerStat::TechShot);
    const SFix error = clumsiness > 0 ? SFix::Random(-clumsiness, clumsiness) : 0;
    const bool isThreeASide = match.constants.lineups[0].size() == 3;
    // The lower bound grows with the distance, to 0.35 at 16 m, and its cap keeps it under the
    // upper bound of 0.7.
    const SFix least = isThreeASide ? 0.1_fix : SFix::Min(0.1_fix + far / 2, 0.5_fix);
    const SFix strength = SFix::Random(least, isThreeASide ? 0.3_fix : 0.7_fix);

    // The ball also takes on some of the shooter's movement, so he aims against that.
    const IntVector3 aim = IntVector3(depth, corner + FixMath::Scaled(error), 0) - player.PositionIn(200);
    const IntVector3 run = player.FacingDirection() * (player.GaitSpeed() / player.TopSpeed());
    ActionCandidate shot = {.action = PlayerAction::Shot};
    shot.target.aimDirection = (aim.NormalizedOr(ai.AttackVector()) * 7 / 10 - run * 3 / 10).NormalizedOr({});
    shot.target.launchDirection = shot.target.aimDirection;
    shot.target.autoDirection = 1;
    shot.target.kickStrength = strength;
    list.push_back(shot);
}

SFix AiController::OnBall::Worth(const MatchPlayer& mate) const
{
    const MatchPlayerRangeState& range = mate.RangeState();
    return range.spaceAhead * aheadWeight + range.spaceHere * hereWeight + range.goalCloseness * goalWeight;
}

// Haste adds up to 1, so after a long time on the ball even badly covered team-mates count as
// playable. A through ball is rated at a point farther ahead by a fifth of the distance: 4 m for
// 20 m.
SFix AiController::OnBall::SafetyFor(const MatchPlayer& mate, PlayerAction kind) const
{
    const int64_t distance = IntVector3::Distance(place, mate.Position());
    SFix safety;
    if (kind != PlayerAction::HighPass || distance >= 100000) {
        IntVector3 target = mate.PositionIn(500);
        if (kind == PlayerAction::ThroughPass) target.x += distance * ahead / 5;
        safety = AiEvaluator::TargetPassSafety(player, target, kind, opponents, 1);
    }
    return safety + Square(haste);
}

Course AiController::ScoreOnBall(ActionCandidateList& list, bool isHigh)
{
    return OnBall(*this, list, isHigh).Decide();
}

// Adds a pass with full assistance, so the game's aim decides. BuildKick fills in the target and
// may send the receiver running, so forbidden passes have to be turned away before it.
void AiController::PlayPass(ActionCandidateList& list, const MatchPlayer& receiver, PlayerAction kind) const
{
    if (match.inputs.forbidsPasses) return;
    ActionCandidate pass = {.action = kind};
    pass.target.autoDirection = pass.target.autoPower = 1;
    pass.target.suggestedReceiver = receiver.GetPlayerIndex();
    AiEvaluator::BuildKick(Player(), SpecialMove::None, kind, pass.target, false, &receiver);
    list.push_back(pass);
}

} // namespace drevan
