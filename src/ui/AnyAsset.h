#pragma once

#include "stage/Prefab.h"
#include "stage/screen/Sprite.h"
#include "stage/sound/Sound.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace drevan {

/// What scripts get when they ask for an asset: something that can be copied, shown or played, or else plain bytes. The
/// asset itself shows which it is.
using AnyAsset = std::variant<std::monostate, engine::Asset<stage::Prefab>, engine::Asset<stage::Sprite>,
                              engine::Asset<stage::Sound>, std::string>;

/// From an asset package or the built-in resources; nothing when there is none of that name.
template <class Source>
AnyAsset LoadAnyAsset(Source& from, std::string_view name)
{
    std::optional<std::string> bytes = from.Find(name);
    if (!bytes) return {};
    if (bytes->starts_with("<Object")) return from.template Load<stage::Prefab>(name);
    if (bytes->starts_with("\x89PNG")) return from.template Load<stage::Sprite>(name);
    if (bytes->starts_with("RIFF")) return from.template Load<stage::Sound>(name);
    return std::move(*bytes);
}

} // namespace drevan
