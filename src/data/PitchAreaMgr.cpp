/*
 * Holds the pitch's division into areas in one file-wide object and answers which area a point
 * lies in, which sets contain an area and what rectangle several areas form. Init has to run
 * first: it sets the half sizes in GameDefines, turns configured metres into coordinates around
 * the centre and fills the sets. Rescale then derives the current bounds from the configured ones,
 * and GetAreaId searches these. Set queries use area numbers alone, mirrored for the team's end,
 * so stretching doesn't affect them.
 */
#include "data/PitchAreaMgr.h"

#include "data/BitMask.h"
#include "data/ConfigTable.h"
#include "data/GameDefines.h"
#include "math/GameLog.h"

#include <algorithm>
#include <unordered_map>

namespace drevan {

namespace {

/// An area as the configuration defines it, in metres from a corner of the pitch: x runs across the pitch, y along it.
struct PitchArea {
    int32_t startX = 0;
    int32_t startY = 0;
    int32_t width = 0;
    int32_t height = 0;

    PitchBounds Bounds() const
    {
        // Coordinates fall as the configured metres grow, so the start gives the larger value: on
        // a 110 m pitch, startY 0 and height 10 give 550000 and 450000. The braces select the
        // overload that returns copies, not references to temporaries.
        const auto [minX, maxX] = std::minmax({Along(startY), Along(startY + height)});
        const auto [minY, maxY] = std::minmax({Across(startX), Across(startX + width)});
        return {minX, minY, maxX, maxY};
    }

    /// Extends this rectangle by an area that starts at the same x or y. If this rectangle is empty, it becomes a copy
    /// of the area.
    void Add(const PitchArea& other)
    {
        // Sizes are summed, so the areas must be distinct and adjoin. In a block of two by two,
        // the area diagonal to the first shares neither start and is skipped, as the rectangle
        // covers it already.
        if (width == 0 && height == 0)
            *this = other;
        else if (startX == other.startX)
            height += other.height;
        else if (startY == other.startY)
            width += other.width;
    }

private:
    static int64_t Along(int64_t y) { return GameDefines::pitchHalfWL - y * 10000; }
    static int64_t Across(int64_t x) { return GameDefines::pitchHalfHL - x * 10000; }
};

struct RoleSet {
    int32_t setId;
    std::vector<int32_t> roles;
};

struct PitchAreas {
    int32_t fieldWidth = 110;
    int32_t fieldHeight = 70;
    int32_t count = 52;
    // Indexed by area id - 1
    std::vector<PitchArea> areas;
    std::vector<PitchBounds> configured;
    std::vector<PitchBounds> current; // stretched to the pitch of the current match

