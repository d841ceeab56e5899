/*
 * Ties a panel's component to the messages it listens to and to the life of its object. Init
 * registers the names in MessageList, which a derived class must have filled by then, and Close
 * removes them and destroys the object. The Read functions turn the untyped body of a message into
 * texts or a number.
 */
#include "ui/View.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "script/Value.h"

namespace drevan {

void View::Init(PanelType panelType)
{
    PanleType = panelType;
    RemoveMessage(*this, MessageList); // Init may be called again
    RegisterMessage(*this, MessageList);
}

void View::Close()
{
    // The flag and the empty handles are set before the object is destroyed, so whoever still
    // holds the view can tell that it is closed.
    isClosed = true;
    UIPanel = nullptr;
    child = nullptr;
    RemoveMessage(*this, MessageList);
    Object().Destroy();
}

engine::SceneObject& View::Main() const { return *Object().Find("Main"); }

std::vector<std::string> View::ReadTexts(const engine::Message& message, size_t least)
{
    std::vector<std::string> texts;
    if (const auto* text = std::any_cast<std::string>(&message.body)) texts = {*text};
    if (const auto* list = std::any_cast<std::vector<std::string>>(&message.body)) texts = *list;
    if (const auto* table = std::any_cast<script::Table>(&message.body))
        texts = script::Value(*table).As<std::vector<std::string>>();
    // A body of none of these types leaves the list empty. With least = 2, a single text is too
    // few and gives an empty result, not a partial one, so callers can test for empty before
    // indexing.
    if (texts.size() >= least) return texts;
    engine::Log::Error("The message {} has too few texts", message.name);
    return {};
}

std::optional<int> View::ReadNumber(const engine::Message& message)
{
    if (const int* number = std::any_cast<int>(&message.body)) return *number;
    engine::Log::Error("The message {} has no number", message.name);
    return {};
}

} // namespace drevan
