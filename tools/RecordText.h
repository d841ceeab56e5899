#pragma once

#include "driver/InputRecord.h"

#include <filesystem>
#include <optional>

namespace drevan {

/// Reads the record of a tutorial in the text form of content/tutorials. Logs errors and returns nothing if the text is
/// wrong.
std::optional<InputRecord> ReadRecordText(const std::filesystem::path& file);

} // namespace drevan
