/*
 * Builds the stadium around the pitch by adding faces to the meshes in Buildings, split by the
 * picture or material they use, and by listing places for groups of spectators. A Stand works in
 * its own coordinates, and its At turns them to one of four sides, so a single description serves
 * the whole ground. AddStands numbers the sections consecutively across the sides. MakeSpectators
 * makes the one group that can be put at a listed place, while AddTunnel and AddSurroundings work
 * directly in world coordinates.
 */
#include "Stands.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan::stadium {

namespace {

constexpr Colour kStep{0.40f, 0.41f, 0.44f};
constexpr Colour kSeat{0.30f, 0.08f, 0.10f};
constexpr Colour kWall{0.62f, 0.63f, 0.65f};
constexpr Colour kSteel{0.70f, 0.72f, 0.75f};
// Alpha 0 makes the lamps glow whatever light reaches them.
constexpr Colour kLamp{0.95f, 0.97f, 1, 0};
constexpr Vec kUp{0, 1, 0};

// A section is two half aisles and four groups: 2 * 0.6 + 4 * 2.95 = 13. Changing one of these
// lengths means changing the others, and also the 6.5, 5.9 and 7.1 m used in the upper stand.
constexpr float kSection = 13; ///< metres along the pitch
constexpr int kRows = 10;
constexpr float kRowDepth = 0.8f;
constexpr float kRowHeight = 0.4f;
constexpr float kAisle = 0.6f;       ///< half its width
constexpr float kGroupWidth = 2.95f; ///< of six people

// Distances from the pitch and heights.
constexpr float kFront = 7, kFrontHeight = 1.2f;
// The lower stand ends 15 m from the pitch at a height of 5.2 m.
constexpr float kBack = kFront + kRows * kRowDepth, kBackHeight = kFrontHeight + kRows * kRowHeight;
// The upper stand runs from 17.5 m away and 8.1 m up to 28.5 m away and 14.5 m up.
constexpr float kUpper = kBack + 2.5f, kUpperHeight = kBackHeight + 2.9f;
constexpr float kEnd = kUpper + 11, kEndHeight = kUpperHeight + 6.4f;
constexpr float kRoofFront = 10, kRoofFrontHeight = 24, kRoofBackHeight = 21.5f;

/// The stand along one side of the pitch. Places are measured along the side, away from it and up.
class Stand {
public:
    // `firstSection` counts across all sides, whereas the methods count sections from 0 within
    // this stand. The two meet only in AddSeats.
    Stand(Buildings& buildings, int turn, int firstSection, int sections)
        : buildings(buildings), turn(turn), firstSection(firstSection), sections(sections),
          half(float(sections) * kSection / 2)
    {
    }
    void Add()
    {
        AddFront();
        for (int row = 0; row < kRows; ++row)
            AddRow(row);
        AddUpperStand();
        AddRoof();
        for (const float end : {-1.0f, 1.0f})
            AddFlank(end);
        AddBoards();
        for (int section = 0; section < sections; ++section) {
            AddPicture(section);
            for (int row = 0; row < kRows; ++row)
                for (int group = 0; group < 4; ++group)
                    AddSeats(section, row, group);
        }
    }

private:
    Vec At(float along, float away, float height) const
    {
        // Each side is the one before, rotated by a quarter turn and not mirrored, so `along` runs
        // the same way for someone looking out from the pitch and pictures don't come out
        // reversed.
        switch (turn) {
        case 0: return {along, height, kHalfWidth + away};
        case 1: return {kHalfLength + away, height, -along};
        case 2: return {-along, height, -kHalfWidth - away};
        default: return {-kHalfLength - away, height, along};
        }
    }
    // Subtracting the origin of the stand cancels the size of the pitch. For turn 1, Direction(0,
    // -1) is (-1, 0, 0), which points at the pitch.
    Vec Direction(float along, float away) const { return At(along, away, 0) - At(0, 0, 0); }
    // The number of sections is a valid argument too and gives the far end of the stand: with 8
    // sections, Start(0) is -52 and Start(8) is 52.
    float Start(int section) const { return float(section) * kSection - half; }

