/*
 * Turns the switches into the static flags once per frame, and hides or shows three scene objects
 * that it looks up by name and keeps in `found`. On destruction it shows those objects again.
 */
#include "developer/RecordingSkillsVideoTool.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

namespace drevan {

void RecordingSkillsVideoTool::OnFrame()
{
    const struct {
        const char* name;
        bool isHidden;
    } objects[] = {{"TouchControlsCanvas", hidesStick}, {"Stage Camera", hidesScreens}, {"MatchCanvas", hidesBars}};
    // `found` and `objects` are matched by index, so both need the same order and length.
    for (size_t i = 0; i < found.size(); ++i) {
        // An object that isn't there yet is searched for again in the next frame.
        if (found[i])
            found[i]->SetActive(!(objects[i].isHidden && IsOpen));
        else
            found[i] = GetEngine().scene.Find(objects[i].name);
    }
    IsOpen = isOn;
    HeadText = !hidesNames;
    SkillText = !hidesSkills;
    TechText = !hidesTechniques;
    MiniText = !hidesSmallTechniques;
    StrategyText = !hidesTactics;
    Effect = !hidesEffects;
}

/// Shows everything that was hidden.
void RecordingSkillsVideoTool::OnDestroy()
{
    IsOpen = false;
    for (const auto& object : found)
        if (object) object->SetActive(true);
}

} // namespace drevan
