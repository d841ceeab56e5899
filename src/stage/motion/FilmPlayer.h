#pragma once

#include "engine/Component.h"
#include "engine/Handle.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace drevan::engine {
class AssetPackage;
}

namespace drevan::stage {

class Director;

/// Plays films below its object. A film is an asset package, whatever its file extension. Its first prefab is shown
/// until the prefab's Director has finished. A prefab without a Director is a still picture, which stays.
class FilmPlayer : public engine::Component {
public:
    std::vector<std::string> films;  ///< paths of the films, which play one after the other
    bool starts = false;             ///< plays as soon as it's enabled
    bool loops = false;              ///< starts again after the last film
    bool isMuted = false;            ///< applies to films that start from now on
    std::function<void()> onFilmEnd; ///< called after each film
    std::function<void()> onEnd;     ///< called after the last film

    void Play(std::string film);
    /// Plays all films, starting with the first.
    void Play();
    void Next() { isOver = isPlaying; }
    /// Removes the current film without calling `onFilmEnd` or `onEnd`.
    void Stop();
    bool IsPlaying() const { return isPlaying; }

    static void Describe(auto& fields)
    {
        fields.Field("films", &FilmPlayer::films)
            .Field("starts", &FilmPlayer::starts)
            .Field("loops", &FilmPlayer::loops)
            .Field("muted", &FilmPlayer::isMuted);
    }

    FilmPlayer();
    ~FilmPlayer() override;

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnFrame() override;

private:
    void Show(size_t film);
    void Clear();

    std::unique_ptr<engine::AssetPackage> package;
    engine::Handle<engine::SceneObject> shown;
    size_t current = 0;
    bool isPlaying = false;
    bool hasShown = false; ///< at least one film could be shown since the last start
    bool isOver = false;   ///< the current film has finished; OnFrame goes on to the next
};

} // namespace drevan::stage
