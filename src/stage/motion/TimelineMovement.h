#pragma once

#include "stage/motion/Animation.h"
#include "stage/motion/Timeline.h"

namespace drevan::stage {

/// Moves the object that its track is bound to, by its own keys and those of a clip.
class TimelineMovement : public TimelineClip {
public:
    engine::Asset<Clip> clip;
    std::vector<Keys> keys;

    static void Describe(auto& fields)
    {
        fields.Field("clip", &TimelineMovement::clip).Field("Key", &TimelineMovement::keys);
    }

private:
    void OnStart(const Moment& now) override;
    void OnFrame(const Moment& now) override;
    void OnStop(const Moment& now) override { OnFrame(now); }

    std::vector<Mover> movers;
};

} // namespace drevan::stage
