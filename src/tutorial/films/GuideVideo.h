#pragma once

#include "tutorial/films/FilmFrame.h"

#include <string>

namespace drevan {

/// Plays films that explain something, and downloads those that are missing.
class GuideVideo : public FilmFrame {
public:
    void Play(const std::string& name, bool muted, bool loop);
    /// Plays a film, which is downloaded if it is missing, and kept. If the download fails, the film counts as
    /// finished.
    void PlayForURL(const std::string& name, const std::string& url, bool muted, bool loop);
    /// Hides the film without calling finishCallback.
    void Stop();
    void OnVideoEvent(VideoEvent event) const;

protected:
    void OnStart() override;

private:
    void Show();
    engine::Routine Download(std::string url, std::string file, bool muted, bool loop);

    uint64_t download = 0; ///< the routine that downloads a film
};

} // namespace drevan
