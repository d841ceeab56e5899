/*
 * Shows a match with its people, ball, camera, sounds, effects and nets, and the replays in
 * between. OnMatch comes first and builds what the rest uses. OnHandOver then copies each newer
 * state with CopyState, and OnFrame moves shownTime between the last two states and draws from the
 * copies, without touching the match. StartReplay switches OnFrame over to PlayReplay, until
 * OnHandOver sees that the match has moved on.
 */
#include "presentation/MatchView.h"

#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "data/StoryMatchDefine.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "presentation/GhostEffect.h"
#include "presentation/LightMgr.h"
#include "presentation/MatchAudioMgr.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/Stadium.h"
#include "stage/Camera.h"
#include "stage/MeshRenderer.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;

namespace {

std::string WeatherName(MatchWeather weather)
{
    switch (weather) {
    case MatchWeather::Cloudy: return "Cloudy";
    case MatchWeather::Night: return "Night";
    default: return "Day";
    }
}

/// True if the match doesn't begin with a kick-off. Then the camera doesn't fly into the stadium.
bool BeginsInPlay(const MatchConstants& match)
{
    // A story that starts in minute 45 still has its kick-off, while one that starts in minute 60
    // begins in play.
    constexpr int32_t kKickOffs[] = {0, 45, 90, 105};
    return match.skipsKickOff || (match.story && !std::ranges::count(kKickOffs, match.story->StartMinute));
}

/// Gives everything four shadows, as the floodlights do at night.
void AddNightShadows(SceneObject& object)
{
    engine::Resources& resources = object.GetScene().GetEngine().resources;
    for (auto* renderer : object.GetComponents<stage::MeshRenderer>()) {
        const auto isShadow = [](const auto& material) { return material && material->shader == "GroundShadow"; };
        // Night shadows are added only where a shadow was just removed, so calling this again for
        // the same object doesn't pile them up.
        if (std::erase_if(renderer->materials, isShadow) == 0) continue;
        for (const char* side : {"1", "2", "3", "4"})
            renderer->materials.push_back(
                resources.Load<stage::Material>(std::string("PlayerModel/Materials/Shadow/FakeShadow_Night_") + side));
    }
    for (const auto& child : object.Children())
        AddNightShadows(*child);
}

} // namespace

MatchView& MatchView::Create(engine::Scene& scene, Launch& launch)
{
    return scene.Create("MatchView").AddComponent<MatchView>(launch);
}

void MatchView::OnCreate()
{
    launch->showsPauses = true;
    // Reads `sounds` when a message arrives and not now, because Build creates it later.
    const auto playSound = [this](const auto& entry) { sounds->OnEntry(entry); };
    On<PlaySound>(playSound);
    On<CrowdPhase>(playSound);
    On<GoalScored>(playSound);
    On<EffectShown>([this](const EffectShown& effect) { Show(effect); });
    // Goes through Show, so that the replay also learns that the effect ended.
    On<BallTouched>([this](const BallTouched& touch) {
        for (const EffectShown& lost : effects->EndedByTouch(touch.player))
            Show(lost);
    });
    On<RoutineShown>([this](const RoutineShown& routine, Match& match) {
        const MatchPlayer* toucher = match.TeamAt(routine.side).LastToucher();
        routines[routine.side].Show(routine, IndexOf(toucher), routine.side == match.UserSide(), match.PlayingTime());
    });
    // ZoomSet counts in frames, so the time is converted from ms.
    On<CameraZoom>([this](const CameraZoom& zoom) { cameraFollow->ZoomSet(zoom.ms * Launch::kFrameRate / 1000); });
    On<CameraReset>([this](const CameraReset&) { // everybody was put in place for a kick-off
        followed->ResetPosition();
        cameraFollow->ChangeViewType(cameraFollow->CameraMoveType(), false); // the camera jumps there, too
    });
    On<CameraRestart>([this](const CameraRestart& restart, const Match& match) {
        cameraFollow->ShowRestart(restart, match.ball.GetBallTouchType() == PlayerAction::Shot);
    });
    On<ReplayRequested>([this](const ReplayRequested&) { StartReplay(); });
    Watch();
}

