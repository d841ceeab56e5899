#pragma once

#include "engine/Handle.h"

#include <concepts>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace drevan::engine {

class Component;
class SceneObject;

/// Maps the parts of a copied object to their counterparts in the copy.
class CopyMap {
public:
    /// Returns the counterpart of a part, or the part itself if it doesn't belong to the original.
    template <class T>
    T* CounterpartOf(T* part) const
    {
        if constexpr (std::derived_from<T, Component>) {
            const auto copy = components.find(part);
            return copy == components.end() ? part : dynamic_cast<T*>(copy->second);
        } else {
            const auto copy = objects.find(part);
            return copy == objects.end() ? part : copy->second;
        }
    }

    std::unordered_map<const SceneObject*, SceneObject*> objects;
    std::unordered_map<const Component*, Component*> components;
};

/// Copies the described fields of a component to another. A handle to a part of the original then points to its
/// counterpart.
template <class T>
class FieldCopier {
public:
    FieldCopier(const T& from, T& to, const CopyMap& copies) : from(from), to(to), copies(copies) {}

    template <class Owner, class Value>
    FieldCopier& Field(std::string_view, Value Owner::*field)
    {
        to.*field = Remapped(from.*field);
        return *this;
    }
    template <class Get, class Set>
    FieldCopier& Property(std::string_view, Get get, Set set)
    {
        (to.*set)((from.*get)());
        return *this;
    }

private:
    template <class Value>
    const Value& Remapped(const Value& value) const
    {
        return value;
    }
    template <class Target>
    Handle<Target> Remapped(const Handle<Target>& handle) const
    {
        return copies.CounterpartOf(handle.Get());
    }
    template <class Target>
    std::vector<Handle<Target>> Remapped(std::vector<Handle<Target>> handles) const
    {
        for (Handle<Target>& handle : handles)
            handle = Remapped(handle);
        return handles;
    }

    const T& from;
    T& to;
    const CopyMap& copies;
};

/// What the scene knows about a component's class. A copy gets the fields that the class describes:
///
///     static void Describe(auto& fields)
///     {
///         fields.Field("height", &KeepHeight::height);
///     }
///
/// A script::Class can use the same description.
struct ComponentType {
    /// Creates a component; null if the class has no default constructor.
    std::unique_ptr<Component> (*make)() = nullptr;
    void (*copyFields)(const Component& from, Component& to, const CopyMap& copies) = nullptr;

    template <class T>
    static const ComponentType& Of()
    {
        static const ComponentType type = Describe<T>();
        return type;
    }

private:
    template <class T>
    static ComponentType Describe()
    {
        ComponentType type;
        if constexpr (std::default_initializable<T>) type.make = [] { return std::unique_ptr<Component>(new T); };
        type.copyFields = [](const Component& from, Component& to, const CopyMap& copies) {
            FieldCopier<T> copier(static_cast<const T&>(from), static_cast<T&>(to), copies);
            if constexpr (requires { T::Describe(copier); }) T::Describe(copier);
        };
        return type;
    }
};

} // namespace drevan::engine
