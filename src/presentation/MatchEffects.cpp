/*
 * Keeps a list of running effects and takes them through their stages: shown until `finish`,
 * fading until `end`, then given back to the helper. Apply adds entries and moves these times, but
 * a Stop or Delete takes effect only in the next Advance. An `end` of UINT64_MAX means that the
 * ending hasn't begun. Both methods must be given times of the same clock. An object can vanish
 * while its entry is still listed, so Advance drops such entries.
 */
#include "presentation/MatchEffects.h"

#include "engine/SceneObject.h"
#include "presentation/EffectHelper.h"
#include "presentation/MotionTrialEx.h"
#include "presentation/ParticalMgr.h"
#include "presentation/ReplayEffectPosRotHold.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/SkinnedMeshEffect.h"
#include "stage/effects/Particles.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;

namespace {

/// In ms: how long an effect takes to fade out, and how long before its time is over the fading begins.
constexpr uint64_t kFadeOut = 1000, kLead = 500;

// Returns when the fading begins, or UINT64_MAX if the effect has no duration and runs until it is
// ended. With 3000 ms and fading, a call at 10000 gives 12500, and the effect is gone at 13500.
// The subtraction is signed, so a fading effect of 500 ms or less gives `now` instead of wrapping
// around, and Apply then shows nothing.
uint64_t FinishOf(const EffectShown& effect, uint64_t now)
{
    if (effect.ms <= 0) return UINT64_MAX;
    return now + std::max<int64_t>(effect.ms - static_cast<int64_t>(effect.fades ? kLead : 0), 0);
}

bool HasPlace(const EffectShown& effect, EffectAttachPoint place)
{
    return effect.attachPoint == static_cast<int32_t>(place);
}

// Mode 2 replaces length and width and keeps the height: a value of 15 sets both to 1.5, whatever
// they were. Modes other than these two leave the size alone.
void Scale(SceneObject& object, int32_t mode, int32_t value)
{
    constexpr int32_t kWhole = 1;       // multiplies the size
    constexpr int32_t kAlongGround = 2; // sets length and width, in tenths
    const engine::Vector3 size = object.transform.LocalScale();
    const auto part = static_cast<float>(value);
    if (mode == kWhole) object.transform.SetLocalScale(size * part);
    if (mode == kAlongGround) object.transform.SetLocalScale({part / 10, size.y, part / 10});
}

/// Shows or hides the part of an effect that appears only at its end, if it has one.
void ShowFinish(SceneObject& object, bool on)
{
    if (SceneObject* last = object.Find("Finish")) last->SetActive(on);
}

} // namespace

// Two effects are the same if name, player and linked player agree. Place and duration aren't
// compared, so a change in them restarts the known effect. The pointer holds only until `effects`
// grows or shrinks.
MatchEffects::Effect* MatchEffects::Find(const EffectShown& effect)
{
    const auto known = std::ranges::find_if(effects, [&](const Effect& other) {
        return other.shown.name == effect.name && other.shown.player == effect.player &&
               other.shown.linked == effect.linked;
    });
    return known == effects.end() ? nullptr : &*known;
}

void MatchEffects::Apply(const EffectShown& change, uint64_t now)
{
    Effect* known = Find(change);
    switch (change.op) {
    case EffectRecordOp::Stop:
        // The minimum keeps an earlier finish, so a stop can't prolong an effect.
        if (known) known->finish = std::min(known->finish, now);
        return;
    case EffectRecordOp::Delete:
        // Skips the fade-out, as Advance releases an effect whose end is reached without finishing
        // it first. If the ending has already begun, its planned end stays.
        if (known && known->end == UINT64_MAX) known->end = now;
        return;
    default: break;
    }
    const uint64_t finish = FinishOf(change, now);
    if (finish <= now) return;
    if (known && known->object) { // restarts the effect, for the longer of both times
        // An effect that is already ending takes the new time alone.
        known->finish = known->end == UINT64_MAX ? std::max(known->finish, finish) : finish;
        known->end = UINT64_MAX;
        ShowFinish(*known->object, false);
        known->object->SetActive(false);
        known->object->SetActive(true);
        known->object->GetComponent<ParticalMgr>()->Play();
        Start(*known);
        Turn(*known);
        return;
    }
    // Without a place, for instance when the player has no model, the effect is dropped. A known
    // entry whose object is gone also gets here, and the next Advance removes it.
    SceneObject* place = PlaceOf(change);
    SceneObject* object = place ? helper.SpawnEffect(change.name, *place) : nullptr;
    if (!object) return;
    Effect& effect = effects.emplace_back(Effect{.shown = change, .object = object, .finish = finish});
    Scale(*object, change.scaleMode, change.scale);
    // An effect on the ball may have a linked player, too, but there he is its maker, as
    // EndedByTouch reads it, and no line leads to him.
    if (change.player != kNobody && change.linked != kNobody) effect.line.emplace(*object);
    Start(effect);
    Turn(effect);
}

