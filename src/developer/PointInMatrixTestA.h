#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "math/IntVector3.h"

#include <array>

namespace drevan {

/// An experiment for developers: draws a rectangle around the line between two markers, and shows whether a third
/// marker lies inside, tested in two ways. A "matrix" is an area with four corners here.
class PointInMatrixTestA : public engine::Component {
public:
    using Matrix = std::array<IntVector3, 4>;

    /// Returns the instance that started last, or null.
    static PointInMatrixTestA* Instance() { return instance.Get(); }

    /// True if a point is inside the area or on its edge.
    static bool IsPointInMatrix(IntVector3 p, const Matrix& corners);
    /// True if a point is inside the area, but not on its edge.
    static bool IsPointInMatrixFvec(IntVector3 p, const Matrix& corners);

    /// Moves the markers. From then on their positions are no longer read from the scene.
    void SetPosition(IntVector3 org, IntVector3 a, IntVector3 b);

    // Have to be set before the first frame.
    engine::Handle<engine::SceneObject> Org;     ///< the tested point
    engine::Handle<engine::SceneObject> PlayerA; ///< one end of the line
    engine::Handle<engine::SceneObject> PlayerB; ///< the other end
    std::array<engine::Handle<engine::SceneObject>, 4> Corners;

    bool InsideBySFix = false;
    bool InsideByVector = false;

protected:
    void OnStart() override { instance = this; }
    void OnFrame() override;

private:
    void PlaceCorners();
    void Draw() const;

    static inline engine::Handle<PointInMatrixTestA> instance;

    IntVector3 point;
    IntVector3 point1;
    IntVector3 point2;
    Matrix matrix;
    bool placedByCall = false;
};

} // namespace drevan
