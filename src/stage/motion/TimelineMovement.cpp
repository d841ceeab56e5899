/*
 * Turns keys into Movers when the clip starts and runs them with the clip's time in its frames.
 */
#include "stage/motion/TimelineMovement.h"

#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "stage/motion/Director.h"

#include <cmath>

namespace drevan::stage {

void TimelineMovement::OnStart(const Moment& now)
{
    // Movers from an earlier start would otherwise run again beside the new ones.
    movers.clear();
    if (!now.object) return;
    const auto add = [&](const std::vector<Keys>& allKeys, engine::AssetPackage* package) {
        for (const Keys& keyframes : allKeys)
            if (Mover mover = MakeMover(*now.object, keyframes, package))
                movers.push_back(std::move(mover));
            else
                engine::Log::Error("{}: its timeline can't change {} of \"{}\": no such field, or invalid keys",
                                   now.object->name, keyframes.of, keyframes.object);
    };
    // Each set of keys finds its assets in the package it came with. The movers of the clip are
    // added last, so they win where both change the same value.
    if (now.director.timeline) add(keys, now.director.timeline->package.Get());
    if (clip) add(clip->keys, clip->package.Get());
}

void TimelineMovement::OnFrame(const Moment& now)
{
    // With a length of 2, a time of 4.5 becomes 0.5. A length of 0 is ruled out because fmod would
    // return NaN.
    const bool isRepeated = clip && clip->repeats && clip->length > 0;
    for (const Mover& mover : movers)
        mover(float(isRepeated ? std::fmod(now.time, clip->length) : now.time));
}

} // namespace drevan::stage
