#pragma once

#include <filesystem>
#include <string>

namespace drevan {

/// Draws an SVG picture into a PNG of the given width. Logs an error and returns false if that fails.
bool DrawSvg(const std::string& svg, int width, const std::filesystem::path& png);

} // namespace drevan
