#include "app/update/PackagedFiles.h"

#include "app/boot/LoadResource.h"
#include "app/update/DataFolder.h"
#include "app/update/HotUpdate.h"
#include "app/update/VersionManager.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/Util.h"

#include <algorithm>
#include <stdexcept>

namespace drevan {

namespace {

void CopyFile(const std::string& packaged, const ListedFile& file, const DataFolder& folder)
{
    if (folder.Has(file)) return;
    const std::optional<std::string> bytes = engine::ReadFile(packaged + file.name);
    if (bytes && file.Matches(*bytes)) return folder.Write(file.name, *bytes);
    const std::string problem = file.name + (bytes ? " is damaged" : " can't be read") + "; install the game again";
    engine::Log::Error("{}{}", packaged, problem);
    throw std::runtime_error(problem);
}

/// The progress of copying the packaged files. Their list includes scripts for other machines, which aren't copied;
/// their share of the loading bar is added to that of other files.
class CopyProgress {
public:
    CopyProgress(size_t files, int skippedScripts) : all(float(std::max<size_t>(files, 1))), skipped(skippedScripts) {}

    void Add(const ListedFile& file)
    {
        done += 1;
        if (file.IsScript() || file.name.ends_with(".manifest")) return;
        const int more = skipped >= 5 ? 5 : std::min(skipped, 1); // five at a time, and the last ones singly
        skipped -= more;
        done += float(more);
    }
    float Percent() const { return done * 100 / all; }

private:
    const float all;
    float done = 0;
    int skipped;
};

} // namespace

bool PackagedFiles::CheckIfNeedExtractRes(VersionManager& versions)
{
    const VersionDiffType difference =
        VersionManager::GetDiffVersionType(versions.GetFileVersion(), versions.ApplicationVersion());
    return !DataFolder::IsComplete() || difference >= VersionDiffType::HotVersion;
}

engine::Routine PackagedFiles::OnExtractResource(VersionManager& versions)
{
    while (true) {
        std::string problem;
        try {
            co_await Copy(versions);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        if (problem.empty()) break;
        co_await HotUpdate::OnUpdateFailed(problem);
    }
    while (LoadResource::Instance() && !LoadResource::Instance()->ExtractResourceFinish) {
        LoadResource::Instance()->ExtractResource(100);
        co_await engine::NextFrame();
    }
    versions.ReadLocalVersion();
}

engine::Routine PackagedFiles::Copy(VersionManager& versions)
{
    constexpr int kScriptsPerFrame = 13;
    DataFolder folder;
    co_await folder.Lock();
    versions.ReadLocalVersion();
    if (!CheckIfNeedExtractRes(versions)) co_return;

    LoadResource::TryCall(&LoadResource::StartExtractResource);
    const std::string packaged = Util::AppContentPath(), listName = "files.txt";
    const std::string listText = engine::ReadFile(packaged + listName).value_or("");
    const std::optional<FileList> list = FileList::Read(listText, packaged + listName);
    if (!list) throw std::runtime_error(listName + " can't be read");
    CopyProgress progress(list->lines, GetLuaFileCount(packaged + "luafilesCount.txt"));
    int scripts = 0;
    for (const ListedFile& file : list->files) {
        LoadResource::TryCall(&LoadResource::ExtractResource, progress.Percent());
        CopyFile(packaged, file, folder);
        progress.Add(file);
        const bool isFrameFull = !file.IsScript() || ++scripts % kScriptsPerFrame == 0;
        if (LoadResource::Instance() && isFrameFull) co_await engine::NextFrame();
    }
    const std::string version = engine::ReadFile(packaged + "Version.txt").value_or("");
    folder.Replace(*list, listText, version, false);
}

bool PackagedFiles::AreInUse()
{
    return engine::ReadFile(Util::DataPath() + "files.txt") == engine::ReadFile(Util::AppContentPath() + "files.txt");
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
