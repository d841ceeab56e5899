#pragma once

#include "engine/SceneObject.h"
#include "stage/motion/Ease.h"
#include "stage/XmlFile.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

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

    static void Describe(auto& fields)
    {
        fields.Field("object", &Keys::object)
            .Field("of", &Keys::of)
            .Field("at", &Keys::at)
            .Field("is", &Keys::is)
            .Field("ease", &Keys::ease);
    }
};

/// Gives something the value that keys have for a time. It minds when that is gone.
using Mover = std::function<void(float seconds)>;

/// Empty when there is nothing that the keys can change like this.
Mover MakeMover(const engine::SceneObject& player, const Keys& keys, engine::AssetPackage* package);

template <class V>
inline constexpr bool kIsAsset = false;
template <class T>
inline constexpr bool kIsAsset<engine::Asset<T>> = true;

/// Has values between two others. Whole numbers go from one to the next in steps.
template <class V>
concept Mixable = !std::is_integral_v<V> && requires(const V& v)
{
    Mix(v, v, 0.5f);
};

/// What keys can change: texts and lists are left out.
template <class V>
concept Keyed = std::is_arithmetic_v<V> || NamedEnum<V> || Mixable<V> || kIsAsset<V>;

template <class V>
bool TakeKey(FieldWords& words, engine::AssetPackage*, V& value)
{
    return TakeValue(words, value);
}
template <class T>
bool TakeKey(FieldWords& words, engine::AssetPackage* package, engine::Asset<T>& value)
{
    value = LoadAsset<T>(package, words.Take());
    return bool(value);
}

/// Empty when the values aren't what `set` takes.
template <class V, class Set>
Mover MakeMover(const Keys& keys, engine::AssetPackage* package, const Set& set)
{
    struct Key {
        float at;
        V value;
    };
    std::vector<Key> all;
    FieldWords words(keys.is);
    for (const float at : keys.at)
        if (words.IsEmpty() || !TakeKey(words, package, all.emplace_back(Key{at, V()}).value)) return {};
    if (all.empty() || !words.IsEmpty() || !std::ranges::is_sorted(all, {}, &Key::at)) return {};

    return [all = std::move(all), ease = keys.ease, set](float time) {
        const auto next = std::ranges::upper_bound(all, time, {}, &Key::at);
        const auto last = next == all.begin() ? next : next - 1;
        if constexpr (Mixable<V>)
            if (next != last && next != all.end())
                return set(Mix(last->value, next->value, Eased(ease, (time - last->at) / (next->at - last->at))));
        set(last->value);
    };
}

/// Looks for the keys' field among those that a component describes (engine/ComponentType.h).
template <class T>
class MoverFinder {
public:
    MoverFinder(T& component, const Keys& keys, engine::AssetPackage* package)
        : component(&component), keys(keys), package(package)
    {
    }

    template <class Owner, class Value>
    MoverFinder& Field(std::string_view name, Value Owner::*field)
    {
        if constexpr (Keyed<Value>)
            if (name == keys.of)
                mover = MakeMover<Value>(keys, package, [component = component, field](const Value& value) {
                    if (component) component.Get()->*field = value;
                });
        return *this;
    }
    template <class Value, class Owner, class Set>
    MoverFinder& Property(std::string_view name, Value (Owner::*)() const, Set set)
    {
        using V = std::decay_t<Value>;
        if constexpr (Keyed<V>)
            if (name == keys.of)
                mover = MakeMover<V>(keys, package, [component = component, set](const V& value) {
                    if (component) (component.Get()->*set)(value);
                });
        return *this;
    }

    Mover mover;

private:
    const engine::Handle<T> component;
    const Keys& keys;
    engine::AssetPackage* const package;
};

} // namespace drevan::stage
