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

/// The keyframes of one value.
struct Keys {
    /// Path of the object to change, relative to the object that plays the keys; empty for that object itself.
    std::string object;
    /// What to change: "at", "turned", "scale" or "active" of the object, a field of one of its components such as
    /// "colour", or "material." followed by the name of a value of its material.
    std::string of;
    std::vector<float> at;    ///< the time of each key in seconds
    std::string is;           ///< the value of each key, separated by spaces or commas
    Ease ease = Ease::Linear; ///< between two keys

    /// True if there is at least one key and the times are ascending.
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

/// Returns the index of the last key at or before the given time, or 0 if there is none, and the eased progress from
/// there to the next key.
std::pair<size_t, float> KeyAt(const std::vector<float>& times, Ease ease, float time);

/// Sets a value to what its keys say for the given time. Does nothing if the owner of the value is gone.
using Mover = std::function<void(float seconds)>;

/// Returns a Mover for keys that are played by `owner`. It's an empty function if the object or value doesn't exist, or
/// if the keys don't fit it.
Mover MakeMover(const engine::SceneObject& owner, const Keys& keys, engine::AssetPackage* package);

} // namespace drevan::stage
