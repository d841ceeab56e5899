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

/// From where a match can be seen. Stored settings and scripts know the numbers.
enum class CameraViewType {
    none = 0,
    classic = 1,
    Verticalview = 2,
    dynamic = 3,
    follow = 4,
    entergame = 5, ///< the flight into the stadium
    backview = 6,
    followview = 7,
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

/// What can be changed about the views, in metres, degrees and seconds.
struct CameraSettings {
    PlayerIndex TargetPlayerID = 10; ///< whom replays look at when nobody has scored
    // The user's player from behind: how far, how high, how steeply
    float FollowViewOffset1 = 6, FollowViewOffset2 = 3, FollowViewOffset4 = 15;
    // The scorer from behind, also moved across the pitch
    float FollowViewOff1 = 5, FollowViewPosY1 = 3.5f, FollowViewRotX1 = 23, FollowViewOffset3 = 0;
    // The classic view
    std::array<float, 2> PosXFollow = {-45, 45}; ///< how far it goes along the pitch, and a metre more
    std::array<float, 2> FOVChangePos = {-30, 30};
    float FOVChangePercent_Pos = 0;    ///< by what share it is nearer to play beyond these
    float FOVChangePercent_Player = 0; ///< and to a player whom the user has steered for some time
    float PossessionTimeMax = 5;       ///< which is that long
    float FOVChangeSpeed = 0.8f;       ///< share of the way in a second
    float FOVOffset = 0;
    std::array<float, 4> PosZFollow = {}; ///< moves the view TV by x, z, y and z
};

struct CameraPose {
    engine::Vector3 place;
    engine::Quaternion turn;
    float fieldOfView = 0;
};

/// What the views go by in one picture.
struct CameraSubjects {
    const CameraSettings& settings;
    const MatchFacts& facts;
    engine::Vector3 ball;      ///< where it is
    engine::Vector3 play;      ///< goes after the ball smoothly
    float userSide = 1;        ///< the sign of x at the goal that the user attacks
    float possession = 0;      ///< toward which side of x play goes, from -1 to 1
    bool isSmallSided = false; ///< with a pitch to match
    float aspect = 16.0f / 9;  ///< the picture's width by its height, which also stands for a wider one
    CameraPose base;           ///< where the flight into the stadium ends
    float holdTime = 0;        ///< seconds for which the user has steered the same player
    const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf; ///< null when he can't be seen

    /// On the ground; the ball's place when he can't be seen.
    engine::Vector3 PlaceOf(PlayerIndex player) const;
};

/// One way to see a match.
struct CameraView {
    CameraViewType type;
    /// Changes the last pose to the one that the camera shall have now; when it is entered it has that one at once.
    void (*aim)(const CameraSubjects& seen, CameraPose& pose, bool isFirst);
    /// The share of the way that place, turn and field of view make in a second. With 0 they stay.
    struct {
        float place, turn, fieldOfView;
    } speed;

    /// Null for a type that is no view.
    static const CameraView* Find(CameraViewType type);
};

} // namespace drevan
