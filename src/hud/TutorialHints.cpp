/*
 * Decides when to teach the user something, and shows it in one of three forms: an arrow for the
 * direction of attack, a hint at a button during play, or a page that stops the match. At each
 * hand-over during play, GetSituation takes a snapshot, and UpdateTutorial tests it against the
 * arrow, then kPages, then kHints. The code holds the conditions on the play; the table
 * TutorialGuide adds limits on minute, area, match and count, which IsDue checks. A page closes
 * through CloseGuidePage, which also sets the match going again.
 */
#include "hud/TutorialHints.h"

#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "data/PitchAreaMgr.h"
#include "data/StoryMatchDefine.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "services/LTLocalization.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace drevan {

using stage::Label;

// A snapshot for one pass. The conditions of hints and pages work on it, so that they agree on one
// state. It holds references and pointers into the match and mustn't be kept beyond the call.
struct TutorialHints::Situation {
    Match& match;
    const MatchTeam &own, &opponents;
    const MatchPlayer* player; ///< the user's player, or null
    const PlayerSkill* skill;  ///< the player's first skill, or null
    ControlType control;
    uint32_t buttons; ///< bits of the buttons that the user presses
    bool isManual;    ///< the user plays, not the computer
    bool isRunning;   ///< the match isn't stopped
    bool mayCoach;    ///< the user may let the computer play now
    IntVector3 ball;
    int64_t toGoal;                            ///< from the ball to the goal line that the user's team attacks
    int32_t ownPossession, opponentPossession; ///< how long the team has had the ball, in ms
    uint64_t sinceHint;                        ///< since the last hint, in ms of playing time
    bool hasHint, hasArrow, isSamePlayer;
    bool showSkillTips, manualSkillGuided;
    int32_t skipState;

    bool IsPressed(ButtonFunction button) const { return buttons >> button & 1; }
    bool IsDefence() const { return control == ControlType::Defending || control == ControlType::OpponentKickOff; }
    /// True during play if no hint is visible and the last one disappeared at least 4 s ago.
    bool IsQuiet() const { return isRunning && !hasHint && !hasArrow && sinceHint > 3999; }
    // Positions have 10000 units to the metre, as in IsAtOpponent: the ball is less than 22 m from
    // the goal line and less than 20 m to either side of the middle.
    bool IsNearGoal() const { return toGoal < 220000 && std::abs(ball.y) < 200000; }
    bool IsNearWing() const
    {
        return player && PitchAreaMgr::IsAreaInSet(PitchAreaMgr::GetAreaId(player->Position()), own.OwnGoalSide(),
                                                   PitchAreaMgr::kCrossPass);
    }
    bool HasOpponentAhead() const
    {
        constexpr int32_t kOpponents = 3, kWithin[] = {7, 68}; // metres, degrees
        PlayerList found;
        if (player) SkillUtil::CollectTargetsByRule(*player, found, kOpponents, kWithin);
        return !found.empty();
    }
    /// True if the user's player is within 3 m of the opponent who has the ball or will reach it first.
    bool IsAtOpponent() const
    {
        constexpr int64_t kReach = 29999;
        return player && (player->Position() - opponents.BallChaser().Position()).Length() <= kReach;
    }
    /// True if the skill is ready and triggered in attack by swiping up from the Sprint button.
    bool HasSwipeSkill() const
    {
        return skill && skill->IsReady() && skill->Profile().triggerType == 2 && skill->Profile().skillType == 1 &&
               skill->GetControlButton() == ControlButton::Sprint_Offense &&
               skill->GetButtonFunction() == e_ButtonFunction_Sprint;
    }
    bool DoesSkillSuit() const
    {
        if (!HasSwipeSkill() || IsDefence()) return false;
        // A shot skill is worth a hint only where a shot makes sense; other skills suit anywhere
        // in attack.
        return skill->Profile().actionKind != PlayerAction::Shot || IsNearGoal();
    }
};

