/*
 * Draws the user's marks on the grass from two sources that meet once a frame. OnHandOver copies
 * what it needs out of the match into `player`, `pickedPlayer` and `intent`, and OnLateFrame
 * combines these with the facts and bodies of the match view to place, turn and hide the marks.
 * OnCreate has to run before both, because it looks up the parts that they use through plain
 * pointers. Tips take a separate path: they go to the match view as effects, and `tips` remembers
 * their names so that they can be deleted when the user's player changes.
 */
#include "hud/PlayerHubMgr.h"

#include "driver/Launch.h"
#include "match/Match.h"
#include "presentation/MatchView.h"
#include "stage/effects/Line.h"
#include "stage/GroundLine.h"
#include "stage/motion/Animation.h"
#include "stage/motion/Ease.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

// A name that already contains "SkillUI" stays as it is, while "Foo" becomes "SkillUI/Foo". Adding
// and removing both go through here, so either spelling finds the same entry in `tips`.
std::string TipName(const std::string& name)
{
    return name.find("SkillUI") == std::string::npos ? "SkillUI/" + name : name;
}

// Drops the height, so that a mark stays on the grass while the body or the ball above it is in
// the air.
Vector3 OnGround(Vector3 place) { return {place.x, 0, place.z}; }

void Point(SceneObject& object, Vector3 direction)
{
    object.transform.SetRotation(Quaternion::LookRotation(direction));
}

} // namespace

PlayerHubMgr::PlayerHubMgr(Launch& launch, MatchView& matchView)
    : Component(engine::LateTurn::Followers), MatchWatcher(launch), matchView(&matchView)
{
}

void PlayerHubMgr::OnCreate()
{
    hub.emplace(stage::AddPrefab(Object(), "PlayerHubNew"));
    kick.emplace(stage::AddPrefab(Object(), "Effect/SkillUI/PlacekickArrow"));
    cross.emplace(stage::AddPrefab(Object(), "Effect/SkillUI/CrossHair"));
    picked = &stage::AddPrefab(Object(), "PlayerSelect");
    ring = &hub->Get<stage::Animation>("Root/Default").Object();
    next = &hub->Get<stage::GroundLine>("Root/Next").Object();
    arrow = &hub->Get<stage::GroundLine>("Root/Default/Rotate/Arrow").Object();
    sprint = &hub->Get<stage::Animation>("Root/Default/Rotate/ArrowSp").Object();
    direction = arrow->Parent();
    line = &hub->Get<stage::GroundLine>("InPutDic").Object();
    // A tip is added only for the user's player. Removal is passed on for any player, since
    // RemoveSkillUITips compares the owner itself.
    On<SkillTip>([this](const SkillTip& tip) {
        const std::string name(tip.name);
        if (!tip.on)
            RemoveSkillUITips(tip.player, name);
        else if (tip.player == player)
            AddSkillUITips(name, tip.scale, tip.ms);
    });
    Watch();
}

// Hand-overs

void PlayerHubMgr::OnHandOver(Match& match)
{
    const MatchTeam& team = match.UserTeam();
    const MatchPlayer *own = team.CurrentUserPlayer(), *coached = team.CoachSelectedPlayer();
    // Comes before the return below, so `player` is brought up to date even when the user has no
    // current player.
    ChangePlayer(IndexOf(own));
    pickedPlayer = coached && !team.HasUserControl() ? coached->GetPlayerIndex() : kNobody;
    if (!own) return;
    const InputState& input = match.inputs.devices[own->Controller().Device()]; // in a lesson, the recorded input
    const bool isPressing = input.Pressed(e_ButtonFunction_Pressure);
    // Replaces the whole intent, so heading, charge and shot fall back to none, 0 and false unless
    // they are set again below. The pressure button counts as sprinting too, but not while the
    // high pass button is held with it.
    intent = {.isSprinting =
                  input.Pressed(e_ButtonFunction_Sprint) || (isPressing && !input.Pressed(e_ButtonFunction_HighPass)),
              .isAttack = launch->userInput.Layout().IsAttack()};
    // The direction input wins. Without it, pressing points the arrow where the player faces, and
    // otherwise the heading stays empty, which hides the arrow.
    if (input.direction != IntVector3())
        intent.heading = input.direction.ToEngineVector();
    else if (isPressing)
        intent.heading = own->FacingDirection().ToEngineVector();
    const ButtonAction& action = own->Controller().State().action;
    if (match.IsSetPieceRunning() && action.mode == ButtonAction::Mode::Attacking) {
        intent.chargeMs = action.chargeMs;
        intent.isShot = action.button == e_ButtonFunction_Shot;
    }
}

