#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// A message that is sent through the facade.
struct Message {
    std::string name;
    std::any body;
};

/// The handler for one kind of message. Each message gets a new instance.
class ControllerCommand {
public:
    virtual ~ControllerCommand() = default;
    virtual void Execute(const Message& message) = 0;
};

class Controller;

/// A listener that gets all messages for whose names it is registered. It must not be destroyed while another thread
/// sends it a message.
class MessageView {
public:
    MessageView() = default;
    MessageView(const MessageView&) {} // a copy isn't registered for anything
    MessageView& operator=(const MessageView&) { return *this; }
    virtual ~MessageView();
    virtual void OnMessage(const Message& message) = 0;

private:
    friend class Controller;
    Controller* controller = nullptr;
};

using CommandFactory = std::function<std::unique_ptr<ControllerCommand>()>;

/// Passes each message to the command that is registered for its name or, if there is none, to all views that listen to
/// it. This happens at once and on the sender's thread. Any thread may send and register.
class Controller {
public:
    static Controller& Instance();

    Controller() = default;
    ~Controller();

    template <class Command>
    void RegisterCommand(std::string_view name)
    {
        RegisterCommand(name, [] { return std::unique_ptr<ControllerCommand>(new Command); });
    }
    void RegisterCommand(std::string_view name, CommandFactory make);
    void RemoveCommand(std::string_view name);

    void RegisterViewCommand(MessageView& view, const std::vector<std::string>& names);
    void RemoveViewCommand(MessageView& view, const std::vector<std::string>& names);

    void ExecuteCommand(const Message& message);

private:
    friend class MessageView;

    struct Listener {
        MessageView* view;
        std::vector<std::string> names;
    };

    void Unregister(MessageView& view);
    bool Listens(const MessageView& view, std::string_view name);
    std::vector<Listener>::iterator Find(const MessageView& view);

    std::mutex mutex; ///< held while the registries are read or changed, never while a command or view runs
    std::map<std::string, CommandFactory, std::less<>> commands;
    std::vector<Listener> listeners; ///< oldest first
};

} // namespace drevan::engine
