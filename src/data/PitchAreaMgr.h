#pragma once

#include "math/IntVector3.h"

#include <cstdint>
#include <span>

namespace drevan {

namespace Config {
class Table;
}

/// A rectangle of the pitch in 0.1 mm. The lower bounds belong to it, the upper ones don't.
struct PitchBounds {
    int64_t minX = 0;
    int64_t minY = 0;
    int64_t maxX = 0;
    int64_t maxY = 0;

    friend bool operator==(const PitchBounds&, const PitchBounds&) = default;
};

/// The areas into which the pitch is divided, numbered from 1, and the sets that they form. The configuration states
/// them for one pitch size; on another pitch they are stretched. Sides are a team's OwnGoalSide: seen from side 1, the
/// areas are numbered from the other end.
class PitchAreaMgr {
public:
    // Sets that the game itself asks for. The two halves are built in, the others come from the configuration.
    static constexpr int32_t kAttackedHalf = 1;
    static constexpr int32_t kOwnHalf = 2;
    static constexpr int32_t kForbidden = 3; // the penalty areas
    static constexpr int32_t kCrossPass = 9;

    static void Init(const Config::Table& table);
    static void Clear();
    /// Fits the areas to a match's pitch, in metres.
    static void Rescale(int32_t fieldWidth, int32_t fieldHeight);

    static int32_t AreaCount();
    /// The length and width, in metres, of the pitch for which the configuration states the areas.
    static int32_t FieldWidth();
    static int32_t FieldHeight();

    /// The area of a point, or 0. A point beyond the lines counts as just inside them.
    static int32_t GetAreaId(IntVector3 point);
    /// The number that an area has when it is seen from that side.
    static int32_t SeenFrom(int32_t side, int32_t area) { return side == 1 ? AreaCount() - area + 1 : area; }
    static bool IsAreaInSet(int32_t area, int32_t side, int32_t setId);
    /// The first set from 100 on that contains the area and lists the role, or 0.
    static int32_t FindRoleAreaSet(int32_t roleId, int32_t area, int32_t side);
    /// The rectangle that some areas form together.
    static PitchBounds MergeAreas(std::span<const int32_t> areaIds);

    /// The lane across the pitch in which a player at y (in metres) is, seen in the direction in which his team plays:
    /// 0 left, 1 centre, 2 right.
    static int32_t GetLane(SFix y, int32_t targetGoalSign);
};

} // namespace drevan
