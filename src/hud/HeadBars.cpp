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
    On<StaminaChanged>([this](const StaminaChanged& changed) { bars[changed.player].ChangeStamina(changed); });
    On<FloatingText>([this](const FloatingText& text) { bars[text.player].AddText(text); });
    Watch();
}

void HeadBars::OnMatch(Match& match)
{
    for (PlayerHeadBar& bar : bars)
        bar.Hide2D();
    bars.clear();
    for (const auto& child : screen->Children())
        child->Destroy();
    for (PlayerIndex i = 0; const MatchPlayer* player = match.PlayerByIndex(i); ++i)
        bars.emplace_back(*pool, *screen, *player);
}

void HeadBars::OnHandOver(Match& match)
{
    if (!Object().IsActive()) return;
    const auto* camera = CameraFollow::Instance();
    const MatchFacts facts = MatchFacts::Of(match);
    for (size_t i = 0; i < bars.size(); ++i)
        bars[i].Put2D(match, camera && camera->GetStop(), facts.userPlayer == int32_t(i) ? facts.charge : 0);
}

void HeadBars::OnLateFrame()
{
    MatchView* picture = view.GetPicture();
    if (!picture) return;
    constexpr float kHead = 2; // metres up
    const auto& pointer = GetEngine().Get<stage::Pointer>();
    for (size_t i = 0; i < bars.size(); ++i) {
        const BodyView* body = picture->Player(static_cast<PlayerIndex>(i));
        std::optional<engine::Vector2> place;
        if (body && body->IsOnPitch()) {
            const engine::Transform& model = body->Object().transform;
            engine::Vector3 head = model.Position();
            head.y = kHead * model.LocalScale().y;
            const engine::Vector3 seen = picture->GetCamera().WorldToScreen(head);
            if (seen.z > 0) place = pointer.Locate({seen.x, seen.y}, *screen);
        }
        bars[i].Place(place);
    }
}

/// While no ball is in play.
void HeadBars::OnDisable()
{
    for (PlayerHeadBar& bar : bars)
        bar.Hide2D();
}

} // namespace drevan
