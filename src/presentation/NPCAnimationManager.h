#pragma once

#include "engine/Handle.h"
#include "engine/Routine.h"
#include "stage/Material.h"
#include "stage/motion/Animation.h"

#include <array>
#include <string>
#include <vector>

namespace drevan {

/// A profile of how lively the crowd is.
struct AnimPercentageAndIntervalTime {
    int32_t AnimationIntervalTime = 1;     ///< thirtieths of a second between two groups that rise
    float AnimationPercentage = 1;         ///< percentage of the seated spectators in each group
    int32_t AnimationIntervalTimeStop = 1; ///< thirtieths of a second between two groups that sit down
    float AnimationPercentageStop = 20;    ///< percentage of the risen spectators in each of these groups
    float Duration = 5;                    ///< seconds until the first profile returns; 0 to stay

    static void Describe(auto& fields)
    {
        using T = AnimPercentageAndIntervalTime;
        fields.Field("AnimationIntervalTime", &T::AnimationIntervalTime)
            .Field("AnimationPercentage", &T::AnimationPercentage)
            .Field("AnimationIntervalTimeStop", &T::AnimationIntervalTimeStop)
            .Field("AnimationPercentageStop", &T::AnimationPercentageStop)
            .Field("Duration", &T::Duration);
    }
};

/// Fills the lower stands with spectators in the colours of both teams, some of whom are always waving or standing up.
/// On slow machines a picture of a crowd takes their place. Its random numbers don't affect the match.
class NPCAnimationManager : public engine::Component {
public:
    float ChangePositionOffeect_X = 0.3f, ChangePositionOffeect_Y = 0.1f; ///< largest random offset from a seat
    bool changePosition = false, changeMaterials = false; ///< give spectators such offsets, and random clothes
    /// The materials of the spectators' clothes. Shirts are "npc_1_" or "npc_2_" with the shirt's id.
    std::vector<std::string> materials;
    int specifiedJerseyRatio = 60; ///< percentage in shirts, if only one team has supporters
    // The values of the current profile, as AnimPercentageAndIntervalTime explains them
    float AnimationIntervalTime = 0.3f, AnimationPercentage = 1;
    float AnimationIntervalTimeStop = 1, AnimationPercentageStop = 20;
    std::vector<AnimPercentageAndIntervalTime> animCfgs;
    bool DebugMode = true; ///< nobody wears a shirt of the teams

    std::array<int32_t, 2> shirts{}; ///< shirt ids of the user's side and of the other one
    int shirtType = 1;               ///< who has supporters: 0 for the user's side, 2 for the other side, 1 for both

    /// Switches to one of the profiles in animCfgs.
    void ChangePlayBack(int profile);
    /// Returns the material for a spectator who has drawn a random number from 0 to 99.
    std::string ChooseMaterial(int draw) const;

    static void Describe(auto& fields)
    {
        using T = NPCAnimationManager;
        fields.Field("ChangePositionOffeect_X", &T::ChangePositionOffeect_X)
            .Field("ChangePositionOffeect_Y", &T::ChangePositionOffeect_Y)
            .Field("changePosition", &T::changePosition)
            .Field("changeMaterials", &T::changeMaterials)
            .Field("materials", &T::materials)
            .Field("specifiedJerseyRatio", &T::specifiedJerseyRatio)
            .Field("AnimationIntervalTime", &T::AnimationIntervalTime)
            .Field("AnimationPercentage", &T::AnimationPercentage)
            .Field("AnimationIntervalTimeStop", &T::AnimationIntervalTimeStop)
            .Field("AnimationPercentageStop", &T::AnimationPercentageStop)
            .Field("Profile", &T::animCfgs)
            .Field("DebugMode", &T::DebugMode);
    }

protected:
    void OnStart() override;
    void OnFixedStep() override;

private:
    enum class CrowdAction { None, Wave, Stand };
    struct CrowdMember {
        engine::Handle<stage::Animation> animation;
        CrowdAction action = CrowdAction::None; ///< stays until he is told to stop
    };
    struct CrowdArea {
        std::vector<CrowdMember> members;
        std::vector<size_t> idleIds, activeIds;
    };
    /// Spectators who were told to sit down, with their areas.
    using SittingDown = std::vector<std::pair<CrowdArea*, size_t>>;

    engine::Routine SetUp();
    void BuildArea(const engine::SceneObject& area);
    void Move(engine::SceneObject& spectator) const;
    void Dress(const engine::SceneObject& spectator) const;

    engine::Routine PlayAnimation();
    engine::Routine StopAnimation();
    static void Start(CrowdArea& area, float percentage, CrowdAction action);
    static void Stop(CrowdArea& area, float percentage, SittingDown& group);
    engine::Routine FinishSittingDown(SittingDown group);

    std::vector<CrowdArea> areas; ///< must not move in memory while their routines run
    float profileTimeLeft = 0;
};

} // namespace drevan
