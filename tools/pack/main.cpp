#include "Pack.h"

#include "data/ConfigTable.h"
#include "data/ConfigText.h"
#include "engine/AssetPackage.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

#include <fmt/format.h>

#include <set>

namespace drevan {

namespace {
std::map<std::string, ContentKind::Pack>& Kinds()
{
    static std::map<std::string, ContentKind::Pack> kinds;
    return kinds;
}

/// Lists all packed files, with sizes and digests. A server offers a copy of the folder as an update.
bool WriteLists(const std::filesystem::path& folder, const std::string& version)
{
    namespace fs = std::filesystem;
    bool isGood = engine::WriteFile(folder / "Version.txt", version + "\n") &&
                  engine::WriteFile(folder / "luafilesCount.txt", "lua32|0\n"); // no scripts for 32-bit machines
    std::set<fs::path> files;                                                   // sorted
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.insert(entry.path());
    std::string list;
    for (const fs::path& file : files) {
        const std::optional<std::string> bytes = engine::ReadFile(file);
        isGood &= bytes.has_value();
        if (bytes)
            list += fmt::format("{}|{}|{}\n", fs::relative(file, folder).string(), bytes->size(), engine::Md5(*bytes));
    }
    return engine::WriteFile(folder / "files.txt", list) && isGood;
}
} // namespace

ContentKind::ContentKind(const char* name, Pack pack) { Kinds()[name] = pack; }

bool Packing::SavePackage(const std::string& name, const engine::PackageWriter& package,
                          std::vector<std::string> dependencies)
{
    const std::string file = engine::AssetPackage::FileName(name);
    manifest.Add(file, std::move(dependencies));
    return package.Save(output / file);
}

} // namespace drevan

/// Turns the sources of the game's content into the files that the game loads.
int main(int count, char** arguments)
{
    using namespace drevan;
    if (count != 5) {
        engine::Log::Error("usage: pack <content folder> <folder for the packaged files> <game folder> <version>");
        return 2;
    }
    const std::filesystem::path content = arguments[1], game = arguments[3];
    const auto tables = Config::ReadTextTables((content / "tables").string());
    if (!tables) return 1;
    Packing packing{content, arguments[2], game / "resources", *tables, {}};
    for (const auto& folder : {packing.output, packing.resources})
        std::filesystem::remove_all(folder); // otherwise files whose sources are gone would stay
    std::filesystem::remove(game / "scripts/quorvel/ExtractFinish.txt"); // makes the game copy the new files
    bool good = true;
    for (const auto& [name, pack] : Kinds()) {
        if (pack(packing)) continue;
        engine::Log::Error("The {} can't be packed", name);
        good = false;
    }
    engine::PackageWriter manifest;
    packing.manifest.Write(manifest);
    good &= manifest.Save(packing.output / engine::PackageManifest::kPackageName);
    return WriteLists(packing.output, arguments[4]) && good ? 0 : 1;
}
