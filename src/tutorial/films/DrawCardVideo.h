#pragma once

#include "tutorial/films/FilmFrame.h"

#include <string>

namespace drevan {

/// Plays one of the program's own films while cards are drawn, and then destroys itself.
class DrawCardVideo : public FilmFrame {
public:
    /// Plays this film instead of the first one in the player's list. The others follow.
    void Play(const std::string& name, bool muted);
    void NextItem();
    void OnVideoEvent(VideoEvent event);

protected:
    void OnStart() override;
};

} // namespace drevan
