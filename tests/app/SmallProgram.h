#pragma once

#include "app/Program.h"

#include <SDL.h>

#include <cstdlib>

namespace drevan {

/// The real program with a window that isn't on any display, and is so small that drawing takes little time.
class SmallProgram : public Program {
public:
    explicit SmallProgram(ProgramOptions options) : Program(WithoutDisplay(std::move(options)))
    {
        SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 64, 36);
    }

private:
    static ProgramOptions WithoutDisplay(ProgramOptions options)
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        return options;
    }
};

} // namespace drevan
