/*
 * Reads and writes PNG files with libpng's simplified interface and copies one picture into
 * another. Reading and writing both ask for RGBA, the layout of `bytes`, so libpng converts other
 * kinds of PNG on the way in.
 */
#include "engine/Picture.h"

#include "engine/Log.h"

#include <algorithm>
#include <cstring>
#include <png.h>

namespace drevan::engine {

std::optional<Picture> Picture::FromPng(std::string_view bytes, std::string_view name)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        Log::Error("{} isn't a PNG picture: {}", name, image.message);
        return {};
    }
    // The header already gives the size, so this comes before the pixels get memory: at the limit,
    // 8192 * 8192 * 4 bytes are 256 MiB.
    if (std::max(image.width, image.height) > uint32_t{kMaxSize}) {
        Log::Error("{} is too large: {} x {}", name, image.width, image.height);
        png_image_free(&image);
        return {};
    }
    image.format = PNG_FORMAT_RGBA;
    Picture picture(int(image.width), int(image.height));
    if (png_image_finish_read(&image, nullptr, picture.bytes.data(), 0, nullptr)) return picture;
    Log::Error("{} is damaged: {}", name, image.message);
    return {};
}

void Picture::Paste(const Picture& other, int x, int y)
{
    // Columns are counted in the other picture. Pasting one 10 wide at x = -3 into one 5 wide
    // gives left 3 and right 8, which fill columns 0 to 4.
    const int left = std::max(0, -x);
    const int right = std::min(other.width, width - x);
    if (left >= right) return;
    for (int row = std::max(0, -y); row < std::min(other.height, height - y); ++row)
        std::memcpy(Pixel(x + left, y + row), other.Pixel(left, row), size_t(right - left) * 4);
}

bool Picture::SavePng(const std::string& path) const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr)) return true;
    Log::Error("{} can't be written: {}", path, image.message);
    return false;
}

} // namespace drevan::engine
