#pragma once

#include "engine/Component.h"
#include "engine/Quaternion.h"

#include <string>
#include <vector>

namespace drevan {

/// Turns the head of a displayed person toward a point, after the pose of each frame, as far and as fast as a neck
/// does. Without a request in a frame the head goes with its clip. Bones are named by their paths below the model, such
/// as "body/middle/spine/neck"; angles are in degrees.
class HeadLookController : public engine::Component {
public:
    HeadLookController() : Component(engine::LateTurn::Bodies) {}

    /// A chain of bones that bends.
    struct BendingSegment {
        std::string firstTransform;         ///< the top of the chain
        std::string lastTransform;          ///< its end, which looks
        float thresholdAngleDifference = 0; ///< how far off the target may be before the chain turns
        float bendingMultiplier = 0.6f;     ///< the share of the rest that the chain follows; below 0 it turns away
        float maxAngleDifference = 30;      ///< how far the chain may lag behind the target
        float maxBendingAngle = 80;
        float responsiveness = 5; ///< the share of a change that a second would bring
    };

    std::vector<BendingSegment> segments;
    std::vector<std::string> nonAffectedJoints; ///< keep their rotations in the world
    engine::Vector3 headLookVector{0, 0, -1};   ///< where the head of the resting model looks, seen from the model
    engine::Vector3 headUpVector{0, 1, 0};
    bool overrideAnimation = false; ///< bend the resting chains, whatever the clip does with them

    engine::Vector3 target; ///< in the world
    float effect = 1;       ///< the weight of this frame's request; 0 once it is done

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
        std::vector<engine::SceneObject*> bones; ///< from the end to the top
        std::vector<engine::Quaternion> restRotations;
        // Where the end looks at rest, seen from the bone above the chain.
        engine::Vector3 restLook;
        engine::Vector3 restUp;
        engine::Vector3 up; ///< follows the look smoothly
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
