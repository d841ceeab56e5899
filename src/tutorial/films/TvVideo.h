#pragma once

#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "tutorial/films/FilmFrame.h"
#include "tutorial/story/BindingItems.h"

#include <string>

namespace drevan {

/// Plays a film on a television in a story. Meanwhile the subtitles are in another place, and the user can't continue.
class TvVideo : public FilmFrame {
public:
    engine::Handle<BindingItems> standardUISubtitlePanel;       ///< the parts of the story's screen
    engine::Handle<stage::Label> subtitleText, preSubtitleText; ///< the subtitles during a film, and at other times
    engine::Handle<engine::SceneObject> continueButton;
    engine::Handle<stage::Animation> animation; ///< plays "Video_Pip" at the end

    void Play(const std::string& name);
    void ResetSubtitleText() { MoveSubtitles(preSubtitleText.Get()); }

    static void Describe(auto& fields)
    {
        FilmFrame::Describe(fields);
        fields.Field("standardUISubtitlePanel", &TvVideo::standardUISubtitlePanel)
            .Field("subtitleText", &TvVideo::subtitleText)
            .Field("preSubtitleText", &TvVideo::preSubtitleText)
            .Field("continueButton", &TvVideo::continueButton)
            .Field("animation", &TvVideo::animation);
    }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    /// Shows the subtitles in another place, beginning with the current line.
    void MoveSubtitles(stage::Label* place) const;
};

} // namespace drevan
