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

/// A prefab on a screen, and the parts of it that code fills. Each is looked up once, with its type, where it is named:
///
///     struct ScoreBoard : Layout {
///         explicit ScoreBoard(engine::SceneObject& screen) : Layout(screen, "ui://Match/ScoreBoard") {}
///         stage::Label &clock = Get<stage::Label>("Clock"), &score = Get<stage::Label>("Score");
///     };
///
/// One error line names all that the prefab lacks. Empty parts that nobody sees take their places.
class Layout {
public:
    /// Puts the prefab on the screen, above what is there.
    Layout(engine::SceneObject& screen, std::string_view prefab);
    /// Of one that is there already.
    explicit Layout(engine::SceneObject& object) : prefab(object.name), object(object) {}
    ~Layout() { Report(); }
    Layout(const Layout&) = delete;
    Layout& operator=(const Layout&) = delete;

    engine::SceneObject& Object() const { return object; }
    /// The component of the object at that path, or of the prefab's own one.
    template <class T>
    T& Get(std::string_view path = {})
    {
        const engine::SceneObject* part = path.empty() ? &object : object.Find(path);
        T* found = part ? part->GetComponent<T>() : nullptr;
        return found ? *found : MakeStandIn(path, typeid(T)).template AddComponent<T>();
    }
    /// The object at that path, one with a widget.
    engine::SceneObject& GetObject(std::string_view path);
    /// The pages of that name, of which an object can have several.
    stage::Pages& GetPages(std::string_view path, std::string_view name);
    /// Those whose paths end with `first`, the next number and so on.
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
    engine::Timer report; ///< once all have been asked for
};

} // namespace drevan
