/*
 * Keeps one command factory per name and a list of views with the names they listen to.
 * ExecuteCommand chooses the receivers under the mutex but calls them after releasing it, so a
 * command or view may itself register, remove or send. A registered view and the controller point
 * to each other, and whichever is destroyed first clears the link on the other side.
 */
#include "engine/Controller.h"

#include "engine/Engine.h"
#include "engine/Facade.h"

#include <algorithm>

namespace drevan::engine {

MessageView::~MessageView()
{
    if (controller) controller->Unregister(*this);
}

Controller& Controller::Instance() { return Facade::Instance().controller; }

Controller::~Controller()
{
    for (const Listener& listener : listeners)
        listener.view->controller = nullptr;
}

void Controller::RegisterCommand(std::string_view name, CommandFactory make)
{
    std::lock_guard lock(mutex);
    commands.insert_or_assign(std::string(name), std::move(make));
}

void Controller::RemoveCommand(std::string_view name)
{
    std::lock_guard lock(mutex);
    if (const auto command = commands.find(name); command != commands.end()) commands.erase(command);
}

void Controller::RegisterViewCommand(MessageView& view, const std::vector<std::string>& names)
{
    std::lock_guard lock(mutex);
    auto listener = Find(view);
    // A view has a single entry however often it registers. The iterator is taken from insert
    // because growth may invalidate the old one.
    if (listener == listeners.end()) listener = listeners.insert(listener, {&view, {}});
    for (const std::string& name : names)
        if (!std::ranges::count(listener->names, name)) listener->names.push_back(name);
    view.controller = this;
}

void Controller::RemoveViewCommand(MessageView& view, const std::vector<std::string>& names)
{
    std::lock_guard lock(mutex);
    const auto listener = Find(view);
    if (listener == listeners.end()) return;
    // The entry stays even when no names are left, so that Unregister still finds it when the view
    // is destroyed.
    std::erase_if(listener->names, [&](const std::string& name) { return std::ranges::count(names, name) > 0; });
}

void Controller::ExecuteCommand(const Message& message)
{
    CommandFactory makeCommand;
    std::vector<MessageView*> views;
    {
        std::lock_guard lock(mutex);
        if (const auto command = commands.find(message.name); command != commands.end()) {
            // A copy, so the factory outlives the lock even if its name is removed or replaced
            // meanwhile.
            makeCommand = command->second;
        } else {
            for (const Listener& listener : listeners)
                if (std::ranges::count(listener.names, message.name)) views.push_back(listener.view);
        }
    }
    if (makeCommand) return makeCommand()->Execute(message);
    // The list was fixed above: a view that registers during this loop gets only later messages,
    // and one that has dropped the name is skipped.
    for (MessageView* view : views)
        if (Listens(*view, message.name)) view->OnMessage(message); // an earlier view may have closed this one
}

void Controller::Unregister(MessageView& view)
{
    std::lock_guard lock(mutex);
    listeners.erase(Find(view));
}

bool Controller::Listens(const MessageView& view, std::string_view name)
{
    std::lock_guard lock(mutex);
    const auto listener = Find(view);
    return listener != listeners.end() && std::ranges::count(listener->names, name) > 0;
}

std::vector<Controller::Listener>::iterator Controller::Find(const MessageView& view)
{
    return std::ranges::find(listeners, &view, &Listener::view);
}

} // namespace drevan::engine