void MatchView::OnDestroy()
{
    // Build creates the pools together with the effects and lines that HideEffects uses, so
    // without pools there is nothing to hide. The pools are cleared last, after the effects have
    // given their objects back.
    if (effectPools) {
        HideEffects();
        effectPools->Clear();
    }
    if (!launch) return;
    launch->showsPauses = false;
    // Otherwise the match would stay paused for a replay that nobody shows any more.
    if (launch->IsShowingReplay()) launch->LeavePause();
}

void MatchView::Build(const Match& match)
{
    const MatchSetting& setting = MatchSetting::Instance();
    const auto shirtOf = [&](int32_t side) { return match.TeamAt(side).GetTeamData().ShirtID; };
    // The user's shirt comes first in the list below, whichever side he plays on.
    const int32_t own = match.constants.userSide;
    SceneObject& court = CreateStadium(Object().GetScene(), {.weather = WeatherName(setting.MatchWeather),
                                                             .grass = setting.GrassMaterial,
                                                             .shirts = {shirtOf(own), shirtOf(1 - own)}});
    court.SetParent(&Object());
    // ShowNets relies on this order: nets[0] is the one at negative x.
    for (const char* name : {"GoalNetR", "GoalNetL"})
        nets.emplace_back(*court.Find(name));

    // The list is indexed by PlayerIndex: the players, then the referee and his two assistants.
    // Somebody who is missing leaves a null, so that the indices of the others still fit.
    const int32_t count = kMaxPlayers + (match.constants.showsReferee ? 3 : 0);
    for (PlayerIndex i = 0; i < count; ++i) {
        const MatchPlayerBase* person = match.PersonByIndex(i);
        people.push_back(person ? std::make_unique<BodyView>(Object(), *person) : nullptr);
    }
    ball.emplace(Object());
    replay.emplace();
    // Needs the people, the ball and the replay, so it comes after all three.
    PrepareModels();

    AddCamera();
    sounds = &Object().GetScene().Create("Sounds", &Object()).AddComponent<MatchAudioMgr>();
    AddEffects(match);
}

void MatchView::PrepareModels()
{
    // Also runs after a change of model, because the new one needs its night shadows, and the
    // replay has to know the new object.
    if (MatchSetting::Instance().MatchWeather == MatchWeather::Night) AddNightShadows(Object());
    std::vector<SceneObject*> players;
    // Referees get no tracks in the replay, which is why StartReplay hides them.
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
        if (people[i]) players.push_back(&people[i]->Object());
    replay->BuildReplayTracks(players, ball->Object());
}

void MatchView::AddCamera()
{
    engine::Scene& scene = Object().GetScene();
    followed = &scene.Create("BallAverage", &Object()).AddComponent<BallAverage>(ball->Object());
    SceneObject& object = scene.Create("Camera", &Object());
    camera = &object.AddComponent<stage::Camera>();
    cameraFollow = &object.AddComponent<CameraFollow>(facts, ball->Object(), followed->Object(), bodyOf);
}

void MatchView::AddEffects(const Match& match)
{
    effectPools.emplace(Object());
    effectPools->PreloadEffects(match);
    // Asks for the model at each call instead of keeping it, because it can be replaced during the
    // match.
    const auto findModel = [this](PlayerIndex player) { return bodyOf(player) ? &Player(player)->Info() : nullptr; };
    effects.emplace(*effectPools, ball->EffectRoot(), findModel);
    // One display for each side, as RoutineShown uses its side as the index.
    for ([[maybe_unused]] const int side : {0, 1})
        routines.emplace_back(*effectPools, findModel);
    passRoute.emplace(Object());
    ballTrail = &ball->Object().AddComponent<GhostEffect>();
    ballTrail->IntervalTime = 0.08f;
    ballTrail->AfterImageColor = engine::Colour::FromHex(0xffd23f);
}

BodyView* MatchView::Player(PlayerIndex index) const
{
    // An index outside the list gives null, just like a place that nobody fills.
    return index >= 0 && index < static_cast<PlayerIndex>(people.size()) ? people[index].get() : nullptr;
}

// Hand-overs

