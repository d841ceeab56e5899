#include "app/update/DataFolder.h"

#include "engine/Files.h"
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

constexpr const char* kMark = "ExtractFinish.txt"; ///< written last

std::string PathWithout(std::string folder)
{
    folder.pop_back(); // the slash
    return folder;
}

std::set<std::string> NamesOf(const FileList& list)
{
    std::set<std::string> names;
    for (const ListedFile& file : list.files)
        names.insert(file.name);
    return names;
}

/// The files in a folder, named by their paths there.
std::vector<std::string> FilesBelow(const fs::path& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, error))
        if (!entry.is_directory(error)) names.push_back(entry.path().lexically_relative(folder).string());
    return names;
}

/// A second name for the same file, or a copy where that can't be.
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

DataFolder::DataFolder()
    : folder(PathWithout(Util::DataPath())), next(folder.string() + ".next"), old(folder.string() + ".old")
{
}

DataFolder::~DataFolder()
{
    if (lock >= 0) close(lock);
}

bool DataFolder::IsWhole()
{
    const fs::path folder = Util::DataPath();
    return fs::is_directory(folder / "lua") && fs::exists(folder / "files.txt") && fs::exists(folder / kMark);
}

void DataFolder::Spoil() { fs::remove(Util::DataPath() + kMark); }

engine::Routine DataFolder::Enter()
{
    const std::string file = folder.string() + ".lock";
    Util::CreateDirectory(file);
    lock = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lock < 0) throw std::runtime_error(file + " can't be opened: " + std::strerror(errno));
    co_await engine::Until([this] { return flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; });
    FinishExchange();
}

void DataFolder::FinishExchange() const
{
    std::error_code error;
    if (!fs::exists(folder) && fs::exists(next / kMark)) fs::rename(next, folder, error);
    fs::remove_all(old, error);
    fs::remove(next / kMark, error); // it isn't whole any more once something else gathers there
}

bool DataFolder::Has(const ListedFile& file) const
{
    const auto isIn = [&](const fs::path& place) {
        std::error_code error;
        if (static_cast<int64_t>(fs::file_size(place / file.name, error)) != file.size || error) return false;
        const std::optional<std::string> bytes = engine::ReadFile(place / file.name);
        return bytes && file.Is(*bytes);
    };
    return isIn(next) || (isIn(folder) && Link(folder / file.name, next / file.name));
}

bool DataFolder::Replace(const FileList& list, std::string_view listText, const std::string& version, bool keepsOthers)
{
    RemoveUnlisted(list);
    if (keepsOthers) KeepOthers(list);
    const bool isWritten = engine::WriteFile(next / "files.txt", listText) &&
                           engine::WriteFile(next / "Version.txt", version) &&
                           engine::WriteFile(next / kMark, "Finish");
    if (!isWritten) return false; // the log has it

    std::error_code error, ignored;
    if (fs::exists(folder)) fs::rename(folder, old, error);
    if (!error) {
        fs::rename(next, folder, error);
        if (error) fs::rename(old, folder, ignored);
    }
    if (error) {
        engine::Log::Error("{} can't be replaced: {}", folder.string(), error.message());
        return false;
    }
    fs::remove_all(old, ignored);
    return true;
}

/// What an earlier version has left there.
void DataFolder::RemoveUnlisted(const FileList& list) const
{
    const std::set<std::string> names = NamesOf(list);
    std::error_code error;
    for (const std::string& name : FilesBelow(next))
        if (!names.contains(name)) fs::remove(next / name, error);
}

/// Such as those that scripts have downloaded.
void DataFolder::KeepOthers(const FileList& list) const
{
    const std::string former = folder / "files.txt";
    std::set<std::string> names = NamesOf(list);
    names.insert({"files.txt", "Version.txt", kMark});
    if (const auto formerList = FileList::Read(engine::ReadFile(former).value_or(""), former))
        names.merge(NamesOf(*formerList));
    for (const std::string& name : FilesBelow(folder))
        if (!names.contains(name)) Link(folder / name, next / name);
}

} // namespace drevan
