/*
 * Models the pitch as points that attract or repel a player, and turns their weighted average into
 * a movement. DribbleDirection() collects nearby opponents, the edges of the pitch and a point on
 * the goal line, lets SumInfluences() merge them into one offset, and reads both direction and
 * speed from it. OpponentPressureAt() works separately, from the distances that opponents can
 * cover in a given time.
 */
#include "match/ai/Space.h"

#include "animation/AnimationDatabase.h"
#include "data/TeamTacticParam.h"
#include "match/ai/Kicks.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace AiEvaluator {

FieldInfluence PullFrom(IntVector3 position, SFix strength)
{
    FieldInfluence result;
    result.Position = position;
    result.Strength = strength;
    return result;
}

// The radius mustn't be 0, because SumInfluences() divides by it.
FieldInfluence Around(IntVector3 position, InfluenceKind kind, SFix strength, SFix radius, SFix exponent)
{
    FieldInfluence result(exponent);
    result.Position = position;
    result.Kind = kind;
    result.Falloff = InfluenceFalloff::Variable;
    result.Strength = strength;
    result.Radius = radius;
    return result;
}

// Averages directions, so only the ratio of the weights matters: a lone influence gives the full 8
// m however weak it is, while weights of 3 and 1 in opposite directions leave (3 - 1) / 4 * 8 = 4
// m.
IntVector3 SumInfluences(std::span<const FieldInfluence> influences, IntVector3 point, int64_t nearDistance)
{
    IntVector3 sum;
    SFix total;
    for (const FieldInfluence& influence : influences) {
        const IntVector3 toInfluence = influence.Position - point;
        const int64_t distance = toInfluence.Length();
        SFix weight = influence.Strength;
        if (influence.Falloff == InfluenceFalloff::Variable) {
            // With a radius of 10 m, an influence 4 m away has a nearness of 0.6, which an
            // exponent of 0.7 raises to about 0.7.
            const SFix nearness = SFix::Clamp(1 - FixMath::Unscaled(distance) / influence.Radius, 0, 1);
            if (nearness == 0) continue;
            weight *= influence.Exponent == 1 ? nearness : SFix::Pow(nearness, influence.Exponent);
        }
        // At the very point of an influence there is no direction, but its weight still counts in
        // the total and so damps the others.
        IntVector3 direction = toInfluence.NormalizedOr({});
        if (influence.Kind == InfluenceKind::Repel)
            direction = -direction;
        else if (distance < nearDistance)
            direction = direction * distance / nearDistance;
        sum += direction * weight;
        total += weight;
    }
    return total == 0 ? IntVector3() : sum / total * 8;
}

SFix OpponentPressureAt(const Match& match, const PerceptionFrame& frame, int32_t team, IntVector3 point, SFix radius,
                        SFix time, bool includeKeeper)
{
    // An opponent runs on for 0.2 s before he turns towards the point.
    const int64_t run = SFix::ToLong(SFix::Clamp(time - 0.2_fix, 0, 1000) * GameDefines::kSprintVelocityL);
    // Each opponent adds up to 1. With a radius of 5 m, one who is 6 m away and can run 3 m adds 1
    // - 3 / 5 = 0.4, which alone leaves a result of 1 - 0.4 / 2.5 = 0.84.
    SFix sum;
    for (const RoleSpot& spot : frame.TeamRoleSpots(match.TeamAt(team).Opponent().TeamIndex())) {
        if (spot.role == PlayerRole::GK && !includeKeeper) continue;
        const int64_t distance = IntVector3::Distance(spot.PositionIn(200), point);
        const SFix left = SFix::Min(FixMath::Unscaled(std::max<int64_t>(0, distance - run)), radius);
        sum += 1 - left / radius;
    }
    return 1 - FixMath::InverseLerp(sum, 0, 2.5_fix);
}

