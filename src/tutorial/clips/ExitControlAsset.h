#pragma once

#include "stage/motion/Timeline.h"

namespace drevan {

/// Ends a story match. Tells the scripts by how many goals side 0 leads, and returns to the menus.
class ExitControlAsset : public stage::TimelineClip {
private:
    void OnStart(const Moment& now) override;
};

} // namespace drevan
