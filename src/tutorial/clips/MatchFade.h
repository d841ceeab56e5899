#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"
#include "match/Words.h"
#include "stage/motion/Director.h"

namespace drevan {

/// Has a step of a tutorial's timeline tried again.
class MatchFade : public engine::Component {
public:
    /// After a moment ball and players are in their places again, and the timeline goes on from that frame, of which a
    /// second has 60.
    void StartFade(stage::Director& director, int32_t frame, TutorialPlacement placement);
    /// Such a restart is on its way.
    bool IsFading() const { return isFading; }

    static void Describe(auto& /*fields*/) {}

protected:
    void OnDisable() override { isFading = false; } // the routine has ended too

private:
    engine::Routine Fade(engine::Handle<stage::Director> director, int32_t frame, TutorialPlacement placement);

    bool isFading = false;
};

} // namespace drevan
