#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace drevan::engine {

/// Builds an asset package. The same assets always give the same bytes.
class PackageWriter {
public:
    void Add(std::string name, std::string bytes) { assets.emplace_back(std::move(name), std::move(bytes)); }

    /// Returns the whole package, as AssetPackage::Open takes it. If a name occurs twice, an error is logged, and the
    /// result is empty.
    std::optional<std::string> Bytes() const;
    bool Save(const std::string& file) const;

private:
    std::vector<std::pair<std::string, std::string>> assets;
};

} // namespace drevan::engine
