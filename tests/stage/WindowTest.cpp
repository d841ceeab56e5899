/*
 * Checks how a window turns SDL events into the engine's input. The first test pushes events into
 * SDL's queue and runs a frame, in which a component copies the input for the checks that follow.
 * Its sections build on each other, because the W key and the mouse button stay down to the end.
 * The second test checks that opening a window fails without a display.
 */
#include "stage/Window.h"

#include "engine/Log.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>
#include <SDL.h>

#include <stdlib.h>

using namespace drevan;
using namespace drevan::stage;

namespace {

void PushKey(SDL_Scancode key, bool isDown)
{
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.scancode = key;
    SDL_PushEvent(&event);
}

} // namespace

TEST(Window, ReadsKeysTouchesAndControllers)
{
    // SDL chooses its video driver when video starts, so this must come before the window is
    // opened.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestStage stage;
    engine::Engine& engine = stage.engine;
    const auto window = Window::Open(engine, "Test", 320, 200);
    ASSERT_TRUE(window);
    const int pad = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(pad, 0) << SDL_GetError();
    SDL_Joystick* stick = SDL_JoystickOpen(pad);

    PushKey(SDL_SCANCODE_W, true);
    PushKey(SDL_SCANCODE_SPACE, true);
    // Space goes down and up before the same frame, so it must count as pressed but no longer as
    // held.
    PushKey(SDL_SCANCODE_SPACE, false);
    engine::Input seen;
    struct Reader : engine::Component {
        explicit Reader(engine::Input& seen) : seen(seen) {}
        void OnFrame() override { seen = GetEngine().input; }
        engine::Input& seen;
    };
    engine.scene.Create("Reader").AddComponent<Reader>(seen);
    engine.Frame(0.02);
    EXPECT_TRUE(seen.IsHeld("W") && seen.WasPressed("W"));
    EXPECT_TRUE(!seen.IsHeld("Space") && seen.WasPressed("Space"));
    EXPECT_EQ(engine.Get<Graphics>().ScreenWidth(), 320);
    ASSERT_EQ(seen.controllers.size(), 1u);

    SDL_Event mouse{};
    mouse.type = SDL_MOUSEBUTTONDOWN;
    mouse.button.button = SDL_BUTTON_LEFT;
    mouse.button.x = 10;
    mouse.button.y = 20;
    SDL_PushEvent(&mouse);
    SDL_Event finger{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.fingerId = 5;
    finger.tfinger.x = finger.tfinger.y = 0.25f;
    SDL_PushEvent(&finger);
    engine.Frame(0.02);
    ASSERT_EQ(seen.touches.size(), 2u);
    // SDL counts y from the top and the engine from the bottom. A mouse position means the middle
    // of its pixel: 200 - 20 - 0.5 = 179.5. A finger's position is a share of the window: 0.25 *
    // 320 = 80 and 0.75 * 200 = 150.
    EXPECT_EQ(seen.touches[0].position, (engine::Vector2{10.5f, 179.5f}));
    EXPECT_EQ(seen.touches[1].position, (engine::Vector2{80, 150}));
    finger.type = SDL_FINGERUP;
    SDL_PushEvent(&finger);
    engine.Frame(0.02);
    EXPECT_EQ(seen.touches[0].phase, engine::Touch::Phase::Stays);
    // A touch that has ended is still listed for one frame, so that components can react to it.
    EXPECT_EQ(seen.touches[1].phase, engine::Touch::Phase::Ended);
    engine.Frame(0.02);
    EXPECT_EQ(seen.touches.size(), 1u);

    SDL_JoystickSetVirtualButton(stick, SDL_CONTROLLER_BUTTON_A, 1);
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_LEFTX, -32768);
    engine.Frame(0.02);
    EXPECT_TRUE(seen.IsHeld("W") && !seen.WasPressed("W"));
    EXPECT_TRUE(seen.IsHeld("Pad a"));
    EXPECT_EQ(seen.Axis("Pad leftx"), -1);

    SDL_JoystickClose(stick);
    SDL_JoystickDetachVirtual(pad);
    // The test has released neither the button nor the axis, so removing the controller must reset
    // both.
    engine.Frame(0.02);
    EXPECT_FALSE(seen.IsHeld("Pad a"));
    EXPECT_EQ(seen.Axis("Pad leftx"), 0);

    SDL_Event close{};
    close.type = SDL_QUIT;
    SDL_PushEvent(&close);
    engine.Run(); // returns because of SDL_QUIT
}

TEST(Window, NeedsADisplay)
{
    // The test above sets SDL_VIDEODRIVER for the whole process, and with it a window would open
    // even without a display.
    for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"})
        unsetenv(name);
    engine::Engine engine;
    const engine::LogCapture log;
    EXPECT_EQ(Window::Open(engine, "Test"), nullptr);
    EXPECT_EQ(log.Lines().size(), 1u);
}
