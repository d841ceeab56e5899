#pragma once

#include "data/AnimationTag.h"
#include "data/MatchTimes.h"
#include "data/PitchSize.h"
#include "data/PlayerAction.h"
#include "data/PlayerRole.h"
#include "data/PlayerStat.h"
#include "engine/Vector3.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

#include <array>
#include <string_view>

namespace drevan {

namespace Config {
struct Variables;
}

/// The constants of a match. Lengths are in metres if they are SFix, and in 0.1 mm if they are integers; speeds are per
/// second. Values that aren't constexpr are set before each match and only read while it runs.
struct GameDefines {
    // Time in ms
    static constexpr int32_t kLogicFrameTime = 10;
    static constexpr int32_t kAnimIntervalMS = 10;
    static constexpr int32_t passPressInputMS = 500;        // how long a pass takes to charge to full power
    static constexpr int32_t kTeamPossesionDuringMS = 8000; // possession after which the opponents press
    static constexpr uint64_t tacticActiveTime = 200;       // how long a coach's new order has priority

    static constexpr int32_t kPauseTime = 60; ///< seconds that a time-out lasts

    // The match clock: lengths in seconds, and the ends of the periods in ms
    static inline int32_t kMatchTotalTimeSec = 300;
    static inline int32_t kMatchTimeSec = 225;
    static inline int32_t kExtraTimeSec = 75;
    // Time-wasting: how long a goalkeeper may hold the ball, and a team keep it in its own half; 0 for no limit
    static inline std::array<int32_t, 2> DelayingTriggerSec = {15, 30};
    static inline std::array<int32_t, 2> DelayingTriggerms = {15, 30}; // in ms once CalculateMatchTime() has set it
    static inline int32_t kMatchTimeSpeed = 24;                        // seconds on the match clock per second of play
    static inline uint64_t kFirstHalfTime = 300000;
    static inline uint64_t kSecondHalfTime = 600000;
    static inline uint64_t kFirstExtraTime = 700000;
    static inline uint64_t kSecondExtraTime = 800000;
    static inline uint64_t kForceEndTime = 0; // when the match is cut short; 0 if it is played to the end

    // Gaits: the speed of each, and the speeds at which one changes to the next
    static constexpr SFix kIdleVelocity = 0;
    static constexpr SFix kDribbleVelocity = SFix::FromRatio(35, 10);
    static constexpr SFix kWalkVelocity = 5;
    static constexpr SFix kSprintVelocity = 8;
    static constexpr SFix kIdleDribbleSwitch = SFix::FromRatio(18, 10);
    static constexpr SFix kDribbleWalkSwitch = SFix::FromRatio(42, 10);
    static constexpr SFix kWalkSprintSwitch = 6;
    static constexpr int64_t kIdleVelocityL = 0;
    static constexpr int64_t kDribbleVelocityL = 35000;
    static constexpr int64_t kWalkVelocityL = 50000;
    static constexpr int64_t kSprintVelocityL = 80000;
    static constexpr int64_t kIdleDribbleSwitchL = 18000;
    static constexpr int64_t kDribbleWalkSwitchL = 42000;
    static constexpr int64_t kWalkSprintSwitchL = 60000;

    // Animation
    static constexpr SFix kAnimMaxPlaySpeed = SFix::kOneAndHalf;
    /// The share of its normal time that a clip takes if it speeds up to reach the ball.
    static constexpr SFix kAnimPlaySpeedFactor = SFix::kTwo / (1 + kAnimMaxPlaySpeed);

    // Ball and possession
    static constexpr SFix kBallRadius = SFix::FromRatio(16, 100);
    // The ball is out of a player's reach if its distance, its height or the difference in velocity is larger.
    static constexpr int64_t kLostPossessionDistL = 50000;
    static constexpr int64_t kLostPossessionHeightL = 5000;
    static constexpr int64_t kLostPossessionMovementDiffL = 60000;
    static constexpr uint32_t kHighBallCollisionNeg = 200; // ms for which a header passes through other players

    // Input
    static constexpr int32_t kQuantizeDirectionCount = 16;
    static constexpr int64_t kAnalogStickDeadzoneL = 7500;
    static inline bool playerSkillActive = false;
    static inline int32_t DefaultControls = 2;
    /// The key for each ButtonFunction: a character, 273 to 276 for an arrow, or 0 for none.
    static constexpr std::array<int32_t, 30> kDefaultKeyIDs = {273, 275, 274, 276, 'w',  0,   'a', 's', 'd', 'w',
                                                               'a', 's', 'r', 'q', ' ',  'e', 'c', '1', '2', '3',
                                                               '4', '5', '6', 'v', '\r', 'g', 'h', 'j', 'k', 'l'};

