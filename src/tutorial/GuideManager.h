#pragma once

#include "services/Base.h"
#include "stage/motion/Director.h"

#include <memory>
#include <optional>
#include <string>

namespace drevan {

struct GuideDataInfo;

/// Plays the guides that lead through the menus. Each is a timeline with steps, which the scripts present, and with
/// pauses in which it waits for them.
class GuideManager : public Manager {
public:
    using Name = std::optional<std::string>;

    const Name& GuideIndex() const { return guideIndex; }
    void SetGuideIndex(const Name& index);
    /// Does nothing before a guide is there.
    void SetCurGuideName(const Name& name);

    /// The one that is there, if it has that name; or else it is loaded, and whoever had another one has destroyed that
    /// before. Null, with an error line, when there is none.
    stage::Director* GetGuide(const Name& name);
    /// The same for one whose steps are as many tips about something new.
    stage::Director* GetFeatureTipsGuide(const Name& name, int stepsNum);
    void StartTimeLineByName(const Name& name, float time) { Start(GetGuide(name), name, time); }
    void StartFeatureTipsTimeLine(const Name& name, float time, int stepsNum)
    {
        Start(GetFeatureTipsGuide(name, stepsNum), name, time);
    }
    /// Where it begins, in seconds.
    void GuideBeginTime(float time);
    /// Moves it on by so many seconds.
    void GuideTime(float time);

    /// A pause was reached: halts the timeline until GuideContinue, and tells the scripts.
    void GuidePause(stage::Director* playable, bool isFinish, int node, int step, bool finishNow);
    /// False when nothing can go on.
    bool GuideContinue();
    void TryDoGuide(const std::shared_ptr<GuideDataInfo>& data) const;

    void DestroyGuide();
    /// Ends the guide for the scripts too.
    void CloseGuide();

private:
    /// From the package of guides, with a voice of its own. Null when there is none.
    stage::Director* Load(const std::string& name);
    void Start(stage::Director* guide, const Name& name, float time);

    Name guideIndex;
    Name curGuideName;
    engine::Handle<engine::SceneObject> TLObj;
    engine::Handle<stage::Director> curGuide;
    engine::Handle<stage::Director> curPlayable; ///< that the last pause has halted
};

} // namespace drevan
