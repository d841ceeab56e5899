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

/// Leads the camera of a match, on whose object it stands: it flies into the stadium, follows play in the view that the
/// user likes, and has views of its own for restarts and replays. Nobody else moves that camera.
class CameraFollow : public engine::Component, public CameraSettings {
public:
    using FindBody = std::function<const engine::SceneObject*(PlayerIndex)>;

    /// That of the scene; null without one.
    static CameraFollow* Instance() { return instance; }

    /// The target is the ball, the target ball what goes after it smoothly. The body of somebody is null when he can't
    /// be seen.
    CameraFollow(const MatchFacts& facts, engine::SceneObject& target, engine::SceneObject& targetball,
                 FindBody findBody)
        : Component(engine::LateTurn::Cameras), target(&target), targetball(&targetball), facts(facts),
          findBody(std::move(findBody))
    {
    }

    /// The match begins: flies in, or is there at once.
    void EnterGame(bool flies = true);
    /// Shows that view at once. One that a user may prefer can be kept as the one to come back to.
    void ChangeViewType(CameraViewType type, bool remember);
    /// The same, unless it is shown already.
    void ExchangeViewByType(CameraViewType type, bool remember);
    /// The next view for a replay at its usual pace, and for one in slow motion.
    void ExchangeViewType(bool remember);
    void ExchangeViewType2(bool remember);
    /// A restart of the user's side is near, or has been taken, perhaps with a shot: some have views of their own.
    void ShowRestart(const CameraRestart& restart, bool isShot = false);
    /// One for the beginning of a replay.
    static CameraViewType GetRandomViewType();
    CameraViewType CameraMoveType() const { return currentView; }
    CameraViewType CameraDefaultType() const { return defaultView; }
    /// What the user's stick turns with.
    PitchView SeenFrom() const;

    /// Holds the camera still.
    void SetStop(bool on) { isStopped = on; }
    bool GetStop() const { return isStopped; }
    /// Looks closer for so many thirtieths of a second, in open play.
    void ZoomSet(int32_t frames);

    // What is followed.
    engine::Handle<engine::SceneObject> target, targetball;

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    CameraSubjects Look(float seconds);
    void Fly(float seconds);
    void Follow(const CameraView& view, float seconds);
    void Show() const;

    static inline CameraFollow* instance = nullptr;

    const MatchFacts& facts;
    const FindBody findBody;
    stage::Camera* camera = nullptr;
    CameraPose shown; ///< as it is now
    CameraPose goal;  ///< where the view wants it
    CameraPose base;  ///< of the classic view
    CameraViewType currentView = CameraViewType::none, defaultView = CameraViewType::classic;
    bool isStopped = false;
    bool isNew = false;   ///< the view has just been entered
    float entryIndex = 0; ///< how far it has flown
    float zoomFrames = 0;
    float shotTime = 0; ///< seconds for which the view of a restart still shows the shot that came of it
    engine::Vector3 lastPlay;
    int32_t userSide = 1; ///< the sign of x at the goal that he attacks, once people have changed ends
    float possession = 0;
    PlayerIndex steered = kNobody; ///< by the user
    float holdTime = 0;            ///< for how long
};

} // namespace drevan
