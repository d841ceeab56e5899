#pragma once

#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/motion/Movers.h"

#include <map>
#include <string>
#include <typeindex>

namespace drevan::stage {

/// The classes of components that prefabs can name. Layers above add theirs.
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
                                      bool mayChange) {
            T* component = mayChange ? object.GetComponent<T>() : nullptr;
            file.ReadFields(element, component ? *component : object.AddComponent<T>());
        };
    }
    /// Adds the component that the element describes or, if that may be, changes the one of its class that the object
    /// has. False when nobody knows the name.
    bool Read(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange) const;
    /// What the keys change of that component; empty when it has no such field.
    Mover FindMover(engine::Component& component, const Keys& keys, engine::AssetPackage* package) const;

private:
    using Reader = void (*)(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange);
    using MoverMaker = Mover (*)(engine::Component& component, const Keys& keys, engine::AssetPackage* package);
    std::map<std::string, Reader, std::less<>> readers;
    std::map<std::type_index, MoverMaker> moverMakers;
};

} // namespace drevan::stage
