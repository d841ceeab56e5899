#pragma once

#include "engine/Component.h"
#include "engine/Quaternion.h"

#include <string>
#include <vector>

namespace drevan {

/// Turns the head of a displayed person towards a point after each pose, as far and as fast as a neck can. In frames
/// without a request the head follows its clip. Bones are named by their paths below the model, such as
/// "body/middle/spine/neck"; angles are in degrees.
class HeadLookController : public engine::Component {
public:
    HeadLookController() : Component(engine::LateTurn::Bodies) {}

    /// A chain of bones that bends towards the target.
    struct BendingSegment {
        std::string firstTransform;         ///< the top of the chain
        std::string lastTransform;          ///< its end, which faces the target
        float thresholdAngleDifference = 0; ///< how far off the target may be before the chain turns
        /// The share of any further angle that the chain follows. Below 0 it turns away.
        float bendingMultiplier = 0.6f;
        float maxAngleDifference = 30; ///< how far the chain may lag behind the target
        float maxBendingAngle = 80;
        float responsiveness = 5; ///< the share of the remaining angle per second
    };

    std::vector<BendingSegment> segments;
    std::vector<std::string> nonAffectedJoints; ///< bones that keep their rotation in the world
    engine::Vector3 headLookVector{0, 0, -1};   ///< where the head looks at rest, in the model's space
    engine::Vector3 headUpVector{0, 1, 0};
    bool overrideAnimation = false; ///< bend the chains from their rest pose instead of the clip's

    engine::Vector3 target; ///< in world space
    float effect = 1;       ///< weight of the request for this frame; 0 after each frame

    static void Describe(auto& fields)
    {
        fields.Field("segments", &HeadLookController::segments)
            .Field("nonAffectedJoints", &HeadLookController::nonAffectedJoints)
            .Field("headLookVector", &HeadLookController::headLookVector)
            .Field("headUpVector", &HeadLookController::headUpVector)
            .Field("overrideAnimation", &HeadLookController::overrideAnimation);
    }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Chain {
        BendingSegment limits;
        std::vector<engine::SceneObject*> bones; ///< from the last bone of the chain up to the first
        std::vector<engine::Quaternion> restRotations;
        // Where the end looks at rest, in the space of the bone above the chain.
        engine::Vector3 restLook;
        engine::Vector3 restUp;
        engine::Vector3 up; ///< the current up direction, smoothed
        float angleH = 0;
        float angleV = 0;
    };

    engine::SceneObject* FindBone(const std::string& path) const;
    void Bend(Chain& chain, float seconds) const;

    std::vector<Chain> chains;
    std::vector<engine::SceneObject*> heldJoints;
    std::vector<engine::Quaternion> heldRotations;
};

} // namespace drevan
