#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

#include <vector>

namespace drevan {

namespace stage {
class Animation;
class Particles;
} // namespace stage

/// Starts and stops everything that an effect shows: the particles and the animation on its object and below. Nothing
/// moves before Play is called.
class ParticalMgr : public engine::Component {
public:
    std::vector<engine::Handle<stage::Particles>> Systems;
    engine::Handle<stage::Animation> Anim;

    /// Starts from the beginning, even if it is already playing.
    void Play();
    void Stop();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    bool hasPlayed = false;
};

} // namespace drevan
