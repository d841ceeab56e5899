/*
 * Fills the stands with spectators and keeps random ones moving during the match. SetUp loads the
 * areas one by one, then starts two endless routines: PlayAnimation moves spectators from an
 * area's idle list to its active list, and StopAnimation sends active ones back by way of
 * FinishSittingDown. Both work on the same lists of indices into the area's members.
 * ChangePlayBack swaps the intervals and percentages that these routines read, for a limited time
 * if the profile has a duration.
 */
#include "presentation/NPCAnimationManager.h"

#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/Util.h"
#include "stage/MeshRenderer.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <fmt/format.h>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr size_t kAreas = 26;
constexpr float kThirtieths = 30; ///< the crowd's times are in thirtieths of a second
constexpr int32_t kLowQuality = 2;

/// Picks up to `count` random entries of the list that fit. Gives up when such entries are hard to find.
template <class Fits, class Use>
void DrawSome(std::vector<size_t>& ids, size_t count, size_t people, const Fits& fits, const Use& use)
{
    // The limit on attempts ends the search when few or no entries fit. The use callback may erase
    // the drawn entry, so the iterator isn't touched after that call and the list is checked for
    // emptiness before each draw.
    for (size_t attempts = 0; count > 0 && !ids.empty() && attempts <= 5 * people; ++attempts) {
        const auto drawn = ids.begin() + Util::Random(0, static_cast<int>(ids.size()));
        if (!fits(*drawn)) continue;
        --count;
        use(drawn);
    }
}

} // namespace

void NPCAnimationManager::OnStart()
{
    // At low quality no areas are built and no routines run, and the flat picture that SetUp would
    // hide is left as it is.
    if (MatchSetting::Instance().QualitySettings == kLowQuality) return;
    StartRoutine(SetUp());
}

engine::Routine NPCAnimationManager::SetUp()
{
    constexpr double kDelay = 3; // seconds
    co_await engine::Seconds(kDelay);
    const auto tables = ConfigMgr::Instance().Table();
    const auto* match = tables ? tables->GetMatchDefineByID(MatchSetting::Instance().MatchDefineID) : nullptr;
    if (match) shirtType = match->MatchShirtType;
    areas.reserve(kAreas);
    // Loads one area per frame to spread the work. The routines start only after this loop,
    // because FinishSittingDown keeps pointers to elements of areas, which adding another area
    // could invalidate.
    for (size_t i = 1; i <= kAreas; ++i) {
        co_await engine::EndOfFrame();
        const std::string name = "NPCArea/Area_" + std::to_string(i);
        if (const auto area = GetEngine().resources.Load<stage::Prefab>(name))
            BuildArea(area->Instantiate(&Object()));
        else
            engine::Log::Error("A part of the stands is missing: {}", name);
    }
    co_await engine::NextFrame();
    if (SceneObject* picture = Object().Parent()->Find("PicPeople")) picture->SetActive(false);
    StartRoutine(PlayAnimation());
    StartRoutine(StopAnimation());
}

void NPCAnimationManager::BuildArea(const SceneObject& area)
{
    CrowdArea& built = areas.emplace_back();
    for (const auto& row : area.Children())
        for (const auto& spectator : row->Children()) {
            if (changePosition) Move(*spectator);
            if (changeMaterials) Dress(*spectator);
            // The id is the spectator's index in members, so it has to be taken before he is
            // added. Everybody starts idle; one without an animation stays listed, but Start
            // passes him over.
            built.idleIds.push_back(built.members.size());
            built.members.push_back({spectator->GetComponent<stage::Animation>()});
        }
}

void NPCAnimationManager::Move(SceneObject& spectator) const
{
    // The offset called Y acts on z, so spectators shift sideways and in depth but keep their
    // height.
    engine::Vector3 place = spectator.transform.LocalPosition();
    place.x += Util::Randomf(-ChangePositionOffeect_X, ChangePositionOffeect_X);
    place.z += Util::Randomf(-ChangePositionOffeect_Y, ChangePositionOffeect_Y);
    spectator.transform.SetLocalPosition(place);
}

void NPCAnimationManager::Dress(const SceneObject& spectator) const
{
    const auto material =
        GetEngine().resources.Load<stage::Material>("NPCArea/" + ChooseMaterial(Util::Random(0, 100)));
    if (!material) return;
    for (auto* renderer : spectator.GetComponentsBelow<stage::MeshRenderer>())
        renderer->materials = {material};
}

std::string NPCAnimationManager::ChooseMaterial(int draw) const
{
    constexpr int kOwnAlone = 0, kOthersAlone = 2, kOwnShare = 40, kOthersFrom = 61;
    int side = -1; // of the team that the spectator supports
    // With these two shirt types, specifiedJerseyRatio percent of the draws pick one side's shirt.
    // With others, draws below 40 pick side 0, those from 61 side 1, and 40 to 60 neither.
    if (shirtType == kOwnAlone || shirtType == kOthersAlone) {
        if (draw < specifiedJerseyRatio) side = shirtType == kOwnAlone ? 0 : 1;
    } else {
        side = draw < kOwnShare ? 0 : draw >= kOthersFrom ? 1 : -1;
    }
    if (side >= 0 && !DebugMode) {
        // An odd draw gives variant 2, an even one variant 1: draw 17 with shirt number 5 makes
        // npc_2_005. If that name isn't in the list, a random material is used instead.
        std::string jersey = fmt::format("npc_{}_{:03}", draw % 2 + 1, shirts[side]);
        if (std::ranges::count(materials, jersey)) return jersey;
    }
    return materials.empty() ? "" : materials[Util::Random(0, static_cast<int>(materials.size()))];
}

