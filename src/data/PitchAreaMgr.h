#pragma once

#include "math/IntVector3.h"

#include <cstdint>
#include <span>

namespace drevan {

namespace Config {
class Table;
}

/// A rectangle on the pitch, in 0.1 mm. The lower bounds are inclusive, the upper ones exclusive.
struct PitchBounds {
    int64_t minX = 0;
    int64_t minY = 0;
    int64_t maxX = 0;
    int64_t maxY = 0;

    friend bool operator==(const PitchBounds&, const PitchBounds&) = default;
};

/// The areas into which the pitch is divided, numbered from 1, and sets of these areas. The configuration defines them
/// for one pitch size, and they are stretched to fit any other. An `end` is a team's OwnGoalSide, -1 or 1. For 1 the
/// areas are numbered from the other end.
class PitchAreaMgr {
public:
    // Ids of the sets that the game itself uses. The two halves are built in, the others come from the configuration.
    static constexpr int32_t kAttackedHalf = 1;
    static constexpr int32_t kOwnHalf = 2;
    static constexpr int32_t kPenaltyAreas = 3;
    static constexpr int32_t kCrossPass = 9;

    static void Init(const Config::Table& table);
    static void Clear();
    /// Stretches the areas to a pitch of the given size in metres.
    static void Rescale(int32_t fieldWidth, int32_t fieldHeight);

    static int32_t AreaCount();
    /// The pitch size, in metres, for which the configuration defines the areas.
    static int32_t FieldWidth();
    static int32_t FieldHeight();

    /// Returns the area that contains a point, or 0 if there is none. Points off the pitch count as just inside it.
    static int32_t GetAreaId(IntVector3 point);
    /// Converts an area's number to the numbering for the given end.
    static int32_t SeenFrom(int32_t end, int32_t area) { return end == 1 ? AreaCount() - area + 1 : area; }
    static bool IsAreaInSet(int32_t area, int32_t end, int32_t setId);
    /// Returns the first set with an id of at least 100 that contains the area and lists the role, or 0.
    static int32_t FindRoleAreaSet(int32_t roleId, int32_t area, int32_t end);
    /// Returns the rectangle that the given areas form together.
    static PitchBounds MergeAreas(std::span<const int32_t> areaIds);

    /// Returns the lane that contains `y` (in metres), seen in a team's direction of play: 0 left, 1 centre, 2 right.
    static int32_t GetLane(SFix y, int32_t targetGoalSign);
};

} // namespace drevan
