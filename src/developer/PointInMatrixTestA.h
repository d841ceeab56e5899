#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "math/IntVector3.h"

#include <array>

namespace drevan {

/// For developers: shows the rectangle around the line between two markers and whether a third one lies inside, by two
/// ways to test it. (A matrix is an area with four corners here.)
class PointInMatrixTestA : public engine::Component {
public:
    using Matrix = std::array<IntVector3, 4>;

    /// The one that started last, or null.
    static PointInMatrixTestA* Instance() { return instance.Get(); }

    /// A point on a side is inside.
    static bool IsPointInMatrix(IntVector3 p, const Matrix& corners);
    /// A point on a side is outside.
    static bool IsPointInMatrixFvec(IntVector3 p, const Matrix& corners);

    /// Puts the markers there. From then on they are no longer read.
    void SetPosition(IntVector3 org, IntVector3 a, IntVector3 b);

    // To be set before the first frame.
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
