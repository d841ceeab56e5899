/*
 * Keeps a bar for each player of the match and finds room for it on the screen in every late
 * frame. OnMatch rebuilds the bars, OnHandOver passes them the state of the match and collects the
 * screen areas that are covered, and OnLateFrame places them. The order of placing matters, since
 * all bars share the list `taken` and the two main players choose first. Stamina and text events
 * go straight to the bar of the player they name.
 */
#include "hud/HeadBars.h"

#include "engine/Engine.h"
#include "hud/MatchPanelView.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan {

HeadBars::HeadBars(MatchPanelView& view)
    : Component(engine::LateTurn::Followers), MatchWatcher(view.GetLaunch()), view(view)
{
}

void HeadBars::OnCreate()
{
    engine::Scene& scene = GetEngine().scene;
    barRoot = &scene.Create("SkillTextRoot", &Object());
    auto& area = barRoot->AddComponent<stage::Widget>(engine::Vector2{});
    area.touchable = false;
    // Parked widgets lie beside `barRoot`, not below it, so they survive when OnMatch destroys its
    // children.
    pool.emplace(scene.Create("HeadBarPool", &Object()));
    // In online matches the last events may arrive after play has stopped.
    On<StaminaChanged>([this](const StaminaChanged& changed) {
        // `at` throws for an index without a bar, so events must name a player of the current
        // match.
        if (Object().IsActive()) bars.at(changed.player).ChangeStamina(changed);
    });
    On<FloatingText>([this](const FloatingText& text) {
        if (Object().IsActive()) bars.at(text.player).AddText(text);
    });
    // Comes last because OnMatch dereferences both `barRoot` and `pool`.
    Watch();
}

void HeadBars::OnMatch(Match& match)
{
    // The old bars are hidden and dropped before the objects below `barRoot` are destroyed, so
    // that none of them outlives those objects.
    for (auto& [player, bar] : bars)
        bar.Hide2D();
    bars.clear();
    for (const auto& child : barRoot->Children())
        child->Destroy();
    for (const int32_t side : {0, 1})
        for (const MatchPlayer* player : match.TeamAt(side).Players())
            bars.try_emplace(player->GetPlayerIndex(), *pool, *barRoot, *player);
}

void HeadBars::OnHandOver(Match& match)
{
    if (!Object().IsActive()) return;
    const auto* camera = CameraFollow::Instance();
    const MatchFacts facts = view.GetMatchView() ? view.GetMatchView()->Facts() : MatchFacts();
    mainPlayers = {MainPlayerOf(match.UserTeam()).GetPlayerIndex(), MainPlayerOf(match.OtherTeam()).GetPlayerIndex()};
    // Only the user's player gets the charge; all others get 0.
    for (auto& [player, bar] : bars)
        bar.Put2D(match, camera && camera->GetStop(), facts.userPlayer == player ? facts.charge : 0);
    screenParts.clear();
    for (const MatchRoot root : {MatchRoot::Controls, MatchRoot::Play, MatchRoot::Always})
        AddScreenParts(view.Root(root));
}

// Walks down the tree and stops at the first image on each branch, whose area stands for
// everything below it.
void HeadBars::AddScreenParts(const engine::SceneObject& object)
{
    constexpr float kFaint = 0.5f; // players are visible through fainter parts
    const auto* area = object.GetComponent<stage::Widget>();
    // This also skips all children: a group with an alpha of 0.4 covers nothing, whatever it
    // contains, while one with 0.5 is examined.
    if (!object.IsActiveSelf() || !area || area->alpha < kFaint) return;
    if (object.GetComponent<stage::Image>()) {
        const engine::Vector3 place = object.transform.Position();
        const engine::Vector2 middle{place.x, place.y};
        // Areas are relative to their object: one from (-20, -10) to (20, 10) at (100, 50) covers
        // (80, 40) to (120, 60).
        screenParts.push_back({middle + area->Area().from, middle + area->Area().to});
        return;
    }
    for (const auto& child : object.Children())
        AddScreenParts(*child);
}

void HeadBars::OnLateFrame()
{
    if (!view.GetMatchView()) return;
    // Starts afresh in each frame, so that the places of the ball and the bars from the last frame
    // do not linger.
    taken = screenParts;
    constexpr engine::Vector2 kBall{7, 7}; // no bar may cover the ball
    const engine::Vector3 ball = view.GetMatchView()->GetBall().Object().transform.Position();
    if (const auto place = view.Locate(ball, *barRoot)) taken.push_back({*place - kBall, *place + kBall});
    // Before the first hand-over both entries are kNobody, hence the search instead of `at`.
    for (const PlayerIndex mainPlayer : mainPlayers)
        if (const auto bar = bars.find(mainPlayer); bar != bars.end()) bar->second.Place(HeadOf(mainPlayer), taken);
    for (auto& [player, bar] : bars)
        if (std::ranges::count(mainPlayers, player) == 0) bar.Place(HeadOf(player), taken);
}

// Needs a match view, which OnLateFrame checks before it calls this.
std::optional<engine::Vector2> HeadBars::HeadOf(PlayerIndex player) const
{
    constexpr float kHeight = 2; // metres
    const engine::SceneObject* body = view.GetMatchView()->bodyOf(player);
    if (!body) return {};
    const engine::Transform& model = body->transform;
    engine::Vector3 head = model.Position();
    // Replaces the model's own height instead of adding to it: a scale of 0.9 gives 1.8 metres,
    // wherever the model's origin is.
    head.y = kHeight * model.LocalScale().y;
    return view.Locate(head, *barRoot);
}

/// Called when the bars are hidden, for example because the ball is out of play.
void HeadBars::OnDisable()
{
    for (auto& [player, bar] : bars)
        bar.Hide2D();
}

} // namespace drevan
