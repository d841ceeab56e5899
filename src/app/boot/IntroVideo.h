#pragma once

#include "engine/Component.h"

namespace drevan {

namespace stage {
class FilmPlayer;
}

/// Shows the films of the FilmPlayer beside it, one after the other, tells the scripts when the last is over, and goes.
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
