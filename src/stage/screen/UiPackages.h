#pragma once

#include "engine/AssetPackage.h"
#include "engine/Subsystem.h"
#include "stage/screen/Sprite.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// The UI packages that are in use, each a part of an asset package. Their contents have addresses such as
/// "ui://Common/window", which aren't case-sensitive.
class UiPackages : public engine::Subsystem {
public:
    static constexpr std::string_view kAddress = "ui://"; ///< start of every address

    explicit UiPackages(engine::Engine&) {}

    /// Adds the UI package that a file such as "Common_ui.bytes" describes. Returns false, after logging an error, if
    /// the file is missing or wrong.
    bool Add(engine::AssetPackage& package, std::string_view description);
    /// Removes a UI package and its sprites. The asset package stays loaded.
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    /// Returns the names of all UI packages, in lower case.
    std::vector<std::string> Names() const;
    /// Swaps the packages of two instances.
    void Exchange(UiPackages& other) { packages.swap(other.packages); }

    /// Reads translations for the texts of prefabs from a file such as `<Texts><Text of="Confirm" is="확인"/></Texts>`.
    /// Returns false, after logging an error, if the file isn't valid. The old translations then stay.
    bool ReadTexts(const engine::AssetFile& file);
    /// Returns the translation of a prefab's text, or the text itself if there is none.
    const std::string& Translate(const std::string& text) const;

    /// Loads an item of a UI package. Returns nothing if the package or the item doesn't exist.
    template <class T>
    engine::Asset<T> Load(std::string_view address) const
    {
        const auto [package, item] = Split(address);
        const Package* found = Find(package);
        if (!found) return {};
        if constexpr (std::same_as<T, Sprite>) {
            const auto sprite = found->sprites.find(engine::ToLower(item));
            return sprite == found->sprites.end() ? engine::Asset<Sprite>() : sprite->second;
        } else {
            return found->assets ? found->assets->Load<T>((found->folder + std::string(item)).append(T::kExtension))
                                 : engine::Asset<T>();
        }
    }

private:
    struct Package {
        engine::Handle<engine::AssetPackage> assets;
        std::string folder; ///< start of the names of its files in the asset package
        std::map<std::string, engine::Asset<Sprite>, std::less<>> sprites; ///< by name in lower case
    };
    const Package* Find(std::string_view name) const;
    static std::pair<std::string_view, std::string_view> Split(std::string_view address);

    std::map<std::string, Package, std::less<>> packages; ///< by name in lower case
    std::map<std::string, std::string> texts;
};

} // namespace drevan::stage
