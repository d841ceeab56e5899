/*
 * Plays the films of a neighbouring FilmPlayer and cleans up after the last one. The player's end
 * callback leads to Finish, which tells the scripts and destroys the object.
 */
#include "app/boot/IntroVideo.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "script/Value.h"
#include "stage/motion/FilmPlayer.h"
#include "ui/Util.h"

namespace drevan {

void IntroVideo::OnStart()
{
    mediaPlayer = Object().GetComponent<stage::FilmPlayer>();
    if (mediaPlayer) mediaPlayer->onEnd = [this] { Finish(); };
}

void IntroVideo::NextItem()
{
    // Without a player beside this component, skipping does nothing.
    if (mediaPlayer) mediaPlayer->Next();
}

void IntroVideo::Finish()
{
    mediaPlayer->Stop();
    Util::CallMethod("Game", "PlayVideoFinish");
    engine::Log::Info("PlaylistFinished");
    Object().Destroy();
}

} // namespace drevan
