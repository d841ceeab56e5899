#include "presentation/MatchEffects.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "presentation/ParticalMgr.h"
#include "stage/Prefab.h"

#include <algorithm>

namespace drevan {

void MatchEffects::Apply(const EffectShown& change, uint64_t now)
{
    const auto known = std::ranges::find_if(effects, [&](const Effect& effect) {
        return effect.name == change.name && effect.player == change.player && !effect.isFading;
    });
    const bool isThere = known != effects.end();
    if (change.op == EffectRecordOp::Stop || change.op == EffectRecordOp::Delete) {
        if (isThere) known->end = now;
        return;
    }
    const uint64_t end = change.ms > 0 ? now + change.ms : UINT64_MAX;
    if (isThere) {
        known->end = end;
        return;
    }
    engine::SceneObject* place = findPlace(change);
    if (!place) return;
    const auto prefab =
        place->GetScene().GetEngine().resources.Load<stage::Prefab>("Effect/" + std::string(change.name));
    if (!prefab) return;
    engine::SceneObject& object = prefab->Instantiate(place);
    object.AddComponent<ParticalMgr>().Play();
    effects.push_back({change.name, change.player, &object, end});
}

void MatchEffects::Advance(uint64_t now)
{
    constexpr uint64_t kFade = 1000;
    std::erase_if(effects, [now](Effect& effect) {
        if (!effect.object) return true;
        if (now < effect.end) return false;
        if (effect.isFading) {
            effect.object->Destroy();
            return true;
        }
        effect.object->GetComponent<ParticalMgr>()->Stop();
        effect.end = now + kFade;
        effect.isFading = true;
        return false;
    });
}

void MatchEffects::Clear()
{
    for (const Effect& effect : effects)
        if (effect.object) effect.object->Destroy();
    effects.clear();
}

} // namespace drevan
