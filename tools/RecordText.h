#pragma once

#include "driver/InputRecord.h"

#include <filesystem>
#include <optional>

namespace drevan {

/// Reads a tutorial's recorded input from a text file, whose format docs/tutorials.md explains. Logs each mistake, and
/// returns nothing if there are any.
std::optional<InputRecord> ReadRecordText(const std::filesystem::path& file);

} // namespace drevan
