#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

#include <array>

namespace drevan {

/// Takes away what stands over a match while somebody films abilities. Prefabs know its switches by their Chinese
/// names.
class RecordingSkillsVideoTool : public engine::Component {
public:
    bool isOn = true; ///< without it all is shown
    bool hidesNames = false, hidesSkills = false, hidesTechniques = false, hidesSmallTechniques = false,
         hidesTactics = false, hidesEffects = false;
    bool hidesBars = false, hidesStick = false, hidesScreens = false;

    // What texts and effects may go by.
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
