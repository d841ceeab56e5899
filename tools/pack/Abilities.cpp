#include "Pack.h"

#include "engine/Files.h"
#include "engine/PackageWriter.h"
#include "match/skills/SkillEventXmlReader.h"

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// Packs the files unchanged, if the game can read them.
bool PackAbilities(Packing& packing)
{
    engine::PackageWriter package;
    for (const fs::path& file : FilesIn(packing.content / "abilities")) {
        std::optional<std::string> text = engine::ReadFile(file);
        if (!text || SkillEventXmlReader::ReadEvents(*text, file.string()).empty()) return false;
        package.Add(file.filename().string(), std::move(*text));
    }
    return packing.SavePackage("configxml", package);
}

const ContentKind abilities("abilities", PackAbilities);

} // namespace

} // namespace drevan
