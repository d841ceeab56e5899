#pragma once

#include "engine/AssetPackage.h"
#include "engine/Component.h"
#include "engine/PackageSource.h"
#include "engine/PackageWriter.h"

#include <map>

namespace drevan {

/// A stand-in for the resource manager, with packages that the test fills.
class TestPackages : public engine::Component, public engine::PackageSource {
public:
    bool Initialized() const override { return true; }
    engine::AssetPackage* LoadAssetBundle(std::string_view name) override
    {
        const auto content = contents.find(name);
        if (content == contents.end() && folder.empty()) return nullptr;
        auto& package = open[std::string(name)];
        if (!package)
            package = content == contents.end() ? engine::AssetPackage::Open(folder + std::string(name))
                                                : engine::AssetPackage::Open(*content->second.Bytes(), content->first);
        return package.get();
    }
    void UnloadAssetBundle(std::string_view name) override { open.erase(std::string(name)); }

    std::map<std::string, engine::PackageWriter, std::less<>> contents; ///< by file name
    std::string folder;                                                 ///< where all other packages are; may be empty
    std::map<std::string, std::unique_ptr<engine::AssetPackage>> open;
};

} // namespace drevan