namespace {

using Situation = TutorialHints::Situation;

/// IDs of the rows that the code refers to.
enum : int32_t {
    // These have to match the IDs in the table, because the code treats these rows specially.
    kDirection = 1,
    kSkillHint = 6,
    kCoachOn = 7,
    kWelcome = 12,
    kSkillPage = 24,
    kSkip = 25,
    kCoach = 26
};

/// A hint that appears during play.
struct Hint {
    int32_t id;      ///< its row in the table TutorialGuide
    int32_t control; ///< a GuideControl
    // Tested while the hint isn't visible. CheckHints also demands `stays` before it shows the
    // hint.
    bool (*begins)(const Situation&);
    // Tested while the hint is visible; it disappears as soon as this is false.
    bool (*stays)(const Situation&);
};

/// The hints in order of priority.
constexpr Hint kHints[] = {
    {2, GuideControl::Pressure,
     [](const Situation& now) {
         return now.IsQuiet() && now.isManual && now.opponents.HasBallInReach() && now.opponentPossession > 3000;
     },
     [](const Situation& now) { return now.IsDefence() && !now.IsPressed(e_ButtonFunction_Pressure); }},
    {3, GuideControl::Sliding,
     [](const Situation& now) { return now.IsQuiet() && now.opponents.HasBallInReach() && now.IsAtOpponent(); },
     [](const Situation& now) { return now.IsDefence() && !now.IsPressed(e_ButtonFunction_Sliding); }},
    {5, GuideControl::Shot,
     [](const Situation& now) {
         // Tests the gap itself instead of calling IsQuiet, which would refuse while another hint
         // is visible. So this one can replace a hint further down the list after 4 s.
         return now.sinceHint > 3999 && !now.showSkillTips && now.own.HasSoleBallReach() && now.isManual &&
                now.IsNearGoal();
     },
     [](const Situation& now) {
         // The limits are wider than in IsNearGoal, so the hint doesn't flicker when the ball
         // moves around the edge. It stays while either limit holds: a ball 25 m from the goal
         // line but 10 m from the middle keeps it.
         return now.opponentPossession <= 1500 && (now.toGoal < 240001 || std::abs(now.ball.y) <= 220000) &&
                !now.IsPressed(e_ButtonFunction_Shot) && !now.showSkillTips;
     }},
    {4, GuideControl::Sprint,
     [](const Situation& now) {
         return now.IsQuiet() && !now.showSkillTips && now.player && now.own.HasSoleBallReach() &&
                !now.HasOpponentAhead();
     },
     [](const Situation& now) {
         // A change of the controlled player ends the hint, since it was about the situation of
         // the earlier one.
         return now.own.IsAttacking() && now.isSamePlayer && !now.IsPressed(e_ButtonFunction_Sprint) &&
                !now.showSkillTips;
     }},
    {11, GuideControl::Pass,
     [](const Situation& now) {
         return now.IsQuiet() && !now.showSkillTips && now.isManual && now.own.HasSoleBallReach() && now.IsNearWing();
     },
     [](const Situation& now) {
         return now.own.IsAttacking() && now.isManual && now.isSamePlayer &&
                !now.IsPressed(e_ButtonFunction_ShortPass) && now.IsNearWing() && !now.showSkillTips;
     }},
    {kSkillHint, GuideControl::Sprint,
     [](const Situation& now) {
         // Needs showSkillTips, which the page kSkillPage turns on. The user thus reads about the
         // skill first and gets the hint when it is ready and the team has had the ball for over a
         // second.
         return now.IsQuiet() && now.skill && now.skill->IsReady() && now.isManual && now.own.HasBallInReach() &&
                now.ownPossession > 1000 && now.showSkillTips;
     },
     [](const Situation& now) {
         return now.own.IsAttacking() && now.isManual && now.isSamePlayer && now.DoesSkillSuit();
     }},
    {kCoachOn, GuideControl::ModeButton,
     [](const Situation& now) { return now.mayCoach && now.isRunning && now.own.HasSoleBallReach() && now.isManual; },
     [](const Situation& now) { return now.isManual; }},
    {8, GuideControl::Pass,
     [](const Situation& now) {
         // For a user who lets the computer play: a pass is suggested after 2 s of possession,
         // more than 30 m from the goal line.
         return now.IsQuiet() && now.mayCoach && !now.isManual && now.own.HasBallInReach() &&
                now.ownPossession > 2000 && now.toGoal > 300000;
     },
     [](const Situation& now) {
         return now.own.IsAttacking() && !now.isManual && !now.IsPressed(e_ButtonFunction_ShortPass);
     }},
    {9, GuideControl::Shot,
     [](const Situation& now) {
         // Doesn't wait for the usual gap, because a chance to shoot passes quickly. It may also
         // take the place of a hint that is already visible.
         return !now.hasArrow && now.mayCoach && now.isRunning && now.own.HasSoleBallReach() && !now.isManual &&
                now.IsNearGoal();
     },
     [](const Situation& now) {
         return now.own.IsAttacking() && !now.isManual && now.isSamePlayer && now.toGoal <= 220000 &&
                std::abs(now.ball.y) < 200001;
     }},
};

/// Returns the button that belongs to a skill's action.
int32_t ControlOf(PlayerAction action)
{
    // The three kinds of pass share one button. Actions without a button of their own belong to
    // Sprint.
    switch (action) {
    case PlayerAction::ShortPass:
    case PlayerAction::HighPass:
    case PlayerAction::CrossPass: return GuideControl::Pass;
    case PlayerAction::Shot: return GuideControl::Shot;
    case PlayerAction::ThroughPass: return GuideControl::Through;
    default: return GuideControl::Sprint;
    }
}

/// A page that stops the match. Its row in content/tables/TutorialGuide.csv tells what it is about.
struct Page {
    int32_t id;
    bool (*opens)(const Situation&);
};

bool HasTheBall(const Situation& now) { return now.own.HasSoleBallReach() && now.ownPossession >= 2000; }
// OwnGoalSide gives the sign: with the own goal at negative x, a ball at x = -50000 yields 50000
// and is in the own half. On the halfway line the product is 0, which counts as neither half.
bool IsInOwnHalf(const Situation& now) { return now.ball.x * now.own.OwnGoalSide() >= 1; }
bool IsOwnSetPiece(const Situation& now, SetPieceType kind)
{
    return now.match.referee.State().active && now.match.referee.State().setPieceType == kind &&
           now.match.referee.State().side == now.match.UserSide();
}

// The first page that opens and is due wins, so the order is the priority. The welcome page has no
// condition here and depends on its row in the table alone.
constexpr Page kPages[] = {
    {kWelcome, [](const Situation&) { return true; }},
    {13, HasTheBall},
    {14, [](const Situation& now) { return HasTheBall(now) && IsInOwnHalf(now); }},
    {15, [](const Situation& now) { return HasTheBall(now) && now.IsNearWing(); }},
    {16, [](const Situation& now) { return HasTheBall(now) && now.ball.x * now.own.OwnGoalSide() < 0; }},
    {17, [](const Situation& now) { return HasTheBall(now) && now.IsNearGoal(); }},
    {18, [](const Situation& now) { return HasTheBall(now) && !now.HasOpponentAhead(); }},
    {19, [](const Situation& now) { return now.opponentPossession >= 2000 && IsInOwnHalf(now); }},
    {21, [](const Situation& now) { return now.opponentPossession >= 2000 && now.IsAtOpponent() && IsInOwnHalf(now); }},
    {22,
     [](const Situation& now) {
         // The page kSkillPage sets manualSkillGuided, so this one no longer opens after it.
         return !now.manualSkillGuided && now.skill && now.skill->IsActiveTimeRunning() &&
                now.skill->Profile().triggerType <= 1;
     }},
    {kSkillPage,
     [](const Situation& now) {
         // The player can't be null here: HasSwipeSkill needs a skill, and GetSituation finds one
         // only through a player. The last condition means that the player is in the opponents'
         // half.
         return now.HasSwipeSkill() && !now.IsDefence() && now.ownPossession >= 2000 &&
                now.player->Position().x * now.own.AttackSide() > 0;
     }},
    {27, [](const Situation& now) { return IsOwnSetPiece(now, SetPieceType::Corner); }},
    {28, [](const Situation& now) { return IsOwnSetPiece(now, SetPieceType::Penalty); }},
    {kSkip, [](const Situation& now) { return now.skipState == 2; }},
};

} // namespace

