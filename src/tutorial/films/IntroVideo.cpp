/*
 * Prepares the object's FilmPlayer, plays its list and reports the end to the scripts. The
 * callbacks are set before Play, so that an early end isn't missed.
 */
#include "tutorial/films/IntroVideo.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "script/Value.h"
#include "services/Util.h"
#include "stage/motion/FilmPlayer.h"
#include "stage/screen/TouchArea.h"

namespace drevan {

void IntroVideo::OnStart()
{
    mediaPlayer = Object().GetComponent<stage::FilmPlayer>();
    if (!mediaPlayer) return;
    // The names are changed in place, so a second pass would add the folder twice.
    for (std::string& film : mediaPlayer->films)
        film = Util::DataPath() + "Video/" + film;
    mediaPlayer->onEnd = [this] { Finish(); };
    for (stage::TouchArea* area : Object().GetComponentsBelow<stage::TouchArea>())
        area->onClick = [this](stage::TouchEvent&) { NextItem(); };
    mediaPlayer->Play();
}

void IntroVideo::NextItem()
{
    if (mediaPlayer) mediaPlayer->Next();
}

void IntroVideo::Finish()
{
    // Finish is called only through onEnd, which OnStart sets after its null check, so the player
    // isn't tested again.
    mediaPlayer->Stop();
    Util::CallMethod("Game", "PlayVideoFinish");
    engine::Log::Info("PlaylistFinished");
    Object().Destroy();
}

} // namespace drevan
