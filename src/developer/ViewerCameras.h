#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Camera.h"
#include "stage/screen/Image.h"

namespace drevan {

// What moves the cameras of scenes that show something apart from a match. Each stands on its camera.

/// Circles a point one metre above the ground: the mouse turns it while its right button is held, the wheel brings it
/// nearer.
class MainCamera : public engine::Component {
public:
    float turnSpeed = 4; ///< degrees for ten pixels
    float minTurnAngle = -90, maxTurnAngle = 0;
    float orbitDistance = 20;
    float pitch = -30; ///< seen from the point; below 0 the camera is above it

    static void Describe(auto& fields)
    {
        fields.Field("turnSpeed", &MainCamera::turnSpeed)
            .Field("minTurnAngle", &MainCamera::minTurnAngle)
            .Field("maxTurnAngle", &MainCamera::maxTurnAngle)
            .Field("pitch", &MainCamera::pitch);
    }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Turn();

    float heading = 0; ///< degrees; kept, since a view straight down has none
    engine::Vector2 lastMouse;
};

/// Follows somebody over a picture on the ground, seen at 45 degrees, and never shows what lies beyond its edges.
class FollowPlayer : public engine::Component {
public:
    FollowPlayer() : Component(engine::LateTurn::Cameras) {}

    float smoothTime = 0.2f; ///< seconds
    engine::Handle<stage::Image> bgBounds;
    engine::Handle<engine::SceneObject> target;

    static void Describe(auto& fields)
    {
        fields.Field("smoothTime", &FollowPlayer::smoothTime)
            .Field("bgBounds", &FollowPlayer::bgBounds)
            .Field("target", &FollowPlayer::target);
    }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    stage::Camera* viewCamera = nullptr;
    engine::Vector3 velocity{1, 1, 1};
    float backgroundWidth = 0, backgroundDepth = 0;
    float depthOffset = 0;
};

/// Stays behind somebody and turns with him, a little late.
class SmoothFollowNative : public engine::Component {
public:
    SmoothFollowNative() : Component(engine::LateTurn::Cameras) {}

    engine::Handle<engine::SceneObject> target;
    float distance = 10, height = 5;
    float heightDamping = 2, rotationDamping = 3;

    static void Describe(auto& fields)
    {
        fields.Field("target", &SmoothFollowNative::target)
            .Field("distance", &SmoothFollowNative::distance)
            .Field("height", &SmoothFollowNative::height)
            .Field("heightDamping", &SmoothFollowNative::heightDamping)
            .Field("rotationDamping", &SmoothFollowNative::rotationDamping);
    }

protected:
    void OnLateFrame() override;
};

/// Sees as wide as another camera.
class SyncTargetParam : public engine::Component {
public:
    engine::Handle<stage::Camera> srcCamera;

    static void Describe(auto& fields) { fields.Field("srcCamera", &SyncTargetParam::srcCamera); }

protected:
    void OnFrame() override;
};

} // namespace drevan