TutorialHints::TutorialHints(MatchPanelView& view, GuideLayer& guide)
    : MatchRegion(view, MatchRoot::Guide, "ui://Match/TutorialHints"), guide(guide),
      table(ConfigMgr::Instance().Table())
{
    // The table stays unchanged; showing a row reduces this copy of its count.
    for (const Row& row : table->TutorialGuide)
        tutorialCounts[row.ID] = row.TriggerCount;
    if (!MatchSetting::Instance().MatchBG) engine::Log::Report("MatchSetting.Instance.MatchBG nil");
    // The skip state arrives by two routes, this event and the named one below. The page kSkip
    // opens when it is 2.
    On<StoryProgress>([this](const StoryProgress& story) {
        if (story.kind == StoryProgress::Kind::MayEnd) skipState = story.value;
    });
    On<int>("ShowMatchEndBtn", [this](int state) { skipState = state; });
    Watch();
}

/// The clocks start again when a lost story match restarts.
void TutorialHints::OnMatch(Match&)
{
    // Both times belong to the clocks of the previous run. Left as they are, they would block
    // pages until the new clock caught up, and the unsigned sinceHint would wrap.
    lastShowGuideTime.reset();
    tipGuideTimeInv = 0;
}

void TutorialHints::OnHandOver(Match& match)
{
    const bool isManual = match.UserTeam().HasUserControl();
    if (isManual) autoSince.reset();
    // Remembers the moment the computer took over and keeps it until the user plays again.
    // CheckPages uses it to delay the coach page.
    if (!isManual && !autoSince) autoSince = GetEngine().clock.UnscaledTime();
    if (launch->IsOver()) StoreCounts();
    // Comes before the test for play, so that an open page can close whatever the state of the
    // match.
    if (page) CloseGuidePage(match);
    const bool isPlay = match.IsBallInPlay() && !launch->IsShowingReplay() && !launch->IsHeld() && !launch->IsOver();
    if (isPlay && !match.inputs.recorderLeads)
        UpdateTutorial(GetSituation(match));
    else
        DeactivateTip(match);
}

