/*
 * Tests in two ways whether a point lies in a rectangle around the line between two markers. Each
 * frame takes the three points from the scene, unless SetPosition has supplied them, then places
 * the corners, runs both tests and draws the outline with the results. The tests read `matrix`, so
 * PlaceCorners has to come before them.
 */
#include "developer/PointInMatrixTestA.h"

#include "engine/Engine.h"

namespace drevan {

namespace {

/// The sign of the result tells on which side of the line from a to b a point lies.
int64_t Cross2D(IntVector3 a, IntVector3 b, IntVector3 p)
{
    // Each product is divided by 10000 on its own and rounded towards 0, so a product below 10000
    // counts as 0.
    return (p.y - a.y) * (b.x - a.x) / 10000 - (b.y - a.y) * (p.x - a.x) / 10000;
}

// A 0 means that the point is on the line, and it fits either side. This is what includes the
// edge.
bool AreOnOneSide(int64_t a, int64_t b) { return (a >= 0 && b >= 0) || (a <= 0 && b <= 0); }
bool AreStrictlyOnOneSide(int64_t a, int64_t b) { return (a > 0 && b > 0) || (a < 0 && b < 0); }

} // namespace

bool PointInMatrixTestA::IsPointInMatrix(IntVector3 p, const Matrix& q)
{
    // Opposite edges run in opposite directions, so a point between them is on the same side of
    // both. This needs corners in order around the area. For (0, 0), (4, 0), (4, 2), (0, 2) in
    // metres, the point (1, 1) gives two positive values for the first pair, but (1, 3) gives a
    // positive and a negative one.
    return AreOnOneSide(Cross2D(q[0], q[1], p), Cross2D(q[2], q[3], p)) &&
           AreOnOneSide(Cross2D(q[1], q[2], p), Cross2D(q[3], q[0], p));
}

bool PointInMatrixTestA::IsPointInMatrixFvec(IntVector3 p, const Matrix& q)
{
    // The sign is the reverse of that in Cross2D, which doesn't matter, since only signs from the
    // same formula are compared.
    const auto side = [&](int from, int to) { return IntVector3::Cross(p - q[from], q[to] - q[from]).z; };
    return AreStrictlyOnOneSide(side(0, 1), side(2, 3)) && AreStrictlyOnOneSide(side(1, 2), side(3, 0));
}

void PointInMatrixTestA::SetPosition(IntVector3 org, IntVector3 a, IntVector3 b)
{
    // Stays set, so OnFrame keeps the exact integers instead of reading rounded positions back
    // from the scene.
    placedByCall = true;
    point = org;
    point1 = a;
    point2 = b;
    Org->transform.SetPosition(org.ToEngineVector());
    PlayerA->transform.SetPosition(a.ToEngineVector());
    PlayerB->transform.SetPosition(b.ToEngineVector());
}

void PointInMatrixTestA::OnFrame()
{
    if (!placedByCall) {
        point = IntVector3::FromEngineVector(Org->transform.Position());
        point1 = IntVector3::FromEngineVector(PlayerA->transform.Position());
        point2 = IntVector3::FromEngineVector(PlayerB->transform.Position());
    }
    PlaceCorners();
    InsideBySFix = IsPointInMatrix(point, matrix);
    InsideByVector = IsPointInMatrixFvec(point, matrix);
    Draw();
}

void PointInMatrixTestA::PlaceCorners()
{
    constexpr SFix kHalfWidth = SFix::kDotFive;
    // A quarter turn from the direction of the line, so the offsets x and y lead to its long
    // sides.
    const SFix across = (point2 - point1).Heading() + SFix::kPiOver2;
    const SFix x = kHalfWidth * SFix::Cos(across);
    const SFix y = kHalfWidth * SFix::Sin(across);
    for (size_t i = 0; i < matrix.size(); ++i) {
        // The signs -1, 1, 1, -1 lead around the rectangle, as the tests require. Alternating
        // signs would make two edges cross.
        const int side = i == 0 || i == 3 ? -1 : 1;
        const IntVector3 end = i < 2 ? point1 : point2;
        // The offsets are in metres, the points in units of 0.1 mm: 0.5 becomes 5000.
        matrix[i] = IntVector3::FromSFix3(end.x + x * side * 10000, end.y + y * side * 10000, 0);
        const engine::Vector3 marker = (i < 2 ? PlayerA : PlayerB)->transform.Position();
        Corners[i]->transform.SetPosition({SFix::ToFloat(marker.x + x * side), 0, SFix::ToFloat(marker.z + y * side)});
    }
}

void PointInMatrixTestA::Draw() const
{
    engine::DebugDrawing& drawing = GetEngine().debugDrawing;
    for (size_t i = 0; i < Corners.size(); ++i) {
        // The remainder joins the last corner to the first and so closes the outline.
        const auto& next = Corners[(i + 1) % Corners.size()];
        drawing.lines.push_back({Corners[i]->transform.Position(), next->transform.Position(), {}});
    }
    drawing.labels.push_back({InsideBySFix ? "True" : "False", 10, 120, 960, 50});
    drawing.labels.push_back({InsideByVector ? "True" : "False", 30, 200, 960, 50});
}

} // namespace drevan
