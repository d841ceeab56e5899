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

/// Shows films below its object. A film is a file with an asset package, whatever its name: what its first prefab
/// shows, until the prefab's Director has come to its end. A prefab without one is a still, which stays.
class FilmPlayer : public engine::Component {
public:
    std::vector<std::string> films;  ///< files that follow each other
    bool starts = false;             ///< plays as soon as it can
    bool loops = false;              ///< begins again after the last
    bool isMuted = false;            ///< holds for films that begin from now on
    std::function<void()> onFilmEnd; ///< after each
    std::function<void()> onEnd;     ///< after the last

    void Play(std::string film);
    /// All films from the first on.
    void Play();
    void Next() { isOver = isPlaying; }
    /// Shows nothing any more, and tells nobody.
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
    bool hasShown = false; ///< any film in this round
    bool isOver = false;   ///< the current film; the next frame goes on
};

} // namespace drevan::stage