void MatchView::OnMatch(Match& match)
{
    // The ball exists once Build has run. For another match the view is kept, and only what is
    // left of the last one is cleared away.
    if (ball) {
        HideEffects();
        replay->End();
        // At the start of a phase OnFrame draws nothing new until the first tick has been handed
        // over.
        waitsForFirstTick = match.referee.State().startsPhase;
    } else {
        Build(match);
    }
    for (const auto& person : people)
        if (person) person->Forget();
    ball->Forget();
    // With both times equal, AdvanceTime can show nothing but this state.
    previousTime = latestTime = match.SimTime();
    CopyState(match);
    hasNewState = false; // the last frame shows another match, so it isn't recorded
}

void MatchView::OnHandOver(Match& match)
{
    const uint64_t time = match.SimTime();
    // Ends the replay, even if the server resumes the match earlier. The replay's last frame stays until the
    // first tick, because only then does a wipe hide how everybody is put in place.
    if (isReplaying && !match.IsPaused() && time != latestTime) {
        isReplaying = false;
        replay->End();
        if (LightMgr* light = LightMgr::Instance()) light->SetPlayScene();
        HideEffects();
        cameraFollow->ChangeViewType(cameraFollow->CameraDefaultType(), true);
    }
    // A story match sets its clock before the first tick and is hidden until then, so its view may begin at once.
    const bool flies = !BeginsInPlay(match.constants);
    // latestTime still belongs to the previous hand-over here, so a greater time means that the
    // match has advanced. The exchange has to come last in this condition and the next, or the
    // flag would be set before anything has started.
    if (time > (flies ? latestTime : 0) && !std::exchange(isCameraStarted, true)) cameraFollow->EnterGame(flies);
    if (time > latestTime && !std::exchange(areSoundsStarted, true)) sounds->GameStart();
    launch->userInput.view = cameraFollow->SeenFrom();
    // After a rollback, moments that were already shown aren't shown again.
    constexpr uint64_t kLongestPrediction = 1000;
    // With 5000 shown last, a time of 4800 is a rollback and is skipped, while 3900 is too far
    // back for that and is taken over as the new state.
    if (time <= latestTime && time + kLongestPrediction > latestTime) return;
    waitsForFirstTick = false;
    // After such a jump back, latestTime would lie behind the new time. The minimum keeps
    // previousTime from exceeding it, which the clamp in AdvanceTime requires.
    previousTime = std::min(latestTime, time);
    latestTime = time;
    CopyState(match);
}

void MatchView::CopyState(Match& match)
{
    hasNewState = true;
    // Comes first, because the steps below read the facts of this state and not of the last one.
    facts = MatchFacts::Of(match);
    pace = match.IsSlowMotion() ? SFix::ToFloat(match.SlowMotionFactor()) : 1;

    bool hasNewModel = false;
    for (PlayerIndex i = 0; i < static_cast<PlayerIndex>(people.size()); ++i) {
        // A true result means that the person has a new model. His effects have to move there,
        // while PrepareModels deals with everybody at once and waits until the loop is done.
        if (!people[i] || !people[i]->BeginVisualTick(*match.PersonByIndex(i), latestTime)) continue;
        effects->MoveToNewModel(i);
        hasNewModel = true;
    }
    if (hasNewModel) PrepareModels();
    HideAssistantReferees(match);
    FollowPlay();
    ball->PreparePutBuffers(match.ball, latestTime);
    ballTrail->OpenAfterImage = facts.touchLevel > 0;
    if (facts.isBallInPlay) {
        // Once they are shown, the flag keeps them from being started again in each tick, until
        // HideEffects resets it.
        if (!std::exchange(showsFormationEffects, true)) ShowFormationEffects(match);
        for (const int32_t side : {0, 1})
            MoveClubTitle(match.TeamAt(side));
    }
    ballTouchesNet = match.ball.BallTouchesNet();
    constexpr uint64_t kShownAfterGoal = 2000;
    // OnFrame records nothing more when the goal is over 2 seconds old.
    canBeReplayed = match.State().timeSinceGoal <= kShownAfterGoal;
}

