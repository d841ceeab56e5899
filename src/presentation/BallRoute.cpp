/*
 * Draws the route line while the user's plan has a partner, and for a moment after a pass. Put2D
 * copies the plan through Begin in each planned frame, so the players and the kind of action are
 * still known once the facts no longer contain them. From then on, the countdown in secondsLeft
 * keeps the line up.
 */
#include "presentation/BallRoute.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/effects/Line.h"

namespace drevan {

using engine::SceneObject, engine::Vector3;

namespace {

bool IsHigh(PlayerAction action) { return action == PlayerAction::HighPass || action == PlayerAction::CrossPass; }

bool HasRoute(const MatchFacts& facts)
{
    const PlayerAction plan = facts.plan;
    // A plan of None can have a route, too: with a partner, it stands for pressing.
    return facts.planPartner != kNobody &&
           (plan == PlayerAction::None || plan == PlayerAction::ShortPass || IsHigh(plan));
}

engine::Asset<stage::Material> LoadMaterial(const SceneObject& parent, const char* name)
{
    return parent.GetScene().GetEngine().resources.Load<stage::Material>(name);
}

} // namespace

BallRoute::BallRoute(SceneObject& parent)
    : routeLine(parent.GetScene().Create("BallRoute", &parent).AddComponent<stage::Line>()),
      doubleLine(LoadMaterial(parent, "Effect/Materials/DoubleLine")),
      dotLine(LoadMaterial(parent, "Effect/Materials/DotLine"))
{
    routeLine.width = {0.4f, 0.4f};
    Hide2D();
}

void BallRoute::Begin(const MatchFacts& facts)
{
    constexpr float kAfterShort = 0.5f, kAfterLong = 1; // seconds for which the line stays after the kick
    fromPlayer = facts.userPlayer;
    toPlayer = facts.planPartner;
    actionKind = facts.plan;
    // Begin runs again in each planned frame, so the countdown falls only once the plan has ended.
    // Pressing gets no time, and its line goes at once.
    secondsLeft = actionKind == PlayerAction::None        ? 0
                  : actionKind == PlayerAction::ShortPass ? kAfterShort
                                                          : kAfterLong;
    routeLine.material = actionKind == PlayerAction::None ? dotLine : doubleLine;
}

void BallRoute::Put2D(const MatchFacts& facts, const std::function<const SceneObject*(PlayerIndex)>& bodyOf,
                      float seconds)
{
    const bool isPlanned = HasRoute(facts);
    if (isPlanned) Begin(facts);
    // Before the first route both indices are kNobody, so bodyOf must accept that, too.
    const SceneObject *from = bodyOf(fromPlayer), *to = bodyOf(toPlayer);
    routeLine.Object().SetActive((isPlanned || secondsLeft > 0) && from && to);
    if (!isPlanned) secondsLeft -= seconds;
    if (!routeLine.Object().IsActiveSelf()) return;
    if (IsHigh(actionKind)) return BuildArc(from->transform.Position(), to->transform.Position());
    constexpr float kLift = 0.03f;
    const Vector3 first = from->transform.Position(), last = to->transform.Position();
    routeLine.points = {{first.x, kLift, first.z}, {last.x, kLift, last.z}};
}

void BallRoute::Hide2D()
{
    routeLine.Object().SetActive(false);
    secondsLeft = 0;
}

void BallRoute::BuildArc(Vector3 from, Vector3 to)
{
    constexpr int kSegments = 50;
    constexpr float kAhead = 0.4f;      // where along the way the curve's control point lies
    constexpr Vector3 kHeight{0, 8, 0}; // lifts the control point; the curve rises to half of that
    const Vector3 middle = from + (to - from) * kAhead + kHeight;
    routeLine.points.clear();
    for (int i = 1; i <= kSegments; ++i) {
        // On a pass of 30 m the control point lies at 12 m, and t = 0.5 gives a point 13.5 m along
        // and 4 m up. Starting at i = 1 leaves out the passer's own position.
        const float t = static_cast<float>(i) / kSegments, left = 1 - t;
        routeLine.points.push_back(from * (left * left) + middle * (2 * left * t) + to * (t * t));
    }
}

} // namespace drevan
