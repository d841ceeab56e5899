/*
 * Thins out a triangle surface by quadric edge collapse and returns a copy at each requested size.
 * For each point, the Simplifier sums up the planes of its triangles and walls along borders, and
 * queues a plan with a cost for merging the two ends of an edge. Run takes the cheapest plan,
 * drops it if an end has changed since or the shape would suffer, and otherwise applies it and
 * plans the edges around the merged point anew. One Simplifier serves all counts, so each result
 * goes on from the one before.
 */
#include "bodies/Surface.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <queue>
#include <set>

namespace drevan::bodies {

namespace {

/// A quadric: the sum of any point's squared distances to some planes.
struct Error {
    // Adds the plane Dot(normal, p) + offset = 0. The normal must have length 1, or the sums
    // aren't distances. The 4x4 matrix is symmetric, so only its upper half is kept, row by row: 4
    // + 3 + 2 + 1 = 10 sums.
    void Add(Vec normal, float offset, double weight)
    {
        const double v[] = {normal.x, normal.y, normal.z, offset};
        int at = 0;
        for (int i = 0; i < 4; ++i)
            for (int j = i; j < 4; ++j)
                sums[at++] += v[i] * v[j] * weight;
    }
    double At(Vec p) const
    {
        // Entries off the diagonal stand for two equal ones, hence the factor 2. For the plane z =
        // 1 (normal 0, 0, 1 and offset -1) and the point (0, 0, 3), this gives 9 - 2 * 3 + 1 = 4.
        const double v[] = {p.x, p.y, p.z, 1};
        double sum = 0;
        int at = 0;
        for (int i = 0; i < 4; ++i)
            for (int j = i; j < 4; ++j)
                sum += sums[at++] * v[i] * v[j] * (i == j ? 1 : 2);
        return std::max(sum, 0.0);
    }
    /// Returns the point with the smallest sum, or nothing if that could be far away.
    std::optional<Vec> Best() const
    {
        const auto& [xx, xy, xz, x, yy, yz, y, zz, z, one] = sums;
        const auto determinant = [](double a, double b, double c, double d, double e, double f, double g, double h,
                                    double i) {
            return a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g);
        };
        // Cramer's rule for the point where the sum stops falling. If the surface is flat or bent
        // in one direction only, there is no single such point and the determinant is near zero.
        // Comparing it with the cube of the diagonal's sum makes the limit independent of the
        // weights' scale.
        const double whole = determinant(xx, xy, xz, xy, yy, yz, xz, yz, zz), size = xx + yy + zz;
        if (std::abs(whole) <= 1e-4 * size * size * size) return {};
        return Vec{float(determinant(-x, xy, xz, -y, yy, yz, -z, yz, zz) / whole),
                   float(determinant(xx, -x, xz, xy, -y, yz, xz, -z, zz) / whole),
                   float(determinant(xx, xy, -x, xy, yy, -y, xz, yz, -z) / whole)};
    }
    friend Error operator+(Error a, const Error& b)
    {
        for (size_t i = 0; i < a.sums.size(); ++i)
            a.sums[i] += b.sums[i];
        return a;
    }

    std::array<double, 10> sums{};
};

/// Collapses edges into single points, always the edge that changes the surface least.
class Simplifier {
public:
    using Weight = std::function<float(Vec, const Triangle&)>;
    Simplifier(const Surface& surface, const Weight& weight);

    /// Collapses edges until that many triangles are left.
    void Run(size_t triangles);
    Surface Result() const;

private:
    /// A plan to merge point b into a. It is valid as long as neither of them has changed.
    struct Collapse {
        double cost;
        uint32_t a, b;
        int versionA, versionB;
        Vec position;
        // Reversed, because a priority queue hands out its greatest element and the cheapest plan
        // has to come first.
        bool operator<(const Collapse& other) const { return cost > other.cost; }
    };

    bool Has(uint32_t triangle, uint32_t point) const
    {
        return std::ranges::count(surface.triangles[triangle].points, point) > 0;
    }
    /// Returns the triangles at an edge.
    std::vector<uint32_t> At(uint32_t a, uint32_t b) const;
    /// True if the edge has only one triangle, or two with different marks.
    bool IsBorder(const std::vector<uint32_t>& triangles) const;
    std::set<uint32_t> Neighbours(uint32_t point) const;
    void PlanCollapse(uint32_t a, uint32_t b);
    bool KeepsShape(const Collapse& collapse) const;
    void Apply(const Collapse& collapse);

