#pragma once

#include "tutorial/films/FilmFrame.h"

#include <string>

namespace drevan {

/// Shows films that explain something; one that isn't there yet is fetched.
class GuideVideo : public FilmFrame {
public:
    void Play(const std::string& name, bool muted, bool loop);
    /// Afterwards the film stays. When it can't be fetched it is over at once.
    void PlayForURL(const std::string& name, const std::string& url, bool muted, bool loop);
    /// Hides all of it, and tells nobody.
    void Stop();
    void OnVideoEvent(VideoEvent event) const;

protected:
    void OnStart() override;

private:
    void Show();
    engine::Routine Download(std::string url, std::string file, bool muted, bool loop);

    uint64_t download = 0; ///< the routine
};

} // namespace drevan
