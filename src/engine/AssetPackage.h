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

/// A file of named assets: a zip archive that any archive tool opens. One thread at a time.
class AssetPackage : public Tracked {
public:
    static constexpr std::string_view kExtension = ".morva3d";
    /// The name with the extension, which it may have already.
    static std::string FileName(std::string_view name);

    /// Null, with an error line, when the file is missing, cut or something else.
    static std::unique_ptr<AssetPackage> Open(const std::string& file);
    /// The name only serves the log.
    static std::unique_ptr<AssetPackage> Open(std::string bytes, std::string name);
    ~AssetPackage();
    AssetPackage(const AssetPackage&) = delete;
    AssetPackage& operator=(const AssetPackage&) = delete;

    /// The bytes of an asset; upper and lower case are the same in its name. Nothing when the package has no such asset
    /// or, with an error line, when it is damaged.
    std::optional<std::string> Find(std::string_view asset) const;
    /// The asset as something to show or play, such as a stage::Texture. It ends with the package. Empty when there is
    /// none.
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
    const std::unique_ptr<const std::string> bytes; ///< the archive itself when it was opened from memory
    std::vector<std::string> names;
    std::unordered_map<std::string, uint64_t> indices; ///< by lower-case name
    AssetCache assets;
};

} // namespace drevan::engine