/// Stores for scripts how often each row may still be shown, in the order of the table.
void TutorialHints::StoreCounts()
{
    // The match stays over for many hand-overs, but the counts are written once.
    if (std::exchange(hasStored, true)) return;
    std::vector<int32_t> counts;
    for (const Row& row : table->TutorialGuide)
        counts.push_back(tutorialCounts[row.ID]);
    MatchSetting::Instance().SetTutorialCounts(counts);
    GetEngine().settings.Save();
}

TutorialHints::Situation TutorialHints::GetSituation(Match& match)
{
    const MatchTeam &own = match.UserTeam(), &opponents = match.OtherTeam();
    const MatchPlayer* player = own.CurrentUserPlayer();
    const PlayerSkill* skill = player && !player->Skills().empty() ? &player->Skills().front() : nullptr;
    const IntVector3 ball = match.ball.CurrentPos();
    const MatchStats::BySide& possession = match.data.State().roundPossessionMs;
    // toGoal is measured along x alone: with AttackSide 1 and a half length of 500000, a ball at x
    // = 300000 gives 200000. hasHint leaves out kCoachOn, so that IsQuiet doesn't treat that hint
    // as an obstacle to others. sinceHint runs from the last time a hint appeared or disappeared,
    // or the arrow was hidden.
    return {.match = match,
            .own = own,
            .opponents = opponents,
            .player = player,
            .skill = skill,
            .control = launch->userInput.Layout().Type(),
            .buttons = match.LocalInput().buttons,
            .isManual = own.HasUserControl(),
            .isRunning = launch->ProcessNum != 0,
            .mayCoach = view.OpenAutoMode(match),
            .ball = ball,
            .toGoal = std::abs(ball.x - own.AttackSide() * GameDefines::pitchHalfWL),
            .ownPossession = possession[own.TeamIndex()],
            .opponentPossession = possession[opponents.TeamIndex()],
            .sinceHint = match.PlayingTime() - tipGuideTimeInv,
            .hasHint = hint && hint->ID != kCoachOn,
            .hasArrow = arrow.Object().IsActiveSelf(),
            .isSamePlayer = IndexOf(player) == hintPlayer,
            .showSkillTips = showSkillTips,
            .manualSkillGuided = manualSkillGuided,
            .skipState = skipState};
}

