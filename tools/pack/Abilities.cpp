/*
 * Checks the ability files against the tables and packs them into "configxml". Rows of three
 * tables say which files must exist, and the game's own reader then tests the files that are
 * there.
 */
#include "Pack.h"

#include "data/ConfigTable.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "match/skills/SkillEventXmlReader.h"

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// Packs the files unchanged, if the game can read them and no ability lacks its file.
bool PackAbilities(Packing& packing)
{
    const fs::path folder = packing.content / "abilities";
    bool isGood = true;
    // Goes on after a missing file, so that one run logs all that are missing. It is generic
    // because the three tables have rows of different types.
    const auto check = [&](const auto& rows, SkillKind kind) {
        for (const auto& row : rows) {
            const fs::path file = folder / SkillEventXmlReader::GetFileName(row.ID, kind);
            if (fs::exists(file)) continue;
            engine::Log::Error("{} is missing", file.string());
            isGood = false;
        }
    };
    check(packing.tables.PlayerSkillList, SkillKind::Skill);
    check(packing.tables.PlayerTechList, SkillKind::Technich);
    check(packing.tables.TeamStrategySkill, SkillKind::TeamStrategy);

    engine::PackageWriter package;
    for (const fs::path& file : FilesIn(folder)) {
        std::optional<std::string> text = engine::ReadFile(file);
        // Unlike a missing file, one that can't be read or yields no events ends the packing at
        // once, before anything is saved.
        if (!text || SkillEventXmlReader::ReadEvents(*text, file.string()).empty()) return false;
        package.Add(file.filename().string(), std::move(*text));
    }
    return isGood && packing.SavePackage("configxml", package);
}

const ContentKind abilities("abilities", PackAbilities);

} // namespace

} // namespace drevan
