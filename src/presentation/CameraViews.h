#pragma once

#include "engine/Quaternion.h"
#include "presentation/MatchFacts.h"

#include <array>
#include <functional>
#include <string_view>

namespace drevan {

namespace engine {
class SceneObject;
}

/// The ways to see a match, described in CameraViews.cpp. Stored settings and scripts use the numbers.
enum class CameraViewType {
    none = 0,
    classic = 1,
    Verticalview = 2,
    dynamic = 3,
    follow = 4,    ///< behind the user's player
    entergame = 5, ///< the flight into the stadium
    backview = 6,
    followview = 7, ///< behind the scorer, in replays
    closeview = 8,
    goalview = 9,
    Cornerview = 10,
    FreeKickview = 11,
    Penaltyview = 12,
    TV = 13,
    max = 14,
};

constexpr std::string_view NameOf(CameraViewType view)
{
    constexpr std::string_view kNames[] = {"none",       "classic",      "Verticalview", "dynamic",   "follow",
                                           "entergame",  "backview",     "followview",   "closeview", "goalview",
                                           "Cornerview", "FreeKickview", "Penaltyview",  "TV",        "max"};
    return kNames[static_cast<size_t>(view)];
}

/// Adjustable values of the views, in metres, degrees and seconds.
struct CameraSettings {
    PlayerIndex TargetPlayerID = 10; ///< player whom replays show if nobody has scored
    // View from behind the user's player: distance, height and pitch
    float FollowViewOffset1 = 6, FollowViewOffset2 = 3, FollowViewOffset4 = 15;
    // View from behind the scorer: distance, height, pitch, and shift across the pitch
    float FollowViewOff1 = 5, FollowViewPosY1 = 3.5f, FollowViewRotX1 = 23, FollowViewOffset3 = 0;
    // Classic view
    std::array<float, 2> PosXFollow = {-45, 45}; ///< the camera's range along the pitch; it goes a metre further
    std::array<float, 2> FOVChangePos = {-30, 30};
    float FOVChangePercent_Pos = 0;       ///< share by which it zooms in on play beyond FOVChangePos
    float FOVChangePercent_Player = 0;    ///< the same for a player whom the user has steered for long
    float PossessionTimeMax = 5;          ///< seconds that count as long
    float FOVChangeSpeed = 0.8f;          ///< share of the remaining change per second
    float FOVOffset = 0;                  ///< degrees by which the field of view is wider than usual
    std::array<float, 4> PosZFollow = {}; ///< shifts of the TV view along x, z, y and z again
};

struct CameraPose {
    engine::Vector3 position;
    engine::Quaternion turn;
    float fieldOfView = 0;
};

/// What the views depend on in one frame.
struct CameraSubjects {
    const CameraSettings& settings;
    const MatchFacts& facts;
    engine::Vector3 ball;      ///< the ball's position
    engine::Vector3 play;      ///< a point that follows the ball smoothly
    float attackedEnd = 1;     ///< the sign of x at the goal that the user attacks
    float possession = 0;      ///< direction along x in which the side in possession plays, smoothed, from -1 to 1
    bool isSmallSided = false; ///< fewer than eleven players a side, on a smaller pitch
    float aspect = 16.0f / 9;  ///< the frame's width divided by its height, at most 16:9
    CameraPose base;           ///< where the flight into the stadium ends
    float holdTime = 0;        ///< seconds for which the user has steered the same player
    /// Returns null for a player who can't be seen.
    const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf;

    /// Returns the player's position on the ground, or the ball's if he can't be seen.
    engine::Vector3 PlaceOf(PlayerIndex player) const;
};

/// A way to see a match.
struct CameraView {
    CameraViewType type;
    /// Updates `pose` to where the camera should be now; before the call it is where this view last wanted the camera.
    /// With `isFirst` the view has just been entered, and the camera takes the pose at once.
    void (*aim)(const CameraSubjects& seen, CameraPose& pose, bool isFirst);
    /// How fast the camera's position, turn and field of view approach `pose`: the share of the remaining difference
    /// per second. With 0 they don't change.
    struct {
        float position, turn, fieldOfView;
    } speed;

    /// Returns null if the type has no view.
    static const CameraView* Find(CameraViewType type);
};

} // namespace drevan