void TutorialHints::UpdateTutorial(const Situation& now)
{
    const bool hasNewArrow = ShowDirection(now);
    if (CheckPages(now)) return;
    // The snapshot was taken before the arrow appeared, so its hasArrow is still false and IsQuiet
    // wouldn't hold hints back; hasNewArrow does that. Skill tips are let through.
    if (!hasNewArrow || showSkillTips) CheckHints(now);
}

bool TutorialHints::IsDue(const Row& row, const Situation& now) const
{
    const int32_t minute = now.match.ShownMinute();
    const auto has = [](const std::vector<int32_t>& list, int32_t value) {
        return std::ranges::count(list, value) > 0;
    };
    // Both ends of the range are included. A row without exactly two times is never due.
    if (row.TriggerTime.size() != 2 || minute < row.TriggerTime[0] || minute > row.TriggerTime[1]) return false;
    // Only zero means used up. A row that starts with a negative count moves away from zero and so
    // has no limit.
    if (tutorialCounts.at(row.ID) == 0) return false;
    // The area doesn't matter if the list is empty or starts with 0 or less, or if the user has no
    // player at the moment.
    if (now.player && !row.TriggerArea.empty() && row.TriggerArea[0] > 0) {
        const int32_t area = PitchAreaMgr::GetAreaId(now.player->Position());
        if (!has(row.TriggerArea, PitchAreaMgr::SeenFrom(now.own.OwnGoalSide(), area))) return false;
    }
    const auto story = MatchSetting::Instance().MatchBG;
    // An empty list fits every match. Outside a story match the ID is -1, so a row that lists
    // story IDs isn't due there.
    return row.TriggerMatch.empty() || has(row.TriggerMatch, story ? story->ID : -1);
}

const TutorialHints::Row* TutorialHints::FindDue(int32_t id, const Situation& now) const
{
    const auto row = std::ranges::find(table->TutorialGuide, id, &Row::ID);
    // The result points into the table, not to a copy; hint and page keep such pointers while they
    // are visible.
    return row != table->TutorialGuide.end() && IsDue(*row, now) ? &*row : nullptr;
}

// Hints

/// Shows the arrow for the direction of attack if it is due. Returns true if it has appeared.
bool TutorialHints::ShowDirection(const Situation& now)
{
    constexpr double kStays = 3;
    const bool isInOwnHalf =
        std::abs(now.ball.x - now.own.OwnGoalSide() * GameDefines::pitchHalfWL) < GameDefines::pitchHalfWL;
    // Appears after 3 s without hints and 2 s of possession, with the ball in the own half. There
    // the direction of attack is most useful, and a visible arrow or page must not be disturbed.
    if (now.hasArrow || HasPage() || !now.isRunning || now.sinceHint <= 2999 || !now.own.HasBallInReach() ||
        now.ownPossession <= 2000 || !isInOwnHalf)
        return false;
    const Row* row = FindDue(kDirection, now);
    if (!row) return false;
    --tutorialCounts[kDirection];
    arrow.Object().transform.SetLocalRotation(
        engine::Quaternion::FromEuler({0, 0, guide.ScreenAngle(now.own.AttackSide() > 0 ? 0 : 2)}));
    arrow.Object().SetActive(true);
    arrow.Play("play");
    hideArrow = GetEngine().timers.After(kStays, [this] {
        arrow.Object().SetActive(false);
        // The gap before the next hint counts from the moment the arrow disappears. The time has
        // to come from the match, which is reached through launch here, as a timer has no match at
        // hand.
        launch->Do([this](Match& match) { tipGuideTimeInv = match.PlayingTime(); });
    });
    return true;
}

