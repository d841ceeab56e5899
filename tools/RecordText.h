#pragma once

#include "driver/InputRecord.h"

#include <filesystem>
#include <optional>

namespace drevan {

/// Reads a record of a tutorial as people write it in content/tutorials. None, with error lines, when it is wrong.
std::optional<InputRecord> ReadRecordText(const std::filesystem::path& file);

} // namespace drevan
