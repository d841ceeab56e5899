#include "app/update/PackagedFiles.h"

#include "app/update/DataFolder.h"
#include "app/update/VersionManager.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "ui/Util.h"

#include <fmt/format.h>

#include <stdexcept>

namespace drevan {

bool PackagedFiles::CheckIfNeedExtractRes(VersionManager& versions)
{
    const VersionDiffType difference =
        VersionManager::GetDiffVersionType(versions.GetFileVersion(), versions.ApplicationVersion());
    return !DataFolder::IsWhole() || difference >= VersionDiffType::HotVersion;
}

engine::Routine PackagedFiles::OnExtractResource(VersionManager& versions)
{
    DataFolder folder;
    co_await folder.Enter();
    versions.ReadLocalVersion();
    if (!CheckIfNeedExtractRes(versions)) co_return; // another program has done it

    const std::string packaged = Util::AppContentPath();
    const std::string listText = engine::ReadFile(packaged + "files.txt").value_or("");
    const std::optional<FileList> list = FileList::Read(listText, packaged + "files.txt");
    if (!list) throw std::runtime_error("the program lacks its packaged files");
    for (const ListedFile& file : list->files) {
        if (folder.Has(file)) continue;
        const std::optional<std::string> bytes = engine::ReadFile(packaged + file.name);
        if (!bytes || !file.Is(*bytes)) throw std::runtime_error(fmt::format("{}{} is damaged", packaged, file.name));
        if (!engine::WriteFile(folder.PathOf(file), *bytes)) throw std::runtime_error("the copy fails");
    }
    const std::string problem =
        folder.Replace(*list, listText, engine::ReadFile(packaged + "Version.txt").value_or(""), false);
    if (!problem.empty()) throw std::runtime_error(problem);
    versions.ReadLocalVersion();
}

int PackagedFiles::GetLuaFileCount(const std::string& path)
{
    const std::string text = engine::ReadFile(path).value_or("");
    engine::TextFields fields(std::string_view(text).substr(0, text.find('\n')), '|');
    std::string_view name, number, more;
    int count = 0;
    if (fields.Next(name) && fields.Next(number) && !fields.Next(more)) engine::ParseNumber(number, count);
    return count;
}

} // namespace drevan