void TutorialHints::CheckHints(const Situation& now)
{
    Situation ifShown = now; // as it will be as soon as a hint is shown
    // ActivateTutorial will store the current player as hintPlayer. Without this, `stays` would
    // compare with the player of an earlier hint and reject a new one.
    ifShown.isSamePlayer = true;
    for (const Hint& candidate : kHints) {
        // Candidates above the visible hint have been tried by now, so a more important one
        // replaces it before its own turn comes.
        if (hint && hint->ID == candidate.id) {
            // ButtonShowTime is in seconds: a value of 5 ends the hint after 5000 ms of playing
            // time.
            const bool isOld = now.sinceHint > static_cast<uint64_t>(hint->ButtonShowTime) * 1000;
            if (isOld || !candidate.stays(now)) DeactivateTip(now.match);
        } else if (const Row* row =
                       candidate.begins(now) && candidate.stays(ifShown) ? FindDue(candidate.id, now) : nullptr) {
            ActivateTutorial(*row, candidate.control, now);
        } else {
            continue;
        }
        // One change per pass is enough: after a hint was shown, kept or taken down, lower ones
        // wait for the next hand-over.
        if (candidate.id != kCoachOn) return; // other hints may replace this one
    }
}

void TutorialHints::ActivateTutorial(const Row& row, int32_t control, const Situation& now)
{
    --tutorialCounts[row.ID];
    hint = &row;
    hintPlayer = IndexOf(now.player);
    tipGuideTimeInv = now.match.PlayingTime();
    // The title is a text key, followed by '|' and a number for the gesture. It may hold two of these, separated by
    // ';': the second is for skills that need a swipe.
    std::string_view title = row.TextTitle;
    // From "a|1;b|3", a skill with trigger type 2 takes "b|3": the key is "b" and the gesture
    // SwipeUp. Type 1, or no skill, takes "a|1" and so Press.
    if (const size_t separator = title.find(';'); separator != title.npos)
        title = now.skill && now.skill->Profile().triggerType != 1 ? title.substr(separator + 1)
                                                                   : title.substr(0, separator);
    const std::string key(title.substr(0, title.find('|')));
    const char action = title.find('|') != title.npos ? title.back() : '0';
    std::string text = LTLocalization::GetText(key);
    if (row.ID == kSkillHint) {
        // Used up by this hint: it won't come again until the page kSkillPage turns it on, and the
        // ordinary attacking hints are allowed again.
        showSkillTips = false;
        // The table of hints names Sprint, but the button depends on what the skill does. The text
        // then names that same button.
        control = ControlOf(now.skill->Profile().actionKind);
        text = TextWith(key, LTLocalization::GetText(GuideLayer::TextOf(control)));
        const Config::Variables& set = table->Variables;
        now.match.StartSlowMotion(now.match.SimTime() + uint64_t(set.SlowPlayDuration) * 1000, set.SlowPlayRate, true);
    }
    guide.ShowHint(action == '2'   ? GuideGesture::Hold
                   : action == '3' ? GuideGesture::SwipeUp
                                   : GuideGesture::Press,
                   control, text);
}

void TutorialHints::DeactivateTip(Match& match)
{
    if (!hint) return;
    // The hint is cleared first and its ID taken from the old value. Slow motion ends early here
    // if the hint goes before its time is up.
    if (std::exchange(hint, nullptr)->ID == kSkillHint) match.StopSlowMotion();
    tipGuideTimeInv = match.PlayingTime();
    guide.HideGuideInfo();
}

// Pages

bool TutorialHints::CheckPages(const Situation& now)
{
    constexpr uint64_t kGap = 6000;
    constexpr double kUntilCoach = 3;
    if (HasPage()) return true;
    // The shift drops the bits below LongPass. A user with a player who is pressing a button isn't
    // interrupted by a page.
    const uint32_t actions = now.buttons >> e_ButtonFunction_LongPass; // without the directions
    if (hint || !now.isRunning || (now.player && actions != 0)) return false;
    // Pages keep a distance of 6000 on the shown clock, counted from the opening of the last one.
    if (lastShowGuideTime && now.match.ShownClock() < *lastShowGuideTime + kGap) return false;
    const Row* coachPage = nullptr;
    // While the computer plays, no page opens in the first 3 s, nor later unless the coach page is
    // due. Even then the pages in kPages go first, and the coach page is the fallback.
    if (!now.isManual) {
        const bool hasCoached = autoSince && GetEngine().clock.UnscaledTime() - *autoSince > kUntilCoach;
        coachPage = hasCoached ? FindDue(kCoach, now) : nullptr;
        if (!coachPage) return false;
    }
    for (const auto& [id, opens] : kPages)
        if (const Row* row = opens(now) ? FindDue(id, now) : nullptr) {
            // Lets the hint kSkillHint appear from now on and holds back the attacking hints that
            // test showSkillTips.
            if (id == kSkillPage) manualSkillGuided = showSkillTips = true;
            ShowGuidePage(*row, now.match);
            return true;
        }
    if (coachPage) ShowGuidePage(*coachPage, now.match);
    return coachPage;
}

