#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Camera.h"
#include "stage/screen/Image.h"

namespace drevan {

// These components move the cameras of scenes other than matches. Each belongs to the object of its camera.

/// Circles around a point one metre above the ground. The mouse turns the camera while its right button is held, and
/// the wheel moves it nearer or farther away.
class MainCamera : public engine::Component {
public:
    float turnSpeed = 4;                        ///< degrees per ten pixels of mouse movement
    float minTurnAngle = -90, maxTurnAngle = 0; ///< limits of `pitch`
    float orbitDistance = 20;
    float pitch = -30; ///< in degrees; below 0 the camera is above the point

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

    float heading = 0; ///< in degrees; stored, since a view straight down has no heading
    engine::Vector2 lastMouse;
};

/// Follows an object across a picture on the ground, which is seen at 45 degrees. Never shows anything beyond the edges
/// of the picture.
class FollowPlayer : public engine::Component {
public:
    FollowPlayer() : Component(engine::LateTurn::Cameras) {}

    float smoothTime = 0.2f;               ///< in seconds
    engine::Handle<stage::Image> bgBounds; ///< the picture on the ground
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

/// Stays behind an object and turns with it, with a slight delay.
class SmoothFollowNative : public engine::Component {
public:
    SmoothFollowNative() : Component(engine::LateTurn::Cameras) {}

    engine::Handle<engine::SceneObject> target;
    float distance = 10, height = 5;
    float heightDamping = 2, rotationDamping = 3; ///< the camera follows more closely with higher values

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

/// Copies the field of view of another camera.
class SyncTargetParam : public engine::Component {
public:
    engine::Handle<stage::Camera> srcCamera;

    static void Describe(auto& fields) { fields.Field("srcCamera", &SyncTargetParam::srcCamera); }

protected:
    void OnFrame() override;
};

} // namespace drevan
