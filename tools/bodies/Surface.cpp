/*
 * Turns each solid of a body, given by its distance function, into a triangle mesh and joins the
 * meshes into one surface. A Grid samples the distances 6 mm apart, one point is placed in each
 * cell that the surface crosses, and quads link these points. SetMarks then splits triangles along
 * borders such as those of sleeves, collar and hair, and RemoveHidden drops what lies deep in a
 * garment. The meshes of different solids share no points, and each triangle keeps the number of
 * its solid, by which its region is looked up later.
 */
#include "bodies/Surface.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>

namespace drevan::bodies {

namespace {

constexpr float kCell = 0.006f;

/// The distances to a solid at the points of a grid around it.
class Grid {
public:
    explicit Grid(const Solid& solid)
    {
        Vec most{-9, -9, -9};
        for (const Shape& shape : solid.shapes) {
            const Vec reach{shape.reach, shape.reach, shape.reach}, least = shape.centre - reach;
            origin = {std::min(origin.x, least.x), std::min(origin.y, least.y), std::min(origin.z, least.z)};
            const Vec end = shape.centre + reach;
            most = {std::max(most.x, end.x), std::max(most.y, end.y), std::max(most.z, end.z)};
        }
        // Keeps the surface off the outermost grid points, since MakeSurface builds no triangles
        // for edges that start there.
        const Vec margin{0.02f, 0.02f, 0.02f};
        origin = origin - margin;
        const Vec size = most + margin - origin;
        // Rounds up to whole blocks, because Fill writes whole blocks and would otherwise run past
        // the end. A length of 0.2 is 33.3 cells or 4.17 blocks, which gives 5 blocks or 40
        // points.
        const auto blocks = [](float length) { return (int(length / kCell / kBlock) + 1) * kBlock; };
        counts = {blocks(size.x), blocks(size.y), blocks(size.z)};
        values.resize(size_t(counts[0]) * counts[1] * counts[2]);
        Fill(solid);
    }

    Vec Place(float x, float y, float z) const { return origin + Vec{x, y, z} * kCell; }
    size_t Index(int x, int y, int z) const { return (size_t(z) * counts[1] + y) * counts[0] + x; }

    std::array<int, 3> counts;
    std::vector<float> values;

private:
    static constexpr int kBlock = 8;

    /// Fills the grid block by block. All points of a block far away from the surface get the same value.
    void Fill(const Solid& solid)
    {
        for (int z = 0; z < counts[2]; z += kBlock)
            for (int y = 0; y < counts[1]; y += kBlock)
                for (int x = 0; x < counts[0]; x += kBlock) {
                    constexpr float kHalf = (kBlock - 1) / 2.0f;
                    const float middle = solid.Distance(Place(float(x) + kHalf, float(y) + kHalf, float(z) + kHalf));
                    // The limit is 0.072, while a block's corners are only 3.5 * sqrt(3) cells,
                    // about 0.036, from its middle. If the distance changes no faster than the
                    // place does, the whole block is on one side of the surface. Only the sign of
                    // such a value matters later.
                    const bool isFar = std::abs(middle) > kCell * kBlock * 1.5f;
                    for (int k = z; k < z + kBlock; ++k)
                        for (int j = y; j < y + kBlock; ++j)
                            for (int i = x; i < x + kBlock; ++i)
                                values[Index(i, j, k)] =
                                    isFar ? middle : solid.Distance(Place(float(i), float(j), float(k)));
                }
    }

