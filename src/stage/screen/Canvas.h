#pragma once

#include "engine/Component.h"
#include "stage/Camera.h"
#include "stage/screen/Rect.h"

#include <utility>

namespace drevan::stage {

class DrawList;

/// A screen of the user interface. Shows everything below its object, in tree order and on top of what the
/// cameras show. It fills the window or its camera's target, and is measured in canvas units, which `design` defines.
class Canvas : public engine::Component {
public:
    int order = 0;                 ///< higher orders cover lower ones
    engine::Handle<Camera> camera; ///< cameras with a higher order draw over the canvas; without a camera, none do
    /// If not 0, the canvas stands in the world at this distance from its camera, in metres: nearer things cover it,
    /// and rotated widgets are seen in perspective. With 0 it's flat and covers everything that its camera sees.
    float distance = 0;
    engine::Vector2 design{1280, 720}; ///< area in canvas units that always fits into the window
    bool isDownward = false;           ///< positions count from the top left corner, with y downward

    /// Returns the size in canvas units.
    engine::Vector2 Size() const { return size; }
    /// True if the canvas and its camera are enabled and active.
    bool IsShown() const;
    /// Returns the value by which canvases are sorted. Higher ones cover lower ones.
    std::pair<int, int> SortKey() const;
    /// Returns the canvas that an object belongs to, or null.
    static Canvas* Of(const engine::SceneObject& object);
    bool StandsInWorld() const { return distance > 0 && camera; }
    View GetView(int pixelWidth, int pixelHeight) const;
    /// Updates the places of all widgets now, not only with the next frame.
    void Arrange();

    static void Describe(auto& fields)
    {
        fields.Field("order", &Canvas::order)
            .Field("camera", &Canvas::camera)
            .Field("distance", &Canvas::distance)
            .Field("design", &Canvas::design)
            .Field("isDownward", &Canvas::isDownward);
    }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class Graphics;

    void Arrange(int pixelWidth, int pixelHeight, int64_t newFrameNumber);
    void Arrange(engine::SceneObject& object, const Rect& around);
    void Draw(DrawList& list) const;
    static void Draw(const engine::SceneObject& object, DrawList& list);

    engine::Vector2 size;
    int64_t frameNumber = 0; ///< number of the frame for which the widgets were last placed
};

} // namespace drevan::stage
