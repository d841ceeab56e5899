#pragma once

#include "data/AppConst.h"
#include "engine/Digest.h"
#include "engine/Files.h"

#include <filesystem>

namespace drevan {

/// Marks a data folder as complete, so that the application uses it as it is. Otherwise it would restore the files that
/// a test has changed.
inline void MarkComplete(const std::filesystem::path& data)
{
    engine::WriteFile(data / "nothing", "");
    engine::WriteFile(data / "files.txt", "nothing|0|" + engine::Md5("") + "\n");
    engine::WriteFile(data / "Version.txt", AppConst::AppVersion);
    engine::WriteFile(data / "ExtractFinish.txt", "Finish");
}

} // namespace drevan