void MatchView::ShowFormationEffects(const Match& match)
{
    for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
        const MatchPlayer* player = match.PlayerByIndex(i);
        if (!player || !player->GetFormationEntry().addFxName) continue;
        for (const std::string& name : *player->GetFormationEntry().addFxName)
            Show({.name = name, .player = i, .owner = player->TeamIndex()});
    }
}

/// Moves the effect of a club's title to the player who now leads the side.
void MatchView::MoveClubTitle(const MatchTeam& team)
{
    const int32_t side = team.TeamIndex();
    const PlayerIndex bearer = MainPlayerOf(team).GetPlayerIndex(), last = std::exchange(titleBearers[side], bearer);
    if (bearer == last) return;
    const std::string effect = team.GetTeamData().GetClubTitleEffect();
    if (effect.empty()) return;
    // The old effect is found by name, player and linked player, so both calls leave `linked` at
    // the same default. After HideEffects there is no last bearer, and the title is only added.
    if (last != kNobody) Show({.op = EffectRecordOp::Delete, .name = effect, .player = last});
    Show({.name = effect, .player = bearer, .owner = side});
}

/// Hides the assistant referees at a corner, where one of them would stand in the taker's way and in front of the
/// camera. They return while they are out of view.
void MatchView::HideAssistantReferees(const Match& match)
{
    const RefereeState& restart = match.referee.State();
    const bool isPlaced = restart.active && facts.time >= restart.placeTime; // behind the wipe
    const bool isCorner = (isPlaced && restart.setPieceType == SetPieceType::Corner) ||
                          cameraFollow->CameraMoveType() == CameraViewType::Cornerview;
    const auto isSeen = [&](PlayerIndex assistant) {
        constexpr float kAround = 0.1f; // margin around the frame, as a share of its size
        const Vector3 place = camera->WorldToView(match.PersonByIndex(assistant)->Position().ToEngineVector());
        // The frame reaches from 0 to 1 with its centre at 0.5. A place at x = 1.05 is 0.55 away
        // and still counts as seen, since the limit is 0.6. Places behind the camera have no
        // positive z.
        const float away = std::max(std::abs(place.x - 0.5f), std::abs(place.y - 0.5f));
        return place.z > 0 && away < 0.5f + kAround;
    };
    // Begins after the referee, who stays visible. If the match shows no referees, the list ends
    // before this index.
    for (PlayerIndex i = kMaxPlayers + 1; i < static_cast<PlayerIndex>(people.size()); ++i)
        if (isCorner || (!people[i]->Object().IsActiveSelf() && !isSeen(i))) people[i]->SetHidden(isCorner);
}

/// After a goal the camera shows the ball in the net for a moment, and then follows the scorer until the replay.
void MatchView::FollowPlay()
{
    constexpr uint64_t kSeenInNet = 700;
    // Moves along while nobody has scored, and so stands still from the goal on. With a goalTime
    // of 60000 the scorer is followed from 60700.
    if (facts.scorer == kNobody) goalTime = facts.time;
    const BodyView* scorer = isReplaying || facts.time < goalTime + kSeenInNet ? nullptr : Player(facts.scorer);
    followed->Follow(scorer ? scorer->Object() : ball->Object());
    cameraFollow->target = scorer ? &followed->Object() : &ball->Object();
}

void MatchView::Show(EffectShown effect)
{
    // MatchEffects needs the name for as long as the effect lasts, which can be longer than the
    // message lives. The copy in effectNames is kept for that, and effects of the same name share
    // it.
    effect.name = *effectNames.emplace(effect.name).first;
    effects->Apply(effect, facts.playingTime);
    if (effect.isReplayed) replay->RegisterEffectRecord(effect);
}

void MatchView::StartReplay()
{
    // Set before FollowPlay is called, which then picks the ball instead of the scorer.
    isReplaying = true;
    isReplayPaused = false;
    if (LightMgr* light = LightMgr::Instance()) light->SetPlayBackScene();
    HideEffects();
    // If the replay can't start, the pause ends at once. isReplaying stays set even then, until
    // OnHandOver sees the next tick.
    if (!replay->Start()) launch->LeavePause();
    FollowPlay();
    followed->Reset();
    cameraFollow->ChangeViewType(CameraFollow::GetRandomViewType(), false);
    for (const auto& person : people)
        if (person) person->ResetIK();
    for (size_t i = kMaxPlayers; i < people.size(); ++i)
        people[i]->Object().SetActive(false);
}