Course DribbleDirection(const MatchPlayer& carrier, const PerceptionFrame& frame)
{
    const MatchTeam& team = carrier.GetTeam();
    const IntVector3 place = carrier.Position();
    // The opponents are projected equally far ahead below, so that distances to them compare the
    // same moment.
    const IntVector3 nextPlace = carrier.PositionIn(250);
    const auto tactic = [&](TeamTacticParam param) {
        return team.GetTeamData().GetTactics().Params.GetFix(kTeamTacticParamNames[static_cast<size_t>(param)],
                                                             0.5_fix);
    };
    // At low difficulty, the computer's players care less about opponents.
    const SFix difficulty = carrier.GetMatch().GetDifficulty();
    const SFix care =
        team.IsLocalTeam() || difficulty >= 0.8_fix ? 1 : FixMath::InverseLerp(difficulty, 0.1_fix, 0.8_fix);

    Influences influences;
    // The lower limit keeps the radius at 3 m or more, even when care is 0. A care of 0.5 gives a
    // strength of 1 and a radius of 5 m.
    const SFix respect = SFix::Clamp(care, 0.3_fix, 1);
    for (const MatchPlayer* opponent : NearestTeamPlayers(team.Opponent(), place, 5)) {
        const PlayerImage image = frame.Image(opponent->GetPlayerIndex());
        influences.push_back(Around(image.PositionIn(250), InfluenceKind::Repel, respect * 2, respect * 10));
    }

    // The lines around the pitch repel the player, from points 5 m outside.
    const auto beyond = [](int64_t line, int64_t side) { return (line + 50000) * FixMath::SignNonZeroL(side); };
    const auto pushFrom = [&](IntVector3 point) {
        influences.push_back(Around(point, InfluenceKind::Repel, 4, 10, 0.7_fix));
    };
    // As the points lie 5 m outside and reach 10 m, a line is felt only within about 5 m of it.
    // Only the nearer line of each pair counts.
    pushFrom({place.x, beyond(GameDefines::pitchHalfHL, place.y), 0});
    pushFrom({beyond(GameDefines::pitchHalfWL, place.x), place.y, 0});

    // A point on the opponents' goal line attracts the player. The nearer he is to either end of the pitch, the closer
    // this point is to the middle of the goal.
    const int64_t depth = std::clamp<int64_t>(std::abs(place.x) * 10000 / GameDefines::pitchHalfWL, 0, 10000);
    // Falls from 5000 at the halfway line to 3750 midway and 0 at the goal line. With a magnet of
    // 0.5, a player 20 m off the centre thus aims 5 m off it, then 3.75 m, then at the middle.
    const int64_t wide = (10000 - depth * depth / 10000) / 2;
    const SFix acrossNow = (1 - tactic(TeamTacticParam::DribbleCenterMagnet)) * place.y;
    const SFix drive = 0.7_fix + tactic(TeamTacticParam::DribbleOffensiveness) / 20 +
                       RoleAttackFactor(carrier.OwnFormationEntry().role) / 20;
    influences.push_back(
        PullFrom({GameDefines::pitchHalfWL * team.AttackSide(), SFix::ToLong(acrossNow * wide / 10000), 0},
                 drive * (1 + carrier.GetStat(PlayerStat::SpecialDribbleBias) * 5)));

    const IntVector3 offset = SumInfluences(influences, nextPlace, 100000);
    // Influences that cancel out shorten the offset and so slow the player down, though not below
    // walking speed.
    const SFix pace = GameDefines::kDistanceToVelocityMultiplier / 2 * SFix::Clamp(care + 0.2_fix, 0.5_fix, 1);
    const int64_t speed = AnimationDatabase::SpeedKey(
        std::clamp(SFix::ToLong(pace * offset.Length()), GameDefines::kWalkVelocityL, GameDefines::kSprintVelocityL));
    // A ball in reach but more than 0.5 m up limits him to dribbling speed.
    const bool ballIsHigh = carrier.HasBallInReach() && frame.PredictedBall(0, nullptr).z > 5000;
    return {offset.NormalizedOr(carrier.FacingDirection()),
            ballIsHigh ? std::min(speed, GameDefines::kDribbleVelocityL) : speed};
}

} // namespace AiEvaluator

} // namespace drevan
