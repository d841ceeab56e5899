#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// A whole file, or nothing when it can't be read.
std::optional<std::string> ReadFile(const std::string& file);

/// Writes a file beside its place and moves it there, so it is there whole or as it was before. Makes its folder.
/// False, with an error line, when that fails.
bool WriteFile(const std::string& file, std::string_view bytes, int mode = 0644);

} // namespace drevan::engine