    /// Adds an upright face that looks at the pitch.
    void AddWall(float from, float to, float away, float bottom, float top, Colour low, Colour high)
    {
        AddSlope(from, to, away, bottom, away, top, Direction(0, -1), low, high);
    }
    // The first edge, at `away` and `height`, gets the colour `low` and the second one `high`. On
    // a level face, `low` is therefore the colour of the edge nearer to the pitch.
    void AddSlope(float from, float to, float away, float height, float awayTo, float heightTo, Vec out, Colour low,
                  Colour high)
    {
        buildings.solid.Add(
            {At(from, away, height), At(to, away, height), At(to, awayTo, heightTo), At(from, awayTo, heightTo)}, out,
            low, high);
    }

    void AddFront();
    void AddRow(int row);
    void AddUpperStand();
    void AddRoof();
    void AddFlank(float end);
    void AddBoards();
    void AddSeats(int section, int row, int group);
    void AddPicture(int section);

    Buildings& buildings;
    const int turn; ///< 0 is the far side, 1 the right, 2 the near and 3 the left one
    const int firstSection;
    const int sections;
    const float half; ///< half the length of the stand
};

void Stand::AddFront()
{
    constexpr float kRail = kFrontHeight + 0.55f, kBelowRail = kRail - 0.14f;
    AddWall(-half, half, kFront - 0.4f, 0, kBelowRail, {0.30f, 0.05f, 0.08f}, {0.44f, 0.07f, 0.10f});
    // The rail is lit like the wall below it. Its top is thinner than a pixel from far away, and would look like a row
    // of dashes.
    AddWall(-half, half, kFront - 0.4f, kBelowRail, kRail, kSteel, kSteel);
    AddSlope(-half, half, kFront - 0.4f, kRail, kFront - 0.25f, kRail, Direction(0, -1), kSteel, kSteel);
}

void Stand::AddRow(int row)
{
    // The last row, 9, is 14.2 m away and 4.8 m high, and its step ends at kBack.
    const float away = kFront + float(row) * kRowDepth, height = kFrontHeight + float(row) * kRowHeight;
    const float light = 1 - 0.03f * float(row); // less under the roof
    // The seats are one upright face per section. Leaving kAisle free on both sides opens a gap of
    // 1.2 m between sections.
    for (int section = 0; section < sections; ++section)
        AddWall(Start(section) + kAisle, Start(section + 1) - kAisle, away + 0.55f, height, height + 0.62f,
                Shaded(kSeat, 0.45f * light), Shaded(kSeat, light));
    // The riser begins at the height of the row before, so the steps leave no gaps.
    AddWall(-half, half, away, height - kRowHeight, height, Shaded(kStep, 0.7f * light), Shaded(kStep, light));
    // The step gets darker towards the back, where the seats shade it.
    AddSlope(-half, half, away, height, away + kRowDepth, height, kUp, Shaded(kStep, light),
             Shaded(kStep, 0.6f * light));
}

void Stand::AddUpperStand()
{
    // This wall starts at the height of the last row's step, 4.8 m, and rises 0.5 m above the
    // walkway behind it.
    AddWall(-half, half, kBack, kBackHeight - kRowHeight, kBackHeight + 0.5f, Shaded(kWall, 0.5f), Shaded(kWall, 0.7f));
    AddSlope(-half, half, kBack, kBackHeight, kUpper, kBackHeight, kUp, Shaded(kStep, 0.55f), Shaded(kStep, 0.35f));
    AddWall(-half, half, kUpper, kBackHeight, kUpperHeight - 0.75f, Shaded(kWall, 0.3f), Shaded(kWall, 0.52f));
    // The slope rises 6.4 m over 11 m, so its normal has 11 / 6.4, or about 1.7, parts up for one
    // part towards the pitch.
    const Vec out = Direction(0, -1) + kUp * 1.7f;
    for (int section = 0; section < sections; ++section) {
        const float middle = Start(section) + kSection / 2;
        // Faces laid on a wall stand a few centimetres in front of it, because two faces in the
        // same plane would flicker.
        AddWall(middle - 1.1f, middle + 1.1f, kUpper - 0.05f, kBackHeight, kBackHeight + 1.9f, {0.05f, 0.05f, 0.06f},
                {0.09f, 0.09f, 0.10f}); // an exit
        // 6.5 m to both sides is a whole section, so the walls of neighbouring sections join.
        AddWall(middle - 6.5f, middle + 6.5f, kUpper - 0.3f, kUpperHeight - 0.75f, kUpperHeight + 0.25f,
                {0.62f, 0.07f, 0.10f}, {0.74f, 0.10f, 0.13f});
        // The underside of that wall can be seen from the pitch.
        AddSlope(middle - 6.5f, middle + 6.5f, kUpper - 0.3f, kUpperHeight - 0.75f, kUpper, kUpperHeight - 0.75f,
                 kUp * -1, {0.3f, 0.04f, 0.05f}, {0.2f, 0.03f, 0.04f});
        // Two banners of 6.5 m fill the section. They show the top quarter of their picture.
        for (const float from : {middle - 6.5f, middle}) {
            const float front = kUpper - 0.32f, bottom = kUpperHeight - 0.65f, top = kUpperHeight + 0.15f;
            constexpr Colour kPaint{0.9f, 0.9f, 0.9f, 0.5f};
            buildings.banner.Add({At(from, front, bottom), At(from + 6.5f, front, bottom), At(from + 6.5f, front, top),
                                  At(from, front, top)},
                                 Direction(0, -1), kPaint, kPaint, {0, 0, 1, 0.25f});
        }
        // The picture has 24 people across, so shifting it by whole 24ths moves it by whole
        // persons.
        const float shift = std::floor(Chance(section, turn, 4) * 24) / 24; // so that neighbours differ
        // 11.8 m is the width of the picture in PaintFarCrowd, so people keep their proportions.
        // 1.625 times its 8 rows gives 13 rows on the slope.
        buildings.farCrowd.Add({At(middle - 5.9f, kUpper, kUpperHeight), At(middle + 5.9f, kUpper, kUpperHeight),
                                At(middle + 5.9f, kEnd, kEndHeight), At(middle - 5.9f, kEnd, kEndHeight)},
                               out, {0.92f, 0.92f, 0.92f}, {0.58f, 0.58f, 0.62f}, {shift, 0, shift + 1, 1.625f});
        // The strip fills the 1.2 m between this section's crowd and that of the section before.
        AddSlope(middle - 7.1f, middle - 5.9f, kUpper, kUpperHeight, kEnd, kEndHeight, out, kStep, Shaded(kStep, 0.6f));
    }
}

void Stand::AddRoof()
{
    const float window = kRoofBackHeight - 2.2f;
    AddWall(-half, half, kEnd, kEndHeight, window, Shaded(kWall, 0.42f), Shaded(kWall, 0.6f));
    AddWall(-half, half, kEnd, window, kRoofBackHeight, {0.80f, 0.88f, 0.96f}, {0.90f, 0.96f, 1});
    // This face looks down, so it is the ceiling that is seen from the pitch.
    AddSlope(-half, half, kEnd, kRoofBackHeight, kRoofFront, kRoofFrontHeight, kUp * -1, Shaded(kSteel, 0.42f),
             Shaded(kSteel, 0.72f));
    AddWall(-half, half, kRoofFront, kRoofFrontHeight - 0.2f, kRoofFrontHeight + 1.3f, Shaded(kSteel, 0.85f),
            Shaded(kSteel, 1.2f));
    // Four lamps per section are 3.25 m apart, the first one 1.625 m from the end of the stand.
    for (int lamp = 0; lamp < sections * 4; ++lamp) {
        const float middle = -half + (float(lamp) + 0.5f) * kSection / 4;
        AddWall(middle - 0.7f, middle + 0.7f, kRoofFront - 0.05f, kRoofFrontHeight + 0.1f, kRoofFrontHeight + 0.55f,
                kLamp, kLamp);
    }
    // Only the girders are left out on this side; the faces above have been added already.
    if (turn == 2) return; // at the start of a match the camera looks through this roof from above
    // There is one girder more than there are sections, so that both ends of the stand have one.
    for (int girder = 0; girder <= sections; ++girder) {
        const float middle = Start(girder), low = kRoofBackHeight - 1.6f, high = kRoofFrontHeight - 0.5f;
        for (const float side : {-1.0f, 1.0f}) {
            const float along = middle + side * 0.2f;
            buildings.solid.Add({At(along, kEnd, low), At(along, kRoofFront, high),
                                 At(along, kRoofFront, kRoofFrontHeight), At(along, kEnd, kRoofBackHeight)},
                                Direction(side, 0), Shaded(kSteel, 0.55f));
        }
        // Two sides and an underside are enough, since the top of a girder lies against the roof.
        AddSlope(middle - 0.2f, middle + 0.2f, kEnd, low, kRoofFront, high, kUp * -1, Shaded(kSteel, 0.8f),
                 Shaded(kSteel, 0.8f));
    }
}

/// Adds the end of the stand, which can be seen through the open corners.
void Stand::AddFlank(float end)
{
    const float along = end * half;
    // An outline lists distance from the pitch and height, the two lower points first, as Add
    // gives them the colour `low`.
    const auto add = [&](std::array<std::pair<float, float>, 4> outline, Colour low, Colour high) {
        std::array<Vec, 4> places;
        std::ranges::transform(outline, places.begin(), [&](auto at) { return At(along, at.first, at.second); });
        buildings.solid.Add(places, Direction(end, 0), low, high);
    };
    const Colour low = Shaded(kWall, 0.5f), high = Shaded(kWall, 0.8f);
    // The upper edge follows the rows, from the rail at 1.75 m to 1 m above the back of the lower
    // stand. The next piece continues from there.
    add({{{kFront - 0.4f, 0}, {kBack, 0}, {kBack, kBackHeight + 1}, {kFront - 0.4f, kFrontHeight + 0.55f}}}, low, high);
    add({{{kBack, 0}, {kEnd, 0}, {kEnd, kEndHeight + 1}, {kBack, kBackHeight + 1}}}, low, high);
    add({{{kEnd - 4, kEndHeight - 2}, {kEnd, kEndHeight}, {kEnd, kRoofBackHeight}, {kEnd - 4, kRoofBackHeight + 0.5f}}},
        Shaded(kWall, 0.6f), Shaded(kWall, 0.7f));
    // The end of the roof reaches from the underside of the girders to the top of the front edge,
    // and so hides the girders' profile.
    add({{{kEnd, kRoofBackHeight - 1.6f},
          {kRoofFront, kRoofFrontHeight - 0.5f},
          {kRoofFront, kRoofFrontHeight + 1.3f},
          {kEnd, kRoofBackHeight + 1}}},
        Shaded(kSteel, 0.9f), Shaded(kSteel, 0.9f));
}

/// Adds the advertising boards in front of the stand, 4 m from the pitch. Cameras behind them see through them.
void Stand::AddBoards()
{
    constexpr float kLength = 6.5f, kAway = 4, kHeight = 0.9f;
    constexpr float kOff = 0.04f; // BillBoardMgr stops the texture about that far beyond a quarter
    constexpr Colour kPaint{1, 1, 1, 0.6f};
    // The cast drops a board that wouldn't fit. `end` is half the length of those that remain,
    // which centres the row.
    const int count = int((turn % 2 ? kHalfWidth + 2 : kHalfLength + 2) * 2 / kLength);
    const float end = float(count) * kLength / 2;
    for (int i = 0; i < count; ++i) {
        // The picture holds four boards, one below the other. Adding `turn` makes the sides begin
        // with different ones. Board 2 of turn 1 uses quarter 3, from 0.712 to 0.958; the 0.002 at
        // both edges keep the neighbouring quarters from bleeding in.
        const float from = float(i) * kLength - end, picture = float((i + turn) % 4) * 0.25f - kOff;
        buildings.boards[turn].Add({At(from, kAway, 0), At(from + kLength, kAway, 0),
                                    At(from + kLength, kAway + 0.05f, kHeight), At(from, kAway + 0.05f, kHeight)},
                                   Direction(0, -1), kPaint, kPaint, {0, picture + 0.002f, 1, picture + 0.248f});
    }
}

void Stand::AddSeats(int section, int row, int group)
{
    const float middle = Start(section) + kAisle + (float(group) + 0.5f) * kGroupWidth;
    // A side has at most 8 sections and a section 10 * 4 = 40 groups, so the numbers are unique.
    // More sections or rows need larger factors, or groups would share their chances.
    const int number = (turn * 8 + section) * 40 + row * 4 + group;
    // Half a group is added to the tunnel's half width because `middle` is the centre of the
    // group. In the first five rows this removes the groups at -2.075 and 2.075 m, while those at
    // 5.025 m stay.
    const bool isTunnel = turn == 0 && row < 5 && std::abs(middle) < 2.6f + kGroupWidth / 2;
    if (isTunnel || Chance(number, 1) < 0.015f) return;
    const Vec toPitch = Direction(0, -1);
    // The section is stored with its number across all sides.
    buildings.seats.push_back(
        {firstSection + section, row,
         At(middle, kFront + float(row) * kRowDepth + 0.38f, kFrontHeight + float(row) * kRowHeight),
         std::atan2(toPitch.x, toPitch.z) * engine::kDegrees});
}

/// Adds a picture of all rows of a section, for machines that don't show spectators who move.
void Stand::AddPicture(int section)
{
    const float from = Start(section) + kAisle, to = Start(section + 1) - kAisle;
    // As in the upper stand, whole persons are shifted, but with another last argument, so the two
    // crowds don't move alike.
    const float shift = std::floor(Chance(section, turn, 5) * 24) / 24;
    constexpr float kOver = 0.8f; // metres above the steps
    const float back = kFront + kRows * kRowDepth, top = kFrontHeight + kRows * kRowHeight;
    // The plane cuts through the people rather than following the steps. It rises 0.4 m for 0.8 m
    // of depth, which gives the normal two parts up for one towards the pitch. The height of 10 /
    // 8 pictures shows ten rows.
    buildings.picPeople.Add({At(from, kFront + 0.3f, kFrontHeight + kOver), At(to, kFront + 0.3f, kFrontHeight + kOver),
                             At(to, back + 0.3f, top + kOver), At(from, back + 0.3f, top + kOver)},
                            Direction(0, -1) + kUp * 2, {0.95f, 0.95f, 0.95f}, {0.72f, 0.72f, 0.74f},
                            {shift, 0, shift + 1, float(kRows) / 8});
}

} // namespace

