/*
 * Provides calculations for directions, goal geometry, chances and player ratings. The functions
 * keep no changing state of their own, but read the assist settings and match constants at each
 * call, so the pitch size and match length must be set first. A direction goes from heading to
 * step number to unit vector, through helpers that indexing and snapping share.
 */
#include "data/GameplayUtil.h"

#include "data/AssistSettings.h"
#include "data/ConfigTable.h"
#include "data/GameDefines.h"
#include "data/PlayerMatchCounters.h"
#include "math/FixMath.h"

#include <algorithm>

namespace drevan {

namespace {

// The count must not be 0, because UnitVector() divides by it.
int32_t DirectionCount()
{
    return AssistSettings::Instance().Params.GetInt("gameplay_quantizeddirectioncount",
                                                    GameDefines::kQuantizeDirectionCount);
}

/// Returns the index of the direction nearest to a heading. Just below a full turn the result is `count` instead of 0.
SFix NearestDirection(SFix heading, int32_t count) { return SFix::Round(heading / SFix::kPiTimes2 * count); }

IntVector3 UnitVector(SFix direction, int32_t count)
{
    return IntVector3::AxisX.RotatedXY(direction / count * SFix::kPiTimes2);
}

/// Returns -1 for end -1 and 1 for any other number.
int64_t Sign(int32_t end) { return end == -1 ? -1 : 1; }

} // namespace

// With 16 directions a step is 22.5 degrees, so 45 degrees gives 2. A heading of 350 degrees
// rounds to 16, which is the same direction as 0 and has to wrap to stay a valid index.
int32_t GameplayUtil::QuantizeDirectionIndex(IntVector3 direction)
{
    const int32_t count = DirectionCount();
    const int32_t nearest = SFix::ToInt(NearestDirection(direction.Heading(), count));
    return nearest == count ? 0 : nearest;
}

IntVector3 GameplayUtil::QuantizedDirection(int32_t index) { return UnitVector(index, DirectionCount()); }

// Turns the direction towards the nearest step but keeps its length. A bias of 0 changes nothing
// and 1 snaps fully; at 0.5 and 16 directions, a heading of 10 degrees becomes 5. A zero vector
// stays zero.
void GameplayUtil::SnapToQuantizedDirection(IntVector3& direction, SFix bias)
{
    const IntVector3 unit = direction.NormalizedOr(IntVector3::Zero);
    const int32_t count = DirectionCount();
    // The index needs no wrap here, since a full turn gives the same vector as 0.
    const IntVector3 nearest = UnitVector(NearestDirection(unit.Heading(), count), count);
    const IntVector3 snapped = unit * (SFix::kOne - bias) + nearest * bias;
    // Normalized vectors are 10000 long, hence the division, which comes last to keep the
    // precision of the integers.
    direction = snapped.NormalizedOr(unit) * direction.Length() / 10000;
}

SFix GameplayUtil::GetQuantizedDirectionBias()
{
    return AssistSettings::Instance().Params.GetFix("gameplay_quantizeddirectionbias",
                                                    GameDefines::kDefaultQuantizedDirectionBias);
}

// Splits the goal mouth into two triangles that share a diagonal, 0.12 m behind the goal line.
// Their normals point back to the pitch.
std::array<FixTriangle, 2> GameplayUtil::GetGoalTriangles(int32_t end, int64_t width, int64_t height)
{
    constexpr int64_t kBehindLine = 1200;
    const int64_t x = Sign(end) * (GameDefines::pitchHalfWL + kBehindLine);
    const int64_t half = width / 2;
    const IntVector3 corners[] = {{x, half, 0}, {x, -half, 0}, {x, half, height}, {x, -half, height}};

    const auto triangle = [&](int a, int b, int c) {
        FixTriangle result;
        result.SetVertex(0, corners[a]);
        result.SetVertex(1, corners[b]);
        result.SetVertex(2, corners[c]);
        result.SetNormals(IntVector3::AxisX * -Sign(end));
        return result;
    };
    return {triangle(0, 1, 2), triangle(1, 3, 2)};
}

FixSegment GameplayUtil::GetGoalLineSegment(int32_t end)
{
    const int64_t x = Sign(end) * GameDefines::pitchHalfWL;
    return {{x, 0, 0}, {x, 200000, 0}};
}

FixSegment GameplayUtil::GetPitchEdgeSegment(int32_t end)
{
    const int64_t x = Sign(end) * GameDefines::pitchHalfWL;
    return {{x, -GameDefines::pitchHalfHL, 0}, {x, GameDefines::pitchHalfHL, 0}};
}

bool GameplayUtil::IsOutsideForwardCone(int32_t end, SVector3 from, SVector3 to)
{
    // The cone starts 0.5 ahead of `from`. A target 10.5 ahead may be up to 0.8 * 10 = 8 to the
    // side; one behind gets a negative limit and so is always outside.
    const SFix ahead = SFix::Max((to.x - from.x) * -Sign(end), 0) - SFix::kHalf;
    return SFix::Abs(to.y - from.y) > SFix::kDotEight * ahead;
}

// The result isn't capped: 0.5 gives 0.7, and values above 0.8 give more than 1.
SFix GameplayUtil::AttributeChance(SFix value)
{
    return FixMath::InverseLerp(value, SFix::kZero, SFix::kOne) + SFix::kDotTwo;
}

// The local team passes without drawing a random number. For others a factor of 0.5 needs a draw
// of at least 0.3, and from 0.8 on every draw passes.
bool GameplayUtil::PassesAttributeRoll(bool isLocalTeam, SFix staminaFactor)
{
    if (isLocalTeam) return true;
    return SFix::Random(SFix::kZero, SFix::kOne) >= SFix::kOne - AttributeChance(staminaFactor);
}

// Merging joins Dribble and Walk at level 1 and moves Sprint to 2. An invalid gait counts as Idle.
int32_t GameplayUtil::GaitLevel(Gait gait, bool merge)
{
    const int32_t level = gait >= Gait::Idle && gait <= Gait::Sprint ? static_cast<int32_t>(gait) : 0;
    return merge && level > 1 ? level - 1 : level;
}

float GameplayUtil::CalculatePlayerRating(const Config::Table& table, const PlayerMatchCounters& counters,
                                          int32_t result, PlayerRoleDefine role)
{
    // These are row ids of the statistics table, so the order must match it.
    enum RowID {
        Rating = 1,
        Result,
        Goal,
        OwnGoal,
        Assist,
        ShotOnTarget,
        Foul,
        Pass,
        Dribble,
        Steal,
        Save,
        KeeperCleanSheet,
        DefenderCleanSheet
    };
    static const Config::MatchStatisticsDefine missing;
    const auto row = [&](int32_t id) -> const auto& { return *table.GetMatchStatisticsByID(id, &missing); };

    // Longer matches have more events, so the counters are scaled to a match of 300 s.
    const float length = static_cast<float>(std::max(GameDefines::kMatchTotalTimeSec, 1)) / 300.0f;
    // For everything except the result, the column Win holds the points for each event.
    const auto weighted = [&](int32_t id, int32_t count) { return row(id).Win * static_cast<float>(count) / length; };
    // Each part has its own limit, so that no single statistic dominates the total. In a match of
    // 600 s the length is 2, and four goals count like two.
    const auto atMost = [&](int32_t id, int32_t count) { return std::min(weighted(id, count), row(id).Max); };
    const auto atLeast = [&](int32_t id, int32_t count) { return std::max(weighted(id, count), row(id).Min); };
    const auto within = [&](int32_t id, int32_t count) { return std::max(atMost(id, count), row(id).Min); };
    const auto cleanSheet = [&](int32_t id, int32_t conceded) { return conceded == 0 ? row(id).Win : 0.0f; };

    float rating = 0;
    if (role != PlayerRoleDefine::None)
        rating = result == 0 ? row(Result).Win : result == 1 ? row(Result).Lose : row(Result).Draw;
    rating += atMost(Goal, counters.GoalCount);
    rating += atLeast(OwnGoal, counters.OwnGoalCount);
    rating += atMost(Assist, counters.Assists);
    rating += atMost(ShotOnTarget, counters.ShotsForGoal);
    rating += atLeast(Foul, counters.Fouls);
    // Twice the successes minus the attempts is successes minus failures: 15 of 20 passes give 30
    // - 20 = 10.
    rating += within(Pass, 2 * counters.PassSuccess - counters.Passs);
    rating += within(Dribble, 2 * counters.DribbleSuccess - counters.Dribble);
    rating += atMost(Steal, counters.Steals);
    rating += within(Save, counters.Saves - counters.SaveFails);
    // Clean sheets are fixed bonuses, not scaled by match length.
    if (role == PlayerRoleDefine::GK) rating += cleanSheet(KeeperCleanSheet, counters.SaveFails);
    if (role == PlayerRoleDefine::Back) rating += cleanSheet(DefenderCleanSheet, counters.LoseGoalCount);

    const auto& bounds = row(Rating);
    return rating > bounds.Max ? bounds.Max : std::max(rating, bounds.Min);
}

// A list without exactly three entries gives red. Channels run from 0 to 255 and aren't clamped.
engine::Colour GameplayUtil::ReverToColor(const std::vector<int32_t>& list)
{
    if (list.size() != 3) return {1, 0, 0};
    const auto channel = [&](int i) { return static_cast<float>(list[i]) / 255.0f; };
    return {channel(0), channel(1), channel(2)};
}

} // namespace drevan
