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

/// The UI packages that can be used now, each a part of an asset package. What is in them is named by addresses such as
/// "ui://Common/window"; upper and lower case are the same.
class UiPackages : public engine::Subsystem {
public:
    static constexpr std::string_view kAddress = "ui://";

    explicit UiPackages(engine::Engine&) {}

    /// The description is a file such as "Common_ui.bytes". False, with an error line, when it is missing or wrong.
    bool Add(engine::AssetPackage& package, std::string_view description);
    /// Ends its sprites. The asset package stays.
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    /// In lower case.
    std::vector<std::string> Names() const;
    /// Each has the packages of the other from now on.
    void Exchange(UiPackages& other) { packages.swap(other.packages); }

    /// Takes the texts that stand in for those of prefabs from a file such as
    /// `<Texts><Text of="Confirm" is="확인"/></Texts>`. False, with an error line, when it is none; then the old ones
    /// stay.
    bool ReadTexts(const engine::AssetFile& file);
    /// What people read instead of a prefab's text; that itself when there is nothing else.
    const std::string& Translate(const std::string& text) const;

    /// Empty when there is no such package or nothing of that name in it.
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
        std::string folder; ///< with which the names of its assets begin there
        std::map<std::string, engine::Asset<Sprite>, std::less<>> sprites; ///< by lower-case name
    };
    const Package* Find(std::string_view name) const;
    static std::pair<std::string_view, std::string_view> Split(std::string_view address);

    std::map<std::string, Package, std::less<>> packages; ///< by lower-case name
    std::map<std::string, std::string> texts;
};

} // namespace drevan::stage
