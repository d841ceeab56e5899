#pragma once

#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "tutorial/films/FilmFrame.h"
#include "tutorial/story/BindingItems.h"

#include <string>

namespace drevan {

/// Shows a film on a screen that people in a story look at. Meanwhile what they say stands elsewhere, and nobody can go
/// on.
class TvVideo : public FilmFrame {
public:
    engine::Handle<BindingItems> standardUISubtitlePanel; ///< of the story
    engine::Handle<stage::Label> subtitleText, preSubtitleText; ///< where it stands during the film, and otherwise
    engine::Handle<engine::SceneObject> continueButton;
    engine::Handle<stage::Animation> animation; ///< plays "Video_Pip" at the end

    void Play(const std::string& name);
    void ResetSubtitleText();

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
};

} // namespace drevan