    Vec origin{9, 9, 9};
};

} // namespace

void Surface::Add(const Surface& other)
{
    const auto first = uint32_t(points.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    for (Triangle triangle : other.triangles) {
        for (uint32_t& point : triangle.points)
            point += first;
        triangles.push_back(triangle);
    }
}

void Surface::RemoveTriangles(const std::function<bool(const Triangle&)>& isUnwanted)
{
    // The points are renumbered only after all triangles have been judged, so a condition may look
    // up points by their old numbers.
    std::erase_if(triangles, isUnwanted);
    RemoveUnusedPoints();
}

void Surface::RemoveUnusedPoints()
{
    constexpr uint32_t kNone = ~0u;
    // The new number of each point, given in the order of first use. With the single triangle {4,
    // 1, 3}, point 4 becomes 0, 1 stays 1 and 3 becomes 2.
    std::vector<uint32_t> numbers(points.size(), kNone);
    std::vector<Vec> used;
    for (Triangle& triangle : triangles)
        for (uint32_t& point : triangle.points) {
            if (numbers[point] == kNone) {
                numbers[point] = uint32_t(used.size());
                used.push_back(points[point]);
            }
            point = numbers[point];
        }
    points = std::move(used);
}

Vec Surface::Normal(const Triangle& triangle) const
{
    const auto& [a, b, c] = triangle.points;
    // Not normalized: its length is twice the triangle's area, and it points to the side from
    // which the corners run counter-clockwise.
    return Cross(points[b] - points[a], points[c] - points[a]);
}

void Surface::SetMark(Mark mark, const std::function<float(Vec, const Triangle&)>& measure)
{
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> crossings; // by the edge on which they lie
    // Pieces appended during the loop have their final marks and must not be split again.
    const size_t count = triangles.size();
    for (size_t i = 0; i < count; ++i) {
        const Triangle triangle = triangles[i];
        std::array<float, 3> values;
        for (int k = 0; k < 3; ++k) {
            values[k] = measure(points[triangle.points[k]], triangle);
            if (std::abs(values[k]) < kCell * 0.2f) values[k] = 0; // avoids slivers
        }
        const auto [least, most] = std::ranges::minmax(values);
        if (most <= 0) continue;
        // Corners at exactly 0 fit either side, so a triangle that only touches the border stays
        // whole. With all three at 0 it stays unmarked.
        if (least >= 0) {
            triangles[i].marks |= mark;
            continue;
        }

        // With the values 0.004, -0.002 and -0.002, the crossings lie two thirds along the edges
        // from the first corner. That corner and both crossings form the inside triangle, and the
        // other four-cornered polygon becomes two triangles. A corner at 0 belongs to both
        // polygons and needs no crossing.
        std::vector<uint32_t> inside, outside; // the two polygons of the split triangle
        for (int k = 0; k < 3; ++k) {
            const int next = (k + 1) % 3;
            if (values[k] >= 0) inside.push_back(triangle.points[k]);
            if (values[k] <= 0) outside.push_back(triangle.points[k]);
            if (values[k] * values[next] >= 0) continue;
            // Sorted, so that the neighbour, which runs along this edge the other way, finds the
            // same crossing and no crack opens.
            const auto edge = std::minmax(triangle.points[k], triangle.points[next]);
            const auto [crossing, isNew] = crossings.emplace(edge, uint32_t(points.size()));
            if (isNew) {
                const Vec from = points[triangle.points[k]], to = points[triangle.points[next]];
                points.push_back(from + (to - from) * (values[k] / (values[k] - values[next])));
            }
            inside.push_back(crossing->second);
            outside.push_back(crossing->second);
        }
        bool isFirst = true;
        for (const auto* polygon : {&inside, &outside})
            for (size_t k = 2; k < polygon->size(); ++k) {
                Triangle piece = triangle;
                piece.points = {(*polygon)[0], (*polygon)[k - 1], (*polygon)[k]};
                if (polygon == &inside) piece.marks |= mark;
                // The first piece replaces the original triangle, so that nothing is left under
                // the pieces.
                isFirst ? void(triangles[i] = piece) : triangles.push_back(piece);
                isFirst = false;
            }
    }
}

Surface MakeSurface(const Body& body, size_t number)
{
    const Solid& solid = body.solids[number];
    const Grid grid(solid);
    Surface surface;
    // The point of each cell, stored at the cell's lowest corner. Cells without a point keep 0,
    // which is never read: the four cells around a crossed edge all have one.
    std::vector<uint32_t> pointOf(grid.values.size());

    // A point in each cell that the surface crosses, in the middle of where it crosses the cell's edges.
    const auto& counts = grid.counts;
    for (int z = 0; z + 1 < counts[2]; ++z)
        for (int y = 0; y + 1 < counts[1]; ++y)
            for (int x = 0; x + 1 < counts[0]; ++x) {
                const auto corner = [](int i) { return Vec{float(i & 1), float(i >> 1 & 1), float(i >> 2)}; };
                float values[8];
                for (int i = 0; i < 8; ++i)
                    values[i] = grid.values[grid.Index(x + (i & 1), y + (i >> 1 & 1), z + (i >> 2))];
                Vec sum;
                int crossings = 0;
                for (int i = 0; i < 8; ++i)
                    for (const int axis : {1, 2, 4}) {
                        // Setting a bit that is already set changes nothing, so each of the cell's
                        // 12 edges comes up once, from its lower end.
                        const int j = i | axis;
                        if (i == j || (values[i] < 0) == (values[j] < 0)) continue;
                        // Takes the distance as linear along the edge: with -0.002 and 0.004 the
                        // crossing is a third of the way.
                        sum = sum + corner(i) + (corner(j) - corner(i)) * (values[i] / (values[i] - values[j]));
                        ++crossings;
                    }
                if (crossings == 0) continue;
                const Vec middle = sum * (1 / float(crossings));
                const Vec point = grid.Place(float(x) + middle.x, float(y) + middle.y, float(z) + middle.z);
                pointOf[grid.Index(x, y, z)] = uint32_t(surface.points.size());
                // The mean of the crossings lies slightly off a curved surface, so the point is
                // moved back by its distance. The limit of half a cell keeps it from being thrown
                // far away where the distance is large.
                const float off = std::clamp(solid.Distance(point), -kCell / 2, kCell / 2);
                surface.points.push_back(point - solid.Outward(point, 0.002f) * off);
            }

    // Two triangles for each edge of the grid that the surface crosses, between the points of the cells around it.
    for (int z = 1; z + 1 < counts[2]; ++z)
        for (int y = 1; y + 1 < counts[1]; ++y)
            for (int x = 1; x + 1 < counts[0]; ++x)
                for (int axis = 0; axis < 3; ++axis) {
                    const std::array<int, 3> step{axis == 0, axis == 1, axis == 2};
                    const bool isInside = grid.values[grid.Index(x, y, z)] < 0;
                    if (isInside == (grid.values[grid.Index(x + step[0], y + step[1], z + step[2])] < 0)) continue;
                    // The two other axes, so that the cells run counter-clockwise seen from the edge's end.
                    const std::array<int, 3> u{axis == 2, axis == 0, axis == 1}, v{axis == 1, axis == 2, axis == 0};
                    // The cells that share this edge lie at its own place and one step back along
                    // u, v or both. For an edge along x, u is y and v is z. That is why the loops
                    // start at 1.
                    const auto point = [&](int a, int b) {
                        return pointOf[grid.Index(x - a * u[0] - b * v[0], y - a * u[1] - b * v[1],
                                                  z - a * u[2] - b * v[2])];
                    };
                    std::array<uint32_t, 4> around{point(1, 1), point(0, 1), point(0, 0), point(1, 0)};
                    // If the edge runs from outside to inside, the surface faces the other way, so
                    // the order is reversed to keep normals pointing out.
                    if (!isInside) std::swap(around[1], around[3]);
                    surface.triangles.push_back({{around[0], around[1], around[2]}, uint16_t(number)});
                    surface.triangles.push_back({{around[0], around[2], around[3]}, uint16_t(number)});
                }
    return surface;
}

namespace {

/// Divides a solid's surface at the borders of colours, pictures and openings.
void SetMarks(Surface& surface, const Body& body, const Solid& solid)
{
    const Vec neck = body.At(Joint::Neck).position;
    if (solid.region == Region::Shirt) {
        for (const float side : {1.0f, -1.0f}) {
            const Vec shoulder = body.At(side > 0 ? Joint::LeftShoulder : Joint::RightShoulder).position;
            // The border is a plane through the shoulder, tilted so that it runs further out lower
            // down. Points below 1.15 and less than 0.23 from the middle count as trunk wherever
            // the plane is.
            surface.SetMark(side > 0 ? LeftSleeve : RightSleeve, [&](Vec p, const Triangle&) {
                const bool isTrunk = p.y < 1.15f && std::abs(p.x) < 0.23f;
                return isTrunk ? -1 : Dot(p - shoulder, Vec{side, 0.2f, 0}.Normalized()) + 0.002f;
            });
        }
        surface.SetMark(Collar, [&](Vec p, const Triangle& triangle) { // a ring around the neck
            if (triangle.marks & (LeftSleeve | RightSleeve) || p.y < 1.4f) return -1.0f;
            // Positive inside a tube of radius 0.02 around a circle of radius 0.072. A point level
            // with the circle's centre and 0.085 from it gets 0.02 - 0.013 = 0.007 and is collar.
            // Sleeves have to be marked before, since their triangles are left out.
            const Vec out = p - neck - Vec{0, 0.004f, -0.01f};
            return 0.02f - std::hypot(out.y, Vec{out.x, 0, out.z}.Length() - 0.072f);
        });
        // Mapping::OnShirt measures its angle from the same plane, z = -0.005, so the pictures of
        // front and back both end at this seam.
        surface.SetMark(Back, [](Vec p, const Triangle&) { return -p.z - 0.005f; });
    } else if (solid.region == Region::Shorts) {
        surface.SetMark(Back, [](Vec p, const Triangle&) { // the side seams lean forward with the thighs
            // The seam is at z = 0 down to a height of 0.95 and reaches 0.11 at 0.65; at 0.8 it is
            // at 0.055.
            return -p.z + std::clamp((0.95f - p.y) / 0.3f, 0.0f, 1.0f) * 0.11f;
        });
    } else if (solid.region == Region::Socks) {
        const Joint knee = solid.side > 0 ? Joint::LeftKnee : Joint::RightKnee;
        surface.SetMark(Back, [&](Vec p, const Triangle&) { return -body.In(knee, p).z; });
    } else if (solid.region == Region::Skin) {
        surface.SetMark(Hair,
                        [&](Vec p, const Triangle&) { return p.y < neck.y + 0.06f ? -1 : body.AboveHairline(p); });
        // Needs the Hair marks from above. Mapping::Find gives these triangles a fixed column of
        // the face's picture, because the angle around the head jumps there and would stretch the
        // whole picture across a triangle.
        surface.SetMark(Back, [&](Vec p, const Triangle& triangle) { // behind the ears
            return triangle.marks & Hair || p.y < neck.y - 0.1f || std::abs(p.x) > 0.1f ? -1 : -p.z - 0.035f;
        });
        // The hair gets its thickness only now, so that the borders above are measured on the bare
        // head.
        for (Vec& point : surface.points)
            if (point.y > neck.y + 0.06f) point = point + solid.Outward(point, 0.01f) * body.HairAt(point);
    }
    if (solid.region != Region::Skin)
        surface.SetMark(Lining, [&](Vec p, const Triangle&) { return solid.BeyondOpenings(p) + 0.002f; });
}

/// Returns how deep a triangle has to lie in a garment to be hidden by it, or nothing if the garment never hides it.
std::optional<float> HidingDepth(Region region, Region garment)
{
    // Shirt and boots are outermost and stay whole. Shorts vanish only under the shirt, while
    // socks, gloves and skin can vanish under any garment of another region.
    if (garment == region || garment == Region::Skin || region == Region::Shirt || region == Region::Boots) return {};
    if (region == Region::Shorts && garment != Region::Shirt) return {};
    if (region != Region::Skin) return 0.004f;
    return garment == Region::Shirt || garment == Region::Shorts ? 0.003f : 0.002f;
}

void RemoveHidden(Surface& surface, const Body& body, Region region)
{
    const float neck = body.At(Joint::Neck).position.y - 0.06f;
    surface.RemoveTriangles([&](const Triangle& triangle) {
        // Even the coarsest neck has to reach into the collar.
        const float more = region == Region::Skin && surface.points[triangle.points[0]].y > neck ? 0.02f : 0;
        // One garment has to cover all three corners; a triangle half in the shirt and half in the
        // shorts stays. Near the neck and above, skin has to be 0.003 + 0.02 = 0.023 deep in the
        // shirt.
        return std::ranges::any_of(body.solids, [&](const Solid& garment) {
            const std::optional<float> depth = HidingDepth(region, garment.region);
            return depth && std::ranges::all_of(triangle.points, [&](uint32_t point) {
                       return garment.Distance(surface.points[point]) < -*depth - more;
                   });
        });
    });
}

/// Removes bits of skin that are left under the clothes.
void RemoveCoveredBits(Surface& surface, const Body& body)
{
    std::vector<uint32_t> leaders(surface.points.size()); // connected points have the same one
    std::iota(leaders.begin(), leaders.end(), 0);
    const auto leader = [&](uint32_t point) {
        // Skips to the leader's leader on the way up and stores it, which keeps the chains short
        // for later calls.
        while (leaders[point] != point)
            point = leaders[point] = leaders[leaders[point]];
        return point;
    };
    for (const Triangle& triangle : surface.triangles)
        for (const uint32_t point : triangle.points)
            leaders[leader(point)] = leader(triangle.points[0]);

    std::vector<bool> shows(surface.points.size());
    for (uint32_t point = 0; point < surface.points.size(); ++point) {
        // A single point that shows saves its whole connected piece. It has to be more than 0.004
        // outside every garment, so scraps that barely poke out are removed too. Results are kept
        // under the leader's number only.
        if (shows[leader(point)]) continue;
        const auto isOutside = [&](const Solid& garment) {
            return garment.region == Region::Skin || garment.Distance(surface.points[point]) > 0.004f;
        };
        shows[leader(point)] = std::ranges::all_of(body.solids, isOutside);
    }
    surface.RemoveTriangles([&](const Triangle& triangle) { return !shows[leader(triangle.points[0])]; });
}

} // namespace

Surface MakeSurface(const Body& body)
{
    Surface all;
    for (size_t i = 0; i < body.solids.size(); ++i) {
        const Solid& solid = body.solids[i];
        Surface surface = MakeSurface(body, i);
        // The order matters. SetMarks adds and moves points, so what is hidden can be judged only
        // afterwards. RemoveCoveredBits needs the gaps that RemoveHidden makes: until then,
        // covered skin is still connected to skin that shows.
        SetMarks(surface, body, solid);
        RemoveHidden(surface, body, solid.region);
        if (solid.region == Region::Skin) RemoveCoveredBits(surface, body);
        all.Add(surface);
    }
    return all;
}

} // namespace drevan::bodies
