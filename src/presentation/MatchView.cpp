#include "presentation/MatchView.h"

#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/Stadium.h"
#include "stage/Camera.h"
#include "stage/MeshRenderer.h"

#include <algorithm>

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

/// At night the light comes from four sides.
void ThrowNightShadows(SceneObject& object)
{
    engine::Resources& resources = object.GetScene().GetEngine().resources;
    for (auto* renderer : object.GetComponents<stage::MeshRenderer>()) {
        const auto isShadow = [](const auto& material) { return material && material->shader == "GroundShadow"; };
        if (std::erase_if(renderer->materials, isShadow) == 0) continue;
        for (const char* side : {"1", "2", "3", "4"})
            renderer->materials.push_back(
                resources.Load<stage::Material>(std::string("PlayerModel/Materials/Shadow/FakeShadow_Night_") + side));
    }
    for (const auto& child : object.Children())
        ThrowNightShadows(*child);
}

} // namespace

MatchView& MatchView::Create(engine::Scene& scene, Launch& launch)
{
    return scene.Create("MatchView").AddComponent<MatchView>(launch);
}

void MatchView::OnCreate()
{
    launch->hands.view = {PitchView::Plain};
    launch->showsReplays = true;
    const auto hear = [this](const auto& news) { sounds->Hear(news); };
    On<PlaySound>(hear);
    On<CrowdPhase>(hear);
    On<GoalScored>(hear);
    On<EffectShown>([this](const EffectShown& effect) { ShowEffect(effect); });
    On<ReplayWanted>([this](const ReplayWanted& wanted) {
        if (wanted.starts) StartReplay();
    });
    Watch();
}

void MatchView::OnDestroy()
{
    if (!launch) return;
    launch->showsReplays = false;
    if (isReplaying && !isReplayOver) launch->CloseReplay();
}

void MatchView::Build(const Match& match)
{
    SceneObject& court = CreateStadium(Object().GetScene(), WeatherName(MatchSetting::Instance().MatchWeather));
    court.SetParent(&Object());
    for (const char* name : {"GoalNetR", "GoalNetL"})
        nets.emplace_back(*court.Find(name));

    const int32_t count = kMostPlayers + (match.constants.showsReferee ? 3 : 0);
    for (PlayerIndex i = 0; i < count; ++i) {
        const MatchPlayerBase* person = match.PersonByIndex(i);
        people.push_back(person ? std::make_unique<BodyView>(Object(), *person) : nullptr);
    }
    ball.emplace(Object());
    replay.emplace();
    TakeUpModels();

    camera = &Object().GetScene().Create("Camera", &Object()).AddComponent<stage::Camera>();
    view.emplace(*camera);
    sounds.emplace(Object());
    effects.emplace([this](const EffectShown& effect) { return PlaceOf(effect); });
    marks.emplace(Object());
}

void MatchView::TakeUpModels()
{
    if (MatchSetting::Instance().MatchWeather == MatchWeather::Night) ThrowNightShadows(Object());
    std::vector<SceneObject*> players;
    for (PlayerIndex i = 0; i < kMostPlayers; ++i)
        if (people[i]) players.push_back(&people[i]->Object());
    replay->BuildReplayTracks(players, ball->Object());
}

BodyView* MatchView::Player(PlayerIndex index) const
{
    return index >= 0 && index < static_cast<PlayerIndex>(people.size()) ? people[index].get() : nullptr;
}

SceneObject* MatchView::PlaceOf(const EffectShown& effect) const
{
    if (effect.player == kNobody) return &ball->EffectRoot();
    const BodyView* player = Player(effect.player);
    return player ? player->Info().GetEffectRoot(static_cast<EffectAttachPoint>(effect.attachPoint)) : nullptr;
}

// At a hand-over

void MatchView::OnMatch(Match& match)
{
    if (ball)
        effects->Clear();
    else
        Build(match);
    previousTime = latestTime = match.SimTime();
    Take(match);
}

void MatchView::OnHandOver(Match& match)
{
    if (isReplaying && !match.IsPaused()) { // also when the server lets all go on before its end
        isReplaying = isReplayOver = false;
        replay->End();
        effects->Clear();
        view->Reset();
    }
    // A prediction was wrong: what was seen already isn't shown once more.
    constexpr uint64_t kLongestPrediction = 1000;
    const uint64_t time = match.SimTime();
    if (time <= latestTime && time + kLongestPrediction > latestTime) return;
    previousTime = std::min(latestTime, time);
    latestTime = time;
    Take(match);
}

