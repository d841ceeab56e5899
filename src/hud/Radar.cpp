/*
 * Draws a small map of the pitch that shows either the moving ball and players or, for a short
 * time, the formation with the path of a routine. The constructor draws the lines and subscribes
 * to events, OnMatch creates dots and markers, and OnHandOver moves the dots. `showsTactic`
 * decides between the two views: ShowRoutine sets it, HideRoutine clears it, and OnHandOver hides
 * the dots while it is set. Dots and markers belong to players by order alone, so they must be
 * created and read in the order of Players(), the user's team first.
 */
#include "hud/Radar.h"

#include "data/GameDefines.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "presentation/PitchLines.h"
#include "stage/Label.h"
#include "stage/Prefab.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Shape.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

/// Moves the object to a place given from the top left corner, with y pointing down.
void PutOnRadar(SceneObject& object, Vector3 place) { object.transform.SetLocalPosition({place.x, -place.y, 0}); }

// Uses the same conversion as MarkerPlace, so dots and formation markers share one coordinate
// system.
Vector3 PlaceOf(IntVector3 position) { return Radar::RevertPos(position.ToEngineVectorRaw()); }

} // namespace

Radar::Radar(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/Radar")
{
    view.FadeOverPlay(Get<stage::Widget>());
    MakeLines();
    // Marker places depend on the side that the team attacks, so they are worked out again when a
    // phase begins.
    On<PhaseShown>([this](const PhaseShown& shown, Match& match) {
        if (!shown.ends) PlaceMarkers(match.UserTeam());
    });
    // Only routines of the user's own side are shown, and only while the user doesn't control the
    // players.
    On<RoutineShown>([this](const RoutineShown& routine, Match& match) {
        if (routine.side == match.UserSide() && !match.UserTeam().HasUserControl())
            ShowRoutine(routine, match.UserTeam());
    });
    Watch();
}

/// Draws the lines of the current pitch, in metres around its centre.
void Radar::MakeLines()
{
    // Callers pass metres; the points are scaled by kUnit here, in the function's own copy.
    const auto add = [this](std::vector<Vector2> points) {
        auto& shape = GetEngine().scene.Create("Line", &lines).AddComponent<stage::Shape>();
        for (Vector2& point : points)
            point = {point.x * kUnit, point.y * kUnit};
        shape.points = std::move(points);
        shape.colours = {engine::Colour{0.96f, 0.95f, 0.91f, 0.5f}};
        shape.line = 1.5f;
    };
    const float x = SFix::ToFloat(GameDefines::pitchHalfW), y = SFix::ToFloat(GameDefines::pitchHalfH);
    const auto [depth, half] = PitchLines::Areas()[0];
    // The first corner is repeated at the end to close the outline. The areas below stay open at
    // the goal line, which this outline already draws.
    add({{-x, -y}, {x, -y}, {x, y}, {-x, y}, {-x, -y}});
    add({{0, -y}, {0, y}});
    for (const float end : {-1.0f, 1.0f})
        add({{end * x, -half}, {end * (x - depth), -half}, {end * (x - depth), half}, {end * x, half}});
    constexpr int kCorners = 32;
    std::vector<Vector2> circle;
    // Runs up to and including kCorners, so the 33rd point falls on the first and closes the
    // circle.
    for (int i = 0; i <= kCorners; ++i) {
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / kCorners;
        circle.push_back({PitchLines::kCircle * std::cos(angle), PitchLines::kCircle * std::sin(angle)});
    }
    add(std::move(circle));
}

void Radar::OnMatch(Match& match)
{
    // Dots and markers are created once, since a second round would append to the same lists and
    // break their order.
    if (dots.empty()) { // otherwise a story match has restarted
        MakeDots(match.UserTeam(), own, "ui://Match/dot-home");
        MakeDots(match.OtherTeam(), others, "ui://Match/dot-away");
        MakeMarkers(match.UserTeam());
    }
    PlaceMarkers(match.UserTeam());
    // Also hides the markers that were just created, as they are only seen during a routine.
    HideRoutine();
}

void Radar::MakeDots(const MatchTeam& team, SceneObject& group, const char* picture)
{
    for (size_t i = 0; i < team.Players().size(); ++i) {
        Layout dot(group, "ui://Match/RadarDot");
        dot.Object().name = fmt::format("p{}", i);
        auto& image = dot.Get<stage::Image>("p0");
        SetPicture(image, picture);
        image.colour = ColourOf(team.GetTeamData());
        dots.push_back(&dot.Object());
    }
}

// Adds one marker per player in team order, which PlaceMarkers and ShowRoutine rely on as the
// index. The names start at "t1".
void Radar::MakeMarkers(const MatchTeam& team)
{
    for (const MatchPlayer* player : team.Players()) {
        Layout marker(own, "ui://Match/RadarMarker");
        marker.Object().name = fmt::format("t{}", markers.size() + 1);
        marker.Get<stage::Pages>("n4").Select(player->GetPlayerData().CardBG);
        marker.Get<stage::Label>("n4/title").text = std::to_string(player->GetPlayerData().BaseStat);
        markers.push_back(&marker.Object());
    }
}

// Formation positions are fractions of kReach, so 0.5 means 15 metres from the centre. For a team
// attacking left only x is mirrored, for example 60 becomes 225 - 60 = 165. The goalkeeper ignores
// his entry and gets one of two fixed places, which mirror each other in the same way.
Vector3 Radar::MarkerPlace(const FormationEntry& entry, bool attacksRight)
{
    constexpr float kReach = 30; // metres from the centre to the edge of the formation
    constexpr float kWidth = 225;
    if (entry.role == PlayerRole::GK) return {attacksRight ? 15.0f : 210.0f, 75, 0};
    Vector3 place = RevertPos({kReach * SFix::ToFloat(entry.position.x), kReach * SFix::ToFloat(entry.position.y), 0});
    if (!attacksRight) place.x = kWidth - place.x;
    return place;
}

void Radar::PlaceMarkers(const MatchTeam& team)
{
    // Goes by the number of markers, so it does nothing until OnMatch has created them.
    for (size_t i = 0; i < markers.size(); ++i)
        PutOnRadar(*markers[i], MarkerPlace(team.Players()[i]->GetFormationEntry(), team.AttackSide() > 0));
}

/// Hides the ball and the players, and highlights in the formation who took part in the routine and in which order.
void Radar::ShowRoutine(const RoutineShown& routine, const MatchTeam& team)
{
    constexpr double kTime = 2;
    constexpr float kFinisher = 1.2f;
    showsTactic = true;
    // Resets every marker first, because an earlier routine may have left some highlighted or
    // enlarged.
    for (SceneObject* marker : markers) {
        marker->SetActive(true);
        marker->transform.SetLocalScale({1, 1, 1});
        marker->GetComponent<stage::Pages>()->Select(0);
    }
    routineLine.points.clear();
    for (int32_t i = 0; i < routine.stepCount; ++i) {
        const auto player = std::ranges::find(team.Players(), routine.steps[i].player, &MatchPlayer::GetPlayerIndex);
        // A step by someone who isn't in the team adds no point, so the line runs straight on to
        // the next player found.
        if (player == team.Players().end()) continue;
        SceneObject& marker = *markers[player - team.Players().begin()];
        marker.GetComponent<stage::Pages>()->Select(1);
        if (i == routine.stepCount - 1) marker.transform.SetLocalScale({kFinisher, kFinisher, 1});
        // PutOnRadar has already flipped y in this position, so it is used as it is. A player with
        // several steps adds a point for each.
        const Vector3 spot = marker.transform.LocalPosition();
        routineLine.points.push_back({spot.x, spot.y});
    }
    // The half is the right one when attacking to the right and also when defending while the team
    // attacks left, since both comparisons are then false and so equal.
    const bool isRight = team.Routines().State().isAttacking == (team.AttackSide() > 0);
    area.Select(isRight ? 0 : 1);
    hideRoutine = GetEngine().timers.After(kTime, [this] { HideRoutine(); });
}

void Radar::HideRoutine()
{
    // Only clears the flag for ball and players; they reappear at the next hand-over.
    showsTactic = false;
    area.Select(2); // neither half
    routineLine.points.clear();
    for (SceneObject* marker : markers)
        marker->SetActive(false);
}

void Radar::OnHandOver(Match& match)
{
    // Read at every hand-over, so a change of the setting takes effect during the match.
    Object().SetActive(MatchSetting::Instance().RadarMode);
    if (!Object().IsActiveSelf()) return;

    const Vector3 ballPlace = PlaceOf(match.ball.CurrentPos().Flat());
    constexpr float kPitchLeft = 8; // the other marks have this offset in their prefabs
    PutOnRadar(ball, {ballPlace.x + kPitchLeft, ballPlace.y, 0});
    ball.SetActive(!showsTactic);
    // The iterator runs across both teams in the order in which OnMatch created the dots. It
    // advances for inactive players too, or the later dots would move to the wrong players.
    auto dot = dots.begin();
    for (const MatchTeam* team : {&match.UserTeam(), &match.OtherTeam()}) {
        for (const MatchPlayer* player : team->Players()) {
            (*dot)->SetActive(player->IsActive() && !showsTactic);
            PutOnRadar(**dot++, PlaceOf(player->Position()));
        }
    }
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    userMark.SetActive(player && !showsTactic);
    if (player) PutOnRadar(userMark, PlaceOf(player->Position()));
}

} // namespace drevan
