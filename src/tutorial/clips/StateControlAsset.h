#pragma once

#include "engine/Vector3.h"
#include "stage/motion/Timeline.h"

namespace drevan {

/// Holds values for other readers of the timeline. The clip itself does nothing.
class StateControlAsset : public stage::TimelineClip {
public:
    engine::Vector3 direction;
    int runFrames = 0;
    int sprintFrames = 0;

    static void Describe(auto& fields)
    {
        fields.Field("direction", &StateControlAsset::direction)
            .Field("runFrames", &StateControlAsset::runFrames)
            .Field("sprintFrames", &StateControlAsset::sprintFrames);
    }
};

} // namespace drevan
