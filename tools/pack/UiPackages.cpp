#include "Pack.h"
#include "Svg.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Picture.h"
#include "engine/Text.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

namespace drevan {

namespace fs = std::filesystem;

std::string AssetName(const fs::path& file)
{
    pugi::xml_document document;
    if (file.extension() != ".xml" || !document.load_file(file.c_str())) return file.filename().string();
    const std::string_view kind = document.document_element().name();
    const char* extension = kind == "Object"     ? ".prefab"
                            : kind == "Timeline" ? ".playable"
                            : kind == "Clip"     ? ".clip"
                                                 : ".xml";
    return file.stem().string() + extension;
}

namespace {

constexpr int kScale = 2; ///< pixels for a unit of the screen, for large ones
constexpr int kAtlasWidth = 1024;
constexpr int kGap = 4; ///< so that neighbours don't shine through

/// One SVG, and where it lies in the atlas.
struct Part {
    std::string name;
    std::string border; ///< left and right, top and bottom: what isn't stretched
    engine::Picture picture;
    int x = 0, y = 0;
};

std::optional<Part> Draw(const fs::path& svgFile, const fs::path& scratch)
{
    const auto svg = engine::ReadFile(svgFile);
    pugi::xml_document document;
    if (!svg || !document.load_string(svg->c_str())) {
        engine::Log::Error("{} is no SVG", svgFile.string());
        return {};
    }
    const pugi::xml_node root = document.document_element();
    const fs::path png = scratch / "part.png";
    if (!DrawSvg(*svg, root.attribute("width").as_int() * kScale, png)) return {};
    auto picture = engine::Picture::FromPng(engine::ReadFile(png).value_or(""), svgFile.string());
    fs::remove(png);
    if (!picture) return {};
    return Part{svgFile.stem().string(), root.attribute("data-border").value(), std::move(*picture)};
}

/// Puts the parts side by side, the highest first. Returns the height of all.
int Arrange(std::vector<Part>& parts)
{
    std::ranges::stable_sort(parts, std::greater(), [](const Part& part) { return part.picture.Height(); });
    int x = kGap, y = kGap, rowHeight = 0;
    for (Part& part : parts) {
        if (x + part.picture.Width() + kGap > kAtlasWidth) {
            x = kGap;
            y += rowHeight + kGap;
            rowHeight = 0;
        }
        part.x = x;
        part.y = y;
        x += part.picture.Width() + kGap;
        rowHeight = std::max(rowHeight, part.picture.Height());
    }
    return y + rowHeight + kGap;
}

/// Adds the UI package of the folder's name: a description, one picture of all SVGs, the prefabs, and other files as
/// they are. The names of these begin with `inside`.
bool AddUiPackage(engine::PackageWriter& package, const fs::path& folder, const std::string& inside, Packing& packing)
{
    const std::string name = folder.filename().string();
    std::vector<Part> parts;
    for (const fs::path& file : FilesIn(folder)) {
        if (file.extension() == ".svg") {
            std::optional<Part> part = Draw(file, packing.resources);
            if (!part) return false;
            parts.push_back(std::move(*part));
        } else if (!AddFile(package, inside + AssetName(file), file)) {
            return false;
        }
    }

    pugi::xml_document description;
    pugi::xml_node root = description.append_child("Package");
    root.append_attribute("name") = name.c_str();
    if (!inside.empty()) root.append_attribute("folder") = inside.c_str();
    if (!parts.empty()) {
        engine::Picture atlas(kAtlasWidth, Arrange(parts));
        for (const Part& part : parts) {
            atlas.Paste(part.picture, part.x, part.y);
            pugi::xml_node sprite = root.append_child("Sprite");
            sprite.append_attribute("name") = part.name.c_str();
            const int width = part.picture.Width(), height = part.picture.Height();
            sprite.append_attribute("at") = fmt::format("{} {} {} {}", part.x, part.y, width, height).c_str();
            sprite.append_attribute("scale") = kScale;
            if (!part.border.empty()) sprite.append_attribute("border") = part.border.c_str();
        }
        const fs::path png = packing.resources / "atlas.png";
        if (!atlas.SavePng(png)) return false;
        package.Add(name + "_atlas.png", engine::ReadFile(png).value_or(""));
        fs::remove(png);
    }
    std::ostringstream text;
    description.save(text, " ");
    package.Add(name + "_ui.bytes", text.str());
    return true;
}

/// A folder becomes the asset package "canvas_<folder>" with one UI package. One that holds folders becomes the asset
/// package of its own name, with a UI package for each of them.
bool PackFolder(Packing& packing, const fs::path& folder)
{
    const std::string name = engine::ToLower(folder.filename().string());
    const std::vector<fs::path> content = FilesIn(folder);
    engine::PackageWriter package;
    if (!std::ranges::all_of(content, [](const fs::path& one) { return fs::is_directory(one); }))
        return AddUiPackage(package, folder, "", packing) && packing.SavePackage("canvas_" + name, package);
    return std::ranges::all_of(content,
                               [&](const fs::path& one) {
                                   return AddUiPackage(package, one, one.filename().string() + "/", packing);
                               }) &&
           packing.SavePackage(name, package);
}

const ContentKind ui("ui", [](Packing& packing) {
    fs::create_directories(packing.resources);
    return std::ranges::all_of(FilesIn(packing.content / "ui"),
                               [&](const fs::path& folder) { return PackFolder(packing, folder); });
});

} // namespace

} // namespace drevan
