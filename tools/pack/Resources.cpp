/*
 * Lists, reads and copies source files for the other kinds of content, and registers three kinds
 * that need no conversion: shaders, start-up files and fonts. These three copy through CopyTo into
 * the resources folder and go on after a failed copy, so that one run can log several failures.
 */
#include "Pack.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Text.h"

#include <algorithm>

namespace drevan {

namespace fs = std::filesystem;

std::vector<fs::path> FilesIn(const fs::path& folder)
{
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        files.push_back(entry.path());
    // A directory is iterated in no specified order.
    std::ranges::sort(files);
    return files;
}

bool AddFile(engine::PackageWriter& package, std::string name, const fs::path& file)
{
    std::optional<std::string> bytes = engine::ReadFile(file);
    if (bytes)
        package.Add(std::move(name), std::move(*bytes));
    else
        engine::Log::Error("{} can't be read", file.string());
    // Moving the bytes out leaves the optional filled, so this is still true after the file was
    // added.
    return bool(bytes);
}

bool CopyTo(const fs::path& from, const fs::path& folder)
{
    std::error_code error;
    // The error isn't checked here, because without the folder the copy below fails too and sets
    // its own error, which is then logged.
    fs::create_directories(folder, error);
    if (fs::copy_file(from, folder / from.filename(), fs::copy_options::overwrite_existing, error)) return true;
    engine::Log::Error("{} can't be copied: {}", from.string(), error.message());
    return false;
}

namespace {

const ContentKind shaders("shaders", [](Packing& packing) {
    bool isGood = true;
    for (const fs::directory_entry& shader : fs::directory_iterator(packing.content / "shaders"))
        isGood &= CopyTo(shader.path(), packing.resources / "Shaders");
    return isGood;
});

/// The files for everything that is shown before the data folder is filled.
const ContentKind boot("boot", [](Packing& packing) {
    bool isGood = true;
    for (const fs::path& file : FilesIn(packing.content / "boot"))
        isGood &= CopyTo(file, packing.resources);
    return isGood;
});

/// The fonts come with the Linux distribution.
const ContentKind fonts("fonts", [](Packing& packing) {
    bool isGood = true;
    // CopyTo keeps just the file name, so the fonts from these folders end up side by side in
    // "Fonts".
    for (const char* font :
         {"truetype/lato/Lato-Regular.ttf", "truetype/lato/Lato-Bold.ttf", "truetype/lato/Lato-Black.ttf",
          "truetype/nanum/NanumGothic.ttf", "truetype/nanum/NanumGothicBold.ttf",
          "../fonts-droid-fallback/truetype/DroidSansFallback.ttf"})
        isGood &= CopyTo(fs::path("/usr/share/fonts") / font, packing.resources / "Fonts");
    // The names of fonts in the game's own screens. Other fonts stand in for missing letters.
    const fs::path fonts = packing.resources / "Fonts";
    // Only the first line is used: its fields after the first become the names of folders.
    const std::string texts = engine::ReadFile(packing.content / "texts/chinese.csv").value_or("");
    engine::TextFields languages(std::string_view(texts).substr(0, texts.find('\n')));
    std::string_view language;
    languages.Next(language); // skips the head of the column with the keys
    while (languages.Next(language)) {
        fs::create_directories(fonts / language);
        // The links share the data of the fonts copied above, so the copying has to come first.
        for (const auto& [from, name] :
             {std::pair("Lato-Regular.ttf", "UiRegular.ttf"), {"Lato-Black.ttf", "TitleF.ttf"}})
            fs::create_hard_link(fonts / from, fonts / language / name);
    }
    return isGood;
});

} // namespace

} // namespace drevan
