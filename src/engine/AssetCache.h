#pragma once

#include "engine/Asset.h"
#include "engine/Text.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>

namespace drevan::engine {

class AssetPackage;

/// The file from which an asset is read.
struct AssetFile {
    std::string name;
    std::string bytes;
    AssetPackage* package = nullptr; ///< the package with the file; null for the program's own resources
};

/// A cache that reads each asset only once. Case doesn't matter in names. A class of assets needs this function, which
/// logs an error and returns null if the file is invalid:
///
///     static std::unique_ptr<Texture> Read(const AssetFile& file);
class AssetCache {
public:
    AssetCache() = default;
    ~AssetCache()
    {
        for (const auto& [key, entry] : entries)
            entry->Unload();
    }
    AssetCache(const AssetCache&) = delete;
    AssetCache& operator=(const AssetCache&) = delete;

    /// `find` returns the asset's bytes, or nothing if there is no such asset.
    template <class T, class Find>
    Asset<T> Load(std::string_view name, AssetPackage* package, const Find& find)
    {
        const Key key(ToLower(name), typeid(T));
        if (const auto known = entries.find(key); known != entries.end())
            return static_cast<Entry<T>&>(*known->second).asset;
        std::optional<std::string> bytes = find();
        if (!bytes) return {};
        entries[key] = std::make_unique<Entry<T>>(); // empty, for an asset that asks for itself while it is read
        Asset<T> asset = T::Read({std::string(name), std::move(*bytes), package});
        static_cast<Entry<T>&>(*entries[key]).asset = asset;
        return asset;
    }
    /// Unloads all assets that nobody else holds.
    void ClearUnused()
    {
        const auto isUnused = [](const auto& entry) { return !entry.second->IsUsed(); };
        while (std::erase_if(entries, isUnused) > 0) {
        } // again, since an asset may have been the last to hold another
    }

private:
    struct AnyEntry {
        virtual ~AnyEntry() = default;
        virtual void Unload() = 0;
        virtual bool IsUsed() const = 0;
    };
    template <class T>
    struct Entry : AnyEntry {
        void Unload() override { asset.Unload(); }
        bool IsUsed() const override { return asset.IsShared(); }
        Asset<T> asset;
    };
    using Key = std::pair<std::string, std::type_index>;
    std::map<Key, std::unique_ptr<AnyEntry>> entries;
};

} // namespace drevan::engine
