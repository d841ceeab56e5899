/*
 * Checks how Facade keeps managers under a key, as components in the engine's scene, and how it
 * passes messages to a command or to the views registered with Controller. The receivers append to
 * one string, which the tests empty after each comparison.
 */
#include "engine/Facade.h"
#include "engine/Engine.h"

#include <gtest/gtest.h>

using namespace drevan::engine;

namespace {

// Unrelated to Component, so that finding a Manager as a Greeter needs a cast from one base to the
// other.
struct Greeter {
    virtual ~Greeter() = default;
};
struct Manager : Component, Greeter {};

std::string received;

struct Command : ControllerCommand {
    void Execute(const Message& message) override { received += "command" + std::any_cast<std::string>(message.body); }
};
struct Window : MessageView {
    void OnMessage(const Message& message) override
    {
        received += message.name;
        other.reset();
    }
    std::unique_ptr<Window> other;
};

} // namespace

TEST(Facade, ManagersAreFoundByKeyAndKind)
{
    Engine engine;
    Facade& facade = Facade::Instance();
    Manager& manager = facade.AddManager<Manager>("PanelManager");
    // A key that is taken returns its manager, so "GameManager" still has only one component.
    EXPECT_EQ(&facade.AddManager<Manager>("PanelManager"), &manager);
    EXPECT_EQ(engine.scene.Find("GameManager")->GetComponents<Component>().size(), 1u);
    EXPECT_EQ(facade.GetManager<Greeter>("PanelManager"), &manager);
    // A manager of another kind gives null, as does a key in another case.
    EXPECT_EQ(facade.GetManager<Facade>("PanelManager"), nullptr);
    EXPECT_EQ(facade.GetManager<Manager>("panelManager"), nullptr);

    facade.RemoveManager("PanelManager");
    EXPECT_EQ(facade.GetManager<Manager>("PanelManager"), nullptr);
    EXPECT_NE(&facade.AddManager<Manager>("PanelManager"), &manager);
}

TEST(Facade, MessagesGoToTheCommandOrTheViews)
{
    Engine engine;
    Facade& facade = Facade::Instance();
    Window first;
    first.other = std::make_unique<Window>();
    Controller::Instance().RegisterViewCommand(first, {"Goal", "End", "Goal"});
    Controller::Instance().RegisterViewCommand(*first.other, {"Goal"});

    facade.SendMessageCommand("Goal"); // the first view destroys the second before it gets the message
    // The first view named "Goal" twice but gets the message once. The second is destroyed before
    // its turn and must no longer be called.
    EXPECT_EQ(std::exchange(received, {}), "Goal");

    facade.RegisterCommand<Command>("Goal");
    // A command takes the message in place of the views. The body has to be a std::string, since
    // any_cast would throw for a plain literal.
    facade.SendMessageCommand("Goal", std::string("!"));
    EXPECT_EQ(std::exchange(received, {}), "command!");

    facade.RemoveCommand("Goal");
    Controller::Instance().RemoveViewCommand(first, {"Goal"});
    facade.SendMessageCommand("Goal");
    // Without the command the views are asked again, and the first one is still registered for
    // "End".
    facade.SendMessageCommand("End");
    EXPECT_EQ(std::exchange(received, {}), "End");
}
