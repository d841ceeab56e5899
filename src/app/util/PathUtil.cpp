#include "app/util/PathUtil.h"

#include "engine/Engine.h"
#include "services/Util.h"

#include <algorithm>
#include <filesystem>

namespace drevan {

namespace fs = std::filesystem;

std::string PathUtil::PersistentRoot() { return engine::Engine::Current().persistentFolder + "//"; }

std::string PathUtil::AssetRoot()
{
    const fs::path program = fs::path(Util::AppContentPath()).parent_path().parent_path();
    return program.string() + "!/assets/";
}

bool PathUtil::ClearFolder(const std::string& path)
{
    return std::ranges::all_of(ListFileNames(path), [&](const std::string& name) {
        std::error_code error;
        return fs::remove(fs::path(path) / name, error);
    });
}

std::vector<std::string> PathUtil::ListFileNames(const std::string& path)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(path, error))
        if (entry.is_regular_file(error)) names.push_back(entry.path().filename().string());
    std::ranges::sort(names);
    return names;
}

std::string PathUtil::ReadText(const std::string& path) { return Util::GetFileText(path); }

} // namespace drevan
