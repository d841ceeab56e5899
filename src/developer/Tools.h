#pragma once

#include "engine/Handle.h"
#include "services/Base.h"

#include <memory>

namespace drevan {

enum class EScene;

/// The developers' menu, which `--tools` puts over every scene: a column of buttons that open and close tools, try the
/// panels that say when to wait, and lead to the scenes for clips and cameras. Others add a row of the table in
/// Tools.cpp.
class Tools : public Base {
public:
    /// Lets prefabs name what is in this layer, and scenes be loaded.
    static void Register(engine::Engine& engine);

    /// Adds a component, or removes the one that is there and gives null.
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
    void ToggleTouches();
    void ToggleJoystick();
    void LoadScene(const char* name);
    /// Its menus go, which would lie over the next one.
    void LeaveScene(EScene next);

protected:
    void OnStart() override;

private:
    void AddCanvas(engine::SceneObject& object) const;
    void ToggleMenu();

    engine::Handle<engine::SceneObject> menu, packages, score, marks, touches, joystick;
};

} // namespace drevan
