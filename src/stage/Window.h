#pragma once

#include <memory>
#include <string>
#include <utility>

struct SDL_Window;

namespace drevan::engine {
class Engine;
class Input;
} // namespace drevan::engine

namespace drevan::stage {

class Graphics;

/// The window of the application. Shows what the engine's cameras see, plays its sounds and passes the user's input to
/// the engine. Closing it ends the program.
class Window {
public:
    /// Opens a window. Returns null, after logging an error, if the machine has no display or no OpenGL ES 3.
    static std::unique_ptr<Window> Open(engine::Engine& engine, const std::string& title, int width = 1280,
                                        int height = 720);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

private:
    friend class Graphics;

    explicit Window(engine::Engine& engine) : engine(engine) {}
    bool Create(const std::string& title, int width, int height);
    void ReadInput(engine::Input& input);
    /// False while the window is minimised or hidden.
    bool IsVisible() const;
    void MakeCurrent();
    std::pair<int, int> Size() const;
    void Show();

    engine::Engine& engine;
    SDL_Window* window = nullptr;
    void* context = nullptr;
};

} // namespace drevan::stage
