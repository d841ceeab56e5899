#pragma once

namespace drevan {

/// An action that a player performs or is asked to perform. Stored matches and scripts contain the numbers, so they
/// mustn't change.
enum class PlayerAction {
    None = 0,
    Movement = 1,
    BallControl = 2,
    Trap = 3,
    ShortPass = 4,
    ThroughPass = 5,
    ChipPass = 6,
    HighPass = 7,
    CrossPass = 8,
    Header = 9,
    Shot = 10,
    ChipShot = 11,
    Deflect = 12,
    Catch = 13,
    Interfere = 14,
    Trip = 15,
    Sliding = 16,
    Special = 17,
    Dash = 18,
    Charge = 19,
    FakeShot = 20,
    SkillActive = 21,
};

/// True for passes and shots, after which the player no longer has the ball.
constexpr bool IsKick(PlayerAction action)
{
    return action >= PlayerAction::ShortPass && action <= PlayerAction::ChipShot && action != PlayerAction::Header;
}

/// The quality that is requested for a touch of the ball.
enum class TouchQuality { Normal = 0, Touch = 1, BadTouch = 2, Miss = 3, HoldBall = 4 };

} // namespace drevan
