#include "Ball.h"

#include <algorithm>
#include <cmath>

namespace drevan::stadium {

namespace {

constexpr float kGolden = 1.618034f;
constexpr float kEdge = 1.0515f; ///< edge of an icosahedron whose corners are 1 from its centre

/// Returns the corners of an icosahedron, which are the centres of the ball's pentagons.
std::vector<Vec> Corners()
{
    std::vector<Vec> corners;
    for (const float a : {-1.0f, 1.0f})
        for (const float b : {-kGolden, kGolden})
            for (const Vec corner : {Vec{0, a, b}, {a, b, 0}, {b, 0, a}})
                corners.push_back(corner.Normalized());
    return corners;
}

bool AreNeighbours(Vec a, Vec b) { return std::abs((a - b).Length() - kEdge) < 0.01f; }

/// Adds a patch of the ball, as triangles around its centre.
void AddPatch(Facets& ball, float radius, Vec middle, std::vector<Vec> rim, Colour inner, Colour outer)
{
    middle = middle.Normalized();
    const Vec right = Cross(middle, rim[0]).Normalized(), up = Cross(right, middle);
    std::ranges::sort(rim, {}, [&](Vec p) { return std::atan2(Dot(p, up), Dot(p, right)); });
    for (size_t i = 0; i < rim.size(); ++i)
        for (const auto& [place, colour] :
             {std::pair(middle, inner), {rim[i], outer}, {rim[(i + 1) % rim.size()], outer}}) {
            ball.triangles.push_back(uint32_t(ball.vertices.size()));
            ball.vertices.push_back({place.Normalized() * radius, place.Normalized(), 0, 0, stage::ToBytes(colour)});
        }
}

} // namespace

Facets MakeBall(float radius)
{
    Facets ball;
    const std::vector<Vec> corners = Corners();
    const auto third = [](Vec a, Vec b) { return a * (2 / 3.0f) + b * (1 / 3.0f); }; // a third of the way from a to b
    for (const Vec a : corners) {
        std::vector<Vec> rim;
        for (const Vec b : corners)
            if (AreNeighbours(a, b)) rim.push_back(third(a, b));
        AddPatch(ball, radius, a, rim, {0.07f, 0.07f, 0.08f}, {0.1f, 0.1f, 0.11f});
    }
    for (size_t i = 0; i < corners.size(); ++i)
        for (size_t j = i + 1; j < corners.size(); ++j)
            for (size_t k = j + 1; k < corners.size(); ++k) {
                const Vec a = corners[i], b = corners[j], c = corners[k];
                if (!AreNeighbours(a, b) || !AreNeighbours(b, c) || !AreNeighbours(a, c)) continue;
                AddPatch(ball, radius, a + b + c,
                         {third(a, b), third(b, a), third(b, c), third(c, b), third(c, a), third(a, c)}, {},
                         {0.8f, 0.8f, 0.81f});
            }
    return ball;
}

} // namespace drevan::stadium
