/*
 * Connects a card's buttons to the story. OnCreate binds one button for each entry of storyID; a
 * click runs Select, which passes the ids to the script table through DialogueHelper and destroys
 * the card.
 */
#include "tutorial/story/ChoiceCardHelper.h"

#include "engine/Log.h"
#include "tutorial/story/DialogueHelper.h"

namespace drevan {

void ChoiceCardHelper::OnCreate()
{
    const auto bind = [this](const std::string& name, std::function<void()> action) {
        const engine::SceneObject* object = Object().FindBelow(name);
        if (auto* button = object ? object->GetComponent<stage::Button>() : nullptr)
            button->onClick = std::move(action);
    };
    for (int i = 0; i < int(storyID.size()); ++i)
        bind("Option" + std::to_string(i), [this, i] { Select(i); });
    bind("Return", [this] { Return(); });
}

void ChoiceCardHelper::Select(int option)
{
    const auto index = size_t(option);
    // The shorter list sets the limit: with three story ids and two player ids, option 2 is
    // refused.
    if (index >= std::min(storyID.size(), playerID.size()))
        return engine::Log::Error("{} has no option {}", Object().name, option);
    if (dialogueHelper) dialogueHelper->CallFunction("UpdateStoryByID", {storyID[index], playerID[index]});
    Object().Destroy();
}

void ChoiceCardHelper::Return() const
{
    if (title && title->onClick) title->onClick();
}

} // namespace drevan
