#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

#include <array>

namespace drevan {

/// Hides bars, controls and panels over a match while a developer films skills. Prefabs set the switches by their
/// Chinese names; those that say "show" hide things, too.
class RecordingSkillsVideoTool : public engine::Component {
public:
    bool isOn = true; ///< if false, everything is shown
    bool hidesNames = false, hidesSkills = false, hidesTechniques = false, hidesSmallTechniques = false,
         hidesTactics = false, hidesEffects = false;
    bool hidesBars = false, hidesStick = false, hidesScreens = false;

    // Whether texts and effects should be shown. The tool itself doesn't hide these.
    static inline bool IsOpen = false;
    static inline bool HeadText = false, SkillText = true, TechText = false, MiniText = false, StrategyText = false,
                       Effect = false;

    static void Describe(auto& fields)
    {
        using Tool = RecordingSkillsVideoTool;
        fields.Field("总开关", &Tool::isOn)
            .Field("显示球员名字", &Tool::hidesNames)
            .Field("显示技能名字", &Tool::hidesSkills)
            .Field("显示技巧文字", &Tool::hidesTechniques)
            .Field("显示技巧文字小", &Tool::hidesSmallTechniques)
            .Field("显示战术", &Tool::hidesTactics)
            .Field("血条", &Tool::hidesBars)
            .Field("摇杆", &Tool::hidesStick)
            .Field("比赛UI", &Tool::hidesScreens)
            .Field("特效", &Tool::hidesEffects);
    }

protected:
    void OnCreate() override { IsOpen = true; }
    void OnFrame() override;
    void OnDestroy() override;

private:
    std::array<engine::Handle<engine::SceneObject>, 3> found;
};

} // namespace drevan