// The order of the tests matters: the screen wins even if a player is named, and an effect without
// a player goes to the ball. For players, attach points other than wings_root end up at the root.
SceneObject* MatchEffects::PlaceOf(const EffectShown& effect) const
{
    if (HasPlace(effect, EffectAttachPoint::screen)) return &helper.GetScreenEffectRoot();
    if (effect.player == kNobody) return &ball;
    const SHumanoidInfo* model = findModel(effect.player);
    const bool isWings = HasPlace(effect, EffectAttachPoint::wings_root);
    return model ? model->GetEffectRoot(isWings ? EffectAttachPoint::wings_root : EffectAttachPoint::root) : nullptr;
}

/// Starts effects that change the player's model itself.
void MatchEffects::Start(Effect& effect) const
{
    // Looked up anew each time, because MoveToNewModel calls this again after the model was
    // replaced.
    const SHumanoidInfo* model = findModel(effect.shown.player);
    if (!model) return;
    if (auto* glow = effect.object->GetComponent<SkinnedMeshEffect>()) {
        glow->SetTarget(&model->Object());
        glow->StartEffect();
    }
    if (auto* trail = effect.object->GetComponent<MotionTrialEx>()) {
        effect.object->SetParent(nullptr, false); // the trail doesn't move with the player
        trail->SetTarget(&model->Object());
        trail->StartTrail(TrailMode::Trail);
    }
}

// Turns only effects at a player's root that have a parent, which leaves out a trail that Start
// detached. A line points at the linked player and keeps its last direction while he has no model.
// Other effects take the heading of the player's body.
void MatchEffects::Turn(Effect& effect) const
{
    const bool isOnBody = effect.shown.player != kNobody && HasPlace(effect.shown, EffectAttachPoint::root);
    if (!isOnBody || !effect.object->Parent()) return;
    if (effect.line) {
        const SHumanoidInfo* other = findModel(effect.shown.linked);
        if (other) effect.line->LeadTo(other->Object().transform.Position());
    } else if (const SHumanoidInfo* model = findModel(effect.shown.player)) {
        const SceneObject* body = model->GetEffectRoot(EffectAttachPoint::body);
        if (body) effect.object->transform.SetRotation(HeadingOf(*body));
    }
}

void MatchEffects::Advance(uint64_t now)
{
    std::erase_if(effects, [&](Effect& effect) {
        if (!effect.object) return true;
        // Happens once, because `end` is set here. It counts from `finish` and not from `now`, so
        // that a late frame doesn't lengthen the fade-out.
        if (now >= effect.finish && effect.end == UINT64_MAX) {
            Finish(effect);
            effect.end = effect.finish + (effect.shown.fades ? kFadeOut : 0);
        }
        if (now >= effect.end) { // in the same call when a replay begins later than the effect's end
            Release(effect);
            return true;
        }
        if (effect.shown.turns) Turn(effect);
        return false;
    });
}

/// Lets the particles die out. Everything else moves on until the effect disappears.
void MatchEffects::Finish(Effect& effect)
{
    for (const auto& particles : effect.object->GetComponent<ParticalMgr>()->Systems)
        if (particles) particles->Stop();
    ShowFinish(*effect.object, true); // last, because this part starts by itself
}

void MatchEffects::Release(Effect& effect) const
{
    // Undoes what Finish and Start switched on, before the helper gets the object back.
    SceneObject& object = *effect.object;
    ShowFinish(object, false);
    if (auto* glow = object.GetComponent<SkinnedMeshEffect>()) glow->StopEffect();
    if (auto* trail = object.GetComponent<MotionTrialEx>()) trail->StopTrail(TrailMode::Trail);
    helper.ReleaseEffect(effect.shown.name, object);
}

// On the ball, `linked` is the player who made the effect, and effects without a maker stay.
// Nothing is removed here: the caller has to apply the returned copies, which lets it record them
// for the replay as well.
std::vector<EffectShown> MatchEffects::EndedByTouch(PlayerIndex toucher) const
{
    std::vector<EffectShown> lost;
    for (const Effect& effect : effects) {
        const PlayerIndex maker = effect.shown.linked;
        if (effect.shown.player != kNobody || maker == kNobody || maker == toucher) continue;
        lost.push_back(effect.shown);
        lost.back().op = EffectRecordOp::Delete;
    }
    return lost;
}

void MatchEffects::MoveToNewModel(PlayerIndex player)
{
    for (Effect& effect : effects) {
        if (effect.shown.player != player || !effect.object) continue;
        // PlaceOf asks findModel, so the new model must be in place before this call. A detached
        // trail is attached here for a moment, and Start detaches it again.
        if (SceneObject* place = PlaceOf(effect.shown)) effect.object->SetParent(place, false);
        Start(effect);
    }
}

void MatchEffects::Clear()
{
    for (Effect& effect : effects)
        if (effect.object) Release(effect);
    effects.clear();
}

} // namespace drevan
