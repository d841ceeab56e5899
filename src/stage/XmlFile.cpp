/*
 * Loads an XML asset, finds lines by counting line breaks up to a byte offset, and reports names
 * outside a known set.
 */
#include "stage/XmlFile.h"

#include <algorithm>

namespace drevan::stage {

XmlFile::XmlFile(const engine::AssetFile& file) : file(file)
{
    // load_buffer parses a copy, so the bytes stay intact for LineOf.
    const pugi::xml_parse_result result = document.load_buffer(file.bytes.data(), file.bytes.size());
    if (result) return;
    const auto end = file.bytes.begin() + std::min<ptrdiff_t>(result.offset, ptrdiff_t(file.bytes.size()));
    engine::Log::Error("{}, line {}: {}", file.name, std::count(file.bytes.begin(), end, '\n') + 1,
                       result.description());
    // Drops what was parsed before the error, leaving an empty document.
    document.reset();
}

int XmlFile::LineOf(pugi::xml_node node) const
{
    const ptrdiff_t offset = std::clamp<ptrdiff_t>(node.offset_debug(), 0, ptrdiff_t(file.bytes.size()));
    return 1 + int(std::count(file.bytes.begin(), file.bytes.begin() + offset, '\n'));
}

void XmlFile::ReportUnknown(pugi::xml_node element, const std::set<std::string_view>& known) const
{
    for (const pugi::xml_attribute attribute : element.attributes())
        if (!known.contains(attribute.name())) Report(element, "{} has no {}", element.name(), attribute.name());
    // Text and comments are skipped, as they have no element name.
    for (const pugi::xml_node child : element.children())
        if (child.type() == pugi::node_element && !known.contains(child.name()))
            Report(child, "{} has no {}", element.name(), child.name());
}

} // namespace drevan::stage
