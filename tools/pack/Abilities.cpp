#include "Pack.h"

#include "engine/Files.h"
#include "engine/PackageWriter.h"
#include "match/skills/SkillEventXmlReader.h"

#include <set>

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// The files go into their package as they are, once the game can read them.
bool PackAbilities(Packing& packing)
{
    std::set<fs::path> files; // in order, so that the package is always the same
    for (const fs::directory_entry& entry : fs::directory_iterator(packing.content / "abilities"))
        files.insert(entry.path());

    engine::PackageWriter package;
    for (const fs::path& file : files) {
        std::optional<std::string> text = engine::ReadFile(file);
        if (!text || SkillEventXmlReader::ReadEvents(*text, file.string()).empty()) return false;
        package.Add(file.filename().string(), std::move(*text));
    }
    return packing.SavePackage("configxml", package);
}

const ContentKind abilities("abilities", PackAbilities);

} // namespace

} // namespace drevan
