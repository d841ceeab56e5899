/*
 * Stores where the players and the ball are in one tick, and later turns that record into what a
 * player believes about the present. Capture() fills the record; the queries of PerceptionFrame
 * read it, extrapolate by the record's age and keep most results within a fixed error of the true
 * state of the match. The frame holds only pointers to the match and the record, so both must
 * outlive it.
 */
#include "match/ai/PerceptionFrame.h"

#include "match/Match.h"

namespace drevan {

namespace {

// The greatest errors in what a player sees, in 0.1 mm and 0.1 mm/s
constexpr int64_t kMaxPositionError = 25000;
constexpr int64_t kMaxVelocityError = 50000;

// Copies the true state without any delay. Capture() uses it for the record, and Image() for
// players whom the record lacks.
PlayerImage ImageOf(const MatchPlayer& player)
{
    return {
        .playerIndex = player.GetPlayerIndex(),
        .teamIndex = player.TeamIndex(),
        .position = player.Position(),
        .velocity = player.Velocity(),
        .role = player.GetFormationEntry().role,
        .ownRole = player.OwnFormationEntry().role,
    };
}

/// Extrapolates a player's position and velocity to the present.
void BringUpToDate(IntVector3& position, IntVector3& velocity, int32_t ageMs, const MatchPlayer& player)
{
    // Velocities are per second and the age is in ms: at 60000 (6 m/s) and 200 ms the player is
    // moved on by 12000, or 1.2 m. This must come before the next line, because it extrapolates
    // with the velocity as it was seen, not the corrected one.
    position = (position + velocity * ageMs / 1000).PullWithin(player.Position(), kMaxPositionError);
    velocity = velocity.PullWithin(player.Velocity(), kMaxVelocityError);
}

} // namespace

void PerceptionRecord::Capture(const Match& match)
{
    // A record can be filled again; without this, the new images would be added to the old ones.
    images.clear();
    for (int32_t side = 0; side < 2; ++side) {
        for (const MatchPlayer* player : match.TeamAt(side).Players()) {
            if (player->IsActive()) images.push_back(ImageOf(*player));
        }
    }
    ballPrediction = match.ball.Prediction();
}

IntVector3 PerceptionFrame::PredictedBall(int32_t ms, const MatchPlayerBase* viewer) const
{
    // The prediction has one entry per 10 ms, counted from the capture: 100 ms ahead in a record
    // 200 ms old is entry 30. Times past the end use the last entry. The sum must not be negative.
    const IntVector3 seen = record->ballPrediction[std::min((ms + ageMs) / 10, BallState::kSteps - 1)];
    const MatchPlayer* player = viewer ? match->PlayerByIndex(viewer->GetPlayerIndex()) : nullptr;
    if (player && player->IsGoalkeeper()) return seen;
    // The limit applies before the feint's offset is added, so a feint can push the guess further
    // off than 2.5 m.
    const IntVector3 guess = seen.PullWithin(match->ball.PredictL(ms), kMaxPositionError);
    return viewer ? guess + viewer->BallPerceptionOffset() : guess;
}

PlayerImage PerceptionFrame::Image(PlayerIndex index) const
{
    // The index must belong to a player of this match, since the result is dereferenced unchecked.
    const MatchPlayer& player = *match->PlayerByIndex(index);
    const auto* image = std::ranges::find(record->images, index, &PlayerImage::playerIndex);
    if (image == record->images.end()) return ImageOf(player); // the player has just come on
    PlayerImage result = *image;
    BringUpToDate(result.position, result.velocity, ageMs, player);
    return result;
}

PlayerImages PerceptionFrame::TeamImages(int32_t team, PlayerIndex except) const
{
    PlayerImages result;
    for (const PlayerImage& image : record->images) {
        if (image.teamIndex != team || image.playerIndex == except) continue;
        const MatchPlayer& player = *match->PlayerByIndex(image.playerIndex);
        // Leaves out those who have gone off since the capture. Players who came on since then are
        // missing here too, although Image() does return them.
        if (!player.IsActive()) continue;
        result.push_back(image);
        BringUpToDate(result.back().position, result.back().velocity, ageMs, player);
    }
    return result;
}

RoleSpots PerceptionFrame::TeamRoleSpots(int32_t team, PlayerIndex except) const
{
    RoleSpots result;
    // The role is that of the slot which the player covers now, not that of his home slot.
    for (const PlayerImage& image : TeamImages(team, except))
        result.push_back({image.playerIndex, image.position, image.velocity, image.ownRole});
    return result;
}

} // namespace drevan