    // Default match settings and assists
    static constexpr SFix kDefaultQuantizedDirectionBias = 1;
    static constexpr SFix kDefaultShortPassAutoDirection = 1;
    static constexpr SFix kDefaultShortPassAutoPower = SFix::kDotFour;
    static constexpr SFix kDefaultThroughPassAutoDirection = SFix::kDotThree;
    static constexpr SFix kDefaultThroughPassAutoPower = SFix::kDotFour;
    static constexpr SFix kDefaultHighPassAutoDirection = SFix::kDotSeven;
    static constexpr SFix kDefaultHighPassAutoPower = SFix::kDotNine;
    static constexpr SFix kDefaultShotAutoDirection = 1;
    /// How fast players approach a point, in m/s for each metre of distance.
    static constexpr SFix kDistanceToVelocityMultiplier = SFix::FromRatio(26, 10);

    // Players
    static constexpr int32_t kPlayerNum = 11;         // on each side
    static constexpr int32_t KGreenPropStartID = 201; // property ids from here on mean green attributes
    static constexpr SFix kDefaultPlayerHeight = 180; // cm

    // Pitch: widths are measured from goal to goal, heights from touchline to touchline
    static inline SFix pitchHalfW = 53;
    static inline SFix pitchHalfH = 33;
    static constexpr SFix pitchHalfH_Eleven = 33;
    static inline int64_t pitchHalfWL = 530000;
    static inline int64_t pitchHalfHL = 330000;
    static inline int64_t CriticalWidthL = 250000; // see PitchSize
    static constexpr int64_t kLineHalfWL = 600;
    static constexpr int64_t kGoalLineOffset = 600; // how far a shot on goal has to get behind the goal line

    // Penalty area
    static inline SFix boxWidth = SFix::FromRatio(164, 10);
    static inline SFix boxHalfH = SFix::FromRatio(2005, 100);
    static inline int64_t boxWidthL = 164000;
    static inline int64_t boxHalfHL = 200500;
    static inline int64_t penaltyMark = 110000; // distance from the goal line
    static inline IntVector3 penaltyMarkPos;
    static inline IntVector3 goalLineCenterPos;

    // Goal
    static inline SFix goalDepth = SFix::FromRatio(224, 100);
    static inline SFix goalHeight = SFix::FromRatio(25, 10);
    static inline SFix goalHalfWidth = SFix::FromRatio(3707, 1000);
    static inline int64_t goalDepthL = 22400;
    static inline int64_t goalHeightL = 25000;
    static inline int64_t goalHalfWidthL = 37070;

    /// The stamina that actions cost: a metre of running, a pass, a shot, a save and a sliding tackle. The base cost is
    /// the sum of a fixed amount (FatigueFV) and a share of the player's maximum (FatigueFP).
    using FatigueFactors = std::array<SFix, 5>;
    static constexpr FatigueFactors FatigueFV = {SFix::FromRatio(2, 10000), SFix::FromRatio(2, 100),
                                                 SFix::FromRatio(4, 100), SFix::FromRatio(5, 100),
                                                 SFix::FromRatio(8, 100)};
    static constexpr FatigueFactors FatigueFP = {SFix::FromRatio(40, 10000), SFix::FromRatio(15, 100),
                                                 SFix::FromRatio(40, 100), SFix::FromRatio(25, 100),
                                                 SFix::FromRatio(40, 100)};
    /// The share of a player's attributes that remains once his stamina has dropped to the given share.
    struct FatigueBiasEntry {
        SFix stamina;
        SFix technical;
        SFix physical;
    };
    static constexpr std::array<FatigueBiasEntry, 3> FatigueBias = {{
        {SFix::kHalf, SFix::FromRatio(85, 100), SFix::FromRatio(85, 100)},
        {SFix::kOneFourth, SFix::kHalf, SFix::kHalf},
        {SFix::FromRatio(5, 100), SFix::FromRatio(20, 100), SFix::FromRatio(20, 100)},
    }};
    // All stamina costs are divided by FatigueTimeBias, those of running also by the next two when they apply.
    static inline SFix FatigueTimeBias = 1;
    static inline SFix FatigueSprintBias = SFix::kHalf;
    static inline SFix FatigueHasPossessionBias = SFix::kDotTwo;
    static inline SFix FatigueSkillDamBias = 1;                       // factor for stamina that skills take away
    static inline SFix FatigueSkillRecBias = 1;                       // factor for stamina that skills restore
    static inline SFix FatigueRecovery = SFix::FromRatio(25, 10);     // per tick, in 1/10000 of the maximum
    static constexpr SFix FatigueHalfRelexP = SFix::kHalf;            // share of the lost stamina restored at half-time
    static constexpr SFix FatigueWeakValue = SFix::FromRatio(5, 100); // share up to which a player is exhausted

