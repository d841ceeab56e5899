#include "stage/Window.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "stage/Graphics.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/TextField.h"
#include "stage/sound/Audio.h"

#include <cstdlib>
#include <GLES3/gl3.h>
#include <SDL.h>

namespace drevan::stage {

namespace {

constexpr Uint32 kSubsystems = SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER;
constexpr int kMouse = 0; ///< touch id of the mouse; fingers have higher ones

int FingerId(SDL_FingerID finger) { return 1 + int(finger % 0x7fffffff); }

std::string MouseName(Uint8 button)
{
    return button == SDL_BUTTON_LEFT    ? "Mouse left"
           : button == SDL_BUTTON_RIGHT ? "Mouse right"
                                        : "Mouse " + std::to_string(button);
}

/// Initialises SDL while XDG_RUNTIME_DIR is set. Without this variable, a library that SDL loads would print a message
/// of its own on machines without a display.
bool InitQuietly()
{
    constexpr const char* kFolder = "XDG_RUNTIME_DIR";
    const bool hasFolder = SDL_getenv(kFolder) != nullptr;
    if (!hasFolder) setenv(kFolder, "/tmp", 0);
    const bool isGood = SDL_InitSubSystem(kSubsystems) == 0;
    if (!hasFolder) unsetenv(kFolder);
    return isGood;
}

std::string PadName(const char* part) { return std::string("Pad ") + (part ? part : ""); }

void ListControllers(engine::Input& input)
{
    const size_t before = input.controllers.size();
    input.controllers.clear();
    for (int i = 0; i < SDL_NumJoysticks(); ++i)
        if (const char* name = SDL_IsGameController(i) ? SDL_GameControllerNameForIndex(i) : nullptr)
            input.controllers.emplace_back(name);
    if (before == 0 && !input.controllers.empty()) {
        engine::Log::Report("GameController Connected  {}", input.controllers.front());
        engine::Log::Report("Connected");
    }
    if (before > 0 && input.controllers.empty()) engine::Log::Report("Disconnected");
}

/// True if there is a touch screen. The touchpad of a laptop doesn't count.
bool HasTouchScreen()
{
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i)
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) return true;
    return false;
}

/// Returns the name of a key. The back key of a phone counts as Escape.
const char* NameOf(SDL_Scancode key)
{
    return SDL_GetScancodeName(key == SDL_SCANCODE_AC_BACK ? SDL_SCANCODE_ESCAPE : key);
}

/// Turns text input on while a text field is being edited, and off afterwards. On a phone this opens and closes the
/// on-screen keyboard.
void UpdateTextInput(engine::Engine& engine)
{
    const engine::SceneObject* focus = engine.Get<Pointer>().Selected();
    const auto* field = focus ? focus->GetComponent<TextField>() : nullptr;
    const bool isNeeded = field && field->IsWriting();
    if (isNeeded == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    isNeeded ? SDL_StartTextInput() : SDL_StopTextInput();
}

} // namespace

std::unique_ptr<Window> Window::Open(engine::Engine& engine, const std::string& title, int width, int height)
{
    std::unique_ptr<Window> window(new Window(engine));
    if (window->Create(title, width, height)) {
        engine.Get<Audio>().Open(); // sound comes with the window
        return window;
    }
    engine::Log::Error("Can't open a window with OpenGL ES 3: {}", SDL_GetError());
    return nullptr;
}

bool Window::Create(const std::string& title, int width, int height)
{
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");         // otherwise the back key closes the game
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // without a display, a window never gets the focus
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");               // touches and mouse events never imitate each other
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (!InitQuietly()) return false;
    // Without a display, SDL falls back to an invisible window. Only accept that if it was asked for.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER"))
        return SDL_SetError("no display") == 0;

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) return false;
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe"))
        engine::Log::Warning("The graphics card isn't used, which makes the game slow; its driver may be missing");
    SDL_DisableScreenSaver();  // users may watch a match without touching anything
    SDL_GL_SetSwapInterval(0); // the engine's clock limits the frame rate
    engine.Get<Graphics>().SetWindow(this);
    return true;
}

