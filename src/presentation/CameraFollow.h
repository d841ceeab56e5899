#pragma once

#include "driver/StickMapping.h"
#include "engine/Component.h"
#include "engine/Handle.h"
#include "presentation/CameraViews.h"

namespace drevan {

namespace stage {
class Camera;
}
struct CameraRestart;

/// Moves the camera of a match, to whose object it belongs: flies it into the stadium, follows play in the view that
/// the user prefers, and has special views for set pieces and replays. Nothing else moves that camera.
class CameraFollow : public engine::Component, public CameraSettings {
public:
    using FindBody = std::function<const engine::SceneObject*(PlayerIndex)>;

    /// The scene's instance, or null if it has none.
    static CameraFollow* Instance() { return instance; }

    /// `target` is the ball, `targetball` an object that follows it smoothly. `findBody` returns null for a player who
    /// can't be seen.
    CameraFollow(const MatchFacts& facts, engine::SceneObject& target, engine::SceneObject& targetball,
                 FindBody findBody)
        : Component(engine::LateTurn::Cameras), target(&target), targetball(&targetball), facts(facts),
          findBody(std::move(findBody))
    {
    }

    /// Begins the match: with the flight into the stadium, or where that flight would end.
    void EnterGame(bool flies = true);
    /// Switches to a view at once. With `remember` it becomes the default view, if it is one that users can choose.
    void ChangeViewType(CameraViewType type, bool remember);
    /// Switches to a view unless it is already shown.
    void ExchangeViewByType(CameraViewType type, bool remember);
    /// Switch to the next view for a replay: at normal speed, and in slow motion.
    void ExchangeViewType(bool remember);
    void ExchangeViewType2(bool remember);
    /// Switches to the special view for a set piece of the user's side, if it has one, or back to the default view once
    /// the set piece has been taken. After a shot the switch back waits until the ball has arrived.
    void ShowRestart(const CameraRestart& restart, bool isShot = false);
    /// Returns a random view for the beginning of a replay.
    static CameraViewType GetRandomViewType();
    CameraViewType CameraMoveType() const { return currentView; }
    CameraViewType CameraDefaultType() const { return defaultView; }
    /// The view that gives the user's stick its directions.
    PitchView SeenFrom() const;

    /// Holds the camera still.
    void SetStop(bool on) { isStopped = on; }
    bool GetStop() const { return isStopped; }
    /// Zooms in for the given number of frames (30 per second), during open play only.
    void ZoomSet(int32_t frames);

    // The ball, and the object that follows it smoothly
    engine::Handle<engine::SceneObject> target, targetball;

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    CameraSubjects UpdateSubjects(float seconds);
    void Fly(float seconds);
    void Follow(const CameraView& view, float seconds);
    void Show() const;

    static inline CameraFollow* instance = nullptr;

    const MatchFacts& facts;
    const FindBody findBody;
    stage::Camera* camera = nullptr;
    CameraPose shown;      ///< the current pose
    CameraPose targetPose; ///< where the view wants the camera to be; `shown` approaches it
    CameraPose base;       ///< the end of the flight, where the classic view begins
    CameraViewType currentView = CameraViewType::none, defaultView = CameraViewType::classic;
    bool isStopped = false;
    bool isNew = false;   ///< no frame of the view has been shown yet
    float entryIndex = 0; ///< current frame of the flight
    float zoomFrames = 0;
    float shotTime = 0; ///< seconds for which a set piece's view still shows the shot
    engine::Vector3 lastPlay;
    /// The sign of x at the goal that the user attacks. Changes only when the players have changed ends.
    int32_t attackedEnd = 1;
    float possession = 0;
    PlayerIndex steered = kNobody; ///< the player whom the user steers
    float holdTime = 0;            ///< seconds for which he has been steered
};

} // namespace drevan
