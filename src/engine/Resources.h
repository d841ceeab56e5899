#pragma once

#include "engine/AssetCache.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// The resources that come with the program itself, such as boot texts, sounds and fonts.
class Resources {
public:
    /// Adds every file below the folder as a resource, named by its path in the folder without the extension.
    void AddFolder(const std::string& folder);
    void Add(std::string_view name, std::string bytes);

    /// Returns the bytes of a resource such as "Audio/UI/button_select". Case doesn't matter.
    std::optional<std::string> Find(std::string_view name) const;
    /// Loads a resource as an object such as a stage::Texture; empty if there is none. The object lives until
    /// ClearUnused finds that nobody else holds it.
    template <class T>
    Asset<T> Load(std::string_view name)
    {
        return assets.Load<T>(name, nullptr, [&] { return Find(name); });
    }
    void ClearUnused() { assets.ClearUnused(); }

private:
    struct Resource {
        std::string bytes;
        std::string file; ///< read at each use; empty if `bytes` has the content
    };
    std::map<std::string, Resource> resources; ///< by lower-case name
    AssetCache assets;
};

} // namespace drevan::engine