    // Display
    static constexpr engine::Vector3 kBallNormalScale{1.1f, 1.1f, 1.1f};

    // Called in this order to set up a match
    static void CalculateMatchTime(const MatchTimes& times);
    static void SetPitchSize(const PitchSize& size);
    static void InitFatigueFactor(const Config::Variables& variables);

    /// Restores the default controls.
    static void InitGameSetting();

    /// Returns the time on the match clock, in seconds, for a match time in ms.
    static int32_t ShownSeconds(uint64_t ms) { return static_cast<int32_t>(ms * kMatchTimeSpeed / 1000); }
    /// Returns the match time in ms at which the match clock shows the given minute.
    static uint64_t GetMatchTimeByShowTime(int32_t minutes);

    // Roles and their short names, such as "CB". An unknown name gives CM. An invalid role gives "CF" from
    // GetRoleNameFromRole and "undefined" from GetRoleName.
    static PlayerRole GetRoleFromString(std::string_view name);
    static std::string_view GetRoleNameFromRole(PlayerRole role);
    static std::string_view GetRoleName(PlayerRole role);
    /// Returns a role's default position, from -1 to 1: x towards the attacked goal, y across the pitch.
    static SVector3 GetDefaultRolePosition(PlayerRole role);

    // Attributes by their names in the configuration. An unknown name gives MentalVision or Pass.
    static PlayerStat GetStatFromString(std::string_view name);
    static StatKind GetGreenStatFromString(std::string_view name);
    /// Returns the attribute at a position of a list that leaves out PropSize and SpecialShotAngle.
    static PlayerStat GetPlayerStat(int32_t position);

    /// Returns the action that a player performs with an animation of the given type.
    static PlayerAction StringToFunctionType(AnimationTag type);

    // The game itself doesn't read these, so changing one has no effect.
    static constexpr int32_t kLinemenDelay = 2000;
    static constexpr int32_t kAttackToAutoTime = 9000;
    static constexpr int32_t kDefenseToAutoTime = 4500;
    static constexpr int32_t kExternalControllerDelayTime = 300;
    static constexpr uint32_t kDefaultTouchOffsetMS = 80;
    static constexpr uint32_t kStandStableMS = 600;
    static constexpr int32_t kTemporalSmootherHistoryMS = 0;
    static constexpr SFix kAnimSprintVelocity = 7;
    static constexpr int64_t kAnimSprintVelocityL = 70000;
    static constexpr SFix kMaxBallVelocity = 50;
    static constexpr SFix kLostPossessionDist = 5;
    static constexpr SFix kLostPossessionHeight = SFix::kHalf;
    static constexpr SFix kLostPossessionMovementDiff = 6;
    static constexpr SFix kBallDistanceOptimizeThreshold = 10;
    static constexpr int64_t kBallRadiusL = 1600;
    static constexpr int64_t kMaxBallVelocityL = 500000;
    static constexpr int64_t kBallDistanceOptimizeThresholdL = 100000;
    static constexpr int64_t kHeaderOffset = 4000;
    static constexpr uint32_t kBallPredictionSizeMS = 3000;
    static constexpr uint32_t kBallHistorySizeMS = 4000;
    static constexpr bool kQuantizeDirection = true;
    static constexpr SFix kAnalogStickDeadzone = SFix::FromRatio(75, 100);
    static constexpr SFix kDefaultDifficulty = SFix::kDotThree;
    static constexpr SFix kDefaultMatchDuration = SFix::kDotFour;
    static constexpr SFix kDefaultAgilityFactor = 1;
    static constexpr SFix kDefaultAccelerationFactor = SFix::kHalf;
    static constexpr SFix kDefaultShootPower = 45;
    static constexpr SFix kFormationWebScale = SFix::FromRatio(75, 100);
    static constexpr std::array<int64_t, 2> LMRRoadLine = {200000, 460000};
    static constexpr SFix kLineHalfW = SFix::FromRatio(6, 100);
    static constexpr engine::Vector3 kBallCloseScale{1.1f, 1.1f, 1.1f};
    static inline bool passLineConnectPlayerMode = false;
    static constexpr int32_t kAvailableImageNum = 30;
    static constexpr int32_t kTriangleMeshElementCount = 5;
};

} // namespace drevan
