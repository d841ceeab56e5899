#include "Pack.h"
#include "Svg.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Text.h"

namespace drevan {

namespace {

namespace fs = std::filesystem;

constexpr int kKitWidth = 512, kNearKitWidth = 1024, kHeadWidth = 512, kCrestWidth = 128, kLargeCrestWidth = 512;

/// Draws a picture for each row of a table: in the SVG the heads of the columns, in capitals, stand for the values. The
/// name of the picture is in the first column.
bool DrawVariants(const fs::path& svgFile, const fs::path& tableFile, int width, const fs::path& folder)
{
    const auto svg = engine::ReadFile(svgFile), table = engine::ReadFile(tableFile);
    if (!svg || !table) {
        engine::Log::Error("{} or {} can't be read", svgFile.string(), tableFile.string());
        return false;
    }
    std::vector<std::string> heads;
    bool isGood = true;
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
        std::string picture = *svg;
        for (size_t i = 1; i < std::min(heads.size(), values.size()); ++i) {
            std::string mark = heads[i];
            for (char& letter : mark)
                letter = char(std::toupper(letter));
            for (size_t at; (at = picture.find(mark)) != std::string::npos;)
                picture.replace(at, mark.size(), values[i]);
        }
        isGood &= DrawSvg(picture, width, folder / (values[0] + ".png"));
    }
    return isGood;
}

const ContentKind kits("kits", [](Packing& packing) {
    const fs::path sources = packing.content / "models" / "kits", models = packing.resources / "PlayerModel";
    return DrawVariants(sources / "Kit.svg", sources / "kits.csv", kKitWidth, models / "Shirt" / "Low_n") &&
           DrawVariants(sources / "Kit.svg", sources / "kits.csv", kNearKitWidth, models / "Shirt" / "High_n") &&
           DrawVariants(sources / "Head.svg", sources / "heads.csv", kHeadWidth, models / "Head" / "Low");
});

/// The crests of the screens, also for shirts and for boards in the stadium. There they have the names of UserPic.
const ContentKind crests("crests", [](Packing& packing) {
    bool isGood = true;
    for (const fs::path& file : FilesIn(packing.content / "ui" / "Match")) {
        std::string name = file.stem().string();
        if (!name.starts_with("crest-")) continue;
        name = name == "crest-default" ? "default" : "crest_" + name.substr(6);
        const std::string svg = engine::ReadFile(file).value_or("");
        for (const auto& [folder, width] : {std::pair("LogoMini", kCrestWidth), {"Logo", kLargeCrestWidth}})
            isGood &= DrawSvg(svg, width, packing.resources / "PlayerModel" / folder / (name + ".png"));
    }
    return isGood;
});

/// The packages with what replaces built-in kits, crests and heads after the program's release: nothing so far.
const ContentKind kitPackages("kit packages", [](Packing& packing) {
    engine::PackageWriter package;
    package.Add("version.txt", "1");
    return packing.SavePackage("teamshirtandlogohotfix", package) &&
           packing.SavePackage("teamshirtandlogohotfixmatch", package);
});

} // namespace

} // namespace drevan
