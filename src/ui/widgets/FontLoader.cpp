/*
 * Reads three font names from the labels on a prefab's children. A child without a label gives an
 * empty name, and because an empty name counts as not yet read, the next request for that font
 * loads the prefab again.
 */
#include "ui/widgets/FontLoader.h"

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "stage/Label.h"
#include "stage/Prefab.h"

namespace drevan {

void FontLoader::LoadFonts()
{
    engine::Resources& resources = engine::Engine::Current().resources;
    auto holder = resources.Load<stage::Prefab>("Fonts/TextFont_" + AppConst::systemLanguage);
    if (!holder) holder = resources.Load<stage::Prefab>("Fonts/TextFont");
    if (!holder) return engine::Log::Error("Regular 字体预置不存在");
    const auto font = [&](const char* child) {
        const auto* text = holder->Original().FindComponent<stage::Label>(child);
        return text ? text->font : "";
    };
    regularFont = font("Regular");
    boldFont = font("Bold");
    fallbackFont = font("Fallback");
}

} // namespace drevan
