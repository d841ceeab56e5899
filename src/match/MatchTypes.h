#pragma once

#include <cstdint>

namespace drevan {

// Types that all parts of a match share. Scripts, network messages and tables contain many of these numbers, so they
// must not change.

/// The number of a player in the match: 0 to 10 for side 0, 11 to 21 for side 1.
using PlayerIndex = int32_t;
inline constexpr PlayerIndex kNobody = -1;
inline constexpr int32_t kMaxPlayers = 22;

/// How a touch of the ball came about.
enum class TouchIntent { IntentionalKicked = 0, IntentionalNonkicked = 1, Accidental = 2, None = 3 };

/// How play is restarted.
enum class SetPieceType {
    None = 0,
    KickOff = 1,
    GoalKick = 2,
    FreeKick = 3,
    Corner = 4,
    ThrowIn = 5,
    Penalty = 6,
    Tutorial = 7,  ///< placed like a kick-off
    Recording = 8, ///< a recorded situation, which continues from where everybody stands
};

enum class MatchPhase {
    PreMatch = 0,
    FirstHalf = 1,
    SecondHalf = 2,
    FirstExtraTime = 3,
    SecondExtraTime = 4,
    Penalties = 5,
};

/// Why a body has to choose a new action. Only Switch, Trip and Interruption occur.
enum class InterruptionType {
    None = 0,
    Switch = 1, ///< the clip has ended or no longer suits the situation
    Sliding = 2,
    Bump = 3,
    Trip = 4, ///< the player stumbles or falls
    Cheat = 5,
    Cancel = 6,
    Interruption = 7, ///< a regular check for something better to do while a clip plays
};

/// Dynamic leaves the choice open, which so far has the same effect as False.
enum class TriState { False = 0, True = 1, Dynamic = 2 };

/// Moves that abilities allow, as bits.
enum class SpecialMove : uint32_t {
    None = 0,
    KnockOn = 1 << 0,
    Dash = 1 << 1,
    Charge = 1 << 2, ///< a sprint into an opponent
    PowerShot = 1 << 3,
    PowerSliding = 1 << 4,
    Pressure = 1 << 5,
    PowerDash = 1 << 6,
    CrossOver = 1 << 7, ///< a feint, not a cross
    ChargePower = 1 << 8,
    PowerDribble = 1 << 9,
    Shot = 1 << 10,
    ThroughPass = 1 << 11,
    DiagonalHighPass = 1 << 12,
    CrossPass = 1 << 13,
    CrossGroudPass = 1 << 14,
    SwervingShot = 1 << 15,
    BackShot = 1 << 16,
    HeadShot = 1 << 17,
    HighPass = 1 << 18,
    HighPassCounterAttack = 1 << 19,
    IgnoreInput = 1 << 20,
};
constexpr SpecialMove operator|(SpecialMove a, SpecialMove b)
{
    return static_cast<SpecialMove>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}
/// Returns the moves that are in both sets.
constexpr SpecialMove Common(SpecialMove a, SpecialMove b)
{
    return static_cast<SpecialMove>(static_cast<uint32_t>(a) & static_cast<uint32_t>(b));
}
/// True if the two sets have a move in common.
constexpr bool operator&(SpecialMove a, SpecialMove b)
{
    return (static_cast<uint32_t>(a) & static_cast<uint32_t>(b)) != 0;
}

enum class SpecialMoveAim { None = 0, GoalCenter = 1, BestShotAngle = 2 };

/// A role that a player takes on for a while. It can trigger abilities. So far, players only get the roles ForwardRun,
/// CrossRun (a run into the box to head a cross) and LastOneOfDefense.
enum class SpecialRole {
    None = 0,
    PossessionCollision = 1,
    Collision = 2,
    ForwardRun = 3,
    CrossRun = 4,
    HeaderRun = 5,
    GroundCatch = 6,
    LastOneOfDefense = 7,
    KeepSprint = 8,
    KeepPressure = 9,
    KeepPossession = 10,
};

/// An order that a user gives to the whole side.
enum class TeamFocus {
    focusNone = 0,
    focusPass = 1,
    focusThrough = 2,
    focusShoot = 3,
    focusDribble = 4,
    focusPressure = 5,
    focusTeamPressure = 6,
    focusSliding = 7,
};

/// The style of attack that the coach asks for.
enum class TeamTacticFocus { balance = 0, center = 1, left = 2, right = 3, counter = 4 };

/// The on-screen buttons that can trigger abilities.
enum class ControlButton {
    Sprint_Offense = 0,
    Pass_Offense = 1,
    Shot_Offense = 2,
    Through_Offense = 3,
    Pressure_Defense = 4,
    Switch_Defense = 5,
    Sliding_Defense = 6,
    Sprint_Defense = 7,
};

/// The controls that abilities can lock.
enum class SkillInputKind {
    SkillBtn = 0,
    DribbleSprint = 1,
    Pass = 2,
    Shot = 3,
    Through = 4,
    Clear = 5,
    Sprint = 6,
    Pressure = 7,
    Switch = 8,
    Sliding = 9,
    Direction = 10,
};
inline constexpr int32_t kSkillInputKinds = 11;

/// The buttons of an input device, by their bits in an input message.
enum ButtonFunction {
    e_ButtonFunction_Up = 0,
    e_ButtonFunction_Right = 1,
    e_ButtonFunction_Down = 2,
    e_ButtonFunction_Left = 3,
    e_ButtonFunction_LongPass = 4, ///< a through ball
    e_ButtonFunction_ChipPass = 5,
    e_ButtonFunction_HighPass = 6,
    e_ButtonFunction_ShortPass = 7,
    e_ButtonFunction_Shot = 8,
    e_ButtonFunction_KeeperRush = 9,
    e_ButtonFunction_Sliding = 10,
    e_ButtonFunction_Pressure = 11,
    e_ButtonFunction_TeamPressure = 12,
    e_ButtonFunction_Switch = 13,
    e_ButtonFunction_Skill = 14, ///< acts as the button that the player's ability needs
    e_ButtonFunction_Sprint = 15,
    e_ButtonFunction_Dribble = 16, ///< slow, careful dribbling; with Sprint, knocks the ball ahead
    e_ButtonFunction_Coach_1 = 17,
    e_ButtonFunction_Coach_2 = 18,
    e_ButtonFunction_Coach_3 = 19,
    e_ButtonFunction_Coach_4 = 20,
    e_ButtonFunction_Coach_5 = 21,
    e_ButtonFunction_PlayerSelect = 22,
    e_ButtonFunction_Size = 23, ///< also stands for no button
};

enum class SwipeDirection {
    None = 0,
    Left = 1,
    Right = 2,
    Up = 3,
    Down = 4,
    UpLeft = 5,
    UpRight = 6,
    DownLeft = 7,
    DownRight = 8,
    Other = 9,
    All = 10,
};

/// The colour that marks a user's player.
enum class UserSlotColor { Blue = 0, Green = 1, Red = 2, Yellow = 3, Purple = 4, Default = 5 };

/// The actions that a tactic routine consists of.
enum class BehaviorKind { None = 0, Pass = 1, Dribble = 2, Shot = 3, Tackle = 4, Intercept = 5, Deflect = 6 };

enum class SkillTargetSide { None = 0, own = 1, teamMate = 2, Opponent = 3 };

/// The style of a number or name above a player.
enum class FloatingTextStyle {
    None = 0,
    Self = 1,
    Yellow = 2,
    YellowStrong = 3,
    Green = 4,
    GreenStrong = 5,
    Special = 6,
    Damage_Small = 7,
    Purple = 8,
    Perfect = 20,
    SkillText = 21,
    TechText = 22,
    MiniText = 23,
    StrategyText = 24,
};

/// Stop lets an effect fade out, Delete removes it at once. ReActive isn't used.
enum class EffectRecordOp { None = 0, Add = 1, Stop = 2, Delete = 3, ReActive = 4 };

/// Only ResumeFatigue, when a player recovers stamina, and StrategyActive occur.
enum class StrategyEventKind { None = 0, ResumeFatigue = 1, StrategyEvent = 2, StrategyActive = 3, StrategyEnd = 4 };

/// SwitchPlayer, SeriousInjury and Excited don't occur.
enum class PlayerEventKind {
    None = 0,
    RedCard = 1,
    YellowCard = 2,
    YellowToRed = 3,
    SwitchPlayer = 4,
    MinorInjury = 5,
    SeriousInjury = 6,
    Excited = 7,
    Goal = 8,
};

/// A moment to which the crowd may react. So far, it only reacts to the first KickOff.
enum class CrowdAudioPhase { Default = 0, KickOff = 1, HomeCrit = 2, HomeGoal = 3, AwayCrit = 4, AwayGoal = 5 };

/// What the user has to do in a step of a tutorial: keep the ball in the practice area (Position), or play a certain
/// kick. LongPass stands for a through ball.
enum class TutorialPlacement { None = 0, Position = 1, ShortPass = 2, HighPass = 3, LongPass = 4, Shoot = 5 };

/// What the recorder of situations is doing. Paused: waits until the user has done a task. Prepare: starts recording
/// when the stick is moved. Guide: shows a dialogue.
enum class RecorderState { None = 0, Playing = 1, Paused = 2, Prepare = 3, Recording = 4, Guide = 5 };

enum class OfficialType { e_OfficialType_Referee = 0, e_OfficialType_Linesman = 1 };

// The game itself doesn't use these.

enum class InputDeviceKind { Keyboard = 0, Gamepad = 1, Remote = 2, Joystick = 3 };

/// The state of an online match's ticks relative to the inputs that have arrived.
enum class LockstepState { Normal = 0, Predict = 1, Miss = 2, Limit = 3 };

/// The special attributes that abilities may change, from PlayerStat::SpecialShotAngle on.
enum class SpecialPropertyKind {
    None = 0,
    ShotAngle = 1,
    ShotHeight = 2,
    TouchballPower = 3,
    Curve = 4,
    RageExpend = 5,
    PassHeight = 6,
};

} // namespace drevan
