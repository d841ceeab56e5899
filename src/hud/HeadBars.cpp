#include "hud/HeadBars.h"

#include "engine/Engine.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "stage/Camera.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

namespace drevan {

HeadBars::HeadBars(MatchPanelView& view)
    : Component(engine::LateTurn::Followers), MatchWatcher(view.GetLaunch()), view(view)
{
}

void HeadBars::OnCreate()
{
    engine::Scene& scene = GetEngine().scene;
    screen = &scene.Create("SkillTextRoot", &Object());
    auto& area = screen->AddComponent<stage::Widget>(engine::Vector2{});
    area.touchable = false;
    pool.emplace(scene.Create("HeadBarPool", &Object()));
    On<StaminaChanged>([this](const StaminaChanged& changed) { bars.at(changed.player).ChangeStamina(changed); });
    On<FloatingText>([this](const FloatingText& text) { bars.at(text.player).AddText(text); });
    Watch();
}

void HeadBars::OnMatch(Match& match)
{
    for (auto& [player, bar] : bars)
        bar.Hide2D();
    bars.clear();
    for (const auto& child : screen->Children())
        child->Destroy();
    for (const int32_t side : {0, 1})
        for (const MatchPlayer* player : match.TeamAt(side).Players())
            bars.try_emplace(player->GetPlayerIndex(), *pool, *screen, *player);
}

void HeadBars::OnHandOver(Match& match)
{
    if (!Object().IsActive()) return;
    const auto* camera = CameraFollow::Instance();
    const MatchFacts facts = MatchFacts::Of(match);
    for (auto& [player, bar] : bars)
        bar.Put2D(match, camera && camera->GetStop(), facts.userPlayer == player ? facts.charge : 0);
}

void HeadBars::OnLateFrame()
{
    MatchView* picture = view.GetPicture();
    if (!picture) return;
    constexpr float kHead = 2; // metres up
    const auto& pointer = GetEngine().Get<stage::Pointer>();
    for (auto& [player, bar] : bars) {
        const BodyView* body = picture->Player(player);
        std::optional<engine::Vector2> place;
        if (body && body->IsOnPitch()) {
            const engine::Transform& model = body->Object().transform;
            engine::Vector3 head = model.Position();
            head.y = kHead * model.LocalScale().y;
            const engine::Vector3 seen = picture->GetCamera().WorldToScreen(head);
            if (seen.z > 0) place = pointer.Locate({seen.x, seen.y}, *screen);
        }
        bar.Place(place);
    }
}

/// While no ball is in play.
void HeadBars::OnDisable()
{
    for (auto& [player, bar] : bars)
        bar.Hide2D();
}

} // namespace drevan
