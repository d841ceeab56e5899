/*
 * Shows a tactic routine as effects placed at the players who took part. Show() replaces the links
 * of the previous routine and sets the time when the new ones end. Until then Put2D() turns and
 * stretches each line towards its target, and afterwards it calls Hide2D(), which gives the
 * effects back to the helper.
 */
#include "presentation/TacticRouteDisplay.h"

#include "data/MatchSetting.h"
#include "engine/SceneObject.h"
#include "presentation/EffectHelper.h"
#include "presentation/SHumanoidInfo.h"
#include "stage/motion/Animation.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject, engine::Vector3;

void TacticRouteDisplay::Show(const RoutineShown& routine, PlayerIndex lastToucher, bool isOwnTeam, uint64_t now)
{
    if (routine.stepCount == 0 || !MatchSetting::Instance().TacticLineShowMode) return Hide2D();
    // Returns before Hide2D(), so without a last toucher the lines already shown stay until their
    // time is over.
    if (lastToucher == kNobody) return;
    Hide2D();
    constexpr uint64_t kShown = 1000;
    const char* animation = isOwnTeam ? "TacticBlue_2" : "TacticRed_2";
    // Steps by A, B and C give the lines A to B and B to C. A single step gives no line, just the
    // mark added below.
    for (int32_t i = 1; i < routine.stepCount; ++i)
        Add(routine.steps[i - 1].player, routine.steps[i].player, animation);
    Add(lastToucher, kNobody, animation);
    hideAt = now + kShown;
}

void TacticRouteDisplay::Add(PlayerIndex from, PlayerIndex to, const char* animation)
{
    const SHumanoidInfo* model = findModel(from);
    SceneObject* place = model ? model->GetEffectRoot(EffectAttachPoint::root) : nullptr;
    SceneObject* effect = place ? helper.SpawnEffect(EffectHelper::TacticLineActEffect, *place) : nullptr;
    if (!effect) return;
    if (SceneObject* line = effect->Find("Root/Scale")) line->SetActive(to != kNobody);
    if (auto* moves = effect->FindComponent<stage::Animation>("Root")) moves->Play(animation);
    links.push_back({effect, to});
}

void TacticRouteDisplay::Put2D(uint64_t now)
{
    if (!links.empty() && hideAt < now) return Hide2D();
    for (const Link& link : links) {
        const SHumanoidInfo* other = findModel(link.target);
        SceneObject* line = link.effect ? link.effect->Find("Root/Scale") : nullptr;
        // Such a link is left as it is, but still released with the others.
        if (!other || !line) continue;
        constexpr float kGaps = 2, kUnscaledLength = 10; // in metres; the gaps are between the line and both players
        const Vector3 offset = other->Object().transform.Position() - link.effect->transform.Position();
        // Players 12 m apart get (12 - 2) / 10 = 1. Closer than 2 m the length is 0, as a negative
        // scale would mirror the line.
        const float length = std::max(std::hypot(offset.x, offset.z) - kGaps, 0.0f) / kUnscaledLength;
        line->transform.SetLocalScale({length, 1, 1});
        // For a target straight along z, atan2 gives 90 degrees and the yaw is -90.
        const float yaw = -std::atan2(offset.z, offset.x) * engine::kDegrees;
        link.effect->transform.SetRotation(engine::Quaternion::FromEuler({0, yaw, 0}));
    }
}

void TacticRouteDisplay::Hide2D()
{
    for (const Link& link : links)
        if (link.effect) helper.ReleaseEffect(EffectHelper::TacticLineActEffect, *link.effect);
    links.clear();
}

} // namespace drevan
