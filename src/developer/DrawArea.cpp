/*
 * Draws outlines on the pitch with a pool of line objects. The overload for a player converts the
 * area to metres, turns it towards the attack of his team and passes two rectangles as pairs of
 * points to the other overload, which creates a line only where the pool is too short. Hide
 * switches the lines off but keeps them, and forgets the player so that his area can be drawn
 * again.
 */
#include "developer/DrawArea.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "match/Match.h"
#include "stage/effects/Line.h"

#include <algorithm>

namespace drevan {

using engine::Vector3;

void DrawArea::OnCreate()
{
    lineTemplate = Object().Find("line");
    areaRoot = Object().Find("Area");
    if (!lineTemplate || !lineTemplate->GetComponent<stage::Line>() || !areaRoot) {
        engine::Log::Error("{} needs the children \"line\" (with a Line) and \"Area\"", Object().name);
        return;
    }
    lineTemplate->GetComponent<stage::Line>()->SetEnabled(false);
    // Set last, so that a component whose children are missing isn't handed out by Instance().
    instance = this;
}

void DrawArea::AddLine(std::span<const int64_t> area, const MatchPlayer* player)
{
    if (!player || player->GetPlayerIndex() == currentPlayer) return;
    currentPlayer = player->GetPlayerIndex();
    float metres[4] = {};
    // The division is one of integers: {365000, 0, 525000, 201600} becomes 36, 0, 52 and 20.
    // Missing values stay 0, and surplus ones are ignored.
    for (size_t i = 0; i < std::min(area.size(), std::size(metres)); ++i)
        metres[i] = float(area[i] / 10000);
    const auto [x1, z1, x2, z2] = metres;
    // With an own goal side of 1 the team attacks towards -x, so an x of 36 becomes -36.
    const float direction = float(-player->GetTeam().OwnGoalSide());
    const float from = x1 * direction, to = x2 * direction;

    // Every side starts a little higher than it ends. Otherwise the sides would flicker where they meet.
    constexpr float kLow = 0.1f, kHigh = 0.11f;
    std::vector<Vector3> points;
    for (const float side : {1.0f, -1.0f}) {
        const Vector3 corners[] = {{from, 0, z1 * side}, {from, 0, z2 * side}, {to, 0, z2 * side}, {to, 0, z1 * side}};
        for (size_t i = 0; i < std::size(corners); ++i) {
            points.push_back(corners[i] + Vector3{0, kHigh, 0});
            points.push_back(corners[(i + 1) % std::size(corners)] + Vector3{0, kLow, 0});
        }
    }
    AddLine(points);
}

void DrawArea::AddLine(std::span<const Vector3> points)
{
    // An odd last point has no partner and is left out.
    for (size_t i = 0; i < points.size() / 2; ++i) {
        if (i == segmentLines.size()) {
            engine::SceneObject& copy = GetEngine().scene.Instantiate(*lineTemplate, areaRoot);
            copy.transform.SetLocalPosition({});
            auto& line = *copy.GetComponent<stage::Line>();
            line.isLocal = false;
            // A copy for each line, since its dashes depend on its length.
            if (line.material) line.material = engine::Asset<stage::Material>::Make(*line.material);
            segmentLines.push_back(&line);
        }
        stage::Line& line = *segmentLines[i];
        line.points = {points[2 * i], points[2 * i + 1]};
        // The scale follows the length, 16 for a side of 16 m, so that long sides don't get
        // stretched dashes.
        if (line.material) line.material->textureScale = {(line.points[1] - line.points[0]).Length(), 1};
        line.SetEnabled(true);
    }
}

void DrawArea::Hide()
{
    currentPlayer = -1;
    for (stage::Line* line : segmentLines)
        line->SetEnabled(false);
}

} // namespace drevan
