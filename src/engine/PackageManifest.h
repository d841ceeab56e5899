#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class AssetPackage;
class PackageWriter;

/// Which packages each package needs, and which exist in several variants ("hall.hd.morva3d", "hall.sd.morva3d"). It
/// lies in a package of its own.
class PackageManifest {
public:
    /// Also the name of the folder that holds the packages beside the program.
    static constexpr std::string_view kPackageName = "PackagedAssets";

    /// Nothing, with an error line, when the package holds no manifest.
    static std::optional<PackageManifest> Read(const AssetPackage& package);
    void Write(PackageWriter& package) const;

    void Add(std::string package, std::vector<std::string> dependencies);
    void AddVariant(std::string package) { variants.push_back(std::move(package)); }

    /// Everything that a package needs, directly or through others.
    std::vector<std::string> AllDependencies(std::string_view package) const;
    const std::vector<std::string>& Variants() const { return variants; }

private:
    std::map<std::string, std::vector<std::string>, std::less<>> direct;
    std::vector<std::string> variants;
};

} // namespace drevan::engine
