#pragma once

#include "engine/Component.h"
#include "stage/Camera.h"
#include "stage/screen/Rect.h"

namespace drevan::stage {

class DrawList;

/// A screen: shows what lies below its object, in the order of the tree and over the pictures of the cameras. It is as
/// large as the window, measured in units of its design.
class Canvas : public engine::Component {
public:
    int order = 0;                     ///< higher ones cover lower ones
    engine::Handle<Camera> camera;     ///< later cameras draw over the canvas too; without one none does
    engine::Vector2 design{1280, 720}; ///< all of it always has room
    bool isDownward = false;           ///< places count from the top left corner, y downward
    float fieldOfView = 0;             ///< in degrees, for what is turned or stands nearer; 0 when all is flat

    /// In units.
    engine::Vector2 Size() const { return size; }
    bool IsShown() const;
    View GetView(int pixelWidth, int pixelHeight) const;

    static void Describe(auto& fields)
    {
        fields.Field("order", &Canvas::order)
            .Field("camera", &Canvas::camera)
            .Field("design", &Canvas::design)
            .Field("isDownward", &Canvas::isDownward)
            .Field("fieldOfView", &Canvas::fieldOfView);
    }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class Graphics;

    /// Puts all widgets where they belong.
    void Arrange(int pixelWidth, int pixelHeight, int64_t newPicture);
    void Arrange(engine::SceneObject& object, const Rect& around);
    void Draw(DrawList& list) const;
    static void Draw(const engine::SceneObject& object, DrawList& list);

    engine::Vector2 size;
    int64_t picture = 0; ///< which one it was arranged for
};

} // namespace drevan::stage
