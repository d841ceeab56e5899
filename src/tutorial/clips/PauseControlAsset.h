#pragma once

#include "stage/motion/Timeline.h"

namespace drevan {

/// Halts a timeline until somebody sets its speed to 1 again.
class PauseControlAsset : public stage::TimelineClip {
public:
    std::string pd; ///< the path of its director: the one that plays this clip unless it is said

    static void Describe(auto& fields) { fields.Field("pd", &PauseControlAsset::pd); }

private:
    void OnStart(const Moment& now) override;
};

} // namespace drevan
