/*
 * Hands out one step per InputFrame::kMs of simulated time and empty frames after the last.
 */
#include "tutorial/RecordPlayback.h"

#include "match/Match.h"

namespace drevan {

void RecordPlayback::Play(Match& match)
{
    if (match.SimTime() < nextTime) return;
    nextTime = match.SimTime() + InputFrame::kMs;
    const size_t step = next++;
    const InputFrame frame = step < record->steps.size() ? InputRecord::AsPlayed(record->steps[step]) : InputFrame();
    StepDevice(match, record->side, kDevice, frame, false);
}

bool RecordPlayback::HasEnded(const Match& match) const
{
    const size_t count = record->steps.size();
    // With 3 steps, next is 3 while the last one still runs, so its time must pass too.
    return next > count || (next == count && match.SimTime() >= nextTime);
}

} // namespace drevan
