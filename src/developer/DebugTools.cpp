/*
 * Creates all marks once, hidden, as children of this object; the drawing functions then only
 * move, reshape and show them. Colours double as indices into the arrays, so the order of the enum
 * decides which colours have a line or a circle.
 */
#include "developer/DebugTools.h"

#include "engine/Engine.h"
#include "stage/effects/Line.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"

#include <cmath>
#include <numbers>

namespace drevan {

using engine::SceneObject;

void DebugTools::OnCreate()
{
    // In the order of the Colour enum, which indexes it.
    constexpr engine::Colour kColours[] = {{1, 0, 0}, {0, 0, 1}, {1, 1, 1}, {0, 1, 1}, {1, 0.9215686f, 0.0156863f},
                                           {0, 1, 0}};
    const auto make = [&](const char* name) {
        SceneObject& made = GetEngine().scene.Create(name, &Object());
        made.SetActive(false);
        return &made;
    };
    const auto makeLine = [&](const char* name, Colour colour) {
        SceneObject* made = make(name);
        auto& line = made->AddComponent<stage::Line>();
        // The points are given in scene coordinates, so the line mustn't follow its object's
        // transform.
        line.isLocal = false;
        line.colour = line.endColour = kColours[colour];
        return made;
    };
    stage::MeshBuilder shape;
    // A radius of 0.5 gives a diameter of 1, which makes the scale set in Put the diameter in
    // metres.
    shape.AddBall({}, 0.5f);
    const auto ball = shape.Build();
    for (const Colour colour : {Red, Blue, White, Cyan, Yellow, Green}) {
        dots[colour] = make("dot");
        dots[colour]->AddComponent<stage::MeshRenderer>(
            ball, std::vector{engine::Asset<stage::Material>::Make("Lit", kColours[colour])});
        // Green has index 5 and there are five lines, so it gets only a dot.
        if (colour < lines.size()) lines[colour] = makeLine("line", colour);
    }
    circles = {makeLine("red circle", Red), makeLine("blue circle", Blue)};
    instance = this;
}

void DebugTools::Put(Colour colour, Place place, float size)
{
    dots[colour]->SetActive(true);
    dots[colour]->transform.SetPosition(place);
    dots[colour]->transform.SetLocalScale({size, size, size});
}

void DebugTools::DrawLine(Colour colour, IntVector3 from, IntVector3 to)
{
    lines[colour]->SetActive(true);
    lines[colour]->GetComponent<stage::Line>()->points = {from.ToEngineVector(), to.ToEngineVector()};
}

void DebugTools::DrawCircle(Colour colour, IntVector3 centre, int64_t radius)
{
    constexpr int kCorners = 100;
    constexpr float kStep = 2 * std::numbers::pi_v<float> / kCorners;
    const engine::Vector3 middle = centre.ToEngineVector();
    // From 0.1 mm to metres: 91500 becomes 9.15.
    const float metres = float(radius) / 10000;
    auto& points = circles[colour]->GetComponent<stage::Line>()->points;
    points.clear();
    // Corners are 3.6 degrees apart. The 101st point falls on the first again, which closes the
    // circle.
    for (int i = 1; i <= kCorners + 1; ++i)
        points.push_back(middle + engine::Vector3{std::cos(i * kStep), 0, std::sin(i * kStep)} * metres);
    circles[colour]->SetActive(true);
}

void DebugTools::ExclusiveDrawRedCircle(IntVector3 centre, int64_t radius)
{
    ClearBlueCircle();
    DrawRedCircle(centre, radius);
}

void DebugTools::ExclusiveDrawBlueCircle(IntVector3 centre, int64_t radius)
{
    ClearRedCircle();
    DrawBlueCircle(centre, radius);
}

} // namespace drevan