/// Opens the page after a moment, so that the user sees the loss of stamina first.
void TutorialHints::ShowFatiguePage()
{
    // Further calls while the timer runs are ignored, so they don't push the opening back.
    if (!openPage.IsRunning()) openPage = GetEngine().timers.After(0.3, [this] { ShowPageIfDue(20); });
}

void TutorialHints::ShowPageIfDue(int32_t id)
{
    launch->Do([this, id](Match& match) {
        // Tested when the action runs, not when the timer was started, since another page may have
        // opened in the meantime.
        if (HasPage() || match.inputs.recorderLeads || launch->IsHeld()) return;
        if (const Row* row = FindDue(id, GetSituation(match))) ShowGuidePage(*row, match);
    });
}

void TutorialHints::ShowGuidePage(const Row& row, Match& match)
{
    --tutorialCounts[row.ID];
    page = &row;
    lastShowGuideTime = match.ShownClock();
    // Real time, because the match stands still while the page is open and its clocks can't
    // measure the age.
    timeStamp = GetEngine().clock.UnscaledTime();
    // GetSituation reads this as isRunning = false. CloseGuidePage has to set it back, or the
    // match would never go on.
    launch->ProcessNum = 0; // stops the match
    launch->userInput.KeepDirection();
    title.text = LTLocalization::GetText(row.TextTitle);
    text.text = LTLocalization::GetText(row.TextDetail);
    continueText.text = guide.ContinueText();
    continueText.Object().SetActive(false);
    pageWindow.SetActive(true);
    uint32_t controls = 0;
    std::string key;
    // A copy, as the button added below mustn't end up in the table.
    std::vector<int32_t> buttons = row.TriggerButton;
    if (row.ID == kSkillPage) buttons.push_back(GuideControl::Sprint); // the page is about this button
    for (const int32_t control : buttons) {
        // One bit for each button: controls 2 and 5 give 4 + 32 = 36. The key shows the name of
        // the last button in the list that was asked for.
        controls |= 1u << control;
        key = guide.NameOf(row.ID == kSkillPage ? GuideGesture::SwipeUp : GuideGesture::Press, control);
    }
    pageKey.SetActive(!key.empty());
    Get<Label>("GuidePage/bg/miniBtn/btnName").text = key;
    if (row.ID != kSkip) guide.ShowUIBg(); // that page explains a button at the top of the screen
    guide.Highlight(controls, true);
    guide.onTouchUp = [this] { isTapped = true; };
    // A tap from before the page opened mustn't close it.
    isTapped = false;
}

void TutorialHints::CloseGuidePage(Match& match)
{
    constexpr double kToRead = 2, kStays = 5;
    const double age = GetEngine().clock.UnscaledTime() - timeStamp;
    continueText.Object().SetActive(age >= kToRead); // earlier presses may still be meant for the match
    // The exchange comes first, so a tap is used up even when it is too early: one at 1 s is
    // dropped, one at 3 s closes the page, and at 5 s it closes by itself.
    if (!(std::exchange(isTapped, false) && age >= kToRead) && age < kStays) return;
    page = nullptr;
    guide.onTouchUp = nullptr;
    launch->userInput.Forget(); // the press that closed the page isn't meant for the match
    // Clears the buttons already in the match's input, before the next line but one lets the match
    // run again.
    match.LocalInput().ReleaseButtons();
    launch->ProcessNum = Lockstep::kStepTicks;
    guide.HideUIBg();
    guide.Highlight(0, false);
    pageWindow.SetActive(false);
}

} // namespace drevan
