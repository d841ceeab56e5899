#include "app/util/TeamdataFileMgr.h"

#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "script/ScriptHost.h"
#include "script/Value.h"

#include <filesystem>

namespace drevan {

namespace {

/// Returns the path of the file with the given name. The name comes from a user, so this throws if it could lead to
/// another folder.
std::string TeamFile(const std::string& name)
{
    constexpr std::string_view kSeparators("/\\\0", 3);
    if (name.empty() || name.find_first_of(kSeparators) != name.npos || name.find("..") != name.npos)
        throw script::Error("\"" + name + "\" isn't a valid file name");
    return engine::Engine::Current().persistentFolder + "/teamdata/" + name + ".txt";
}

std::string TextOf(const script::Value& value)
{
    const std::vector<script::Value> text = script::ScriptHost::Call("tostring", {value});
    return text.empty() ? "" : text[0].As<std::string>();
}

} // namespace

void TeamdataFileMgr::WriteOnFile(const std::string& name, const script::Table& values)
{
    std::string lines;
    for (int i = 1; i <= values.Length(); ++i)
        lines += TextOf(values.Get<script::Value>(i)) + "\n";
    const std::string file = TeamFile(name);
    if (!engine::WriteFile(file, lines)) throw script::Error(file + " can't be written");
}

void TeamdataFileMgr::DeleteFile(const std::string& name) { std::filesystem::remove(TeamFile(name)); }

std::optional<std::vector<std::string>> TeamdataFileMgr::ReadFromFile(const std::string& name)
{
    const std::string file = TeamFile(name);
    const std::optional<std::string> bytes = engine::ReadFile(file);
    if (!bytes && std::filesystem::exists(file)) throw script::Error(file + " can't be read");
    if (!bytes) return std::nullopt;
    std::vector<std::string> lines;
    engine::TextFields all(*bytes, '\n');
    for (std::string_view line; all.Next(line);) {
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.emplace_back(line);
    }
    if (lines.back().empty()) lines.pop_back(); // the empty text after the last line break
    return lines;
}

} // namespace drevan
