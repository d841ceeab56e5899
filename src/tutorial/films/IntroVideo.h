#pragma once

#include "engine/Component.h"

namespace drevan {

namespace stage {
class FilmPlayer;
}

/// Shows the films that the FilmPlayer beside it names, from the data folder. A touch skips one. After the last it
/// tells the scripts and goes.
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
