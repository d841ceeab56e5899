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
    /// Every file below the folder becomes a resource, named by its path there without the extension.
    void AddFolder(const std::string& folder);
    void Add(std::string_view name, std::string bytes);

    /// The bytes of a resource such as "Audio/UI/button_select"; upper and lower case are the same.
    std::optional<std::string> Find(std::string_view name) const;
    /// The resource as something to show or play; empty when there is none. It lives until ClearUnused finds that
    /// nobody holds it.
    template <class T>
    Asset<T> Load(std::string_view name)
    {
        return assets.Load<T>(name, nullptr, [&] { return Find(name); });
    }
    void ClearUnused() { assets.ClearUnused(); }

private:
    struct Resource {
        std::string bytes;
        std::string file; ///< read at each use; empty when the bytes are here
    };
    std::map<std::string, Resource> resources; ///< by lower-case name
    AssetCache assets;
};

} // namespace drevan::engine