void MatchView::Take(Match& match)
{
    isNew = true;
    pace = match.IsSlowMotion() ? SFix::ToFloat(match.SlowMotionFactor()) : 1;

    bool hasNewModel = false;
    for (size_t i = 0; i < people.size(); ++i)
        if (people[i])
            hasNewModel |= people[i]->BeginVisualTick(*match.PersonByIndex(static_cast<PlayerIndex>(i)), latestTime);
    if (hasNewModel) TakeUpModels();
    HideOfficials(match);
    if (ball->PreparePutBuffers(match.ball, latestTime)) view->Reset();
    touchesNet = match.ball.BallTouchesNet();
    constexpr uint64_t kShownAfterGoal = 2000;
    canBeReplayed = match.State().TimeSinceGoal <= kShownAfterGoal;
    marks->Take(match);
}

/// At a corner the assistants would stand in its way.
void MatchView::HideOfficials(const Match& match)
{
    constexpr uint64_t kAfterRestart = 2000;
    const bool isCorner = match.IsBallInPlay()
                              ? match.IsSetPieceRunning() && match.GetSetPieceType() == SetPieceType::Corner
                              : match.referee.State().setPieceType == SetPieceType::Corner;
    if (!isCorner && match.SimTime() - match.LastRestartTime() <= kAfterRestart) return;
    for (size_t i = kMostPlayers + 1; i < people.size(); ++i)
        people[i]->SetHidden(isCorner);
}

void MatchView::ShowEffect(EffectShown effect)
{
    effect.name = *effectNames.emplace(effect.name).first;
    effects->Apply(effect, latestTime);
    if (effect.isReplayed) replay->RegisterEffectRecord(effect);
}

void MatchView::StartReplay()
{
    isReplaying = true;
    isReplayOver = false;
    effects->Clear();
    view->Reset();
    for (const auto& person : people)
        if (person) person->ResetIK();
    for (size_t i = kMostPlayers; i < people.size(); ++i)
        people[i]->Object().SetActive(false);
    if (replay->Start()) return;
    isReplayOver = true;
    launch->CloseReplay();
}

// For each picture

void MatchView::OnFrame()
{
    if (!launch) return; // the match has gone
    if (isReplaying) return PlayReplay();
    // What was drawn last is recorded, with all that has moved its feet and heads since.
    if (std::exchange(isNew, false) && canBeReplayed) replay->CaptureReplaySample(latestTime, touchesNet);
    AdvanceTime();
    ShowMatch();
}

void MatchView::AdvanceTime()
{
    constexpr double kMsPerSecond = Launch::kFrameRate * InputFrame::kMs;
    shownTime += GetEngine().clock.UnscaledFrameTime() * kMsPerSecond * pace;
    shownTime = std::clamp(shownTime, static_cast<double>(previousTime), static_cast<double>(latestTime));
}

void MatchView::ShowMatch()
{
    ball->Put(static_cast<uint64_t>(shownTime));
    effects->Advance(latestTime);
    const Vector3 seen = ball->Object().transform.Position();
    for (const auto& person : people)
        if (person) person->ApplyPose(shownTime, seen);
    ShowNets(touchesNet);
    marks->Show(
        [this](PlayerIndex index) {
            const BodyView* player = Player(index);
            return player && player->IsOnPitch() ? &player->Object() : nullptr;
        },
        ball->Object());

    Vector3 from = seen;
    std::optional<Vector3> other; // that has to be seen, too
    const BodyView* player = Player(marks->Player());
    if (marks->Aim()) {
        constexpr float kAhead = 24;            // where those may stand who get the ball
        constexpr Vector3 kChargeBar{0, 0, -2}; // before the taker, who stands behind the ball
        other = seen + *marks->Aim() * kAhead;
        if (player) from = player->Object().transform.Position() + kChargeBar;
    } else if (player) {
        other = player->Object().transform.Position();
    }
    view->Follow(from, other, GetEngine().clock.UnscaledFrameTime());
}

void MatchView::PlayReplay()
{
    const engine::Clock& clock = GetEngine().clock;
    if (!isReplayOver) {
        const bool goesOn = replay->ReplayProcess(clock.UnscaledFrameTime() * Launch::kFrameRate);
        isReplayOver = !goesOn || launch->hands.IsKickPressed(GetEngine().input);
        if (isReplayOver) launch->CloseReplay();
        while (const EffectShown* effect = replay->NextEffect())
            effects->Apply(*effect, replay->Time());
        effects->Advance(replay->Time());
        ball->LeadEffects();
    }
    ShowNets(replay->TouchesNet());
    marks->Hide();
    constexpr float kSize = 1.6f;
    view->Follow(ball->Object().transform.Position(), {}, clock.UnscaledFrameTime(), kSize);
}

void MatchView::ShowNets(bool isTouched)
{
    const Vector3 seen = ball->Object().transform.Position();
    for (const size_t i : {0, 1}) {
        if (isTouched && (seen.x < 0) == (i == 0))
            nets[i].Deform(seen);
        else
            nets[i].Rest();
    }
}

} // namespace drevan