    Surface surface;
    size_t count;
    std::vector<Error> errors;
    std::vector<std::vector<uint32_t>> trianglesOf; ///< triangles of each point; some may be gone
    std::vector<bool> isOnBorder, isGone;           ///< for each point; for each triangle
    std::vector<int> versions;
    std::priority_queue<Collapse> collapses;
};

Simplifier::Simplifier(const Surface& from, const Weight& weight)
    : surface(from), count(from.triangles.size()), errors(from.points.size()), trianglesOf(from.points.size()),
      isOnBorder(from.points.size()), isGone(from.triangles.size()), versions(from.points.size())
{
    std::map<std::pair<uint32_t, uint32_t>, std::vector<uint32_t>> edges;
    for (uint32_t i = 0; i < surface.triangles.size(); ++i) {
        const Triangle& triangle = surface.triangles[i];
        const Vec area = surface.Normal(triangle), normal = area.Normalized();
        const auto& [a, b, c] = triangle.points;
        const Vec middle = (surface.points[a] + surface.points[b] + surface.points[c]) * (1 / 3.0f);
        for (int k = 0; k < 3; ++k) {
            const uint32_t point = triangle.points[k];
            // The normal's length is twice the area, so a plane counts by its triangle's area
            // times the caller's weight. All corners lie in the plane, so any of them gives the
            // offset.
            errors[point].Add(normal, -Dot(normal, surface.points[a]), area.Length() / 2 * weight(middle, triangle));
            trianglesOf[point].push_back(i);
            edges[std::minmax(point, triangle.points[(k + 1) % 3])].push_back(i);
        }
    }
    for (const auto& [edge, triangles] : edges) {
        if (!IsBorder(triangles)) continue;
        const auto [a, b] = edge;
        isOnBorder[a] = isOnBorder[b] = true;
        const Vec along = surface.points[b] - surface.points[a];
        for (const uint32_t triangle : triangles) { // a wall along the edge keeps it in place
            // The wall is upright on the triangle and contains the edge, so points slide along the
            // border for free but pay for leaving it. Where marks differ, two triangles add 1.5
            // each, 3 times the squared length in all, against 1 at an edge with one triangle.
            const Vec wall = Cross(surface.Normal(surface.triangles[triangle]), along).Normalized();
            for (const uint32_t point : {a, b})
                errors[point].Add(wall, -Dot(wall, surface.points[a]),
                                  Dot(along, along) * (triangles.size() == 2 ? 1.5 : 1));
        }
    }
    // Costs need the finished errors and border flags of both ends, so planning can't start in the
    // loops above.
    for (const auto& [edge, triangles] : edges)
        PlanCollapse(edge.first, edge.second);
}

std::vector<uint32_t> Simplifier::At(uint32_t a, uint32_t b) const
{
    std::vector<uint32_t> triangles;
    // Apply cleans only the merged point's list, so the third corner of a removed triangle still
    // lists it.
    for (const uint32_t triangle : trianglesOf[a])
        if (!isGone[triangle] && Has(triangle, b)) triangles.push_back(triangle);
    return triangles;
}

bool Simplifier::IsBorder(const std::vector<uint32_t>& triangles) const
{
    if (triangles.size() != 2) return true;
    const Triangle &one = surface.triangles[triangles[0]], &other = surface.triangles[triangles[1]];
    return one.solid != other.solid || one.marks != other.marks;
}

std::set<uint32_t> Simplifier::Neighbours(uint32_t point) const
{
    std::set<uint32_t> neighbours;
    for (const uint32_t triangle : trianglesOf[point])
        if (!isGone[triangle]) {
            const auto& points = surface.triangles[triangle].points;
            neighbours.insert(points.begin(), points.end());
        }
    neighbours.erase(point);
    return neighbours;
}

void Simplifier::PlanCollapse(uint32_t a, uint32_t b)
{
    const Vec from = surface.points[a], to = surface.points[b], middle = (from + to) * 0.5f;
    std::vector<Vec> places;
    if (isOnBorder[a] && isOnBorder[b] && !IsBorder(At(a, b))) return; // it would tie two borders together
    // If just one end is on a border, the merged point has to stay exactly there, or the border
    // would be pulled into the surface.
    if (isOnBorder[a] == isOnBorder[b])
        places = {from, to, middle};
    else
        places = {isOnBorder[a] ? from : to};
    const Error error = errors[a] + errors[b];
    if (!isOnBorder[a] && !isOnBorder[b])
        if (const auto best = error.Best(); best && (*best - middle).Length() < (from - to).Length() * 1.2f)
            places.push_back(*best);

    // The length decides where the error is zero, as on flat areas: an edge of 0.01 costs 6e-11
    // and one of 0.02 costs 2.4e-10, so the shorter one goes first.
    const auto cost = [&](Vec place) { return error.At(place) + 6e-7 * Dot(from - to, from - to); };
    const Vec best = *std::ranges::min_element(places, {}, cost);
    collapses.push({cost(best), a, b, versions[a], versions[b], best});
}

bool Simplifier::KeepsShape(const Collapse& collapse) const
{
    // The ends of an inner edge share two triangles and normally just the two points opposite.
    // Another shared point means a ring of three edges without a triangle, which the merge would
    // press flat.
    const std::set<uint32_t> nearA = Neighbours(collapse.a), nearB = Neighbours(collapse.b);
    const auto common = std::ranges::count_if(nearA, [&](uint32_t point) { return nearB.contains(point); });
    const size_t shared = At(collapse.a, collapse.b).size();
    if (shared == 0 || size_t(common) != shared) return false; // it would fold the surface on itself
    for (const auto& [moved, other] : {std::pair(collapse.a, collapse.b), {collapse.b, collapse.a}})
        for (const uint32_t triangle : trianglesOf[moved]) {
            if (isGone[triangle] || Has(triangle, other)) continue;
            std::array<Vec, 3> vertices;
            for (int k = 0; k < 3; ++k) {
                const uint32_t point = surface.triangles[triangle].points[k];
                vertices[k] = point == moved ? collapse.position : surface.points[point];
            }
            const Vec before = surface.Normal(surface.triangles[triangle]);
            const Vec after = Cross(vertices[1] - vertices[0], vertices[2] - vertices[0]);
            // A cosine of 0.3 lets a triangle turn by about 72 degrees at most. One without area
            // would have no direction at all.
            if (Dot(before, after) < 0.3f * before.Length() * after.Length() || after.Length() < 1e-9f) return false;
        }
    return true;
}

void Simplifier::Apply(const Collapse& collapse)
{
    const auto [cost, a, b, versionA, versionB, place] = collapse;
    surface.points[a] = place;
    errors[a] = errors[a] + errors[b];
    isOnBorder[a] = isOnBorder[a] || isOnBorder[b];
    // This outdates all queued plans with either point. New plans are made for a only, as no
    // triangle uses b after the loop below.
    ++versions[a];
    ++versions[b];
    for (const uint32_t triangle : trianglesOf[b]) {
        if (isGone[triangle]) continue;
        if (Has(triangle, a)) {
            isGone[triangle] = true;
            --count;
        } else {
            std::ranges::replace(surface.triangles[triangle].points, b, a);
            trianglesOf[a].push_back(triangle);
        }
    }
    std::erase_if(trianglesOf[a], [&](uint32_t triangle) { return isGone[triangle]; });
    trianglesOf[b].clear();
    // The costs of edges elsewhere depend on their own two ends, which haven't changed, so their
    // plans stay valid.
    for (const uint32_t neighbour : Neighbours(a))
        PlanCollapse(std::min(a, neighbour), std::max(a, neighbour));
}

void Simplifier::Run(size_t triangles)
{
    while (count > triangles && !collapses.empty()) {
        const Collapse collapse = collapses.top();
        collapses.pop();
        // A rejected plan is gone; its edge gets another only when a merge changes one of its
        // ends. So the queue can run empty with more triangles left than asked for. An inner edge
        // takes two triangles at once, so the count can also end just below the target.
        if (versions[collapse.a] == collapse.versionA && versions[collapse.b] == collapse.versionB &&
            KeepsShape(collapse))
            Apply(collapse);
    }
}

Surface Simplifier::Result() const
{
    Surface result{surface.points, {}};
    for (size_t i = 0; i < surface.triangles.size(); ++i)
        if (!isGone[i]) result.triangles.push_back(surface.triangles[i]);
    result.RemoveUnusedPoints();
    return result;
}

} // namespace

std::vector<Surface> Simplify(const Surface& surface, const std::vector<size_t>& triangleCounts,
                              const std::function<float(Vec, const Triangle&)>& weight)
{
    Simplifier simplifier(surface, weight);
    std::vector<Surface> results;
    // The counts should fall: removed triangles don't come back, so a higher count after a lower
    // one only repeats the last surface.
    for (const size_t triangles : triangleCounts) {
        simplifier.Run(triangles);
        results.push_back(simplifier.Result());
    }
    return results;
}

} // namespace drevan::bodies
