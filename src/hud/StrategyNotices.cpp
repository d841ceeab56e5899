/*
 * Queues strategy events as they arrive and shows them one at a time, recoveries in the notice and
 * strategies in the banner. The two queues have separate timers, so both kinds can be visible
 * together. The queues advance at a hand-over while the ball is in play, or when an event allows
 * notices before a restart. OnFrame only animates the stamina bar.
 */
#include "hud/StrategyNotices.h"

#include "engine/Engine.h"
#include "match/Match.h"
#include "services/LTLocalization.h"
#include "stage/screen/UiPackages.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cmath>

namespace drevan {

StrategyNotices::StrategyNotices(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Always, "ui://Match/StrategyNotices")
{
    view.belowScore.Add(notice);
    view.belowScore.Add(Get<stage::Widget>("tacticsActivate"));
    On<StrategyEvent>([this](const StrategyEvent& event) {
        const bool isStrategy = event.kind == StrategyEventKind::StrategyActive;
        (isStrategy ? strategyActiveQueue : strategyEventQueue).push_back(event);
    });
    On<StrategyNoticesAllowed>([this](const StrategyNoticesAllowed&, Match& match) {
        // Keeps the region visible although the ball isn't in play yet. OnHandOver clears the flag
        // as soon as it is.
        isBeforeRestart = true;
        CheckStrategyEventMessage(match);
    });
    Watch();
}

void StrategyNotices::OnMatch(Match&)
{
    strategyEventQueue.clear();
    strategyActiveQueue.clear();
    // The times are unsigned: one left from a longer match would lie ahead of the new clock, and
    // the subtraction in CheckStrategyEventMessage would wrap to a huge age.
    preShowStrategyEventTime = preShowStrategyActiveTime = 0;
    notice.Object().SetActive(false);
    banner.Object().SetActive(false);
}

void StrategyNotices::OnHandOver(Match& match)
{
    if (match.IsBallInPlay()) {
        isBeforeRestart = false;
        CheckStrategyEventMessage(match);
    }
    Object().SetActive(match.IsBallInPlay() || isBeforeRestart);
}

/// Shows the next announcement when the last one has had its time, with a short gap between them.
void StrategyNotices::CheckStrategyEventMessage(Match& match)
{
    constexpr uint64_t kGap = 200, kActiveKeepTime = 1000, kActiveStays = 2800;
    const uint64_t now = match.ConfirmedTime(); // can't be rolled back any more
    // With a keep time of 1500 the notice hides after 1300 ms and the next may appear after 1500.
    // Hiding comes first, because the next one may be shown in this same call.
    if (now - preShowStrategyEventTime > strategyEventKeepTime - kGap) notice.Object().SetActive(false);
    if (now - preShowStrategyEventTime > strategyEventKeepTime && !strategyEventQueue.empty()) {
        preShowStrategyEventTime = now;
        ShowRecovery(strategyEventQueue.front(), match);
        strategyEventQueue.pop_front();
    }
    // A strategy stays for 2800 ms if nothing follows, but a waiting one may replace it after
    // 1000.
    if (now - preShowStrategyActiveTime > kActiveStays) banner.Object().SetActive(false);
    if (now - preShowStrategyActiveTime > kActiveKeepTime && !strategyActiveQueue.empty()) {
        preShowStrategyActiveTime = now;
        ShowStrategy(strategyActiveQueue.front(), match);
        strategyActiveQueue.pop_front();
    }
}

void StrategyNotices::ShowRecovery(const StrategyEvent& event, const Match& match)
{
    constexpr uint64_t kKeepTime = 1800; // once the first one has been shown
    const MatchPlayer* player = match.PlayerByIndex(event.player);
    if (!player) return;
    strategyEventKeepTime = kKeepTime;
    ShowPortrait(GetObject("EventItem1/Icon"), player->GetPlayerData());
    name.text = player->GetPlayerData().LastName;
    side.colour = ColourOf(player->GetTeam().GetTeamData());
    before = SFix::ToFloat(event.before);
    after = SFix::ToFloat(event.after);
    // Rounds instead of cutting off, since the difference of two floats may fall just short: from
    // 0.42 to 0.57 gives "+15".
    gain.text = fmt::format("+{}", std::lround(100 * (after - before)));
    shownSince = GetEngine().clock.UnscaledTime();
    notice.Object().SetActive(true);
}

void StrategyNotices::ShowStrategy(const StrategyEvent& event, const Match& match)
{
    const std::string title(event.name);
    bannerTitle.text = event.ability == SkillKind::TeamStrategy ? GetEngine().Get<stage::UiPackages>().Translate(title)
                                                                : LTLocalization::GetText(title);
    bannerSide.colour = ColourOf(match.TeamAt(event.side).GetTeamData());
    ShowRoutineIcon(bannerIcon, std::string(event.icon));
    banner.Object().SetActive(true);
    banner.Play("in");
}

/// Lets the recovered part of the bar grow after a moment.
void StrategyNotices::OnFrame()
{
    constexpr double kDelay = 0.5;
    constexpr float kWidth = 188, kMin = 8;
    const double age = GetEngine().clock.UnscaledTime() - shownSince;
    // Growth starts half a second after the notice appears and takes one second: at an age of 1.0
    // s the share is 0.5. This clock isn't match time, so the bar also grows while the match is
    // paused.
    const auto share = static_cast<float>(std::clamp(age - kDelay, 0.0, 1.0));
    stamina.size.x = std::max(kMin, kWidth * before);
    // From 0.5 to 0.75 the bar grows from 94 to 141 units. The minimum keeps a nearly empty bar
    // visible.
    recovered.size.x = std::max(kMin, kWidth * (before + (after - before) * share));
}

} // namespace drevan
