#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <memory>
#include <string>

namespace drevan::stage {

/// A typeface from a TrueType or OpenType file. Lettering::Use assigns it to a font.
class Font : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".ttf"; ///< file extension in UI packages

    static std::unique_ptr<Font> Read(const engine::AssetFile& file);
    explicit Font(std::string bytes) : bytes(std::move(bytes)) {}

    const std::string bytes;
};

} // namespace drevan::stage
