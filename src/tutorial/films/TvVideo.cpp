#include "tutorial/films/TvVideo.h"

namespace drevan {

void TvVideo::OnStart()
{
    if (!mediaPlayer) return;
    mediaPlayer->onEnd = [this] {
        if (animation) animation->Play("Video_Pip");
        if (continueButton) continueButton->SetActive(true);
        NotifyFinish();
    };
}

void TvVideo::Play(const std::string& name)
{
    if (standardUISubtitlePanel) standardUISubtitlePanel->subtitleText = subtitleText;
    if (continueButton) continueButton->SetActive(false);
    Begin(FileOf(name), false);
}

void TvVideo::ResetSubtitleText()
{
    if (standardUISubtitlePanel) standardUISubtitlePanel->subtitleText = preSubtitleText;
}

} // namespace drevan
