#include "app/update/DataFolder.h"

#include "engine/Files.h"
#include "engine/FileWriter.h"
#include "engine/Log.h"
#include "services/Util.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <set>
#include <stdexcept>

namespace drevan {

namespace fs = std::filesystem;

namespace {

constexpr const char* kMark = "ExtractFinish.txt"; ///< written last, to mark a complete folder

std::string WithoutSlash(std::string folder)
{
    folder.pop_back(); // the slash
    return folder;
}

std::string PathOfOld() { return WithoutSlash(Util::DataPath()) + ".old"; }

/// Logs the problem and throws it.
[[noreturn]] void Fail(const std::string& problem)
{
    engine::Log::Error("{}", problem);
    throw std::runtime_error(problem);
}

std::set<std::string> NamesOf(const FileList& list)
{
    std::set<std::string> names;
    for (const ListedFile& file : list.files)
        names.insert(file.name);
    return names;
}

/// Returns the files in a folder and its subfolders, by their paths relative to the folder.
std::vector<std::string> FilesBelow(const fs::path& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, error))
        if (!entry.is_directory(error)) names.push_back(entry.path().lexically_relative(folder).string());
    return names;
}

/// Returns true if the folder has the file, with the listed size and digest.
bool IsIn(const fs::path& folder, const ListedFile& file)
{
    std::error_code error;
    if (static_cast<int64_t>(fs::file_size(folder / file.name, error)) != file.size || error) return false;
    const std::optional<std::string> bytes = engine::ReadFile(folder / file.name);
    return bytes && file.Matches(*bytes);
}

/// Creates a hard link to the file, or a copy if that fails.
bool Link(const fs::path& from, const fs::path& to)
{
    std::error_code error;
    fs::create_directories(to.parent_path(), error);
    fs::remove(to, error);
    fs::create_hard_link(from, to, error);
    if (error) fs::copy_file(from, to, error);
    return !error;
}

} // namespace

DataFolder::DataFolder() : folder(WithoutSlash(Util::DataPath())), next(folder.string() + ".next"), old(PathOfOld()) {}

DataFolder::~DataFolder()
{
    if (lockFile >= 0) close(lockFile);
}

bool DataFolder::IsComplete()
{
    const std::string folder = Util::DataPath(), listName = folder + "files.txt";
    if (!fs::exists(folder + kMark)) return false;
    const std::optional<FileList> list = FileList::Read(engine::ReadFile(listName).value_or(""), listName);
    if (!list) return false; // already logged
    const auto damaged = std::ranges::find_if(list->files, [&](const ListedFile& file) { return !IsIn(folder, file); });
    if (damaged == list->files.end()) return true;
    engine::Log::Error("{}{} is damaged or missing; copying the game's files again", folder, damaged->name);
    return false;
}

bool DataFolder::IsBeingReplaced() { return fs::exists(PathOfOld()); }

void DataFolder::MarkIncomplete()
{
    std::error_code error;
    fs::remove(Util::DataPath() + kMark, error);
}

engine::Routine DataFolder::Lock()
{
    const std::string file = folder.string() + ".lock";
    Util::CreateDirectory(file);
    lockFile = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lockFile < 0) Fail(file + " can't be opened: " + std::strerror(errno));
    const auto isLocked = [this] { return flock(lockFile, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; };
    if (!isLocked()) engine::Log::Warning("Waiting for another copy of the game that is installing its files");
    co_await engine::Until(isLocked);
    FinishReplacement();
}

void DataFolder::FinishReplacement() const
{
    std::error_code error;
    if (!fs::exists(folder) && fs::exists(next / kMark)) fs::rename(next, folder, error);
    fs::remove_all(old, error);
    fs::remove(next / kMark, error); // the next content is incomplete from now on, until Replace
}

bool DataFolder::Has(const ListedFile& file) const
{
    return IsIn(next, file) || (IsIn(folder, file) && Link(folder / file.name, next / file.name));
}

void DataFolder::Write(const std::string& name, std::string_view bytes) const
{
    engine::FileWriter file(next / name);
    file.Write(bytes);
    if (!file.Finish()) throw std::runtime_error(name + " can't be written: " + file.Problem());
}

void DataFolder::Replace(const FileList& list, std::string_view listText, const std::string& version, bool keepsOthers)
{
    RemoveUnlisted(list);
    if (keepsOthers) KeepOthers(list);
    Write("files.txt", listText);
    Write("Version.txt", version);
    Write(kMark, "Finish");

    std::error_code error, ignored;
    if (fs::exists(folder)) fs::rename(folder, old, error);
    if (!error) {
        fs::rename(next, folder, error);
        if (error) fs::rename(old, folder, ignored);
    }
    if (error) Fail(folder.string() + " can't be replaced: " + error.message());
    fs::remove_all(old, ignored);
}

/// Deletes files of the next content that aren't on the list: an interrupted update may have left them there.
void DataFolder::RemoveUnlisted(const FileList& list) const
{
    const std::set<std::string> names = NamesOf(list);
    std::error_code error;
    for (const std::string& name : FilesBelow(next))
        if (!names.contains(name)) fs::remove(next / name, error);
}

/// Takes over files that are neither on the old list nor on the new one, such as those that scripts have downloaded.
void DataFolder::KeepOthers(const FileList& list) const
{
    const std::string former = folder / "files.txt";
    std::set<std::string> names = NamesOf(list);
    if (const auto formerList = FileList::Read(engine::ReadFile(former).value_or(""), former))
        names.merge(NamesOf(*formerList));
    for (const std::string& name : FilesBelow(folder))
        if (!FileList::IsMetadata(name) && !names.contains(name)) Link(folder / name, next / name);
}

} // namespace drevan
