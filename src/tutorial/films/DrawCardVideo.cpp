/*
 * Puts a film from the program's content path at the head of the player's list, and cleans up when
 * the list has ended.
 */
#include "tutorial/films/DrawCardVideo.h"

#include "services/Util.h"

namespace drevan {

void DrawCardVideo::OnStart()
{
    if (mediaPlayer) mediaPlayer->onEnd = [this] { OnVideoEvent(VideoEvent::PlaylistFinished); };
}

void DrawCardVideo::Play(const std::string& name, bool muted)
{
    if (!mediaPlayer) return;
    if (mediaPlayer->films.empty()) mediaPlayer->films.emplace_back();
    mediaPlayer->films.front() = Util::AppContentPath() + "Video/" + name;
    Begin(muted);
}

void DrawCardVideo::NextItem()
{
    if (mediaPlayer) mediaPlayer->Next();
}

void DrawCardVideo::OnVideoEvent(VideoEvent event)
{
    if (event != VideoEvent::PlaylistFinished) return;
    if (mediaPlayer) mediaPlayer->Stop();
    // The callback receives this component's object, so it has to run before Close destroys it.
    NotifyFinish();
    Close();
}

} // namespace drevan