void AddStands(Buildings& buildings)
{
    for (int turn = 0, first = 0; turn < 4; ++turn) {
        // The sides are 8 * 13 = 104 m and 5 * 13 = 65 m long. Their first sections are 0, 8, 13
        // and 21, which makes 26 in total.
        const int sections = turn % 2 ? 5 : 8;
        Stand(buildings, turn, first, sections).Add();
        first += sections;
    }
}

// Makes six upright rectangles, centred on the group's place. The size of 2.95 by 1.475 m must
// match the scale in PaintCrowd, or people would look stretched.
Facets MakeSpectators()
{
    constexpr int kPeople = 6;
    constexpr float kWidth = kGroupWidth / kPeople, kHeight = 1.475f;
    Facets group;
    for (int i = 0; i < kPeople; ++i) {
        const Vec seat{(float(i) - 2.5f) * kWidth, 0, 0};
        const auto first = uint32_t(group.vertices.size());
        for (int vertex = 0; vertex < 4; ++vertex) {
            const bool isRight = vertex == 1 || vertex == 2, isUpper = vertex > 1;
            const float light = isUpper ? 1 : 0.72f;
            // All four vertices lie at the seat, and the field for the normal holds the offset of
            // the corner instead. Whatever draws the mesh has to add it, as the rectangles have no
            // area otherwise. The alpha is a random number that the vertices of one person share.
            group.vertices.push_back({seat,
                                      {(isRight ? 0.5f : -0.5f) * kWidth, isUpper ? kHeight : 0, 0},
                                      (float(i) + float(isRight)) / kPeople,
                                      isUpper ? 0.01f : 0.99f,
                                      stage::ToBytes({light, light, light, Chance(i, 12)})});
        }
        // The order is fixed here, since Facets::Add couldn't tell the direction of a face whose
        // places coincide.
        for (const uint32_t vertex : {0, 1, 2, 0, 2, 3})
            group.triangles.push_back(first + vertex);
    }
    return group;
}

