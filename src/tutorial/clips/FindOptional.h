#pragma once

#include "stage/motion/Director.h"

namespace drevan {

/// What a clip names, or null when it names nothing.
inline engine::SceneObject* FindOptional(const stage::Director& director, std::string_view path)
{
    return path.empty() ? nullptr : director.Find(path);
}

/// The director that a clip names, or the one that plays it.
inline stage::Director* FindDirector(stage::Director& playing, std::string_view path)
{
    return path.empty() ? &playing : playing.Find<stage::Director>(path);
}

} // namespace drevan
