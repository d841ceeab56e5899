#pragma once

#include "math/IntVector3.h"
#include "math/SFix.h"

#include <array>
#include <string>
#include <string_view>

namespace drevan {

/// Words in the names of clips that affect how a clip is chosen and played.
enum class ClipWord {
    header,
    head,
    chest,
    ballcontrol,
    straight,
    far,
    close,
    sprint,
    walk,
    idle,
    accel,
    decel,
    nondecel
};
/// The text of each ClipWord in a clip's name. Names contain the clip's turn in degrees: 000 is straight ahead.
inline constexpr std::array<std::string_view, 13> kClipWords = {"header",  "head",  "chest",   "ballcontrol", "000",
                                                                "000_far", "close", "sprint",  "walk",        "idle",
                                                                "accel",   "decel", "nondecel"};

/// The properties of a clip: those from its file, and those that the database determines when it loads the clip.
struct AnimationProperties {
    bool baseAnim = false;  ///< the usual clip for its action, preferred to the others
    int steps = 1;          ///< after an odd number, the clip ends on the other foot
    bool lastDitch = false; ///< a stretch, only for players who are late for the ball
    std::string forcedFoot; ///< "strong", "weak" or empty
    std::string touchFoot;  ///< "left", "right" or empty
    // Variants that a command can ask for, such as showing a card; -1 for none.
    int specialVar1 = -1;
    int specialVar2 = -1;
    // Retain states name the bone that holds the ball, special states a posture such as lying on the ground.
    std::string outgoingRetainState;
    std::string outgoingSpecialState;
    std::string incomingRetainState;
    std::string incomingSpecialState;
    int tripType = -1;  ///< 1 for a stumble, 2 and 3 for falls
    int priority = 0;   ///< the clip with the lowest absolute value is preferred
    int idleLevel = 0;  ///< for standing: 0 is ready to go, 2 is at ease
    int skill = 0;      ///< not used yet
    int failedSave = 1; ///< 0 for a clean save, 1 for a parry, 2 for a miss
    // Directions have the length 10000, or 0 if there is none.
    IntVector3 bumpDirection;         ///< in which the body is knocked over
    IntVector3 ballDirection;         ///< in which the ball leaves
    IntVector3 incomingBallDirection; ///< in which the ball arrives
    SFix touchMaxPowerFactor;         ///< share of a kick's full power that the clip allows; 0 counts as 1
    SFix touchDifficultyFactor;       ///< how much a kick can go wrong
    // How far the ball may be off these directions, as a share of pi; 0 for the default.
    SFix outgoingBallDirectionMaxDeviation;
    SFix incomingBallDirectionMaxDeviation;

    bool Has(ClipWord word) const { return words >> static_cast<int>(word) & 1; }

    // Determined by the database
    std::string contactBone; ///< the bone nearest to the ball at the contact
    int contactFrame = 0;    ///< -1 if the body never touches the ball
    int endSector = 0;       ///< id of the direction sector in which the clip ends
    uint32_t words = 0;      ///< bits of ClipWord
    SFix changeScore;        ///< how much the clip changes speed and direction, from 0 to 1; not used yet
};

} // namespace drevan
