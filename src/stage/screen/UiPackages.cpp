/*
 * Keeps a register of UI packages and a table of translated texts. Add reads a package's
 * description, enters the package under its lower-case name and cuts its sprites out of one shared
 * atlas texture. Lookups split an address into package and item and compare both in lower case for
 * sprites, while other assets are loaded on demand from the asset package. The translations are
 * separate from the packages: ReadTexts replaces them all at once, and removing a package leaves
 * them alone.
 */
#include "stage/screen/UiPackages.h"

#include "stage/XmlFile.h"

namespace drevan::stage {

namespace {

/// A sprite in the description of a package: a rectangle in the package's texture.
struct SpriteLine {
    std::string name;
    std::vector<float> at;     ///< left, top, width and height, in pixels
    float scale = 1;           ///< pixels per canvas unit
    std::vector<float> border; ///< thickness at the sides, then at top and bottom, in canvas units
    static void Describe(auto& fields)
    {
        fields.Field("name", &SpriteLine::name)
            .Field("at", &SpriteLine::at)
            .Field("scale", &SpriteLine::scale)
            .Field("border", &SpriteLine::border);
    }
};
struct Description {
    std::string name;
    std::string folder;
    std::vector<SpriteLine> sprites;
    static void Describe(auto& fields)
    {
        fields.Field("name", &Description::name)
            .Field("folder", &Description::folder)
            .Field("Sprite", &Description::sprites);
    }
};

struct TextLine {
    std::string of, is;
    static void Describe(auto& fields) { fields.Field("of", &TextLine::of).Field("is", &TextLine::is); }
};
struct TextLines {
    std::vector<TextLine> lines;
    static void Describe(auto& fields) { fields.Field("Text", &TextLines::lines); }
};

} // namespace

bool UiPackages::ReadTexts(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return false;
    TextLines read;
    file.ReadFields(file.Root(), read);
    // The old table is cleared only after the file has been parsed, so an invalid file leaves it
    // as it was. If a text occurs twice, the last line wins.
    texts.clear();
    for (TextLine& line : read.lines)
        texts[std::move(line.of)] = std::move(line.is);
    return true;
}

std::vector<std::string> UiPackages::Names() const
{
    std::vector<std::string> names;
    for (const auto& [name, package] : packages)
        names.push_back(name);
    return names;
}

// The result refers either to the table or to the argument itself. The caller must therefore keep
// the argument alive, and must not hold the result across ReadTexts.
const std::string& UiPackages::Translate(const std::string& text) const
{
    const auto known = texts.find(text);
    return known == texts.end() ? text : known->second;
}

bool UiPackages::Add(engine::AssetPackage& assets, std::string_view descriptionFile)
{
    const std::optional<std::string> bytes = assets.Find(descriptionFile);
    if (!bytes) {
        engine::Log::Error("{} is missing", descriptionFile);
        return false;
    }
    const engine::AssetFile source{std::string(descriptionFile), *bytes, &assets};
    XmlFile file(source);
    if (!file.Root()) return false;
    Description description;
    file.ReadFields(file.Root(), description);

    // An entry of the same name is replaced. It's entered before the atlas is loaded, so a package
    // without sprites can be found too.
    Package& package = packages[engine::ToLower(description.name)] = {&assets, description.folder, {}};
    if (description.sprites.empty()) return true;
    const engine::Asset<Texture> atlas = assets.Load<Texture>(description.name + "_atlas.png");
    if (!atlas) return true; // already logged; the package still has its prefabs
    atlas->repeats = false;
    atlas->maxMipLevel = 1; // in smaller mipmaps neighbouring sprites would mix
    const auto material = engine::Asset<Material>::Make("Flat", engine::Colour{}, atlas);
    const engine::Vector2 whole{float(atlas->Pixels().Width()), float(atlas->Pixels().Height())};
    for (const SpriteLine& line : description.sprites) {
        if (line.at.size() != 4 || line.scale <= 0) {
            engine::Log::Error("{}: the sprite {} has invalid values", descriptionFile, line.name);
            continue;
        }
        // Converts pixels to fractions of the texture. In an atlas of 256 x 128 pixels, the values
        // 64, 0, 32, 16 give 0.25 to 0.375 across and 0 to 0.125 down. With a scale of 2 that
        // sprite measures 16 x 8 canvas units.
        const Rect part{{line.at[0] / whole.x, line.at[1] / whole.y},
                        {(line.at[0] + line.at[2]) / whole.x, (line.at[1] + line.at[3]) / whole.y}};
        // A single border value serves all four sides, since it's both the first and the last. The
        // values 8 and 4 give 8 at the sides and 4 at top and bottom.
        const float across = line.border.empty() ? 0 : line.border[0],
                    down = line.border.empty() ? 0 : line.border.back();
        package.sprites[engine::ToLower(line.name)] =
            engine::Asset<Sprite>::Make(material, engine::Vector2{line.at[2], line.at[3]} * (1 / line.scale), part,
                                        Sprite::Border{across, down, across, down});
    }
    return true;
}

void UiPackages::Remove(std::string_view name)
{
    const auto package = packages.find(engine::ToLower(name));
    if (package == packages.end()) return;
    // Load hands out copies of these assets, so erasing the entry alone would only drop the ones
    // held here.
    for (auto& [item, sprite] : package->second.sprites)
        sprite.Unload();
    packages.erase(package);
}

const UiPackages::Package* UiPackages::Find(std::string_view name) const
{
    const auto package = packages.find(engine::ToLower(name));
    return package == packages.end() ? nullptr : &package->second;
}

std::pair<std::string_view, std::string_view> UiPackages::Split(std::string_view address)
{
    if (address.starts_with(kAddress)) address.remove_prefix(kAddress.size());
    // Without a slash, the whole address is the package and the item is empty. The limits matter,
    // since substr throws if it starts beyond the end.
    const size_t slash = std::min(address.find('/'), address.size());
    return {address.substr(0, slash), address.substr(std::min(slash + 1, address.size()))};
}

} // namespace drevan::stage
