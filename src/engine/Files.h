#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// Returns a file's content, or nothing if it can't be read.
std::optional<std::string> ReadFile(const std::string& file);

/// Writes a file and creates its folder. The old file is replaced only when the new one is complete. If this fails, an
/// error is logged, and the result is false.
bool WriteFile(const std::string& file, std::string_view bytes, int mode = 0644);

} // namespace drevan::engine
