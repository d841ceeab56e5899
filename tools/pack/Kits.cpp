#include "Pack.h"
#include "Svg.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Picture.h"
#include "engine/Text.h"

#include <algorithm>

namespace drevan {

namespace {

namespace fs = std::filesystem;

constexpr int kKitWidth = 1024, kHeadWidth = 512, kCrestWidth = 256;

/// Draws a picture for each row of a table. Wherever the SVG has the name of a column in capitals, the row's value
/// takes its place.
bool DrawVariants(const fs::path& svgFile, const fs::path& tableFile, int width, const fs::path& folder)
{
    const auto svg = engine::ReadFile(svgFile);
    if (!svg) {
        engine::Log::Error("{} can't be read", svgFile.string());
        return false;
    }
    const auto rows = ReadKitTable(tableFile);
    bool isGood = !rows.empty();
    for (const auto& row : rows) {
        std::string picture = *svg;
        for (const auto& [head, value] : row) {
            std::string mark = head;
            for (char& letter : mark)
                letter = char(std::toupper(letter));
            for (size_t at; head != "Name" && (at = picture.find(mark)) != std::string::npos;)
                picture.replace(at, mark.size(), value);
        }
        isGood &= DrawSvg(picture, width, folder / (row.at("Name") + ".png"));
    }
    return isGood;
}

/// Saves a copy of half the size in another folder.
bool Halve(const fs::path& file, const fs::path& folder)
{
    const auto picture = engine::Picture::FromPng(engine::ReadFile(file).value_or(""), file.string());
    if (!picture) return false;
    engine::Picture small(picture->Width() / 2, picture->Height() / 2);
    for (int y = 0; y < small.Height(); ++y)
        for (int x = 0; x < small.Width(); ++x)
            for (int part = 0; part < 4; ++part)
                small.Pixel(x, y)[part] =
                    uint8_t((picture->Pixel(2 * x, 2 * y)[part] + picture->Pixel(2 * x + 1, 2 * y)[part] +
                             picture->Pixel(2 * x, 2 * y + 1)[part] + picture->Pixel(2 * x + 1, 2 * y + 1)[part] + 2) /
                            4);
    std::error_code error;
    fs::create_directories(folder, error);
    return small.SavePng(folder / file.filename());
}

const ContentKind kits("kits", [](Packing& packing) {
    const fs::path sources = packing.content / "models" / "kits", models = packing.resources / "PlayerModel";
    bool isGood = DrawVariants(sources / "Kit.svg", sources / "kits.csv", kKitWidth, models / "Shirt" / "High_n") &&
                  DrawVariants(sources / "Head.svg", sources / "heads.csv", kHeadWidth, models / "Head" / "Low");
    for (const auto& head : ReadKitTable(sources / "heads.csv")) // short hair comes with the body
        if (head.at("Shape") != "short")
            isGood &= engine::WriteFile(models / "Head" / "Hair" / (head.at("Name") + ".txt"), head.at("Shape"));
    for (const fs::path& kit : isGood ? FilesIn(models / "Shirt" / "High_n") : std::vector<fs::path>())
        isGood &= Halve(kit, models / "Shirt" / "Low_n");
    return isGood;
});

/// Draws the crests, which the screens have as sprites, once more as textures for shirts and for boards in the stadium.
const ContentKind crests("crests", [](Packing& packing) {
    bool isGood = true;
    for (const fs::path& file : FilesIn(packing.content / "ui" / "CrestAtlasAl")) {
        // The crest of teams without one has different names on screens and on shirts.
        const std::string name = file.stem() == "club_2113" ? "default" : file.stem().string();
        const fs::path models = packing.resources / "PlayerModel", crest = models / "Logo" / (name + ".png");
        isGood &= DrawSvg(engine::ReadFile(file).value_or(""), kCrestWidth, crest) && Halve(crest, models / "LogoMini");
    }
    return isGood;
});

/// Draws the flags of the countries from which people in stories come.
const ContentKind flags("flags", [](Packing& packing) {
    constexpr int kFlagWidth = 96;
    return std::ranges::all_of(FilesIn(packing.content / "models" / "kits" / "flags"), [&](const fs::path& file) {
        const std::string name = file.stem().string() + ".png";
        return DrawSvg(engine::ReadFile(file).value_or(""), kFlagWidth,
                       packing.resources / "PlayerModel" / "Logo" / name);
    });
});

/// Makes the packages for kits, crests and heads that replace built-in ones after the program's release. So far there
/// are none.
const ContentKind kitPackages("kit packages", [](Packing& packing) {
    engine::PackageWriter package;
    package.Add("version.txt", "1");
    return packing.SavePackage("teamshirtandlogohotfix", package) &&
           packing.SavePackage("teamshirtandlogohotfixmatch", package);
});

} // namespace

std::vector<std::map<std::string, std::string>> ReadKitTable(const fs::path& file)
{
    const auto table = engine::ReadFile(file);
    if (!table) {
        engine::Log::Error("{} can't be read", file.string());
        return {};
    }
    std::vector<std::string> heads;
    std::vector<std::map<std::string, std::string>> rows;
    engine::TextFields lines(*table, '\n');
    for (std::string_view line; lines.Next(line);) {
        if (line.empty() || line.starts_with('#')) continue;
        std::vector<std::string> values;
        engine::TextFields fields(line);
        for (std::string_view field; fields.Next(field);)
            values.emplace_back(engine::Trimmed(field));
        if (heads.empty()) {
            heads = values;
            continue;
        }
        if (values.size() != heads.size()) {
            engine::Log::Error("{}: {} has {} values instead of {}", file.string(), values[0], values.size(),
                               heads.size());
            return {};
        }
        auto& row = rows.emplace_back();
        for (size_t i = 0; i < heads.size(); ++i)
            row[heads[i]] = values[i];
    }
    return rows;
}

} // namespace drevan
