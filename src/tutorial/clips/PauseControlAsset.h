#pragma once

#include "stage/motion/Timeline.h"

namespace drevan {

/// Stops a timeline until its speed is set to 1 again.
class PauseControlAsset : public stage::TimelineClip {
public:
    std::string pd; ///< path of its Director; if empty, the one that plays this clip

    static void Describe(auto& fields) { fields.Field("pd", &PauseControlAsset::pd); }

private:
    void OnStart(const Moment& now) override;
};

} // namespace drevan
