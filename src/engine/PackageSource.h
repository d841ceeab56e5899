#pragma once

#include <string_view>

namespace drevan::engine {

class AssetPackage;

/// Opens asset packages by name and keeps them until they are unloaded: the application's resource manager, as the
/// layers below it see it. It stands under the facade key "ResourceManager".
class PackageSource {
public:
    virtual ~PackageSource() = default;

    /// Null as long as there is none.
    static PackageSource* Current();

    /// The packages are in place and can be loaded.
    virtual bool Initialized() const = 0;
    /// Null when the package can't be opened. The extension may be left out.
    virtual AssetPackage* LoadAssetBundle(std::string_view name) = 0;
    virtual void UnloadAssetBundle(std::string_view name) = 0;
};

} // namespace drevan::engine
