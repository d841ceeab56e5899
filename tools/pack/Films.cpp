/*
 * Turns each entry of content/films into one package in the output's Video folder. SVGs are drawn
 * as PNGs on the way, and other files go in as they are.
 */
#include "Pack.h"
#include "Svg.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

#include <pugixml.hpp>

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// A folder such as "Intro1.mp4" becomes the film of that name: its prefab, its timeline, and its SVGs as pictures.
bool PackFilm(Packing& packing, const fs::path& folder)
{
    engine::PackageWriter package;
    for (const fs::path& file : FilesIn(folder)) {
        std::string bytes = engine::ReadFile(file).value_or("");
        std::string name = file.filename().string();
        if (file.extension() == ".svg") {
            pugi::xml_document svg;
            svg.load_string(bytes.c_str());
            // One temporary file serves for all SVGs in turn: it is drawn, read back and removed
            // before the next one.
            const fs::path png = packing.resources / "film.png";
            if (!DrawSvg(bytes, svg.document_element().attribute("width").as_int(), png)) return false;
            bytes = engine::ReadFile(png).value_or("");
            // The package holds the picture under its new type, so "ball.svg" is found as
            // "ball.png".
            name = file.stem().string() + ".png";
            fs::remove(png);
        }
        package.Add(std::move(name), std::move(bytes));
    }
    fs::create_directories(packing.output / "Video");
    return package.Save(packing.output / "Video" / folder.filename());
}

const ContentKind films("films", [](Packing& packing) {
    // PackFilm draws its temporary picture here, so the folder must exist before the first film.
    fs::create_directories(packing.resources);
    bool isGood = true;
    for (const fs::directory_entry& folder : fs::directory_iterator(packing.content / "films"))
        isGood &= PackFilm(packing, folder.path());
    return isGood;
});

} // namespace

} // namespace drevan
