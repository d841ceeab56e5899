#pragma once

#include "engine/Component.h"
#include "stage/Camera.h"
#include "stage/screen/Rect.h"

#include <utility>

namespace drevan::stage {

class DrawList;

/// A screen: shows what lies below its object, in the order of the tree and over the pictures of the cameras. It is as
/// large as the window, measured in units of its design.
class Canvas : public engine::Component {
public:
    int order = 0;                 ///< higher ones cover lower ones
    engine::Handle<Camera> camera; ///< later cameras draw over the canvas too; without one none does
    /// So many metres before its camera it stands in the world: what is nearer covers it, and what is turned is seen
    /// from the side. With 0 it is flat and lies over all that its camera sees.
    float distance = 0;
    engine::Vector2 design{1280, 720}; ///< all of it always has room
    bool isDownward = false;           ///< places count from the top left corner, y downward

    /// In units.
    engine::Vector2 Size() const { return size; }
    /// It and its camera are on.
    bool IsShown() const;
    /// Higher ones cover lower ones.
    std::pair<int, int> Height() const;
    /// The one on which an object lies, or null.
    static Canvas* Of(const engine::SceneObject& object);
    bool StandsInWorld() const { return distance > 0 && camera; }
    View GetView(int pixelWidth, int pixelHeight) const;
    /// Puts all widgets where they belong, which otherwise happens with each picture.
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

    void Arrange(int pixelWidth, int pixelHeight, int64_t newPicture);
    void Arrange(engine::SceneObject& object, const Rect& around);
    void Draw(DrawList& list) const;
    static void Draw(const engine::SceneObject& object, DrawList& list);

    engine::Vector2 size;
    int64_t picture = 0; ///< which one it was arranged for
};

} // namespace drevan::stage
