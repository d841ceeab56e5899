#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct zip;
struct zip_error;

namespace drevan::engine {

/// A file of named assets: a zip archive that any archive tool can open. Only one thread at a time may use it.
class AssetPackage : public Tracked {
public:
    static constexpr std::string_view kExtension = ".morva3d";
    /// Returns the name with the extension, which it may already have.
    static std::string FileName(std::string_view name);

    /// Returns null and logs an error if the file is missing or isn't a valid package.
    static std::unique_ptr<AssetPackage> Open(const std::string& file);
    /// Opens a package in memory. The name is only for the log.
    static std::unique_ptr<AssetPackage> Open(std::string bytes, std::string name);
    ~AssetPackage();
    AssetPackage(const AssetPackage&) = delete;
    AssetPackage& operator=(const AssetPackage&) = delete;

    /// Returns the bytes of an asset, or nothing if there is none with this name or if it is damaged, which is logged.
    /// Case doesn't matter in names.
    std::optional<std::string> Find(std::string_view asset) const;
    /// Loads an asset as an object such as a stage::Texture, which is freed with the package. Empty if there is none.
    template <class T>
    Asset<T> Load(std::string_view asset)
    {
        return assets.Load<T>(asset, this, [&] { return Find(asset); });
    }
    /// The names of all assets in the package's order.
    const std::vector<std::string>& Names() const { return names; }

private:
    static std::unique_ptr<AssetPackage> Open(zip* archive, zip_error& error, std::string name,
                                              std::unique_ptr<std::string> bytes);
    AssetPackage(zip* archive, std::string name, std::unique_ptr<std::string> bytes);

    zip* const archive;
    const std::string name;
    const std::unique_ptr<const std::string> bytes; ///< the archive's content if it was opened from memory
    std::vector<std::string> names;
    std::unordered_map<std::string, uint64_t> indices; ///< by lower-case name
    AssetCache assets;
};

} // namespace drevan::engine
