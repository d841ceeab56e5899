/*
 * Makes the film components available to scripts, which can start films and learn of their end
 * through finishCallback. Each class is registered with Base as its parent, then gets the fields
 * from its Describe, and last the functions that scripts may call. Since FilmFrame isn't named as
 * a parent here, its members are added to each class separately.
 */
#include "script/Class.h"
#include "script/State.h"
#include "tutorial/films/DrawCardVideo.h"
#include "tutorial/films/GuideVideo.h"
#include "tutorial/films/TvVideo.h"

namespace drevan {

namespace {

/// Scripts pass an event with its player and an error, neither of which is needed.
template <class Film>
void HandleVideoEvent(Film& film, const script::Value& /*player*/, VideoEvent event, const script::Value& /*error*/)
{
    film.OnVideoEvent(event);
}

} // namespace

void RegisterFilms(script::State& state)
{
    script::Enum(state, "VideoEvent")
        .Value("FinishedPlaying", VideoEvent::FinishedPlaying)
        .Value("PlaylistFinished", VideoEvent::PlaylistFinished);
    script::Class<stage::FilmPlayer>(state, "FilmPlayer").Base<engine::Component>();

    script::Class<GuideVideo> guide(state, "GuideVideo");
    guide.Base<Base>();
    // Describe accepts anything with a suitable Field method, so the script class takes its fields
    // from the same list.
    GuideVideo::Describe(guide);
    // Describe leaves finishCallback out, so it has to be added by hand.
    guide.Field("finishCallback", &GuideVideo::finishCallback)
        .Function("Play", &GuideVideo::Play)
        .Function("PlayForURL", &GuideVideo::PlayForURL)
        .Function("Stop", &GuideVideo::Stop)
        .Function("OnVideoEvent", &HandleVideoEvent<GuideVideo>)
        .Function("Close", &GuideVideo::Close);

    script::Class<DrawCardVideo> cards(state, "DrawCardVideo");
    cards.Base<Base>();
    // This is FilmFrame's Describe, as DrawCardVideo has none of its own.
    DrawCardVideo::Describe(cards);
    cards.Field("finishCallback", &DrawCardVideo::finishCallback)
        .Function("Play", &DrawCardVideo::Play)
        .Function("OnVideoEvent", &HandleVideoEvent<DrawCardVideo>)
        .Function("NextItem", &DrawCardVideo::NextItem)
        .Function("Close", &DrawCardVideo::Close);

    script::Class<TvVideo> television(state, "TvVideo");
    television.Base<Base>();
    TvVideo::Describe(television);
    // Close and OnVideoEvent aren't offered for this class.
    television.Field("finishCallback", &TvVideo::finishCallback)
        .Function("Play", &TvVideo::Play)
        .Function("ResetSubtitleText", &TvVideo::ResetSubtitleText);
}

} // namespace drevan
