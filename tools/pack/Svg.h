#pragma once

#include <filesystem>
#include <string>

namespace drevan {

/// Draws an SVG picture into a PNG of that width. False, with an error line, when that fails.
bool DrawSvg(const std::string& svg, int width, const std::filesystem::path& png);

} // namespace drevan
