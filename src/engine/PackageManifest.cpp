/*
 * Converts the manifest between memory and two text assets, and follows dependencies through it.
 * Names are separated by white space when read, so they can't contain any. Packages that are only
 * named as dependencies need no entry of their own; they count as needing nothing.
 */
#include "engine/PackageManifest.h"

#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <sstream>

namespace drevan::engine {

// dependencies.txt has a line for each package: its name, followed by the packages that it needs. variants.txt has a
// line for each variant.

namespace {
constexpr const char* kDependencies = "dependencies.txt";
constexpr const char* kVariants = "variants.txt";
} // namespace

std::optional<PackageManifest> PackageManifest::Read(const AssetPackage& package)
{
    const std::optional<std::string> dependencies = package.Find(kDependencies);
    if (!dependencies) {
        Log::Error("The manifest package holds no {}", kDependencies);
        return {};
    }
    PackageManifest manifest;
    std::istringstream lines(*dependencies);
    for (std::string line; std::getline(lines, line);) {
        // From "a b c", the first word becomes the name, and the iterators take the rest, b and c.
        std::istringstream words(line);
        std::string name;
        words >> name;
        manifest.Add(name, {std::istream_iterator<std::string>(words), {}});
    }
    // A package without variants.txt just gives an empty list.
    std::istringstream variants(package.Find(kVariants).value_or(""));
    manifest.variants.assign(std::istream_iterator<std::string>(variants), {});
    return manifest;
}

void PackageManifest::Write(PackageWriter& package) const
{
    std::string lines;
    // The map is sorted, so the order of Add doesn't affect the lines.
    for (const auto& [name, dependencies] : direct)
        lines += fmt::format("{} {}\n", name, fmt::join(dependencies, " "));
    package.Add(kDependencies, lines);
    package.Add(kVariants, fmt::format("{}", fmt::join(variants, "\n")));
}

void PackageManifest::Add(std::string package, std::vector<std::string> dependencies)
{
    direct.insert_or_assign(std::move(package), std::move(dependencies));
}

std::vector<std::string> PackageManifest::AllDependencies(std::string_view package) const
{
    std::vector<std::string> all{std::string(package)}; // with the package itself, so that circular dependencies end
    // The list grows while it is walked, hence the index. If a needs b, and b needs a and c, it
    // becomes a, b, c, and the result is b, c.
    for (size_t i = 0; i < all.size(); ++i) {
        const auto found = direct.find(all[i]);
        if (found == direct.end()) continue;
        for (const std::string& dependency : found->second)
            if (!std::ranges::count(all, dependency)) all.push_back(dependency);
    }
    all.erase(all.begin());
    return all;
}

} // namespace drevan::engine
