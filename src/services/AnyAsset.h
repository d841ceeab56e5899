#pragma once

#include "stage/motion/Timeline.h"
#include "stage/Prefab.h"
#include "stage/screen/Sprite.h"
#include "stage/sound/Sound.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace drevan {

/// An asset as scripts get it: a prefab, picture, sound or timeline, or else plain bytes. The type follows from the
/// asset's content.
using AnyAsset = std::variant<std::monostate, engine::Asset<stage::Prefab>, engine::Asset<stage::Sprite>,
                              engine::Asset<stage::Sound>, engine::Asset<stage::Timeline>, std::string>;

/// Returns an XML text without the comments at its start.
inline std::string_view AfterComments(std::string_view text)
{
    constexpr std::string_view kEnd = "-->";
    for (size_t end; text.starts_with("<!--") && (end = text.find(kEnd)) != text.npos;)
        text = text.substr(std::min(text.find('<', end), text.size()));
    return text;
}

/// Loads an asset from an asset package or from the built-in resources. Returns nothing if there is none with this
/// name.
template <class Source>
AnyAsset LoadAnyAsset(Source& source, std::string_view name)
{
    std::optional<std::string> bytes = source.Find(name);
    if (!bytes) return {};
    const std::string_view start = AfterComments(*bytes);
    if (start.starts_with("<Object")) return source.template Load<stage::Prefab>(name);
    if (start.starts_with("<Timeline")) return source.template Load<stage::Timeline>(name);
    if (start.starts_with("\x89PNG")) return source.template Load<stage::Sprite>(name);
    if (start.starts_with("RIFF")) return source.template Load<stage::Sound>(name);
    return std::move(*bytes);
}

} // namespace drevan
