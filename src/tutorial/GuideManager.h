#pragma once

#include "services/Base.h"
#include "stage/motion/Director.h"

#include <memory>
#include <optional>
#include <string>

namespace drevan {

struct GuideDataInfo;

/// Plays the guides that lead the user through the menus. A guide is a timeline of steps, which the scripts show, and
/// of pauses that wait until a step is done.
class GuideManager : public Manager {
public:
    using Name = std::optional<std::string>;

    /// The number of the current guide in the scripts' own list, as a text. Only scripts use it.
    const Name& GuideIndex() const { return guideIndex; }
    void SetGuideIndex(const Name& index);
    /// Does nothing until a guide is loaded.
    void SetCurGuideName(const Name& name);

    /// Returns the current guide if it has this name, and otherwise loads the guide. The caller must have destroyed the
    /// previous one. Returns null and logs an error if there is no such guide.
    stage::Director* GetGuide(const Name& name);
    /// Likewise, for a guide that consists of `stepsNum` tips about a new feature.
    stage::Director* GetFeatureTipsGuide(const Name& name, int stepsNum);
    void StartTimeLineByName(const Name& name, float time) { Start(GetGuide(name), name, time); }
    void StartFeatureTipsTimeLine(const Name& name, float time, int stepsNum)
    {
        Start(GetFeatureTipsGuide(name, stepsNum), name, time);
    }
    /// Sets the time at which the guide begins, in seconds.
    void GuideBeginTime(float time);
    /// Moves the guide forward by some seconds.
    void GuideTime(float time);

    /// Called when a pause is reached. Stops the timeline until GuideContinue, and tells the scripts. The last four
    /// arguments are the fields of the PauseTrackControlAsset.
    void GuidePause(stage::Director* playable, bool isFinish, int node, int step, bool finishNow);
    /// Continues after a pause. Returns false if there is nothing to continue.
    bool GuideContinue();
    /// Passes a step to the scripts, which show it.
    void TryDoGuide(const std::shared_ptr<GuideDataInfo>& data) const;

    void DestroyGuide();
    /// Destroys the guide and tells the scripts that it is over.
    void CloseGuide();

private:
    /// Loads a guide from the package of guides and adds an AudioSource for its voice. Returns null if there is none.
    stage::Director* Load(const std::string& name);
    void Start(stage::Director* guide, const Name& name, float time);

    Name guideIndex;
    Name curGuideName;
    engine::Handle<engine::SceneObject> TLObj;
    engine::Handle<stage::Director> curGuide;
    engine::Handle<stage::Director> curPlayable; ///< stopped by the last pause
};

} // namespace drevan
