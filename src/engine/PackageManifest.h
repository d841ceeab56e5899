#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class AssetPackage;
class PackageWriter;

/// The list of the packages that each package needs, and of those with several variants ("hall.hd.morva3d",
/// "hall.sd.morva3d"). It is stored in a package of its own.
class PackageManifest {
public:
    /// The name of the manifest's package, and of the folder with all packages beside the program.
    static constexpr std::string_view kPackageName = "PackagedAssets";

    /// Returns nothing and logs an error if the package holds no manifest.
    static std::optional<PackageManifest> Read(const AssetPackage& package);
    void Write(PackageWriter& package) const;

    void Add(std::string package, std::vector<std::string> dependencies);
    void AddVariant(std::string package) { variants.push_back(std::move(package)); }

    /// Returns all packages that a package needs, directly or through others.
    std::vector<std::string> AllDependencies(std::string_view package) const;
    const std::vector<std::string>& Variants() const { return variants; }

private:
    std::map<std::string, std::vector<std::string>, std::less<>> direct; ///< the direct dependencies of each package
    std::vector<std::string> variants;
};

} // namespace drevan::engine
