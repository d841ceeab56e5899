#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"
#include "services/Base.h"
#include "stage/motion/FilmPlayer.h"

namespace drevan {

enum class VideoEvent { FinishedPlaying, PlaylistFinished };

/// What all have in common that show films: the player, what lies behind it, and who hears of the end.
class FilmFrame : public Base {
public:
    engine::Handle<stage::FilmPlayer> mediaPlayer;
    engine::Handle<engine::SceneObject> videoBG;
    script::Function finishCallback; ///< gets the object of this component

    void Close() { Object().Destroy(); }

    static void Describe(auto& fields)
    {
        fields.Field("mediaPlayer", &FilmFrame::mediaPlayer).Field("videoBG", &FilmFrame::videoBG);
    }

protected:
    /// Where the film of that name lies, or belongs, among all that is downloaded and updated. Empty, with an error
    /// line, when the name leads elsewhere.
    static std::string FileOf(const std::string& name);
    /// Plays one film, or those of the player. One that can't be shown has its end at once.
    void Begin(const std::string& file, bool isMuted, bool loops = false);
    void Begin(bool isMuted);
    void TellFinish() const { finishCallback.Call(&Object()); }
};

} // namespace drevan
