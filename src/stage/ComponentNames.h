#pragma once

#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/XmlFile.h"

#include <map>
#include <string>

namespace drevan::stage {

/// The classes of components that prefabs can name. Layers above add theirs.
class ComponentNames : public engine::Subsystem {
public:
    explicit ComponentNames(engine::Engine& engine);

    template <class T>
    void Add(std::string name)
    {
        readers[std::move(name)] = [](engine::SceneObject& object, XmlFile& file, pugi::xml_node element,
                                      bool mayChange) {
            T* component = mayChange ? object.GetComponent<T>() : nullptr;
            file.ReadFields(element, component ? *component : object.AddComponent<T>());
        };
    }
    /// Adds the component that the element describes or, if that may be, changes the one of its class that the object
    /// has. False when nobody knows the name.
    bool Read(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange) const;

private:
    using Reader = void (*)(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange);
    std::map<std::string, Reader, std::less<>> readers;
};

} // namespace drevan::stage
