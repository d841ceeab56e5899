#pragma once

#include "stage/motion/Timeline.h"

namespace drevan {

/// Ends a match of a story: the scripts hear by how many goals side 0 is ahead, and the menus come back.
class ExitControlAsset : public stage::TimelineClip {
private:
    void OnStart(const Moment& now) override;
};

} // namespace drevan