    std::unordered_map<int32_t, uint64_t> sets;
    std::vector<RoleSet> roleSets; // in the order of the configuration
};
PitchAreas pitch;

int64_t ClampInside(int64_t v, int64_t half)
{
    // Upper bounds are exclusive, so a point right on the far edge would lie in no area. With a
    // half of 550000, both 550000 and 600000 become 549990.
    constexpr int64_t kInside = 10;
    return v <= -half ? kInside - half : v >= half ? half - kInside : v;
}

bool Contains(const PitchBounds& bounds, IntVector3 point)
{
    return point.x >= bounds.minX && point.y >= bounds.minY && point.x < bounds.maxX && point.y < bounds.maxY;
}

} // namespace

void PitchAreaMgr::Init(const Config::Table& table)
{
    Clear();
    if (const auto* match = table.GetMatchDefineByID(1); match && match->FieldWidth > 0 && match->FieldHeight > 0) {
        pitch.fieldWidth = match->FieldWidth;
        pitch.fieldHeight = match->FieldHeight;
    } else {
        GameLog::Error("MatchDefine 1 has no pitch size; the pitch areas are assumed to fit {} x {} m",
                       pitch.fieldWidth, pitch.fieldHeight);
    }
    // The halves must be set before the loop, because Bounds subtracts from them. A width of 110 m
    // gives 550000.
    GameDefines::pitchHalfWL = int64_t{pitch.fieldWidth} * 10000 / 2;
    GameDefines::pitchHalfHL = int64_t{pitch.fieldHeight} * 10000 / 2;

    for (const auto& row : table.PlayfieldArea) {
        pitch.areas.push_back({row.StartX, row.StartY, row.Width, row.Height});
        pitch.configured.push_back(pitch.areas.back().Bounds());
    }
    pitch.current = pitch.configured;
    pitch.count = static_cast<int32_t>(pitch.areas.size());

    constexpr int32_t kFirstRoleSet = 100;
    for (const auto& row : table.PlayfieldAreaDefine) {
        pitch.sets[row.ID] = ToBitMask(row.Area);
        if (row.ID >= kFirstRoleSet) pitch.roleSets.push_back({row.ID, row.RoleID});
    }
}

void PitchAreaMgr::Clear() { pitch = {}; }

void PitchAreaMgr::Rescale(int32_t fieldWidth, int32_t fieldHeight)
{
    // Starting from the configured bounds keeps repeated calls from compounding. The origin is the
    // centre, so a plain factor is enough: from 110 m to 100 m, 550000 becomes about 500000.
    pitch.current = pitch.configured;
    if (fieldWidth == pitch.fieldWidth && fieldHeight == pitch.fieldHeight) return;
    const SFix along = SFix::FromRatio(fieldWidth, pitch.fieldWidth);
    const SFix across = SFix::FromRatio(fieldHeight, pitch.fieldHeight);
    for (PitchBounds& bounds : pitch.current) {
        bounds = {SFix::ToLong(SFix(bounds.minX) * along), SFix::ToLong(SFix(bounds.minY) * across),
                  SFix::ToLong(SFix(bounds.maxX) * along), SFix::ToLong(SFix(bounds.maxY) * across)};
    }
}

int32_t PitchAreaMgr::AreaCount() { return pitch.count; }
int32_t PitchAreaMgr::FieldWidth() { return pitch.fieldWidth; }
int32_t PitchAreaMgr::FieldHeight() { return pitch.fieldHeight; }

int32_t PitchAreaMgr::GetAreaId(IntVector3 point)
{
    point.x = ClampInside(point.x, GameDefines::pitchHalfWL);
    point.y = ClampInside(point.y, GameDefines::pitchHalfHL);

    const size_t half = pitch.current.size() / 2; // the first half of the areas lies at positive x
    const size_t first = point.x < 0 ? half : 0;
    const size_t last = point.x < 0 ? pitch.current.size() : half;
    for (size_t i = first; i < last; ++i)
        if (Contains(pitch.current[i], point)) return static_cast<int32_t>(i) + 1;
    return 0;
}

bool PitchAreaMgr::IsAreaInSet(int32_t area, int32_t end, int32_t setId)
{
    // With 52 areas, area 1 becomes 52 for end 1 and so counts as the own half.
    area = SeenFrom(end, area);
    if (setId == kAttackedHalf) return area <= pitch.count / 2;
    if (setId == kOwnHalf) return area > pitch.count / 2;
    const auto set = pitch.sets.find(setId);
    return set != pitch.sets.end() && IsBitSet(set->second, area);
}

int32_t PitchAreaMgr::FindRoleAreaSet(int32_t roleId, int32_t area, int32_t end)
{
    for (const RoleSet& set : pitch.roleSets)
        if (IsAreaInSet(area, end, set.setId) && std::ranges::count(set.roles, roleId)) return set.setId;
    return 0;
}

PitchBounds PitchAreaMgr::MergeAreas(std::span<const int32_t> areaIds)
{
    std::vector<int32_t> ids(areaIds.begin(), areaIds.end());
    // The first area becomes the base, and areas of the second wing count only after one that
    // crosses the middle. Sorting makes the result independent of the caller's order.
    std::ranges::sort(ids);

    PitchArea merged;
    bool reachedMiddle = false; // once an area crosses the middle, the other wing counts, too
    for (const int32_t id : ids) {
        if (id < 1 || id > static_cast<int32_t>(pitch.areas.size())) continue;
        const PitchArea& area = pitch.areas[id - 1];
        const bool onFirstWing = area.startX < GameDefines::pitchHalfH;
        reachedMiddle |= onFirstWing && area.startX + area.width > GameDefines::pitchHalfH;
        if (onFirstWing || reachedMiddle) merged.Add(area);
    }
    // If no area counted, this is an empty rectangle at the corner (pitchHalfWL, pitchHalfHL), not
    // one of zeros.
    return merged.Bounds();
}

int32_t PitchAreaMgr::GetLane(SFix y, int32_t targetGoalSign)
{
    const SFix leftward = y * targetGoalSign;
    // A y exactly on the limit belongs to the centre. With a half width of 35 m and a factor of
    // 0.4, the outer lanes begin beyond 14 m.
    const SFix limit = GameDefines::pitchHalfH * SFix::kDotFour;
    return leftward < -limit ? 2 : leftward > limit ? 0 : 1;
}

} // namespace drevan
