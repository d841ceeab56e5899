#pragma once

#include <string_view>

namespace drevan::engine {

class AssetPackage;

/// Opens asset packages by name and keeps them until they are unloaded. What needs packages gets them through
/// `Facade::Instance().GetManager<PackageSource>("ResourceManager")`.
class PackageSource {
public:
    virtual ~PackageSource() = default;

    /// The packages are in place and can be loaded.
    virtual bool Initialized() const = 0;
    /// Null when the package can't be opened. The extension may be left out.
    virtual AssetPackage* LoadAssetBundle(std::string_view name) = 0;
    virtual void UnloadAssetBundle(std::string_view name) = 0;
};

} // namespace drevan::engine
