#pragma once

#include "tutorial/films/FilmFrame.h"

#include <string>

namespace drevan {

/// Shows a film that comes with the program while cards are drawn, and then goes.
class DrawCardVideo : public FilmFrame {
public:
    /// In place of the first film of the player; the others follow.
    void Play(const std::string& name, bool muted);
    void NextItem();
    void OnVideoEvent(VideoEvent event);

protected:
    void OnStart() override;
};

} // namespace drevan
