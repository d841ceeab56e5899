#include "Pack.h"
#include "Svg.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Text.h"
#include "stage/XmlFile.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

namespace drevan {

namespace fs = std::filesystem;

bool AddAsset(engine::PackageWriter& package, const std::string& folder, const fs::path& file)
{
    if (file.extension() != ".xml") return AddFile(package, folder + file.filename().string(), file);
    const engine::AssetFile source{file.string(), engine::ReadFile(file).value_or("")};
    const stage::XmlFile document(source);
    if (!document.Root()) return false;
    const std::string_view kind = document.Root().name();
    const char* extension = kind == "Object"     ? ".prefab"
                            : kind == "Timeline" ? ".playable"
                            : kind == "Clip"     ? ".clip"
                                                 : ".xml";
    package.Add(folder + file.stem().string() + extension, source.bytes);
    return true;
}

namespace {

constexpr int kScale = 2; ///< pixels per unit of the screen, enough for large screens
constexpr int kAtlasWidth = 1024;
constexpr int kGap = 4; ///< pixels, so that neighbours don't shine through

/// An SVG and its place in the atlas.
struct Part {
    std::string name;
    pugi::xml_document svg;
    int width = 0, height = 0;
    int x = 0, y = 0;
};

std::optional<Part> ReadPart(const fs::path& file)
{
    Part part;
    part.name = file.stem().string();
    if (!part.svg.load_file(file.c_str(), pugi::parse_default | pugi::parse_ws_pcdata_single)) {
        engine::Log::Error("{} isn't an SVG file", file.string());
        return {};
    }
    const pugi::xml_node root = part.svg.document_element();
    part.width = root.attribute("width").as_int() * kScale;
    part.height = root.attribute("height").as_int() * kScale;
    return part;
}

/// Arranges the parts side by side, the highest first. Returns the height of the atlas.
int Arrange(std::vector<Part>& parts)
{
    std::ranges::stable_sort(parts, std::greater(), &Part::height);
    int x = kGap, y = kGap, rowHeight = 0;
    for (Part& part : parts) {
        if (x + part.width + kGap > kAtlasWidth) {
            x = kGap;
            y += rowHeight + kGap;
            rowHeight = 0;
        }
        part.x = x;
        part.y = y;
        x += part.width + kGap;
        rowHeight = std::max(rowHeight, part.height);
    }
    return y + rowHeight + kGap;
}

/// Puts a prefix before all ids within a picture, so that no two pictures use the same.
void Rename(pugi::xml_node node, const std::string& before)
{
    for (pugi::xml_attribute attribute : node.attributes()) {
        std::string value = attribute.value();
        const std::string_view name = attribute.name();
        if (name == "id") value = before + value;
        if (name.ends_with("href") && value.starts_with("#")) value.insert(1, before);
        if (const size_t at = value.find("url(#"); at != std::string::npos) value.insert(at + 5, before);
        if (value != attribute.value()) attribute = value.c_str();
    }
    for (const pugi::xml_node child : node.children())
        Rename(child, before);
}

/// Returns a single picture with all parts, because drawing each by itself would take much longer.
std::string MakeSheet(const std::vector<Part>& parts, int height)
{
    pugi::xml_document sheet;
    pugi::xml_node root = sheet.append_child("svg");
    root.append_attribute("xmlns") = "http://www.w3.org/2000/svg";
    root.append_attribute("xmlns:xlink") = "http://www.w3.org/1999/xlink";
    root.append_attribute("width") = kAtlasWidth;
    root.append_attribute("height") = height;
    for (const Part& part : parts) {
        pugi::xml_node copy = root.append_copy(part.svg.document_element());
        Rename(copy, part.name + "-");
        if (!copy.attribute("viewBox"))
            copy.append_attribute("viewBox") =
                fmt::format("0 0 {} {}", part.width / kScale, part.height / kScale).c_str();
        copy.attribute("width") = part.width;
        copy.attribute("height") = part.height;
        copy.append_attribute("x") = part.x;
        copy.append_attribute("y") = part.y;
    }
    std::ostringstream text;
    sheet.save(text, "", pugi::format_raw);
    return text.str();
}

/// Adds the UI package of the folder's name: a description, one picture with all SVGs, the prefabs, and other files
/// unchanged. `inside` precedes the names of prefabs and other files.
bool AddUiPackage(engine::PackageWriter& package, const fs::path& folder, const std::string& inside, Packing& packing)
{
    const std::string name = folder.filename().string();
    std::vector<Part> parts;
    for (const fs::path& file : FilesIn(folder)) {
        if (file.extension() == ".svg") {
            std::optional<Part> part = ReadPart(file);
            if (!part) return false;
            parts.push_back(std::move(*part));
        } else if (!AddAsset(package, inside, file)) {
            return false;
        }
    }

    pugi::xml_document description;
    pugi::xml_node root = description.append_child("Package");
    root.append_attribute("name") = name.c_str();
    if (!inside.empty()) root.append_attribute("folder") = inside.c_str();
    if (!parts.empty()) {
        const int atlasHeight = Arrange(parts);
        for (const Part& part : parts) {
            pugi::xml_node sprite = root.append_child("Sprite");
            sprite.append_attribute("name") = part.name.c_str();
            sprite.append_attribute("at") = fmt::format("{} {} {} {}", part.x, part.y, part.width, part.height).c_str();
            sprite.append_attribute("scale") = kScale;
            // The part at the edges that isn't stretched.
            const char* border = part.svg.document_element().attribute("data-border").value();
            if (*border) sprite.append_attribute("border") = border;
        }
        const fs::path png = packing.resources / "atlas.png";
        if (!DrawSvg(MakeSheet(parts, atlasHeight), kAtlasWidth, png)) return false;
        package.Add(name + "_atlas.png", engine::ReadFile(png).value_or(""));
        fs::remove(png);
    }
    std::ostringstream text;
    description.save(text, " ");
    package.Add(name + "_ui.bytes", text.str());
    return true;
}

/// Turns a folder into the asset package "canvas_<folder>" with one UI package. A folder that only holds folders
/// becomes the asset package of its own name, with a UI package for each of them.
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
