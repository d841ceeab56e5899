/*
 * Turns the state of the active players and the ball into texts, reduces each text to a CRC-32 and
 * sends the results as a single message. Simulation time is part of each player's text and playing
 * time part of the ball's, so checksums are comparable only if both clients took them at the same
 * tick.
 */
#include "engine/Digest.h"
#include "match/Match.h"

#include <fmt/format.h>

namespace drevan {

namespace {

/// Describes a player. The server compares the clients' checksums of this text, so every character counts, including
/// the markup.
std::string Describe(const MatchPlayer& player)
{
    const SHumanoidBase& body = player.Body();
    const MotionState& motion = body.Motion();
    const AnimationPlan& plan = body.CurrentPlan();
    // The arguments must keep the order of the placeholders. The debug labels have no value after
    // them but are hashed like the rest.
    return fmt::format(
        "<color=red>ID: </color>{},  <color=red>pos: </color>{}, <color=red>angle: </color>{}, <color=red> direction: "
        "</color>{}, <color=red>velocity type: </color>{}, <color=red>float velocity: </color>{}, animName: {}, "
        "frameNum: {}, desiredDir: {}, desiredLookat: {}, desiredVel: {}, is human: {}, time: {}, debug: , "
        "commandDebug: , fatigue: {}, marking: {}",
        player.GetPlayerIndex(), motion.position.ToString(), motion.yaw.ToString(), motion.facing.ToString(),
        static_cast<int>(motion.gait), motion.speed.ToString(), body.CurrentAnimation().Name(), plan.frame,
        plan.command.desiredDirection.ToString(), plan.command.targetPosition.ToString(),
        plan.command.desiredSpeed.ToString(), player.UserSlotControlled(), player.GetMatch().SimTime(),
        player.Stamina().ToString(), player.MarkTargetIndex());
}

} // namespace

void Match::BuildStateVerification()
{
    StateVerified verified{.tick = state.tickCount};
    // There is room for 22 players and the ball. The ball follows the last player directly: with
    // 21 players it has index 21, and index 22 stays 0.
    auto next = verified.checksums.begin();
    for (const MatchPlayer* player : CollectActivePlayers())
        *next++ = engine::Crc32(Describe(*player));
    *next = engine::Crc32(fmt::format("<color=blue>pos: </color>{}, <color=blue>momentum: </color>{} {}",
                                      ball.CurrentPos().ToString(), ball.GetMovementL().ToString(), state.playingTime));
    outbox.Send(verified);
}

} // namespace drevan