Window::~Window()
{
    if (context) {
        engine.Get<Graphics>().SetWindow(nullptr);
        SDL_GL_DeleteContext(context);
    }
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(kSubsystems);
}

bool Window::IsVisible() const
{
    return (SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) == 0;
}

void Window::MakeCurrent() { SDL_GL_MakeCurrent(window, context); }

std::pair<int, int> Window::Size() const
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {std::max(width, 1), std::max(height, 1)};
}

void Window::Show() { SDL_GL_SwapWindow(window); }

void Window::ReadInput(engine::Input& input)
{
    const auto [width, height] = Size();
    int unitsWide = 1, unitsHigh = 1; // mouse positions are in units of the desktop, not in pixels
    SDL_GetWindowSize(window, &unitsWide, &unitsHigh);
    /// Converts fractions of the window, from its top left corner, into pixels from its bottom left corner.
    const auto place = [width = float(width), height = float(height)](float x, float y) {
        return engine::Vector2{x * width, (1 - y) * height};
    };
    const auto mousePlace = [&](int x, int y) {
        return place((float(x) + 0.5f) / float(unitsWide), (float(y) + 0.5f) / float(unitsHigh));
    };

    if (HasTouchScreen()) input.Press("Touch screen");
    UpdateTextInput(engine);
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
        case SDL_QUIT: engine.Quit(); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) input.hasFocus = true;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.hasFocus = false; // SDL also releases all keys
            break;
        case SDL_APP_DIDENTERBACKGROUND: engine.Pause(true); break;
        case SDL_APP_DIDENTERFOREGROUND: engine.Pause(false); break;
        case SDL_KEYDOWN:
            input.Press(NameOf(event.key.keysym.scancode));
            input.Press("Keys in use"); // until the user touches the screen
            if (event.key.keysym.sym == SDLK_BACKSPACE) input.typed += '\b';
            if (event.key.keysym.sym == SDLK_RETURN) input.typed += '\n';
            break;
        case SDL_KEYUP: input.Release(NameOf(event.key.keysym.scancode)); break;
        case SDL_TEXTINPUT: input.typed += event.text.text; break;

        case SDL_MOUSEMOTION:
            input.mouse = mousePlace(event.motion.x, event.motion.y);
            input.MoveTouch(kMouse, input.mouse);
            break;
        case SDL_MOUSEWHEEL: input.wheel += event.wheel.preciseY; break;
        case SDL_MOUSEBUTTONDOWN:
            input.mouse = mousePlace(event.button.x, event.button.y);
            input.Press(MouseName(event.button.button));
            if (event.button.button == SDL_BUTTON_LEFT) input.BeginTouch(kMouse, input.mouse);
            break;
        case SDL_MOUSEBUTTONUP:
            input.Release(MouseName(event.button.button));
            if (event.button.button == SDL_BUTTON_LEFT) input.EndTouch(kMouse);
            break;
        case SDL_FINGERDOWN:
            input.Release("Keys in use");
            input.BeginTouch(FingerId(event.tfinger.fingerId), place(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERMOTION:
            input.MoveTouch(FingerId(event.tfinger.fingerId), place(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERUP: input.EndTouch(FingerId(event.tfinger.fingerId)); break;

        case SDL_CONTROLLERDEVICEADDED:
            SDL_GameControllerOpen(event.cdevice.which);
            ListControllers(input);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
            input.ReleaseAll("Pad ");
            ListControllers(input);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            const auto button = SDL_GameControllerButton(event.cbutton.button);
            const std::string name = PadName(SDL_GameControllerGetStringForButton(button));
            event.cbutton.state == SDL_PRESSED ? input.Press(name) : input.Release(name);
            break;
        }
        case SDL_CONTROLLERAXISMOTION: {
            const auto axis = SDL_GameControllerAxis(event.caxis.axis);
            input.SetAxis(PadName(SDL_GameControllerGetStringForAxis(axis)),
                          std::max(event.caxis.value / 32767.0f, -1.0f));
            break;
        }
        default: break;
        }
    }
}

} // namespace drevan::stage
