/*
 * Sets the speed of the chosen director to 0 when the clip starts, unless a TutorialTimeline on
 * the director's object has disablePauseForOnce set.
 */
#include "tutorial/clips/PauseControlAsset.h"

#include "tutorial/clips/FindOptional.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {

void PauseControlAsset::OnStart(const Moment& now)
{
    stage::Director* director = FindDirector(now.director, pd);
    if (!director) return;
    const auto* tutorial = director->Object().GetComponent<TutorialTimeline>();
    if (!tutorial || !tutorial->disablePauseForOnce) director->speed = 0;
}

} // namespace drevan