// Movement during the match

engine::Routine NPCAnimationManager::PlayAnimation()
{
    // The counter starts full, so the first spectators move at once, whereas StopAnimation waits a
    // whole interval first.
    for (float counter = AnimationIntervalTime;;) {
        if (counter >= AnimationIntervalTime) {
            counter = 0;
            for (CrowdArea& area : areas)
                for (const CrowdAction action : {CrowdAction::Wave, CrowdAction::Stand})
                    Start(area, AnimationPercentage, action);
        }
        co_await engine::NextFrame();
        counter += GetEngine().clock.FrameTime() * kThirtieths;
    }
}

engine::Routine NPCAnimationManager::StopAnimation()
{
    for (float counter = 0;;) {
        co_await engine::NextFrame();
        counter += GetEngine().clock.FrameTime() * kThirtieths;
        if (counter < AnimationIntervalTimeStop) continue;
        counter = 0;
        SittingDown sittingDown;
        for (CrowdArea& area : areas)
            Stop(area, AnimationPercentageStop, sittingDown);
        if (!sittingDown.empty()) StartRoutine(FinishSittingDown(std::move(sittingDown)));
    }
}

void NPCAnimationManager::Start(CrowdArea& area, float percentage, CrowdAction action)
{
    const size_t people = area.members.size();
    // With 200 people, 40 of them active, and 10 percent, 16 are drawn for waving. Standing is
    // worked out afterwards from the remaining 144, which gives 14.
    const float share = static_cast<float>(people - area.activeIds.size()) * percentage / 100;
    const auto isStill = [&](size_t id) {
        const auto& animation = area.members[id].animation;
        return animation && !animation->IsPlaying();
    };
    DrawSome(area.idleIds, static_cast<size_t>(std::max(share, 0.0f)), people, isStill, [&](auto drawn) {
        CrowdMember& member = area.members[*drawn];
        member.animation->Play(action == CrowdAction::Wave ? "Wave_1" : "Stand_1");
        // Remembered so that Stop can play the second clip that belongs to this first one.
        member.action = action;
        area.activeIds.push_back(*drawn);
        // Erasing comes last because it invalidates the iterator that the lines above read.
        area.idleIds.erase(drawn);
    });
}

void NPCAnimationManager::Stop(CrowdArea& area, float percentage, SittingDown& sittingDown)
{
    const float share = static_cast<float>(area.activeIds.size()) * percentage / 100;
    const auto isUp = [&](size_t id) {
        const CrowdMember& member = area.members[id];
        return member.action != CrowdAction::None && member.animation && !member.animation->IsPlaying();
    };
    DrawSome(area.activeIds, static_cast<size_t>(std::max(share, 0.0f)), area.activeIds.size(), isUp, [&](auto drawn) {
        CrowdMember& member = area.members[*drawn];
        member.animation->Play(member.action == CrowdAction::Wave ? "Wave_2" : "Stand_2");
        // The id stays in activeIds for now. Clearing the action keeps it from being drawn twice,
        // and Start can't pick it until it is idle again.
        member.action = CrowdAction::None;
        sittingDown.emplace_back(&area, *drawn);
    });
}

// Takes the list by value, since the routine outlives the round that made it and later rounds
// bring their own lists.
engine::Routine NPCAnimationManager::FinishSittingDown(SittingDown sittingDown)
{
    constexpr double kSittingDown = 0.5;
    co_await engine::Seconds(kSittingDown);
    for (const auto& [area, id] : sittingDown) {
        area->idleIds.push_back(id);
        std::erase(area->activeIds, id);
    }
}

void NPCAnimationManager::ChangePlayBack(int profile)
{
    // An unknown profile changes nothing. This also covers the return to profile 0 when no
    // profiles are set up.
    if (profile < 0 || profile >= static_cast<int>(animCfgs.size())) return;
    const AnimPercentageAndIntervalTime& chosen = animCfgs[profile];
    AnimationIntervalTime = static_cast<float>(chosen.AnimationIntervalTime);
    AnimationPercentage = chosen.AnimationPercentage;
    AnimationIntervalTimeStop = static_cast<float>(chosen.AnimationIntervalTimeStop);
    AnimationPercentageStop = chosen.AnimationPercentageStop;
    profileTimeLeft = chosen.Duration;
}

void NPCAnimationManager::OnFixedStep()
{
    // A profile whose duration is zero or less never runs out here and stays until another is
    // chosen.
    if (profileTimeLeft <= 0) return;
    profileTimeLeft -= static_cast<float>(engine::Clock::kFixedStep);
    if (profileTimeLeft <= 0) ChangePlayBack(0);
}

} // namespace drevan
