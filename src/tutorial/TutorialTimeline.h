#pragma once

#include "engine/Component.h"

namespace drevan {

/// Sits beside the director of a tutorial's timeline and says whether that has to wait for the user.
class TutorialTimeline : public engine::Component {
public:
    /// The one that has started last; null once it has gone.
    static TutorialTimeline* Instance() { return instance; }

    /// He has done what was asked: pauses let the timeline through, until another task begins.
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
