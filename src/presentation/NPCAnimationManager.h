#pragma once

#include "engine/Handle.h"
#include "engine/Routine.h"
#include "stage/Material.h"
#include "stage/motion/Animation.h"

#include <array>
#include <string>
#include <vector>

namespace drevan {

/// How lively the crowd is for a while.
struct AnimPercentageAndIntervalTime {
    int32_t AnimationIntervalTime = 1; ///< in thirtieths of a second, until the next ones rise
    float AnimationPercentage = 1;     ///< of those who sit
    int32_t AnimationIntervalTimeStop = 1;
    float AnimationPercentageStop = 20; ///< of those who are up
    float Duration = 5;                 ///< in seconds, until the first profile comes back; 0 for ever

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

/// Fills the lower stands with spectators in the colours of both teams, some of whom wave or stand up at any time. On
/// slow machines a picture of them stays instead. Chance comes from outside the match, which never hears of it.
class NPCAnimationManager : public engine::Component {
public:
    float ChangePositionOffeect_X = 0.3f, ChangePositionOffeect_Y = 0.1f; ///< how far they may sit off their place
    bool changePosition = false, changeMaterials = false;
    std::vector<std::string> materials; ///< what they may wear; shirts are "npc_1_" or "npc_2_" with the shirt's id
    int specifiedJerseyRatio = 60;      ///< share of those in shirts, where all wear those of one team
    float AnimationIntervalTime = 0.3f, AnimationPercentage = 1;
    float AnimationIntervalTimeStop = 1, AnimationPercentageStop = 20;
    std::vector<AnimPercentageAndIntervalTime> animCfgs;
    bool DebugMode = true; ///< nobody wears a shirt of the teams

    std::array<int32_t, 2> shirts{}; ///< ids of those of the user's side and of the other one
    int shirtType = 1; ///< of the match: 0 when only the first side has supporters, 2 when only the other one has

    /// Changes to one of the profiles.
    void ChangePlayBack(int profile);
    /// What somebody wears who has drawn that number below 100.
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
        CrowdAction action = CrowdAction::None; ///< until he is told to end it
    };
    struct CrowdArea {
        std::vector<CrowdMember> members;
        std::vector<size_t> idleIds, activeIds;
    };
    /// Those who were told to sit down, with their area.
    using Leaving = std::vector<std::pair<CrowdArea*, size_t>>;

    engine::Routine SetUp();
    void BuildArea(const engine::SceneObject& area);
    void Move(engine::SceneObject& spectator) const;
    void Dress(const engine::SceneObject& spectator) const;

    engine::Routine PlayAnimation();
    engine::Routine StopAnimation();
    static void Start(CrowdArea& area, float percentage, CrowdAction action);
    static void Stop(CrowdArea& area, float percentage, Leaving& leaving);
    engine::Routine Return(Leaving leaving);

    std::vector<CrowdArea> areas; ///< never moved once they play
    float profileTimeLeft = 0;
};

} // namespace drevan
