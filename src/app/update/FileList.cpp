/*
 * Reads lists of files, with a size and an MD5 digest for each, and checks contents against them.
 * Read splits the text into lines and accepts the list only if every line that isn't blank is
 * valid, so callers never get part of a list.
 */
#include "app/update/FileList.h"

#include "engine/Digest.h"
#include "engine/Log.h"
#include "engine/Text.h"

#include <algorithm>

namespace drevan {

using engine::TextFields;

namespace {

/// Returns true if the path can't lead out of the data folder.
bool IsInside(std::string_view name)
{
    TextFields parts(name, '/');
    // Each part between slashes is checked, so "a/../b" is refused even though it would stay
    // inside.
    for (std::string_view part; parts.Next(part);)
        if (part.empty() || part == "." || part == "..") return false;
    return std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == '\\'; });
}

bool IsDigest(std::string_view text)
{
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

/// Reads a line of the form "name|size|md5".
bool ReadLine(std::string_view line, ListedFile& file)
{
    TextFields fields(line, '|');
    std::string_view name, size, md5, more;
    // The fourth call has to fail: a line with more than three fields is invalid.
    if (!fields.Next(name) || !fields.Next(size) || !fields.Next(md5) || fields.Next(more)) return false;
    file.name = engine::Trimmed(name);
    file.md5 = engine::ToLower(engine::Trimmed(md5));
    return IsInside(file.name) && engine::ParseNumber(size, file.size) && file.size >= 0 && IsDigest(file.md5);
}

} // namespace

bool ListedFile::Matches(std::string_view bytes) const
{
    // The cheap comparison of sizes comes first and spares the digest if they differ.
    return static_cast<int64_t>(bytes.size()) == size && engine::Md5(bytes) == md5;
}

bool FileList::IsMetadata(std::string_view name)
{
    return name == "Version.txt" || name == "files.txt" || name == "ExtractFinish.txt";
}

std::optional<FileList> FileList::Read(std::string_view text, std::string_view source)
{
    FileList list;
    TextFields lines(text, '\n');
    for (std::string_view line; lines.Next(line);) {
        if (engine::Trimmed(line).empty()) continue;
        ++list.lines;
        ListedFile file;
        if (!ReadLine(line, file)) {
            engine::Log::Error("{}: line {} is invalid", source, list.lines);
            return {};
        }
        // These entries are left out only after their line was checked and counted.
        if (!IsMetadata(file.name) && !file.name.starts_with(GetLuaSkipName() + "/"))
            list.files.push_back(std::move(file));
    }
    // A list whose entries were all left out counts as empty and fails too.
    if (!list.files.empty()) return list;
    engine::Log::Error("{} lists no files", source);
    return {};
}

} // namespace drevan
