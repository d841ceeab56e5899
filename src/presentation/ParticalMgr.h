#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

#include <vector>

namespace drevan {

namespace stage {
class Animation;
class Particles;
} // namespace stage

/// Starts and stops all that an effect shows: the particles and the animation on its object and below. Nothing moves
/// until it is told to.
class ParticalMgr : public engine::Component {
public:
    std::vector<engine::Handle<stage::Particles>> Systems;
    engine::Handle<stage::Animation> Anim;

    /// From the start, also when it plays already.
    void Play();
    void Stop();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    bool hasPlayed = false;
};

} // namespace drevan
