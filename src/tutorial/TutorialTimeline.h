#pragma once

#include "engine/Component.h"

namespace drevan {

/// Says whether a tutorial's timeline has to wait for the user. It is on the same object as the timeline's Director.
class TutorialTimeline : public engine::Component {
public:
    /// The last TutorialTimeline that was started, or null if it has been destroyed.
    static TutorialTimeline* Instance() { return instance; }

    /// Set when the user has done a task: the timeline ignores pauses until the next task begins.
    bool disablePauseForOnce = false;

protected:
    void OnStart() override { instance = this; }
    void OnDestroy() override
    {
        if (instance == this) instance = nullptr;
    }

private:
    static inline TutorialTimeline* instance = nullptr;
};

} // namespace drevan
