/*
 * Builds a panel that starts hidden but collects messages all the same. The list is given only a
 * row count and takes each row's text from messages through onShow, so the two have to change
 * together.
 */
#include "hud/UiEmoji.h"

#include "engine/Engine.h"
#include "services/AtlasManager.h"
#include "stage/Label.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/TouchArea.h"
#include "ui/ScreenOrder.h"

namespace drevan {

void UiEmoji::OnCreate()
{
    instance = this;
    AtlasManager()->AddPackage("Emoji", "debugui", "UiEmoji");
    auto& canvas = Object().AddComponent<stage::Canvas>();
    canvas.order = ScreenOrder::kPanels + 1;
    panel = std::make_unique<Layout>(Object(), "ui://Emoji/Main");
    list = &panel->Get<stage::List>("list/content");
    view = &panel->Get<stage::ScrollView>("list");
    list->onShow = [this](int index, engine::SceneObject& item) {
        if (auto* label = item.FindComponent<stage::Label>("msg")) label->text = messages[index];
    };
    panel->Get<stage::Button>("n19").onClick = [this] { Hide(); };
    panel->Get<stage::Button>("n20").onClick = [this] {
        messages.clear();
        list->count = 0;
    };
    Hide();
}

void UiEmoji::OnDestroy()
{
    if (AtlasManager()) AtlasManager()->RemoveAltalsPackage("Emoji", "debugui", "UiEmoji");
}

void UiEmoji::AddMsg(std::string text)
{
    // Asked before the row is added, because a new row moves the end. The list follows new
    // messages only if it was at its end, so someone who has scrolled up keeps their place.
    const bool isAtEnd = view->IsAtEnd();
    messages.push_back(std::move(text));
    list->count = static_cast<int>(messages.size());
    if (isAtEnd) list->ScrollTo(list->count - 1);
}

} // namespace drevan
