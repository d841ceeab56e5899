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
    Shell, ///< one goes with him, larger than he is
};

/// One image of a model as it was at a moment. Its object shows a mesh with materials of its own, whose values make it
/// fade and swell; it is inactive while nobody needs it.
class MotionTrailRenderer : public engine::Component {
public:
    engine::Handle<stage::MeshRenderer> skinMesh; ///< the model
    std::string valueName, size;                  ///< of the materials' values
    float valueDetail = 0.1f;                     ///< how much it fades in a thirtieth of a second

    /// Shows the model as it is now until that has faded.
    void TrailStartRenderer();
    /// Shows it as it moves, until it is told to fade.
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

/// Leaves images of a model behind it where it runs. The children of its object are these images; there are never more
/// of them to be seen.
class MotionTrialEx : public engine::Component {
public:
    engine::Handle<engine::SceneObject> target; ///< the model; the mesh on its top object is shown
    float exportSpeedDelay = 0.1f;              ///< seconds from one image to the next
    bool useLifeTime = false;                   ///< ends by itself
    float effectLifeTime = 3;                   ///< then after that many seconds
    std::string valueName, size;                ///< the materials' values by which an image fades and swells
    float valueDetail = 0.1f;                   ///< how much it fades in a thirtieth of a second

    void SetTarget(engine::SceneObject* model) { target = model; }
    void StartTrail(TrailMode mode);
    /// Images that stayed behind go at once, one that goes with him fades.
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
    /// Puts the next free image where the model is; null when there is none.
    MotionTrailRenderer* PlaceImage();

    engine::Handle<MotionTrailRenderer> currentShell;
};

} // namespace drevan
