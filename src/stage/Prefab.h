#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "engine/SceneObject.h"

namespace drevan::stage {

/// A scene object with components and children that lies in a file, ready to be copied into the scene.
class Prefab : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".prefab"; ///< of files in UI packages

    static std::unique_ptr<Prefab> Read(const engine::AssetFile& file);
    ~Prefab();

    engine::SceneObject& Instantiate(engine::SceneObject* parent = nullptr) const;
    /// What the copies are made from.
    engine::SceneObject& Original() const { return *original; }

    explicit Prefab(engine::SceneObject& original) : original(&original) {}

private:
    engine::Handle<engine::SceneObject> original;
};

/// A copy of that built-in prefab or, when there is none, an empty object.
engine::SceneObject& AddPrefab(engine::SceneObject& parent, std::string_view name);

} // namespace drevan::stage
