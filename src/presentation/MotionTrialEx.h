#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "engine/Routine.h"

#include <string>

namespace drevan {

namespace stage {
class MeshRenderer;
}

enum class TrailMode {
    Trail, ///< images stay behind and fade
    Shell, ///< one image, larger than the player, moves with him
};

/// One image of a model at a certain moment. Its object shows a mesh with materials of its own, whose values make it
/// fade and grow. The object is inactive while the image isn't needed.
class MotionTrailRenderer : public engine::Component {
public:
    engine::Handle<stage::MeshRenderer> skinMesh; ///< the model to copy
    std::string valueName, size;                  ///< names of the materials' values for fading and for size
    float valueDetail = 0.1f;                     ///< fading per thirtieth of a second

    /// Shows the model as it is now, and fades that out.
    void TrailStartRenderer();
    /// Shows the model as it moves until StopTrail is called, then fades out.
    void SingleStartRenderer();
    void StopTrail() { isStopping = true; }

    static void Describe(auto& fields) { fields.Field("valueDetail", &MotionTrailRenderer::valueDetail); }

private:
    engine::Routine Fade();
    engine::Routine Follow();
    void TakeImage();
    void Set(const std::string& value, float to);
    float Frames() const; ///< thirtieths of a second in this frame

    bool isStopping = false;
};

/// Leaves images of a model behind it as it runs. The images are the children of this component's object, so their
/// number is limited.
class MotionTrialEx : public engine::Component {
public:
    engine::Handle<engine::SceneObject> target; ///< the model, whose top object has the mesh
    float exportSpeedDelay = 0.1f;              ///< seconds from one image to the next
    bool useLifeTime = false;                   ///< the trail ends by itself after effectLifeTime
    float effectLifeTime = 3;                   ///< in seconds
    std::string valueName, size;                ///< names of the materials' values for fading and for size
    float valueDetail = 0.1f;                   ///< fading per thirtieth of a second

    void SetTarget(engine::SceneObject* model) { target = model; }
    void StartTrail(TrailMode mode);
    /// Hides images that stayed behind at once; an image that moves with the player fades out.
    void StopTrail(TrailMode mode);

    static void Describe(auto& fields)
    {
        fields.Field("exportSpeedDelay", &MotionTrialEx::exportSpeedDelay)
            .Field("useLifeTime", &MotionTrialEx::useLifeTime)
            .Field("effectLifeTime", &MotionTrialEx::effectLifeTime)
            .Field("valueName", &MotionTrialEx::valueName)
            .Field("size", &MotionTrialEx::size)
            .Field("valueDetail", &MotionTrialEx::valueDetail);
    }

private:
    engine::Routine LeaveImages();
    engine::Routine EndInTime();
    /// Puts a free image where the model is, or returns null if there is none.
    MotionTrailRenderer* PlaceImage();

    engine::Handle<MotionTrailRenderer> currentShell;
};

} // namespace drevan
