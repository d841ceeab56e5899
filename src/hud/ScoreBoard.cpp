/*
 * Shows score, clock, connection and events of a match. OnMatch resets the board, and OnHandOver
 * refreshes clock, event strip and connection bars from the match. Events do the rest: a goal
 * fills its banner, the start of a phase brings up the big board after a delay, and cards,
 * injuries and goals wait in playerEventQueue until ShowEvents lets them onto the strip one at a
 * time. The small board and the strip give way while the goal banner or the big board is active.
 */
#include "hud/ScoreBoard.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/Palette.h"
#include "match/Match.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cctype>

namespace drevan {

namespace {

/// What the strip shows for each kind of event. Other kinds keep the previous icon and text.
struct EventLook {
    PlayerEventKind kind;
    const char *icon, *text;
};
// The texts are keys for LTLocalization. A second yellow card has an icon of its own but shares
// the text of a red card.
constexpr EventLook kEventLooks[] = {
    {PlayerEventKind::RedCard, "ui://Common/icon-card-red", "RedCard"},
    {PlayerEventKind::YellowCard, "ui://Common/icon-card-yellow", "YellowCard"},
    {PlayerEventKind::YellowToRed, "ui://Common/icon-card-second", "RedCard"},
    {PlayerEventKind::MinorInjury, "ui://Common/icon-injury", "Wound2"},
    {PlayerEventKind::SeriousInjury, "ui://Common/icon-injury", "Wound1"},
    {PlayerEventKind::Goal, "ui://Common/icon-goal", "Goal"},
};

/// Returns the first three letters in capitals.
std::string ShortName(const std::string& name)
{
    std::string text;
    size_t letters = 0;
    for (const char byte : name) {
        const bool begins = (byte & 0xC0) != 0x80; // other bytes continue a UTF-8 character
        // Stops at the first byte of the fourth character, so the third one keeps all its bytes.
        // "Ålesund" gives "ÅLE", which is four bytes long.
        if (begins && ++letters > 3) break;
        // The cast to unsigned char is needed because toupper has undefined behaviour for negative
        // values, which bytes above 0x7F can be where char is signed.
        text += static_cast<char>(std::toupper(static_cast<unsigned char>(byte)));
    }
    return text;
}

} // namespace

ShownClock::ShownClock(const Match& match)
{
    using Defines = GameDefines;
    // Indexed by the number of the phase. The first entry has a limit that no clock can exceed, so
    // it never counts as stoppage time.
    const std::pair<uint64_t, const char*> ends[] = {{UINT64_MAX, ""},
                                                     {Defines::kFirstHalfTime, "45:00"},
                                                     {Defines::kSecondHalfTime, "90:00"},
                                                     {Defines::kFirstExtraTime, "105:00"},
                                                     {Defines::kSecondExtraTime, "120:00"}};
    const auto phase = static_cast<size_t>(match.Period());
    // The bounds check has to come first, as it guards the access to ends. At exactly the limit
    // the clock still counts as regular time.
    isExtra = phase < std::size(ends) && match.ShownClock() > ends[phase].first;
    text = isExtra ? ends[phase].second : Util::FormatMatchTime(match.ShownClock());
}

ScoreBoard::ScoreBoard(MatchPanelView& view) : MatchRegion(view, MatchRoot::Always, "ui://Match/ScoreBoard")
{
    const MatchSetting& setting = MatchSetting::Instance();
    Get<stage::Label>("Goal/Word").text = LTLocalization::GetText("Goal");
    Get<stage::Label>("ScoreBoard_Big/Kind").text = LTLocalization::GetText(setting.MatchTypeName);
    extra.text = LTLocalization::GetText("kSecondHalfTime"); // "Added", shown during stoppage time
    // Marks the user's own team; someone who only watches has none.
    if (!launch->Options().isWatched) names[launch->Options().mySide]->colour = Palette::kSun;
    view.belowScore.Add(Get<stage::Widget>("LeagueScore"));
    view.belowScore.Add(Get<stage::Widget>("n41"));
    if (setting.IsLeagueScoreMatch) {
        const std::string& name = setting.ScoreMatchSeting.name;
        Get<stage::Label>("LeagueScore/n55/title").text = TextWith("UNIONSCOREDAMAGE_ALL", name);
        Get<stage::Label>("LeagueScore/n56/title").text = TextWith("UNIONSCOREDAMAGE_MAX", name);
        GetObject("LeagueScore").SetActive(true);
        On<ScoreDamage>([this](const ScoreDamage& score) {
            mostDamage.Show(SFix::ToInt(score.most));
            damage.Show(SFix::ToInt(score.total));
        });
    }
    On<GoalScored>([this](const GoalScored& scored, Match& match) { ShowGoal(scored, match); });
    On("GoalScored", [this](Match& match) { ShowScore(match.data); }); // the score was set from outside
    On<PlayerEvent>([this](const PlayerEvent& event, Match& match) {
        // Whole minutes: 754 shown seconds become 12.
        const int32_t shownMinute = GameDefines::ShownSeconds(event.shownClock) / 60;
        if (const MatchPlayer* player = match.PlayerByIndex(event.player))
            playerEventQueue.push_back({event.kind, player->GetPlayerData().LastName, fmt::format("{}'", shownMinute)});
    });
    On<PhaseShown>([this](const PhaseShown& shown, Match& match) {
        // A tutorial record may begin with a kick-off whose board has already been shown.
        if (!shown.ends && !match.inputs.IsRecorderPlaying()) ShowBigBoard(match);
    });
    On<ReplayRequested>([this](const ReplayRequested&) { goal.Object().SetActive(false); });
    Watch();
}

void ScoreBoard::OnMatch(Match& match)
{
    MatchData& data = match.data;
    // A championship match has to begin at 0:0, so any other score is logged and reset before
    // ShowScore below reads it.
    if (MatchSetting::Instance().IsChampionShip && (data.GetGoalCount(0) != 0 || data.GetGoalCount(1) != 0)) {
        engine::Log::Error("锦标赛开场比分错误 {}:{}", data.GetGoalCount(0), data.GetGoalCount(1));
        for (const int32_t side : {0, 1})
            data.SetGoalCount(side, 0);
    }
    for (const int32_t side : {0, 1}) {
        const TeamData& team = *data.GetTeamData(side);
        names[side]->text = ShortName(team.Name);
        bigNames[side]->text = team.Name;
        bars[side]->colour = ColourOf(team);
    }
    ShowScore(data);
    goal.Object().SetActive(false);
    playerEventQueue.clear();
    // Without a last time, ShowEvents shows the first event of the new match at once.
    preShowSubInfoTime.reset();
    hasEvent = false;
}

void ScoreBoard::OnHandOver(Match& match)
{
    ShownClock now(match);
    clock.text = std::move(now.text);
    extra.Object().SetActive(now.isExtra);
    // Computed from the stored width and not from the current one, or the board would grow by 44
    // at each call during stoppage time.
    small.size.x = usualWidth + (now.isExtra ? 44 : 0);
    const bool hasBanner = goal.Object().IsActiveSelf() || big.Object().IsActiveSelf();
    small.Object().SetActive(!hasBanner && !MatchSetting::Instance().IsTraining);
    // Must come before the strip is switched, because it updates hasEvent.
    ShowEvents(match.PlayingTime());
    strip.SetActive(hasEvent && !hasBanner);
    ShowPing();
}

void ScoreBoard::ShowScore(const MatchData& data)
{
    constexpr float kAboveScorers = 36;
    const bool hasScorers = data.GetGoalCount(0) + data.GetGoalCount(1) > 0;
    // The qualification is needed: the member function of the same name hides the free one.
    drevan::ShowScore(goalCrests, goalScore, data);
    drevan::ShowScore(crests, bigScore, data);
    for (const int32_t side : {0, 1}) {
        engine::Transform& name = bigNames[side]->Object().transform;
        // Moves the team names up to make room for the scorers once either side has a goal, and
        // back to 0 when there are none.
        name.SetLocalPosition({name.LocalPosition().x, hasScorers ? kAboveScorers : 0, 0});
        scores[side]->text = std::to_string(data.GetGoalCount(side));
        goalLists[side]->text = ScorersOf(*data.GetTeamData(side));
    }
}

void ScoreBoard::ShowGoal(const GoalScored& scored, const Match& match)
{
    const TeamData& team = *match.data.GetTeamData(scored.side);
    if (!team.GoalTime.empty()) {
        // The newest goal is the last entry of both lists.
        scorer.text = team.GoalPlayName.back();
        minute.text = MinuteOf(team, team.GoalTime.size() - 1);
    }
    // Appends to the minute, so it must follow the assignment above.
    if (const MatchPlayer* passer = match.PlayerByIndex(scored.passer))
        minute.text += " · " + TextWith("Goal_Pass", passer->GetPlayerData().LastName);
    goalSide.colour = ColourOf(team);
    ShowScore(match.data);
    newScore.Play("new");
    goal.Show(4);
}

/// Shows the big score board, and hides everything that belongs to play for a fixed time. It mustn't wait for the board
/// to close, because a pause that hides the board would then keep the buttons hidden for good.
void ScoreBoard::ShowBigBoard(Match& match)
{
    constexpr double kEnd = 3.2, kCrests = 1.2; // before a half, the board on the pitch comes first
    const bool isLesson = match.constants.isRecorded && match.Period() == MatchPhase::FirstHalf;
    // The delay is taken off the time shown, so the board ends at 3.2 in each case: a lesson shows
    // it from 0 for 3.2, a pending phase start from 1.2 for 2, and otherwise it runs from 0.2 for
    // 3. HideFor lasts 0.3 longer than that.
    const double delay = isLesson ? 0 : match.referee.State().phaseStartPending ? kCrests : 0.2;
    view.HideFor(kEnd + 0.3);
    showBigBoard = GetEngine().timers.After(delay, [this, time = kEnd - delay] { big.Show(time); });
}

// The event strip. It uses playing time, which stops while the ball is out of play.

void ScoreBoard::ShowEvents(uint64_t playingTime)
{
    constexpr uint64_t kKeepTime = 3000, kGap = 300;
    uint64_t age = UINT64_MAX;
    // The minimum keeps the unsigned difference from wrapping. If the event was shown at 5200 and
    // a rollback leads to 5000, the age is 0 and the event stays.
    if (preShowSubInfoTime) age = playingTime - std::min(playingTime, *preShowSubInfoTime); // rollbacks go back in time
    // An event is visible up to an age of 2700, and the next may come once the age exceeds 3000.
    // The gap lets the strip vanish in between, so that two events can be told apart.
    if (age > kKeepTime - kGap) hasEvent = false;
    if (age <= kKeepTime || playerEventQueue.empty()) return;
    preShowSubInfoTime = playingTime;
    ShowEvent(playerEventQueue.front());
    // Removed only after ShowEvent, which works on a reference to this entry.
    playerEventQueue.pop_front();
}

void ScoreBoard::ShowEvent(const Event& event)
{
    const auto* look = std::ranges::find(kEventLooks, event.kind, &EventLook::kind);
    if (look != std::end(kEventLooks)) {
        SetPicture(eventIcon, look->icon);
        eventText.text = LTLocalization::GetText(look->text);
    }
    eventName.text = event.name;
    eventMinute.text = event.minute;
    hasEvent = true;
}

void ScoreBoard::Counter::Show(int32_t value)
{
    // Ignores values that are no higher than the one shown, so the number never falls and a
    // repeated value plays no animation.
    if (value <= shown) return;
    shown = value;
    number.text = std::to_string(value);
    // Hits in quick succession change the number but let a running animation finish.
    if (!animation.IsPlaying("t0")) animation.Play("t0");
}

/// Shows three bars for a good connection, fewer for a slow one.
void ScoreBoard::ShowPing()
{
    constexpr int32_t kFair = 60, kBad = 150; // ms
    constexpr engine::Colour kColours[] = {Palette::kChalk, Palette::kSun, Palette::kRose};
    ping.Object().SetActive(launch->HasRival());
    const int32_t time = view.getPing ? view.getPing() : 0;
    // 59 ms gives three bars, 60 ms two and 150 ms one. Without a source for the ping, the time is
    // 0 and all three are filled.
    const int page = time < kFair ? 0 : time < kBad ? 1 : 2;
    ping.colour = kColours[page];
    ping.fill = static_cast<float>(3 - page) / 3;
}

} // namespace drevan