void PlayerHubMgr::ChangePlayer(PlayerIndex newPlayer)
{
    // This runs at every hand-over, so without the early return the tips would be cleared each
    // time.
    if (newPlayer == player) return;
    // Must come before the assignment, because RemoveSkillUITips accepts only the current `player`
    // and sends the deletion under that index.
    ClearSkillTips();
    player = newPlayer;
}

void PlayerHubMgr::AddSkillUITips(const std::string& name, int32_t scale, int32_t ms)
{
    constexpr int32_t kAlongGround = 2;
    if (ms <= 0 || !matchView) return;
    // The set keeps one entry per name, so adding a tip twice shows it again but needs only one
    // removal.
    matchView->Show({.name = *tips.insert(TipName(name)).first,
                     .player = player,
                     .ms = ms,
                     .scaleMode = kAlongGround,
                     .scale = scale,
                     .isReplayed = false,
                     .turns = false,
                     .fades = false});
}

void PlayerHubMgr::RemoveSkillUITips(PlayerIndex owner, const std::string& name)
{
    const auto tip = tips.find(TipName(name));
    if (owner != player || tip == tips.end()) return;
    if (matchView) matchView->Show({.op = EffectRecordOp::Delete, .name = *tip, .player = player, .isReplayed = false});
    // Erased last, because the deletion above still reads the name through the iterator.
    tips.erase(tip);
}

void PlayerHubMgr::ClearSkillTips()
{
    // A stored name already contains "SkillUI", so TipName leaves it unchanged and the lookup
    // finds it. Each pass therefore erases one entry and the loop ends.
    while (!tips.empty())
        RemoveSkillUITips(player, std::string(*tips.begin()));
}

// Every frame

void PlayerHubMgr::PutUnder(SceneObject& mark, PlayerIndex index) const
{
    // A null body hides the mark and leaves its position alone.
    const SceneObject* body = matchView->bodyOf(index);
    mark.SetActive(body);
    if (body) mark.transform.SetPosition(OnGround(body->transform.Position()));
}

void PlayerHubMgr::OnLateFrame()
{
    if (!matchView) return;
    const MatchFacts& facts = matchView->Facts();
    const bool isPlay = facts.isBallInPlay && !matchView->IsReplaying();
    const SceneObject* body = isPlay ? matchView->bodyOf(player) : nullptr;
    // Placed before the return below, so the selected player keeps his mark when the user has no
    // player of their own.
    PutUnder(*picked, isPlay ? pickedPlayer : kNobody);
    // Switches the place kick arrow and the landing mark off every frame. PutPlaceKick turns one
    // of them on again while it applies.
    for (const Layout* part : {&*hub, &*kick, &*cross})
        part->Object().SetActive(body && part == &*hub);
    if (!body) return;

    // Plays the animation only in the frame in which the value changes. Both values start as true,
    // so nothing is played before the first change.
    if (std::exchange(wasAttack, intent.isAttack) != intent.isAttack)
        ring->GetComponent<stage::Animation>()->Play(intent.isAttack ? "PlayerHud_G" : "PlayerHud_B");
    PutUnder(*next, facts.nextPlayer);
    const Vector3 ball = OnGround(matchView->GetBall().Object().transform.Position());
    const Vector3 feet = OnGround(body->transform.Position());
    ring->transform.SetPosition(facts.aim && facts.setPiece != SetPieceType::ThrowIn ? ball : feet);
    // Must run before the lines below, which hide the arrow again when another mark shows the aim.
    UpdateDirectionArrow();

    const bool isPlaceKick =
        facts.aim && (facts.setPiece == SetPieceType::Corner || facts.setPiece == SetPieceType::FreeKick ||
                      facts.setPiece == SetPieceType::Penalty);
    line->SetActive(facts.aim && !isPlaceKick && intent.chargeMs > 0);
    if (isPlaceKick || line->IsActiveSelf()) direction->SetActive(false);
    if (isPlaceKick) PutPlaceKick(ball, *facts.aim);
    if (line->IsActiveSelf()) PutAimLine(feet, *facts.aim);
}

