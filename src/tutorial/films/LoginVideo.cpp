/*
 * Decides what the end of a film means: the login just records it in playFinished, while an
 * advertisement calls finishCallback.
 */
#include "tutorial/films/LoginVideo.h"

namespace drevan {

void LoginVideo::OnStart()
{
    if (mediaPlayer) mediaPlayer->onEnd = [this] { playFinished = true; };
}

void AdVideo::OnStart()
{
    // Has to precede Begin, as a film that can't be shown ends at once.
    if (mediaPlayer) mediaPlayer->onEnd = [this] { NotifyFinish(); };
    if (!videoName.empty()) Begin(FileOf(videoName), false);
}

} // namespace drevan
