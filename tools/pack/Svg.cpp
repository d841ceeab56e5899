/*
 * Pipes the picture into the program rsvg-convert, so that no temporary SVG file is needed.
 */
#include "Svg.h"

#include "engine/Log.h"

#include <cstdio>
#include <fmt/format.h>

namespace drevan {

bool DrawSvg(const std::string& svg, int width, const std::filesystem::path& png)
{
    std::error_code error;
    std::filesystem::create_directories(png.parent_path(), error);
    const std::string command = fmt::format("rsvg-convert -w {} -o \"{}\"", width, png.string());
    std::FILE* program = popen(command.c_str(), "w");
    const bool isWritten = program && std::fwrite(svg.data(), 1, svg.size(), program) == svg.size();
    // Calling pclose before looking at `isWritten` makes sure that the program is waited for even
    // after an incomplete write.
    if (program && pclose(program) == 0 && isWritten) return true;
    engine::Log::Error("{} can't be drawn", png.string());
    return false;
}

} // namespace drevan
