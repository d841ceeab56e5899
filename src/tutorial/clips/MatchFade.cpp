/*
 * Waits 1.5 seconds, queues the placing of ball and players with Launch, and then moves the
 * director to the wanted frame and sets it running. StartFade raises isFading, and the queued work
 * or OnDisable lowers it.
 */
#include "tutorial/clips/MatchFade.h"

#include "driver/Launch.h"
#include "engine/Routine.h"
#include "match/Match.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {

void MatchFade::StartFade(stage::Director& director, int32_t frame, TutorialPlacement placement)
{
    if (StartRoutine(Fade(&director, frame, placement)) != 0) isFading = true;
}

engine::Routine MatchFade::Fade(engine::Handle<stage::Director> director, int32_t frame, TutorialPlacement placement)
{
    co_await engine::Seconds(1.5);
    if (Launch* launch = Launch::Instance())
        launch->Do([fade = engine::Handle(this), placement](Match& match) {
            match.referee.PlaceForTutorial(placement);
            // This component may be gone by the time the match is handed over, hence the handle.
            if (fade) fade->isFading = false;
        });
    if (!director) co_return;
    // Frame 90, for example, becomes 1.5 seconds.
    director->SetTime(frame / 60.0);
    if (auto* tutorial = director->Object().GetComponent<TutorialTimeline>()) tutorial->disablePauseForOnce = true;
    director->speed = 1;
}

} // namespace drevan
