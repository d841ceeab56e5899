/*
 * Moves the subtitles to the film's own label, plays the film, and at its end brings back the
 * button and notifies the scripts. The subtitles stay there until ResetSubtitleText is called.
 */
#include "tutorial/films/TvVideo.h"

#include <utility>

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

/// The conversation shows the button again with each line.
void TvVideo::OnLateFrame()
{
    if (continueButton && mediaPlayer && mediaPlayer->IsPlaying()) continueButton->SetActive(false);
}

void TvVideo::Play(const std::string& name)
{
    MoveSubtitles(subtitleText.Get());
    if (continueButton) continueButton->SetActive(false);
    Begin(FileOf(name), false);
}

void TvVideo::MoveSubtitles(stage::Label* place) const
{
    if (!standardUISubtitlePanel) return;
    auto& shown = standardUISubtitlePanel->subtitleText;
    if (shown && place && shown.Get() != place) {
        // The current line moves along with its letters, and the old label is emptied so that the
        // line isn't shown twice.
        place->text = std::exchange(shown->text, {});
        place->letters = shown->letters;
    }
    // This is also done when no text was moved, for example because no label was set before.
    shown = place;
}

} // namespace drevan
