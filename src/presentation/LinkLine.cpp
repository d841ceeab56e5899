/*
 * Turns an effect about the vertical axis until its x axis points at the target, then sizes its
 * parts for the distance. The constructor looks the parts up once, so LeadTo can be called again
 * whenever the target moves. Whether sparks were found under "FX/Lizi" decides between the look
 * for opponents and the one for team-mates.
 */
#include "presentation/LinkLine.h"

#include "engine/SceneObject.h"
#include "stage/effects/Particles.h"

#include <cmath>

namespace drevan {

using engine::SceneObject, engine::Vector3;

LinkLine::LinkLine(SceneObject& effect) : effect(&effect)
{
    // Effects between team-mates call their top object "Fx", the others "FX".
    const std::string top = effect.Find("Fx/Anim") ? "Fx" : "FX";
    lines = {effect.FindComponent<stage::Line>(top + "/Anim/X_Plan"),
             effect.FindComponent<stage::Line>(top + "/Anim/X_Plan2")};
    for (const auto& line : lines)
        // A material of its own, so that only this line changes.
        if (line && line->material) line->material = engine::Asset<stage::Material>::Make(*line->material);
    sparkRoot = effect.Find("FX/Lizi");
    end = effect.Find("ArcRoot/Root");
    if (SceneObject* arc = effect.Find("ArcRoot")) arc->SetActive(false);
}

void LinkLine::LeadTo(Vector3 point)
{
    if (!effect) return;
    const Vector3 offset = point - effect->transform.Position();
    // Only x and z count, so the line stays level. An offset of (3, 0, 3) gives a turn of -45
    // degrees about y.
    effect->transform.SetRotation(
        engine::Quaternion::FromEuler({0, -std::atan2(offset.z, offset.x) * engine::kDegrees, 0}));
    SetLength(std::hypot(offset.x, offset.z));
}

void LinkLine::SetLength(float metres)
{
    if (!lines[0] || !lines[1]) return;
    constexpr float kUnit = 10, kScale = 0.28f, kFirstHeight = 0.1f, kSecondHeight = 0.08f;
    // For 20 m this is 2: the lines get an x scale of 0.56, and the texture scale is 14 towards an
    // opponent or 11.2 towards a team-mate. It grows with the length so that the pattern isn't
    // stretched.
    const float length = metres / kUnit;
    const bool toOpponent = sparkRoot.Get();
    lines[0]->Object().transform.SetLocalScale({kScale * length, kFirstHeight, kFirstHeight});
    const float height = toOpponent ? kFirstHeight : kSecondHeight;
    lines[1]->Object().transform.SetLocalScale({kScale * length, height, height});
    for (const auto& line : lines) {
        if (!line->material) continue;
        line->material->textureScale.x = (toOpponent ? 7 : 5.6f) * length;
        if (!toOpponent) line->material->Set("noiseScale", {1.4f * length});
    }
    if (!toOpponent) return;
    constexpr float kSparkScale = 0.209f, kSparks = 28, kFrameRate = 30;
    sparkRoot->transform.SetLocalScale({kSparkScale * length, 0.2f, 0.2f});
    // More sparks for a longer line keep them equally dense: 1680 for 20 m.
    for (stage::Particles* sparks : sparkRoot->GetComponentsBelow<stage::Particles>())
        sparks->rate = kSparks * kFrameRate * length;
    if (end) end->transform.SetLocalPosition({metres, 0.1f, 0});
}

} // namespace drevan
