#pragma once

#include "data/Gait.h"
#include "data/PlayerRole.h"
#include "engine/Colour.h"
#include "math/FixSegment.h"
#include "math/FixTriangle.h"
#include "math/SVector3.h"

#include <array>
#include <vector>

namespace drevan {

namespace Config {
class Table;
}
struct PlayerMatchCounters;

/// Helper functions that several parts of the game share. An `end` is the sign of the x coordinate at which a goal line
/// lies, -1 or 1.
class GameplayUtil {
public:
    // Input directions: 16 headings around the compass, sent over the network as an index.
    static int32_t QuantizeDirectionIndex(IntVector3 direction);
    /// Returns the direction with the given index as a horizontal unit vector.
    static IntVector3 QuantizedDirection(int32_t index);
    /// Turns a vector towards the nearest input direction and keeps its length. A bias of 1 turns it all the way.
    static void SnapToQuantizedDirection(IntVector3& direction, SFix bias);
    static SFix GetQuantizedDirectionBias();

    /// Returns two triangles that cover the goal mouth, 12 cm behind the line. Their normals point into the pitch.
    static std::array<FixTriangle, 2> GetGoalTriangles(int32_t end, int64_t width, int64_t height);
    /// Returns a segment from the middle of the goal line, 20 m towards +y. In a side view, where y is the height, it
    /// is the vertical line above the goal line.
    static FixSegment GetGoalLineSegment(int32_t end);
    /// Returns the whole goal line, from corner to corner.
    static FixSegment GetPitchEdgeSegment(int32_t end);
    /// Returns whether `to` is outside the cone in front of a player at `from` who runs at the opponents' goal. The
    /// cone starts half a metre ahead of him and widens by 0.8 m to each side with every metre.
    static bool IsOutsideForwardCone(int32_t end, SVector3 from, SVector3 to);

    /// Returns a chance from 0.2, for an attribute of 0, to 1.2, for an attribute of 1.
    static SFix AttributeChance(SFix value);
    /// Decides at random whether a player of the computer's team reacts in time; the fresher he is, the more likely.
    /// Players of the local team always do, without a draw from the match's random generator.
    static bool PassesAttributeRoll(bool isLocalTeam, SFix staminaFactor);

    /// Returns the gait as a number, for calculating differences. With `merge` dribbling and walking count as the same.
    static int32_t GaitLevel(Gait gait, bool merge);

    /// Rates a player's performance in a match. `result` is 0 if his team won, 1 if it lost and 2 for a draw.
    static float CalculatePlayerRating(const Config::Table& table, const PlayerMatchCounters& counters, int32_t result,
                                       PlayerRoleDefine role);

    /// Converts a list of red, green and blue values from 0 to 255 to a colour. Any other list gives red.
    static engine::Colour ReverToColor(const std::vector<int32_t>& list);
};

} // namespace drevan