// Frames

void MatchView::OnFrame()
{
    if (!launch) return; // the match no longer exists
    if (isReplaying) return PlayReplay();
    if (waitsForFirstTick) return;
    // Records the last frame only now, because feet and heads were moved after the pose.
    if (std::exchange(hasNewState, false) && canBeReplayed)
        replay->CaptureReplaySample(static_cast<uint64_t>(shownTime), ballTouchesNet);
    AdvanceTime();
    ShowMatch();
}

void MatchView::AdvanceTime()
{
    constexpr double kMsPerSecond = Launch::kFrameRate * InputFrame::kMs;
    shownTime += GetEngine().clock.UnscaledFrameTime() * kMsPerSecond * pace;
    // Holds the picture at the newest state if frames run ahead of the ticks, and pulls it forward
    // if they fall behind. Between 1000 and 1020, a time of 1027 becomes 1020 and 990 becomes
    // 1000.
    shownTime = std::clamp(shownTime, static_cast<double>(previousTime), static_cast<double>(latestTime));
}

void MatchView::ShowMatch()
{
    // The ball comes first, because the poses below are given its new position.
    ball->Put(static_cast<uint64_t>(shownTime));
    const Vector3 seen = ball->Object().transform.Position();
    for (const auto& person : people)
        if (person) person->ApplyPose(shownTime, seen);
    ShowNets(ballTouchesNet);
    ShowLines();
}

/// Shows effects, tactic routines and the user's next pass. The lines are hidden while the ball is dead.
void MatchView::ShowLines()
{
    // Uses the playing time and not shownTime, because Show starts effects on that clock.
    effects->Advance(facts.playingTime);
    for (TacticRouteDisplay& routine : routines)
        facts.isBallInPlay ? routine.Put2D(facts.playingTime) : routine.Hide2D();
    if (facts.isBallInPlay)
        passRoute->Put2D(facts, bodyOf, GetEngine().clock.FrameTime());
    else
        passRoute->Hide2D();
}

void MatchView::HideEffects()
{
    effects->Clear();
    showsFormationEffects = false; // they return once the ball is in play
    // Forgets the bearers, or MoveClubTitle would find them unchanged and never bring the titles
    // back.
    titleBearers = {kNobody, kNobody};
    for (TacticRouteDisplay& routine : routines)
        routine.Hide2D();
    passRoute->Hide2D();
}

void MatchView::GoToInReplay(float share)
{
    replay->GoTo(share);
    // Effects end by the replay's clock, so after a jump back the running ones would stay too
    // long.
    effects->Clear();
}

/// Advances the replay. If the user skips it, its last frame stays until the match resumes.
void MatchView::PlayReplay()
{
    const engine::Clock& clock = GetEngine().clock;
    if (launch->IsShowingReplay()) {
        const float frames = isReplayPaused ? 0 : clock.UnscaledFrameTime() * Launch::kFrameRate;
        // During the user's pause no frames pass, and this mustn't be taken for the end of the
        // replay.
        const bool continues = replay->ReplayProcess(frames) || isReplayPaused;
        if (!continues || launch->userInput.IsKickPressed(GetEngine().input)) launch->LeavePause();
        // Each effect starts at the time it was recorded with, which may be earlier than now.
        // Advance has to follow, so that one that is already over disappears in the same frame.
        while (const auto* effect = replay->NextEffect())
            effects->Apply(effect->second, effect->first);
        effects->Advance(replay->Time());
        ball->UpdateEffectRoot();
    }
    // Also runs after the replay was left, because its last frame is still in the picture.
    ShowNets(replay->TouchesNet());
}

void MatchView::ShowNets(bool isTouched)
{
    const Vector3 seen = ball->Object().transform.Position();
    for (const size_t i : {0, 1}) {
        // A ball at x = -50 that touches the net deforms nets[0], and one at x = 50 deforms
        // nets[1]. The other net goes to rest.
        if (isTouched && (seen.x < 0) == (i == 0))
            nets[i].Deform(seen);
        else
            nets[i].Rest();
    }
}

} // namespace drevan
