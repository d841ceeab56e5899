/*
 * Shows the routines of the user's team in three slots, the players who have done a part of one,
 * and a display of the routine that has just succeeded. OnMatch assigns the slots, and OnHandOver
 * refreshes cooldowns, plates and heads from the match. The RoutineShown event fills the display
 * and sets view.showsRoutine, which keeps plates and heads unchanged until HideRoutine clears it.
 * A timer calls HideRoutine, and OnHandOver starts it anew while a guide page is open.
 */
#include "hud/RoutineWidgets.h"

#include "data/ConfigTable.h"
#include "engine/Engine.h"
#include "hud/Palette.h"
#include "match/Match.h"
#include "services/LTLocalization.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <utility>

namespace drevan {

RoutineWidgets::Slot::Slot(Layout& parts, const std::string& path)
    : plate(parts.Get<stage::Widget>(path)), icon(parts.Get<stage::Image>(path + "/n22")),
      name(parts.Get<stage::Label>(path + "/title")), coolDown(parts.Get<stage::Label>(path + "/n24"))
{
}

// The number selects the branch of the layout: 2 binds the parts below "n74/p2".
RoutineWidgets::Participant::Participant(Layout& parts, int number)
    : place(parts.Get<stage::Widget>(fmt::format("n74/p{}", number))),
      ring(parts.Get<stage::Image>(fmt::format("n74/p{}/you", number)).Object()),
      value(parts.Get<stage::Label>(fmt::format("n74/p{}/n18", number))),
      property(parts.Get<stage::Label>(fmt::format("n74/p{}/n20", number)))
{
}

RoutineWidgets::RoutineWidgets(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/RoutineWidgets")
{
    // The plates and the row of heads are registered here, but not the display "n74", whose alpha
    // OnHandOver sets itself.
    for (stage::Widget* part : {&slots[0].plate, &slots[1].plate, &slots[2].plate, &players}) {
        view.belowMenus.Add(*part);
        view.FadeOverPlay(*part);
    }
    On<RoutineShown>([this](const RoutineShown& routine, Match& match) {
        if (routine.side == match.UserSide()) ShowRoutine(routine, match);
        HideRoutineLater();
    });
    Watch();
}

void RoutineWidgets::OnMatch(Match& match)
{
    const auto& perks = match.UserTeam().Routines().Perks();
    for (size_t i = 0; i < slots.size(); ++i) {
        Slot& slot = slots[i];
        // The slots run against the order of the perks: slot 0 takes perks[2] and slot 2 takes
        // perks[0].
        const int32_t perk = perks[slots.size() - 1 - i];
        slot.group = perk == 0 ? nullptr : match.skillConstants.table->GetTeamTacticRoutineGroupByID(perk);
        // An empty slot keeps its old name and icon, which is harmless because UpdateTacticsCom
        // hides its plate.
        if (!slot.group) continue;
        slot.name.text = LTLocalization::GetText(slot.group->Name);
        ShowRoutineIcon(slot.icon, slot.group->Pic);
    }
    HideRoutine();
}

void RoutineWidgets::OnHandOver(Match& match)
{
    if (view.showsRoutine && view.HasGuidePage()) HideRoutineLater(); // keep it until the page has been read
    UpdateTeamTickCD(match);
    if (!view.showsRoutine) UpdateTacticsCom(match.UserTeam());
    // Uses alpha and not the active state, which belongs to ShowRoutine and HideRoutine. A routine
    // covered by a banner therefore reappears if its time isn't over.
    displayArea.alpha = view.showsBanner ? 0 : 1;
}

/// Shows which routines are ready, and for how many seconds the others still cool down.
void RoutineWidgets::UpdateTeamTickCD(const Match& match)
{
    constexpr engine::Colour kCoolingDown = engine::Colour::FromHex(0xa8bebd);
    const uint64_t now = match.PlayingTime();
    for (Slot& slot : slots) {
        if (!slot.group) continue;
        const uint64_t end = match.UserTeam().Routines().GetRoutineCooldownEnd(slot.group->ID);
        // The subtraction below runs only when end is later than now, so the unsigned difference
        // can't wrap. With end 12500 and now 9000 the label reads "3 s".
        const bool isReady = end <= now;
        slot.name.colour = slot.icon.colour = isReady ? Palette::kChalk : kCoolingDown;
        slot.coolDown.Object().SetActive(!isReady);
        if (!isReady) slot.coolDown.text = fmt::format("{} s", GetTacticDes(end - now));
    }
}

/// Shows the routines for attack or for defence, and the players whose actions may become part of one. The user's
/// player is left out, since he has a card of his own.
void RoutineWidgets::UpdateTacticsCom(const MatchTeam& team)
{
    constexpr int32_t kForAttack = 1;
    const RoutinesState& routines = team.Routines().State();
    for (const Slot& slot : slots) {
        // Types other than kForAttack count as defence, so a filled slot fits in exactly one of
        // the two states.
        const bool fits = slot.group && (slot.group->RoutineType == kForAttack) == routines.isAttacking;
        slot.plate.Object().SetActive(fits && !view.showsKeys);
    }
    const MatchPlayer* user = team.CurrentUserPlayer();
    bool isAnyHeadShown = false;
    for (size_t i = 0; i < heads.size(); ++i) {
        // The history may be shorter than the row of heads; the rest count as kNobody and are
        // hidden.
        const PlayerIndex player = i < routines.history.size() ? routines.history[i].player : kNobody;
        const bool isShown = player != kNobody && !(user && user->GetPlayerIndex() == player);
        heads[i]->Object().SetActive(isShown);
        isAnyHeadShown |= isShown;
        // The exchange runs only for a head that is shown. A hidden head thus remembers whose
        // portrait it holds, and if the same player returns, neither the portrait is loaded nor
        // the animation played again.
        if (!isShown || std::exchange(shownHeads[i], player) == player) continue;
        ShowPortrait(heads[i]->Object(), team.PlayerByIndex(player)->GetPlayerData());
        heads[i]->Play("Refresh");
    }
    // Without a single head the whole row goes, including its background parts.
    players.Object().SetActive(isAnyHeadShown && !view.showsKeys);
}

void RoutineWidgets::ShowRoutine(const RoutineShown& routine, const Match& match)
{
    constexpr float kGap = 95;
    const Config::Table& table = *match.skillConstants.table;
    const auto* row = table.GetTeamTacticRoutineByID(routine.routine);
    const auto* group = table.GetTeamTacticRoutineGroupByID(routine.group);
    // Leaves before the flag is set, so a routine missing from the table doesn't stop the updates
    // in OnHandOver.
    if (!row || !group) return;
    view.showsRoutine = true;
    Get<stage::Label>("n74/title").text = LTLocalization::GetText(row->name);
    Get<stage::Label>("n74/title2").text = fmt::format("+{}", SFix::ToInt(routine.power));
    ShowRoutineIcon(Get<stage::Image>("n74/n80"), group->Pic);
    // The line joins the centres of the first and last participants: three steps have two gaps,
    // which makes 190.
    Get<stage::Widget>("n74/line").size.x = kGap * static_cast<float>(routine.stepCount - 1);
    const MatchPlayer* user = match.UserTeam().CurrentUserPlayer();
    for (int32_t i = 0; i < static_cast<int32_t>(participants.size()); ++i) {
        Participant& part = participants[i];
        // Places beyond the last step get no player and are hidden, since an earlier routine may
        // have used them.
        const MatchPlayer* player = i < routine.stepCount ? match.PlayerByIndex(routine.steps[i].player) : nullptr;
        part.place.Object().SetActive(player);
        if (!player) continue;
        // Centres the row around 0: three steps lie at -95, 0 and 95, two steps at -47.5 and 47.5.
        const float place = kGap * (static_cast<float>(i) - static_cast<float>(routine.stepCount - 1) / 2);
        part.place.Object().transform.SetLocalPosition({place, part.place.Object().transform.LocalPosition().y, 0});
        ShowPortrait(*part.place.Object().Find("head"), player->GetPlayerData());
        part.ring.SetActive(player == user);
        part.value.text = std::to_string(SFix::ToInt(routine.steps[i].value));
        // A group may list fewer properties than the routine has steps. The text is then emptied,
        // or it would still show the property of an earlier routine.
        const auto* property =
            i < static_cast<int32_t>(group->PreStep.size()) ? table.GetPropertyListByID(group->PreStep[i]) : nullptr;
        part.property.text = property ? LTLocalization::GetText(property->PropertyName) : "";
    }
    display.Object().SetActive(true);
    display.Play("in");
}

void RoutineWidgets::HideRoutineLater()
{
    constexpr double kTime = 2;
    hideRoutine = GetEngine().timers.After(kTime, [this] { HideRoutine(); });
}

void RoutineWidgets::HideRoutine()
{
    // From here on OnHandOver updates plates and heads again.
    view.showsRoutine = false;
    display.Object().SetActive(false);
}

} // namespace drevan
