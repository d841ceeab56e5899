#pragma once

#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/motion/Movers.h"

#include <map>
#include <string>
#include <typeindex>

namespace drevan::stage {

/// The component classes that prefabs can use, by name. Higher layers add their own.
class ComponentNames : public engine::Subsystem {
public:
    explicit ComponentNames(engine::Engine& engine);

    template <class T>
    void Add(std::string name)
    {
        moverMakers[typeid(T)] = [](engine::Component& component, const Keys& keys, engine::AssetPackage* package) {
            MoverFinder finder(component, keys, package);
            if constexpr (requires { T::Describe(finder); }) T::Describe(finder);
            return std::move(finder.mover);
        };
        readers[std::move(name)] = [](engine::SceneObject& object, XmlFile& file, pugi::xml_node element,
                                      bool updatesExisting) {
            T* component = updatesExisting ? object.GetComponent<T>() : nullptr;
            file.ReadFields(element, component ? *component : object.AddComponent<T>());
        };
    }
    /// Adds the component that an XML element describes. If `updatesExisting` is set and the object already
    /// has a component of that class, changes that one instead. Returns false if the element's name is unknown.
    bool Read(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool updatesExisting) const;
    /// Returns a function that animates the field named by `keys`. It's empty if the component has no such field or the
    /// keys don't fit it.
    Mover FindMover(engine::Component& component, const Keys& keys, engine::AssetPackage* package) const;

private:
    using Reader = void (*)(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool updatesExisting);
    using MoverMaker = Mover (*)(engine::Component& component, const Keys& keys, engine::AssetPackage* package);
    std::map<std::string, Reader, std::less<>> readers;
    std::map<std::type_index, MoverMaker> moverMakers;
};

} // namespace drevan::stage