void AddTunnel(Buildings& buildings)
{
    constexpr Colour kFrame{0.52f, 0.08f, 0.11f}, kDark{0.03f, 0.03f, 0.04f};
    // The mouth is 1 m in front of the stand's lowest wall, which is 6.6 m from the pitch.
    constexpr float kMouth = kHalfWidth + 5.6f, kInside = 46.5f, kShade = 41.2f;
    Facets& solid = buildings.solid;
    solid.AddBox({-2.5f, 0, kMouth}, {-1.9f, 2.9f, kInside}, kFrame);
    solid.AddBox({1.9f, 0, kMouth}, {2.5f, 2.9f, kInside}, kFrame);
    solid.AddBox({-2.5f, 2.5f, kMouth}, {2.5f, 3.1f, kInside}, Shaded(kFrame, 1.1f));
    // A dark face closes the passage between the walls, so that it looks deep without having an
    // inside.
    solid.Add({Vec{-1.9f, 0, kShade}, {1.9f, 0, kShade}, {1.9f, 2.5f, kShade}, {-1.9f, 2.5f, kShade}}, {0, 0, -1},
              Shaded(kDark, 2), kDark);
    for (const float middle : {-12.0f, 12.0f}) { // the benches, each with a roof
        const float from = middle - 4, to = middle + 4;
        solid.Add({Vec{from, 0, kShade}, {to, 0, kShade}, {to, 1.9f, 41}, {from, 1.9f, 41}}, {0, 0, -1},
                  {0.10f, 0.12f, 0.16f}, {0.24f, 0.28f, 0.34f});
        solid.Add({Vec{from, 1.95f, 39.6f}, {to, 1.95f, 39.6f}, {to, 2.2f, 41.3f}, {from, 2.2f, 41.3f}}, {0, 1, -0.3f},
                  {0.50f, 0.55f, 0.60f});
        for (int seat = 0; seat < 8; ++seat) {
            // The last of the eight seats ends 7.65 m from the start of the bench, which is 8 m
            // long.
            const float x = from + 0.3f + float(seat) * 0.95f;
            solid.AddBox({x, 0.2f, 40.3f}, {x + 0.7f, 1.15f, 40.7f}, Shaded(kFrame, 0.8f));
        }
    }
}

