#pragma once

#include "stage/motion/Director.h"

namespace drevan {

/// Returns the object at a path, or null if the path is empty.
inline engine::SceneObject* FindOptional(const stage::Director& director, std::string_view path)
{
    return path.empty() ? nullptr : director.Find(path);
}

/// Returns the Director at a path, or the one that is playing the clip if the path is empty.
inline stage::Director* FindDirector(stage::Director& playing, std::string_view path)
{
    return path.empty() ? &playing : playing.Find<stage::Director>(path);
}

} // namespace drevan
