#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "match/MatchTypes.h"
#include "stage/motion/Director.h"

namespace drevan {

/// Restarts a step of a tutorial's timeline.
class MatchFade : public engine::Component {
public:
    /// Puts the ball and the players back in their places after a moment, and lets the timeline continue from a frame,
    /// at 60 frames per second.
    void StartFade(stage::Director& director, int32_t frame, TutorialPlacement placement);
    /// True from StartFade until the ball and the players are back in their places.
    bool IsFading() const { return isFading; }

    static void Describe(auto& /*fields*/) {}

protected:
    void OnDisable() override { isFading = false; } // the routine has ended, too

private:
    engine::Routine Fade(engine::Handle<stage::Director> director, int32_t frame, TutorialPlacement placement);

    bool isFading = false;
};

} // namespace drevan
