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

/// What is sent through the facade.
struct Message {
    std::string name;
    std::any body;
};

/// Handles one kind of message; a new instance is made for each.
class ControllerCommand {
public:
    virtual ~ControllerCommand() = default;
    virtual void Execute(const Message& message) = 0;
};

class Controller;

/// Hears the messages whose names it is registered for, until it is destroyed.
class MessageView {
public:
    MessageView() = default;
    MessageView(const MessageView&) {} // a copy listens to nothing yet
    MessageView& operator=(const MessageView&) { return *this; }
    virtual ~MessageView();
    virtual void OnMessage(const Message& message) = 0;

private:
    friend class Controller;
    Controller* controller = nullptr;
};

/// Brings each message to the command registered under its name or, without one, to all views that listen to it: at
/// once and on the sender's thread. Any thread may send and register.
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
    void RegisterCommand(std::string_view name, std::function<std::unique_ptr<ControllerCommand>()> make);
    void RemoveCommand(std::string_view name);

    void RegisterViewCommand(MessageView& view, const std::vector<std::string>& names);
    void RemoveViewCommand(MessageView& view, const std::vector<std::string>& names);

    void ExecuteCommand(const Message& message);

private:
    friend class MessageView;
    void Forget(MessageView& view);
    bool Listens(MessageView& view, std::string_view name) const;

    mutable std::mutex mutex;
    std::map<std::string, std::function<std::unique_ptr<ControllerCommand>()>, std::less<>> commands;
    struct Listener {
        MessageView* view;
        std::vector<std::string> names;
    };
    std::vector<Listener> listeners; ///< oldest first
};

} // namespace drevan::engine
