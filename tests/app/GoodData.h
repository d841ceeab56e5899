#pragma once

#include "data/AppConst.h"
#include "engine/Digest.h"
#include "engine/Files.h"

#include <filesystem>

namespace drevan {

/// Has the application take a data folder as it is. Else it would restore whatever a test has changed there.
inline void CallGood(const std::filesystem::path& data)
{
    engine::WriteFile(data / "nothing", "");
    engine::WriteFile(data / "files.txt", "nothing|0|" + engine::Md5("") + "\n");
    engine::WriteFile(data / "Version.txt", AppConst::AppVersion);
    engine::WriteFile(data / "ExtractFinish.txt", "Finish");
}

} // namespace drevan
