/*
 * Builds the marks once, hidden, from ground lines below one parent, and afterwards only moves,
 * turns, scales and switches them. Show sets them all from the current facts. World positions are
 * used as local ones, so the parent must lie at the origin, neither turned nor scaled.
 */
#include "presentation/GroundMarks.h"

#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "stage/GroundLine.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;
using stage::GroundLine;

namespace {

constexpr engine::Colour kSun = engine::Colour::FromHex(0xffd23f), kNight{0.04f, 0.11f, 0.14f, 0.75f},
                         kChalk{0.96f, 0.95f, 0.91f, 0.8f};
// The bar doesn't turn with the player, so kBarAhead is an offset along the parent's z axis,
// whichever way he faces.
constexpr float kBarHalf = 1.3f, kBarAhead = -1.6f, kBarWidth = 0.3f;

SceneObject& AddMark(SceneObject& parent, const char* name)
{
    SceneObject& mark = parent.GetScene().Create(name, &parent);
    mark.SetActive(false);
    return mark;
}

SceneObject& AddRing(SceneObject& parent, const char* name, float width, engine::Colour colour)
{
    SceneObject& ring = AddMark(parent, name);
    // The dark ring is 0.13 wider, which leaves an edge of 0.065 on both sides of the coloured
    // one.
    ring.AddComponent<GroundLine>(GroundLine::Arc({}, 1.16f), width + 0.13f, kNight);
    ring.AddComponent<GroundLine>(GroundLine::Arc({}, 1.16f), width, colour);
    return ring;
}

/// A dashed arrow along z.
SceneObject& AddArrow(SceneObject& parent)
{
    constexpr float kFrom = 1.2f, kStep = 1.2f, kDash = 0.75f, kWidth = 0.2f, kTip = 0.6f;
    constexpr int kDashes = 5;
    SceneObject& arrow = AddMark(parent, "Aim");
    const auto add = [&](std::vector<Vector3> points) {
        arrow.AddComponent<GroundLine>(std::move(points), kWidth, kSun);
    };
    float at = kFrom;
    // Dashes run from 1.2 to 1.95, from 2.4 to 3.15 and so on; the last ends at 6.75, and the tip
    // is at 7.2.
    for (int i = 0; i < kDashes; ++i, at += kStep)
        add({{0, 0, at}, {0, 0, at + kDash}});
    add({{-kTip, 0, at - kTip}, {0, 0, at}, {kTip, 0, at - kTip}});
    return arrow;
}

/// Before the feet.
SceneObject& AddBar(SceneObject& parent)
{
    // The edge surrounds the bar evenly: 0.08 at both ends and 0.08 along both sides.
    constexpr float kEdge = 0.08f, kEnd = kBarHalf + kEdge;
    SceneObject& bar = AddMark(parent, "Charge");
    bar.AddComponent<GroundLine>(std::vector<Vector3>{{-kEnd, 0, kBarAhead}, {kEnd, 0, kBarAhead}},
                                 kBarWidth + 2 * kEdge, kNight);
    return bar;
}

/// Grows from the left.
SceneObject& AddFilled(SceneObject& bar)
{
    SceneObject& filled = bar.GetScene().Create("Filled", &bar);
    // The origin is the bar's left end, so scaling x leaves that end in place. A charge of 0.5
    // fills from -1.3 to 0.
    filled.transform.SetLocalPosition({-kBarHalf, 0, kBarAhead});
    filled.AddComponent<GroundLine>(std::vector<Vector3>{{}, {2 * kBarHalf, 0, 0}}, kBarWidth, kSun);
    return filled;
}

void ShowAt(SceneObject& mark, const SceneObject* where, bool on = true)
{
    mark.SetActive(where && on);
    // Without a body the mark is hidden and keeps its old place.
    if (!where) return;
    const Vector3 place = where->transform.Position();
    // The height is dropped, so marks stay on the grass under a jumping player or a flying ball.
    mark.transform.SetLocalPosition({place.x, 0, place.z});
}

} // namespace

// The bar must be declared before the filled part, which is created as its child; members are
// initialised in order of declaration.
GroundMarks::GroundMarks(SceneObject& parent)
    : ring(AddRing(parent, "Ring", 0.25f, kSun)), nextRing(AddRing(parent, "NextRing", 0.08f, kChalk)),
      arrow(AddArrow(parent)), bar(AddBar(parent)), filled(AddFilled(bar))
{
}

void GroundMarks::Show(const MatchFacts& facts, const std::function<const SceneObject*(PlayerIndex)>& bodyOf,
                       const SceneObject& ball)
{
    const SceneObject* body = bodyOf(facts.userPlayer);
    ShowAt(ring, body);
    ShowAt(nextRing, bodyOf(facts.nextPlayer));
    ShowAt(bar, body, facts.charge >= 0);
    // A negative charge means that no kick is being charged. The lower limit keeps the scale above
    // 0 in that case too.
    filled.transform.SetLocalScale({std::max(facts.charge, 0.01f), 1, 1});
    ShowAt(arrow, &ball, facts.aim.has_value());
    if (facts.aim) arrow.transform.SetLocalRotation(engine::Quaternion::LookRotation(*facts.aim));
}

void GroundMarks::Hide()
{
    // The filled part needs no call, because it disappears with the bar.
    for (SceneObject* mark : {&ring, &nextRing, &arrow, &bar})
        mark->SetActive(false);
}

} // namespace drevan
