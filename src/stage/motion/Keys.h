#pragma once

#include "stage/motion/Ease.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace drevan::engine {
class AssetPackage;
class SceneObject;
} // namespace drevan::engine

namespace drevan::stage {

/// The values that something has at certain times.
struct Keys {
    std::string object; ///< the path of what they change, from the object that plays them; empty for that itself
    /// "at", "turned", "scale" or "active", a field of one of its components such as "colour", or "material." with the
    /// name of a value of its material.
    std::string of;
    std::vector<float> at;    ///< in seconds
    std::string is;           ///< a value for each
    Ease ease = Ease::Linear; ///< from one to the next

    /// There are times, none before the one that it follows.
    bool AreInOrder() const;

    static void Describe(auto& fields)
    {
        fields.Field("object", &Keys::object)
            .Field("of", &Keys::of)
            .Field("at", &Keys::at)
            .Field("is", &Keys::is)
            .Field("ease", &Keys::ease);
    }
};

/// The key that came last at a time, the first one before them all, and how far it has changed into the next.
std::pair<size_t, float> PlaceAmong(const std::vector<float>& times, Ease ease, float time);

/// Gives something the value that keys have for a time. It minds when that is gone.
using Mover = std::function<void(float seconds)>;

/// Empty when there is nothing that the keys can change like this.
Mover MakeMover(const engine::SceneObject& player, const Keys& keys, engine::AssetPackage* package);

} // namespace drevan::stage
