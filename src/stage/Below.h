#pragma once

#include "engine/SceneObject.h"

#include <vector>

namespace drevan::stage {

/// The components of that class of an object and of all below it, active or not.
template <class T>
std::vector<T*> ComponentsBelow(const engine::SceneObject& top)
{
    std::vector<T*> all = top.GetComponents<T>();
    for (const auto& child : top.Children()) {
        const std::vector<T*> more = ComponentsBelow<T>(*child);
        all.insert(all.end(), more.begin(), more.end());
    }
    return all;
}

} // namespace drevan::stage
