#pragma once

#include "engine/Handle.h"
#include "services/Base.h"

#include <memory>

namespace drevan {

enum class EScene;

/// The developers' menu, which `--tools` shows over every scene. Its buttons open and close tools, try out windows and
/// messages, and lead to the scenes for clips and cameras. A new button needs a row in the table of Tools.cpp.
class Tools : public Base {
public:
    /// Registers the components of this layer for use in prefabs, and defines the developers' scenes.
    static void Register(engine::Engine& engine);

    /// Adds a component and returns it. If there already is one, removes it and returns null.
    template <class T>
    T* Toggle()
    {
        auto* open = Object().GetComponent<T>();
        if (!open) return &Object().AddComponent<T>();
        open->Destroy();
        return nullptr;
    }
    void TogglePackages();
    void ToggleScore();
    void ToggleMarks();
    void ToggleButtonLog();
    void ToggleJoystick();
    void LoadScene(const char* name);
    /// Closes the menus of the current scene, which would otherwise cover the next one.
    void LeaveScene(EScene next);

protected:
    void OnStart() override;

private:
    void AddCanvas(engine::SceneObject& object) const;
    void ToggleMenu();

    engine::Handle<engine::SceneObject> menu, packages, score, marks, buttonLog, joystick;
};

} // namespace drevan
