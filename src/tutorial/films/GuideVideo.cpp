/*
 * Plays films from the data folder and reports their end through finishCallback. Play and
 * PlayForURL both begin with Show, which cancels an earlier download and makes the object visible.
 * PlayForURL then either starts the film at once or leaves that to the Download routine.
 */
#include "tutorial/films/GuideVideo.h"

#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "services/Util.h"
#include "services/WebRequest.h"
#include "stage/screen/Canvas.h"

#include <filesystem>

namespace drevan {

void GuideVideo::OnStart()
{
    if (stage::Canvas* canvas = stage::Canvas::Of(Object())) canvas->camera = Util::StageCamera(Object().GetScene());
    if (mediaPlayer) mediaPlayer->onEnd = [this] { OnVideoEvent(VideoEvent::FinishedPlaying); };
}

void GuideVideo::Show()
{
    StopRoutine(download); // it may still be loading another film
    Object().SetActive(true);
    if (videoBG) videoBG->SetActive(true);
}

void GuideVideo::Play(const std::string& name, bool muted, bool loop)
{
    Show();
    Begin(FileOf(name), muted, loop);
}

void GuideVideo::PlayForURL(const std::string& name, const std::string& url, bool muted, bool loop)
{
    Show();
    const std::string file = FileOf(name);
    // A film with an invalid name can't be downloaded; playing it just ends at once.
    const bool needsNoDownload = file.empty() || (std::filesystem::exists(file) && engine::AssetPackage::Open(file));
    if (needsNoDownload) return Begin(file, muted, loop);
    // Otherwise the previous film would go on while the new one is being fetched.
    if (mediaPlayer) mediaPlayer->Stop();
    download = StartRoutine(Download(url, file, muted, loop));
}

// The strings are taken by value because the routine goes on after PlayForURL has returned and its
// arguments may be gone.
engine::Routine GuideVideo::Download(std::string url, std::string file, bool muted, bool loop)
{
    std::string problem;
    co_await FetchFile(std::move(url), file, problem);
    if (problem.empty()) {
        Begin(file, muted, loop);
    } else {
        engine::Log::Error("错误URL:{}", problem);
        // Whoever waits for the end of the film can go on, although nothing was shown.
        NotifyFinish();
    }
}

void GuideVideo::Stop()
{
    if (mediaPlayer) mediaPlayer->Stop();
    Object().SetActive(false);
}

void GuideVideo::OnVideoEvent(VideoEvent event) const
{
    // PlaylistFinished, which scripts can also pass in, has no effect here.
    if (event == VideoEvent::FinishedPlaying) NotifyFinish();
}

} // namespace drevan