/// At a set piece the arrow shows where a kick would go.
void PlayerHubMgr::UpdateDirectionArrow()
{
    // The aim takes precedence over the user's heading. With neither, the common parent is hidden
    // and both arrow variants go with it.
    const auto& heading = matchView->Facts().aim ? matchView->Facts().aim : intent.heading;
    arrow->SetActive(!intent.isSprinting);
    sprint->SetActive(intent.isSprinting);
    direction->SetActive(heading.has_value());
    if (heading) Point(*direction, *heading);
}

/// Draws the aim of a kick-off, goal kick or throw-in. The line grows while the button is held.
void PlayerHubMgr::PutAimLine(Vector3 from, Vector3 aim)
{
    constexpr engine::Colour kPass{217 / 255.f, 217 / 255.f, 217 / 255.f, 76 / 255.f}, kShot{135 / 255.f, 1, 0, 1};
    constexpr float kMetresPerMs = 1 / 20.f;
    // The line is laid along the local z axis and then turned towards the aim by Point. A charge
    // of 400 ms gives 400 / 20 = 20 metres, and there is no upper limit here.
    const Vector3 endPoint{0, 0, static_cast<float>(intent.chargeMs) * kMetresPerMs};
    line->transform.SetPosition(from);
    Point(*line, aim);
    auto& shown = hub->Get<stage::GroundLine>("InPutDic");
    shown.points = {{}, endPoint};
    shown.colour = intent.isShot ? kShot : kPass;
    SceneObject& end = *line->Find("Destination");
    end.transform.SetLocalPosition(endPoint);
    end.Find("arrow0")->SetActive(!intent.isShot);
    end.Find("arrow1")->SetActive(intent.isShot);
}

// The exponent below 1 makes the length grow quickly at first: a charge of 0.25 gives about 23
// metres, 0.5 about 34 and 1 the full 50. Values outside 0 to 1 are clamped.
float PlayerHubMgr::CornerLength(float charge) { return 50 * std::pow(std::clamp(charge, 0.0f, 1.0f), 0.55f); }

/// Shows an arrow that rises and turns red with the charge or, for a long corner, the place where it will land.
void PlayerHubMgr::PutPlaceKick(Vector3 ball, Vector3 aim)
{
    constexpr int32_t kLongCorner = 100; // ms of charge; a shorter one is a pass along the ground
    const MatchFacts& facts = matchView->Facts();
    const bool isLong = facts.setPiece == SetPieceType::Corner && intent.chargeMs >= kLongCorner;
    cross->Object().SetActive(isLong);
    kick->Object().SetActive(!isLong);
    // `aim` needs length 1 for the result to be in metres. The choice of mark depends on the
    // milliseconds held, but the distance on the charge from 0 to 1.
    if (isLong) return cross->Object().transform.SetPosition(ball + aim * CornerLength(facts.charge));
    const auto charge = static_cast<float>(intent.chargeMs);
    kick->Object().transform.SetPosition(ball);
    Point(kick->Object(), aim);
    // The tilt is proportional to the time held, -13 at 500 ms, and isn't capped.
    kick->Object().Find("Root")->transform.SetLocalRotation(Quaternion::FromEuler({-charge * 13 / 500, 0, 0}));
    constexpr engine::Colour kGreen = engine::Colour::FromHex(0x6be070), kRed = engine::Colour::FromHex(0xf2463c);
    // The colour is halfway between green and red at 325 ms and stays red from 650 ms on, even
    // though the arrow goes on rising.
    const engine::Colour colour = stage::Mix(kGreen, kRed, std::min(charge / 650, 1.0f));
    for (const char* part : {"Root/PlacekickArrow", "Root/PlacekickArrow/Tip"}) {
        auto& shape = kick->Get<stage::Line>(part);
        shape.colour = shape.endColour = colour;
    }
}

} // namespace drevan