void AddSurroundings(Buildings& buildings)
{
    for (const float sx : {-1.0f, 1.0f})
        for (const float sz : {-1.0f, 1.0f}) {
            // The signs mirror one corner into the other three. Mirroring reverses the order of
            // the vertices, which Add makes up for by looking at `out`, so the direction must be
            // mirrored along with the places.
            const auto at = [&](float x, float y, float z) { return Vec{sx * x, y, sz * z}; };
            const auto addWall = [&](Vec from, Vec to, Vec out) {
                constexpr Colour kRed{0.50f, 0.12f, 0.15f};
                buildings.solid.Add({from, to, to + kUp * 3, from + kUp * 3}, out, Shaded(kRed, 0.6f), kRed);
            };
            // This isn't a unit vector: its length is the square root of 2. Add normalizes it, but
            // the distances `ahead` in `panel` come out about 1.4 times as long.
            const Vec inward{-sx, 0, -sz};
            addWall(at(52.5f, 0, 57), at(71, 0, 57), {0, 0, -sz});
            addWall(at(74, 0, 33), at(74, 0, 54), {-sx, 0, 0});
            addWall(at(71, 0, 57), at(74, 0, 54), inward);
            for (const bool isEnd : {false, true}) { // letters on both walls
                // `right` is derived from the direction of the wall and not mirrored by `at`, so
                // the letters read the right way round in all four corners. Its 6.5 m are half the
                // width of the writing.
                const Vec out = isEnd ? Vec{-sx, 0, 0} : Vec{0, 0, -sz}, right = Cross(kUp, out * -1) * 6.5f;
                // The letters hang 10 cm in front of the walls.
                const Vec middle = isEnd ? at(73.9f, 0.7f, 43.5f) : at(61.8f, 0.7f, 56.9f), up = kUp * 1.6f;
                constexpr Colour kPaint{0.9f, 0.9f, 0.9f};
                // The two walls show different quarters of the picture, the first and the third.
                const float top = isEnd ? 0.5f : 0;
                buildings.letters.Add({middle - right, middle + right, middle + right + up, middle - right + up}, out,
                                      kPaint, kPaint, {0, top + 0.002f, 1, top + 0.248f});
            }

            const Vec head = at(82, 38, 66), right = Cross(kUp, inward).Normalized();
            const Vec up = (kUp + inward * -0.25f).Normalized();
            // Left and bottom are in metres from the top of the mast, in the tilted plane of the
            // lamps.
            const auto panel = [&](float left, float bottom, float width, float height, float ahead) {
                const Vec start = head + inward * ahead + right * left + up * bottom;
                return std::array{start, start + right * width, start + right * width + up * height,
                                  start + up * height};
            };
            buildings.solid.AddRod(at(82, 0, 66), head, 0.6f, 6, {0.55f, 0.57f, 0.60f});
            buildings.solid.Add(panel(-4, -1, 8, 6, 0.3f), inward, {0.26f, 0.27f, 0.30f});
            // Six columns reach from -3.8 to 3.8 and four rows from -0.8 to 4.4, which leaves a
            // margin on the backing of 8 by 6 m.
            for (int column = 0; column < 6; ++column)
                for (int row = 0; row < 4; ++row)
                    buildings.solid.Add(panel(-3.8f + float(column) * 1.32f, -0.8f + float(row) * 1.4f, 1, 1, 0.38f),
                                        inward, kLamp);
            // The glow has the same centre as the backing, 2 m above the top of the mast. Its
            // window makes the texture coordinates run from -1 to 1, with 0 in the middle of the
            // light.
            buildings.glow.Add(panel(-15, -13, 30, 30, 1.3f), inward, {}, {}, {-1, -1, 1, 1});
        }

    for (const bool isNear : {false, true})
        for (int i = 0; i < 24; ++i) {
            const auto at = [&](int step) {
                // 24 steps of a twelfth of pi close the circle. The near ring is turned by 0.4 of
                // a step, so its joints don't line up with those of the far one.
                const float angle = (float(step) + (isNear ? 0.4f : 0)) * std::numbers::pi_v<float> / 12;
                return Vec{std::cos(angle), 0, std::sin(angle)} * (isNear ? 150.0f : 185.0f);
            };
            const Vec up = kUp * (isNear ? 13.0f : 21.0f);
            const Colour light = isNear ? Colour{0.85f, 0.85f, 0.85f} : Colour{};
            // A face shows half of the picture. The ring ends at 12, a whole number, so it meets
            // its start without a seam. Beginning at 0.03 keeps the opaque lower edge from showing
            // at the top through filtering.
            buildings.trees.Add({at(i), at(i + 1), at(i + 1) + up, at(i) + up}, at(i) * -1, Shaded(light, 0.7f), light,
                                {float(i) * 0.5f, 0.03f, float(i) * 0.5f + 0.5f, 1});
        }
}

} // namespace drevan::stadium
