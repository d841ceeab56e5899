#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "engine/SceneObject.h"

namespace drevan::stage {

/// A scene object with its components and children, read from a file and ready to be copied into the scene.
class Prefab : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".prefab"; ///< file extension in UI packages

    static std::unique_ptr<Prefab> Read(const engine::AssetFile& file);
    ~Prefab();

    engine::SceneObject& Instantiate(engine::SceneObject* parent = nullptr) const;
    /// Returns the template that copies are made from.
    engine::SceneObject& Original() const { return *original; }

    explicit Prefab(engine::SceneObject& original) : original(&original) {}

private:
    engine::Handle<engine::SceneObject> original;
};

/// Adds a copy of a built-in prefab, or an empty object if there is no such prefab.
engine::SceneObject& AddPrefab(engine::SceneObject& parent, std::string_view name);

} // namespace drevan::stage
