#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"
#include "services/Base.h"
#include "stage/motion/FilmPlayer.h"

namespace drevan {

enum class VideoEvent { FinishedPlaying, PlaylistFinished };

/// The base class of everything that shows films: the player, the background and a callback for the end.
class FilmFrame : public Base {
public:
    engine::Handle<stage::FilmPlayer> mediaPlayer;
    engine::Handle<engine::SceneObject> videoBG;
    script::Function finishCallback; ///< called at the end with this component's object

    void Close() { Object().Destroy(); }

    static void Describe(auto& fields)
    {
        fields.Field("mediaPlayer", &FilmFrame::mediaPlayer).Field("videoBG", &FilmFrame::videoBG);
    }

protected:
    /// Returns the path of a film in the data folder, to which films are also downloaded. If the name leads out of that
    /// folder, logs an error and returns an empty path.
    static std::string FileOf(const std::string& name);
    /// Plays the given film or, without `file`, the player's own list. A film that can't be shown ends at once.
    void Begin(const std::string& file, bool isMuted, bool loops = false);
    void Begin(bool isMuted);
    void NotifyFinish() const { finishCallback.Call(&Object()); }
};

} // namespace drevan
