/*
 * Checks a file's first four bytes before wrapping its contents in a font.
 */
#include "stage/Font.h"

#include "engine/Log.h"

#include <algorithm>

namespace drevan::stage {

std::unique_ptr<Font> Font::Read(const engine::AssetFile& file)
{
    using namespace std::string_view_literals;
    // Without sv, the first signature would end at its leading zero and, being empty, match every
    // file.
    constexpr std::string_view kSignatures[] = {"\0\1\0\0"sv, "OTTO", "true", "ttcf"};
    if (std::ranges::any_of(kSignatures, [&](std::string_view signature) { return file.bytes.starts_with(signature); }))
        return std::make_unique<Font>(file.bytes);
    engine::Log::Error("{} isn't a font file", file.name);
    return nullptr;
}

} // namespace drevan::stage
