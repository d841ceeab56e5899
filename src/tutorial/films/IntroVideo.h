#pragma once

#include "engine/Component.h"

namespace drevan {

namespace stage {
class FilmPlayer;
}

/// Plays the films listed in its object's FilmPlayer, from the data folder. A touch skips to the next one. After the
/// last, it tells the scripts and destroys the object.
class IntroVideo : public engine::Component {
public:
    void NextItem();

    static void Describe(auto& /*fields*/) {}

protected:
    void OnStart() override;

private:
    void Finish();

    stage::FilmPlayer* mediaPlayer = nullptr;
};

} // namespace drevan
