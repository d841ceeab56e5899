#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// Pixels in memory: rows from the top, four bytes (red, green, blue, opacity) a pixel.
class Picture {
public:
    static constexpr int kMostAcross = 8192; ///< what files and scripts may ask for, in pixels either way

    Picture(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}

    /// Nothing, with an error line that begins with the name, when the bytes are no PNG picture.
    static std::optional<Picture> FromPng(std::string_view bytes, std::string_view name);

    int Width() const { return width; }
    int Height() const { return height; }
    uint8_t* Pixel(int x, int y) { return &bytes[(size_t(y) * width + x) * 4]; }
    const uint8_t* Pixel(int x, int y) const { return &bytes[(size_t(y) * width + x) * 4]; }

    /// Copies the other picture with its top left corner at (x, y); what lies outside is cut off.
    void Paste(const Picture& other, int x, int y);

    /// False, with a line in the log, when the file can't be written.
    bool SavePng(const std::string& path) const;

private:
    int width;
    int height;
    std::vector<uint8_t> bytes;
};

} // namespace drevan::engine
