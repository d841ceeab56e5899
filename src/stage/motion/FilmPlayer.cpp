/*
 * Plays packages one after the other by showing the first prefab of each below its object. Show
 * replaces the current film, and the end of its Director only sets isOver. OnFrame then goes on,
 * so the film isn't destroyed inside its own Director's callback. A film that can't be shown
 * leaves isOver set and is passed over in the same way.
 */
#include "stage/motion/FilmPlayer.h"

#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "stage/motion/Director.h"
#include "stage/Prefab.h"
#include "stage/sound/AudioSource.h"

#include <algorithm>

namespace drevan::stage {

// Defined here because the header only declares AssetPackage, and unique_ptr needs the complete
// type to delete it.
FilmPlayer::FilmPlayer() = default;
FilmPlayer::~FilmPlayer() = default;

void FilmPlayer::OnEnable()
{
    if (starts) Play();
}

void FilmPlayer::Play(std::string film)
{
    films = {std::move(film)};
    Play();
}

void FilmPlayer::Play()
{
    isPlaying = true;
    hasShown = false;
    Show(0);
}

void FilmPlayer::Stop()
{
    isPlaying = false;
    Clear();
}

void FilmPlayer::Clear()
{
    if (shown) shown->Destroy();
    shown = {};
    package.reset();
}

void FilmPlayer::Show(size_t film)
{
    Clear();
    current = film;
    isOver = true; // reset below if there is something to show
    if (current >= films.size()) return;
    package = engine::AssetPackage::Open(films[current]);
    if (!package) return;
    const auto name =
        std::ranges::find_if(package->Names(), [](const std::string& file) { return file.ends_with(".prefab"); });
    const auto prefab = name == package->Names().end() ? engine::Asset<Prefab>() : package->Load<Prefab>(*name);
    if (!prefab) return engine::Log::Error("{} isn't a film: it has no valid prefab", films[current]);

    isOver = false;
    hasShown = true;
    shown = &prefab->Instantiate(&Object());
    if (isMuted)
        for (AudioSource* source : shown->GetComponentsBelow<AudioSource>())
            source->SetEnabled(false);
    if (auto* director = shown->GetComponent<Director>()) director->onEnd = [this] { isOver = true; };
}

void FilmPlayer::OnFrame()
{
    if (!isPlaying || !isOver) return;
    const size_t next = current + 1;
    // Don't start again if none of the films could be shown.
    const bool isLast = next >= films.size() && !(loops && std::exchange(hasShown, false));
    // After the last of three films, next is 3 and the remainder leads back to 0.
    isLast ? Stop() : Show(next % films.size());
    // The callbacks come after the switch, so that a film they start isn't replaced by it.
    if (onFilmEnd) onFilmEnd();
    if (isLast && onEnd) onEnd();
}

} // namespace drevan::stage
