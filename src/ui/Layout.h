#pragma once

#include "engine/SceneObject.h"
#include "engine/Timers.h"

#include <array>
#include <string>
#include <string_view>
#include <typeinfo>

namespace drevan {

namespace stage {
class Pages;
}

/// A prefab on a screen, and the parts of it that code works with. A derived class looks up each part once, by its type
/// and path:
///
///     struct ScoreBoard : Layout {
///         explicit ScoreBoard(engine::SceneObject& screen) : Layout(screen, "ui://Match/ScoreBoard") {}
///         stage::Label &clock = Get<stage::Label>("Clock"), &score = Get<stage::Label>("Score");
///     };
///
/// If the prefab lacks some of the parts, invisible ones take their places, and one line in the log names them all.
class Layout {
public:
    /// Creates the prefab on the screen, in front of what is already there.
    Layout(engine::SceneObject& screen, std::string_view prefab);
    /// Uses an object that already exists.
    explicit Layout(engine::SceneObject& object) : prefab(object.name), object(object) {}
    ~Layout() { Report(); }
    Layout(const Layout&) = delete;
    Layout& operator=(const Layout&) = delete;

    engine::SceneObject& Object() const { return object; }
    /// Returns a component of the object at the given path, or of the prefab's top object if the path is empty.
    template <class T>
    T& Get(std::string_view path = {})
    {
        const engine::SceneObject* part = path.empty() ? &object : object.Find(path);
        T* found = part ? part->GetComponent<T>() : nullptr;
        return found ? *found : MakeStandIn(path, typeid(T)).template AddComponent<T>();
    }
    /// Returns the object at the given path, which has to have a widget.
    engine::SceneObject& GetObject(std::string_view path);
    /// Returns the Pages with the given name; an object can have several.
    stage::Pages& GetPages(std::string_view path, std::string_view name);
    /// Returns components with numbered paths: `path` followed by `first`, by the next number and so on.
    template <class T, size_t count>
    std::array<T*, count> GetRow(const std::string& path, size_t first = 0)
    {
        std::array<T*, count> row;
        for (size_t i = 0; i < count; ++i)
            row[i] = &Get<T>(path + std::to_string(first + i));
        return row;
    }

private:
    engine::SceneObject& MakeStandIn(std::string_view path, const std::type_info& type);
    void Report();

    const std::string prefab;
    engine::SceneObject& object;
    engine::SceneObject* standIns = nullptr;
    std::string missing;
    engine::Timer report; ///< calls Report in the next frame, when all parts have been looked up
};

} // namespace drevan
