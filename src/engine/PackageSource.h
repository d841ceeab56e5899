#pragma once

#include <string_view>

namespace drevan::engine {

class AssetPackage;

/// The application's resource manager, as the layers below it see it: opens asset packages by name and keeps them until
/// they are unloaded. Its key in the facade is "ResourceManager".
class PackageSource {
public:
    virtual ~PackageSource() = default;

    /// The resource manager, or null if there is none yet.
    static PackageSource* Current();

    /// True once packages can be loaded.
    virtual bool Initialized() const = 0;
    /// Returns null if the package can't be opened. The name may lack the extension.
    virtual AssetPackage* LoadAssetBundle(std::string_view name) = 0;
    virtual void UnloadAssetBundle(std::string_view name) = 0;
};

} // namespace drevan::engine
