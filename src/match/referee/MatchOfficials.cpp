/*
 * Moves a referee and two linesmen about the pitch. Think turns the state of the match into a
 * place to go to and a point to look at, and MoveTo turns these into a candidate for the movement;
 * a card that is due comes first for the referee. The times of the stoppage, its position and the
 * foul are read from Referee and aren't changed here. Without `showsReferee`, no official is
 * ticked.
 */
#include "match/referee/MatchOfficials.h"

#include "animation/AnimationDatabase.h"
#include "match/ai/Space.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

IntVector3 OfficialBehaviour::AimPoint() const { return Person()->FacingDirection(); }
SFix OfficialBehaviour::WishedSpeed() const { return Person()->GaitSpeed(); }

void OfficialBehaviour::Think(ActionCandidateList& list)
{
    const IntVector3 place = Person()->Position();
    const bool isReferee = kind == OfficialType::e_OfficialType_Referee;
    if (const MatchPlayer* offender = isReferee ? Offender() : nullptr) return ShowCard(list, offender->Position());
    const Target target = isReferee ? RefereeTarget(place) : LinesmanTarget(place);
    const int64_t distance = IntVector3::Distance(target.position, place);
    const int64_t speed = SFix::ToLong(SFix(distance) * GameDefines::kDistanceToVelocityMultiplier);
    // The speed grows with the distance, so an official slows down as he gets near his place. The
    // referee takes half of it up to a sprint, a linesman all of it.
    list.push_back(MoveTo(target, isReferee ? FixMath::Clamp(speed / 2, 0, GameDefines::kSprintVelocityL) : speed));
}

ActionCandidate OfficialBehaviour::MoveTo(const Target& target, int64_t speed) const
{
    ActionCandidate move;
    move.hasDirection = move.hasTargetPosition = true;
    // At the target itself there is no direction to take, so he keeps the one he faces.
    move.desiredDirection = (target.position - Person()->Position()).NormalizedOr(Person()->FacingDirection());
    move.desiredSpeed = FixMath::Unscaled(AnimationDatabase::SpeedKey(speed));
    move.targetPosition = target.lookAt;
    return move;
}

const MatchPlayer* OfficialBehaviour::Offender() const
{
    const RefereeState& restart = match.referee.State();
    // The foul stays on record after the teams have been placed, so without the time limit the
    // referee would keep following the offender.
    const bool isStopped = restart.active && match.SimTime() < restart.placeTime;
    return isStopped && restart.foul.level >= FoulRecord::Yellow ? match.referee.FoulOffender() : nullptr;
}

/// Lets the referee walk up to the offender and show him the card.
void OfficialBehaviour::ShowCard(ActionCandidateList& list, IntVector3 offender) const
{
    constexpr int64_t kNear = 20000;
    constexpr int32_t kCardClip = 3;
    const IntVector3 place = Person()->Position();
    const Target target{offender + (place - offender).NormalizedOr({}) * 2, offender};
    const int64_t distance = IntVector3::Distance(target.position, place);
    constexpr uint64_t kCardMs = 1500;
    // With too little time until the restart, the referee shows the card from where he is.
    const bool isLate = match.SimTime() + kCardMs > match.referee.State().placeTime;
    // A whistled card leaves 2000 ms until `placeTime`, so he is late once more than 500 ms of it
    // have passed.
    if (distance <= kNear || isLate) {
        ActionCandidate card;
        card.action = PlayerAction::Special;
        card.hasSpecialVar1 = true;
        card.specialVar1 = kCardClip;
        list.push_back(card);
    }
    list.push_back(MoveTo(target, distance > kNear && !isLate ? distance : 0));
}

/// Returns a place beside the pitch and level with the offside line, but out of the way of a throw-in.
OfficialBehaviour::Target OfficialBehaviour::LinesmanTarget(IntVector3 place) const
{
    constexpr int64_t kOutside = 8000;
    const int32_t watched = place.y < 0 ? 1 : 0;
    constexpr int64_t kFromThrower = 30000;
    int64_t line = AiEvaluator::OffsideLine(match, match.PerceptionFrameAt(0), watched, 0);
    const RefereeState& restart = match.referee.State();
    const bool isThrowIn = restart.active && restart.setPieceType == SetPieceType::ThrowIn;
    const int64_t away = line - restart.position.x;
    // A linesman on the thrower's side of the pitch and 10000 from him is moved to 30000, in the
    // direction in which the line already was.
    if (isThrowIn && (restart.position.y < 0) == (place.y < 0) && std::abs(away) < kFromThrower)
        line = restart.position.x + kFromThrower * FixMath::SignNonZeroL(away);
    const int64_t y = GameDefines::pitchHalfHL + kOutside;
    return {{line, place.y < 0 ? -y : y, 0}, {line, 0, 0}};
}

/// Returns a place near the play, but out of everybody's way.
OfficialBehaviour::Target OfficialBehaviour::RefereeTarget(IntVector3 place) const
{
    FixedList<FieldInfluence, kMaxPlayers + 2> influences;
    const auto add = [&](InfluenceKind kind, IntVector3 point) {
        FieldInfluence influence(0);
        influence.Position = point.Flat();
        influence.Kind = kind;
        influence.Falloff = kind == InfluenceKind::Attract ? InfluenceFalloff::Constant : InfluenceFalloff::Variable;
        influence.Strength = 0.5_fix;
        influence.Radius = kind == InfluenceKind::Attract ? 0 : 10;
        influences.push_back(influence);
    };
    // At 6/10 the point lies nearer the centre: an average x of 300000 draws him to 180000.
    add(InfluenceKind::Attract, match.ball.GetAveragePosition(2000).Flat() * 6 / 10);
    add(InfluenceKind::Repel, match.ball.PredictL(200));
    for (const MatchPlayer* player : match.CollectActivePlayers())
        add(InfluenceKind::Repel, player->PositionIn(400));
    const IntVector3 offset = AiEvaluator::SumInfluences(influences, place, 100000);
    return {place + offset, match.ball.PredictL(60).Flat()};
}

MatchOfficial::MatchOfficial(Match& match, PlayerIndex index, PlayerData& data, OfficialType kind)
    : MatchPlayerBase(match, index, data), body(match, *this), behaviour(match, kind)
{
    state.isActive = true;
    behaviour.Attach(*this);
}

void MatchOfficial::Tick() { body.Process(); }

// `data` is declared before `officials`, so it exists when they take their reference to it. Their
// indices follow those of the players.
MatchOfficials::MatchOfficials(Match& match)
    : match(match), data(1), officials{{{match, kFirstIndex, data, OfficialType::e_OfficialType_Referee},
                                        {match, kFirstIndex + 1, data, OfficialType::e_OfficialType_Linesman},
                                        {match, kFirstIndex + 2, data, OfficialType::e_OfficialType_Linesman}}}
{
}

void MatchOfficials::Place()
{
    // In the order of the officials. The linesmen start at opposite touchlines, and the sign of y
    // set here decides which team's line each of them follows afterwards.
    const IntVector3 spots[] = {{100000, -100000, 0}, {250000, -365000, 0}, {-250000, 365000, 0}};
    for (size_t i = 0; i < officials.size(); ++i)
        officials[i].PlaceAt(spots[i], {});
}

void MatchOfficials::Tick()
{
    if (!match.constants.showsReferee) return;
    for (MatchOfficial& official : officials)
        official.Tick();
}

} // namespace drevan
