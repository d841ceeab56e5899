#pragma once

#include "engine/Component.h"
#include "stage/motion/Keys.h"
#include "stage/XmlFile.h"

#include <concepts>

namespace drevan::stage {

template <class V>
inline constexpr bool kIsAsset = false;
template <class T>
inline constexpr bool kIsAsset<engine::Asset<T>> = true;

/// A type whose values can be interpolated. Integers jump from key to key instead.
template <class V>
concept Mixable = !std::is_integral_v<V> && requires(const V& v)
{
    Mix(v, v, 0.5f);
};

/// A type of field that keys can change. Strings and lists aren't among them.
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

/// Returns an empty function if the keys don't hold valid values of this type.
template <class V, class Set>
Mover MakeMover(const Keys& keys, engine::AssetPackage* package, const Set& set)
{
    struct Value { // because the elements of a std::vector<bool> have no address
        V is{};
    };
    std::vector<Value> values(keys.at.size());
    FieldWords words(keys.is);
    for (Value& value : values)
        if (words.IsEmpty() || !TakeKey(words, package, value.is)) return {};
    if (!words.IsEmpty() || !keys.AreInOrder()) return {};

    return [values = std::move(values), at = keys.at, ease = keys.ease, set](float time) {
        const auto [last, part] = KeyAt(at, ease, time);
        if constexpr (Mixable<V>)
            if (part != 0) return set(Mix(values[last].is, values[last + 1].is, part));
        set(values[last].is);
    };
}

/// Finds the field that the keys change among those that a component describes (engine/ComponentType.h).
class MoverFinder {
public:
    MoverFinder(engine::Component& component, const Keys& keys, engine::AssetPackage* package)
        : component(&component), keys(keys), package(package)
    {
    }

    template <class Owner, class Value>
    MoverFinder& Field(std::string_view name, Value Owner::*field)
    {
        if constexpr (Keyed<Value>)
            if (name == keys.of) SetMover(static_cast<Owner&>(*component).*field);
        return *this;
    }
    template <class Value, class Owner, class Set>
    MoverFinder& Property(std::string_view name, Value (Owner::*)() const, Set set)
    {
        using V = std::decay_t<Value>;
        if constexpr (Keyed<V>)
            if (name == keys.of)
                mover = MakeMover<V>(keys, package, [component = component, set](const V& value) {
                    if (component) (static_cast<Owner&>(*component).*set)(value);
                });
        return *this;
    }

    Mover mover;

private:
    /// The field lives as long as its component, so the handle guards both.
    template <class Value>
    void SetMover(Value& field)
    {
        mover = MakeMover<Value>(keys, package, [component = component, &field](const Value& value) {
            if (component) field = value;
        });
    }

    const engine::Handle<engine::Component> component;
    const Keys& keys;
    engine::AssetPackage* const package;
};

} // namespace drevan::stage
