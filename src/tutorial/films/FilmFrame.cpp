/*
 * Builds paths in the data folder and starts the player. The Begin with a file replaces the list
 * and then relies on the other one, which also serves callers that have filled the list
 * themselves.
 */
#include "tutorial/films/FilmFrame.h"

#include "engine/Log.h"
#include "services/Util.h"

#include <filesystem>

namespace drevan {

std::string FilmFrame::FileOf(const std::string& name)
{
    const auto path = std::filesystem::path(name).lexically_normal();
    // Only the normalised form shows where a name leads: "a/../../b" becomes "../b" and is
    // refused, while "a/../b" becomes "b" and passes.
    if (path.has_filename() && !path.is_absolute() && *path.begin() != "..")
        return Util::DataPath() + "Video/" + path.string();
    engine::Log::Error("\"{}\" isn't a valid film name", name);
    return {};
}

void FilmFrame::Begin(const std::string& file, bool isMuted, bool loops)
{
    if (!mediaPlayer) return;
    mediaPlayer->films = {file};
    mediaPlayer->loops = loops;
    Begin(isMuted);
}

void FilmFrame::Begin(bool isMuted)
{
    if (videoBG) videoBG->SetActive(true);
    if (!mediaPlayer) return;
    mediaPlayer->isMuted = isMuted;
    mediaPlayer->Play();
}

} // namespace drevan
