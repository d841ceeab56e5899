#include "hud/MatchPanelView.h"

#include "data/MatchData.h"
#include "driver/InputDevice.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "hud/LTLocalization.h"
#include "hud/MatchResult.h"
#include "hud/Notice.h"
#include "hud/ScreenParts.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/ButtonMenu.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <cctype>
#include <span>

namespace drevan {

using engine::SceneObject;

namespace {

/// Whatever belongs to the user.
constexpr engine::Colour kYouColour = engine::Colour::FromHex(0xffd23f);

/// Keys or buttons, and the text that says what they do.
using KeyHelp = std::pair<const char*, const char*>;
constexpr KeyHelp kKeys[] = {
    {"← ↑ → ↓", "Keys_Run"}, {"S", "Keys_Pass"},       {"D", "Keys_Shoot"},   {"A", "Keys_HighPass"},
    {"W", "Keys_Through"},   {"E", "Keys_Sprint"},     {"Q", "Keys_Switch"},  {"Space", "Keys_Skill"},
    {"C", "Keys_Dribble"},   {"Tab", "Keys_Computer"}, {"Esc", "Keys_Pause"}, {"F1", "Keys_Help"},
};
constexpr KeyHelp kPadButtons[] = {
    {"Stick", "Keys_Run"},      {"A", "Keys_Pass"},    {"B", "Keys_ShootSlide"},
    {"X", "Keys_HighPassOnly"}, {"Y", "Keys_Through"}, {"RB", "Keys_Sprint"},
    {"LB", "Keys_Switch"},      {"LT", "Keys_Skill"},  {"Start", "Keys_Pause"},
};

SceneObject* Add(SceneObject& parent, const char* prefab)
{
    const auto loaded = parent.GetScene().GetEngine().Get<stage::UiPackages>().Load<stage::Prefab>(prefab);
    return loaded ? &loaded->Instantiate(&parent) : nullptr;
}

/// The first three letters.
std::string ShortName(const std::string& name)
{
    std::string text;
    size_t letters = 0;
    for (const char byte : name) {
        const bool begins = (byte & 0xC0) != 0x80; // the others go on with a letter
        if (begins && ++letters > 3) break;
        text += static_cast<char>(std::toupper(static_cast<unsigned char>(byte)));
    }
    return text;
}

/// The clock stands still while a half goes on beyond its time.
std::string ClockText(const Match& match)
{
    using Defines = GameDefines;
    const std::pair<uint64_t, const char*> ends[] = {{UINT64_MAX, ""},
                                                     {Defines::kFirstHalfTime, "45:00"},
                                                     {Defines::kSecondHalfTime, "90:00"},
                                                     {Defines::kFirstExtraTime, "105:00"},
                                                     {Defines::kSecondExtraTime, "120:00"}};
    const auto phase = static_cast<size_t>(match.Period());
    if (phase < std::size(ends) && match.ShownClock() > ends[phase].first) return ends[phase].second;
    return FormatMatchTime(match.ShownClock());
}

} // namespace

MatchPanelView* MatchPanelView::Create(engine::Scene& scene, Launch& launch)
{
    const auto& packages = scene.GetEngine().Get<stage::UiPackages>();
    if (packages.Has("Common") && packages.Has("Match"))
        return &scene.Create("MatchPanelView").AddComponent<MatchPanelView>(launch);
    engine::Log::Error("A match is shown without score and menus: their packages are missing");
    return nullptr;
}

void MatchPanelView::OnCreate()
{
    Object().AddComponent<stage::Canvas>();
    panel = Add(Object(), "ui://Match/MatchPanel");
    result = Add(Object(), "ui://Match/MatchResult");
    menu = Add(Object(), "ui://Match/PauseMenu");
    MakePanel();
    MakeMenus();
    launch.onHandOver.push_back([this](const Match& match) { Take(match); });
    launch.onNews.push_back([this](const OutboxEntry& entry) { Hear(entry); });
    GetEngine().facade->controller.RegisterViewCommand(*this, {"ShowWaitRival", "ShowSettingTips"});
}

void MatchPanelView::MakePanel()
{
    const auto notice = [this](const char* part) { return &panel->Find(part)->AddComponent<Notice>(); };
    announcement = notice("Announcement");
    tip = notice("Tip");
    playerEvent = notice("Event");
    goalBanner = notice("Goal");

    const MatchData& data = launch.GetMatch()->data;
    const int32_t mySide = launch.Options().mySide;
    for (const char* part : {"Scoreboard", "Goal"})
        ShowTeams(*panel->Find(part), data);
    for (const int32_t side : {0, 1})
        SetText(*panel, fmt::format("Scoreboard/Name{}", side), ShortName(data.GetTeamData(side)->Name));
    if (!launch.Options().isWatched) SetColour(*panel, fmt::format("Scoreboard/Name{}", mySide), kYouColour);
    SetTextOf(*panel, "Goal/Word", "Goal");
    SetTextOf(*panel, "Waiting", "ConnectTips8");
    MakeKeyHelp();
}

void MatchPanelView::MakeMenus()
{
    const auto button = [](SceneObject& screen, const char* part, const char* text, std::function<void()> action) {
        SetTextOf(screen, part, text);
        screen.Find(part)->GetComponent<stage::Button>()->onClick = std::move(action);
    };
    const auto newMatch = [this] {
        if (onNewMatch) onNewMatch();
    };
    const auto leave = [this] {
        if (onLeave) onLeave();
    };
    SceneObject& window = *menu->Find("Window");
    button(window, "GoOn", "Menu_GoOn", [this] { CloseMenu(); });
    button(window, "NewMatch", "Menu_NewMatch", newMatch);
    button(window, "Leave", "Menu_Leave", leave);
    button(*result, "NewMatch", "Menu_NewMatch", newMatch);
    button(*result, "Leave", "Menu_End", leave);
    if (launch.GetMatch()->constants.isOnline) { // nobody is there for another match, and the last button moves up
        SceneObject &gone = *window.Find("NewMatch"), &last = *window.Find("Leave");
        const engine::Vector3 place = gone.transform.LocalPosition();
        window.GetComponent<stage::Widget>()->size.y -= place.y - last.transform.LocalPosition().y;
        last.transform.SetLocalPosition(place);
        gone.SetActive(false);
    }
    window.AddComponent<stage::ButtonMenu>();
    result->AddComponent<stage::ButtonMenu>();
}

void MatchPanelView::MakeKeyHelp()
{
    constexpr float kTop = 16, kRow = 40;
    SceneObject& keys = *panel->Find("Keys");
    const bool hasPad = !GetEngine().input.controllers.empty();
    const std::span<const KeyHelp> help = hasPad ? std::span<const KeyHelp>(kPadButtons) : kKeys;
    for (size_t i = 0; i < help.size(); ++i) {
        SceneObject* row = Add(keys, "ui://Match/KeyRow");
        row->transform.SetLocalPosition({0, -kTop - kRow * static_cast<float>(i), 0});
        SetText(*row, "Key", help[i].first);
        SetTextOf(*row, "Text", help[i].second);
    }
    keys.GetComponent<stage::Widget>()->size.y = 2 * kTop + kRow * static_cast<float>(help.size());
    keys.SetActive(!launch.Options().isWatched);
}

// What the match tells

void MatchPanelView::Take(const Match& match)
{
    shown.time = ClockText(match);
    shown.isManual = match.UserTeam().HasUserControl();
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    shown.player = player ? player->GetPlayerIndex() : kNobody;
    if (player) shown.stamina = SFix::ToFloat(player->Stamina());
    const RefereeState& restart = match.referee.State();
    shown.hasRestart = restart.active && restart.side == match.UserSide() && match.IsBallInPlay();
}

void MatchPanelView::Hear(const OutboxEntry& entry)
{
    if (const auto* goal = std::get_if<GoalScored>(&entry)) return OnGoal(*goal);
    if (const auto* event = std::get_if<PlayerEvent>(&entry)) return playerEvents.push_back(*event);
    if (const auto* said = std::get_if<Announcement>(&entry))
        return Announce(LTLocalization::GetText(std::string(said->text)), said->first);
    if (std::holds_alternative<ReplayWanted>(entry)) return goalBanner->Hide();
    if (std::holds_alternative<AdvantageShown>(entry)) return Announce(LTLocalization::GetText("Advantage"), 3);
    if (const auto* phase = std::get_if<PhaseShown>(&entry)) return Hear(*phase);
}

/// When the regular time is up the match may be over: only the next kick-off tells.
void MatchPanelView::Hear(const PhaseShown& shownPhase)
{
    const bool isHalfTime = shownPhase.phase == MatchPhase::SecondHalf && shownPhase.ends;
    const bool isExtraTime = shownPhase.phase == MatchPhase::FirstExtraTime && !shownPhase.ends;
    if (!(isHalfTime || isExtraTime) || std::exchange(announcedPhase, shownPhase.phase) == shownPhase.phase) return;
    Announce(LTLocalization::GetText(isHalfTime ? "Phase_HalfTime" : "Phase_ExtraTime"), 3);
}

void MatchPanelView::Announce(const std::string& text, double seconds)
{
    SetText(*panel, "Announcement/Text", text);
    announcement->Show(seconds);
}

void MatchPanelView::OnGoal(const GoalScored& goal)
{
    const MatchData& data = launch.GetMatch()->data;
    const TeamData& team = *data.GetTeamData(goal.side);
    if (!team.GoalTime.empty()) {
        SetText(*panel, "Goal/Scorer", team.GoalPlayName.back());
        SetText(*panel, "Goal/Minute", MinuteOf(team, team.GoalTime.size() - 1));
    }
    SetColour(*panel, "Goal/Side", team.ShirtColor);
    for (const char* part : {"Scoreboard", "Goal"})
        ShowScore(*panel->Find(part), data);
    goalBanner->Show(4);
}

/// Cards and injuries, one after the other.
void MatchPanelView::ShowPlayerEvent()
{
    if (playerEvents.empty() || playerEvent->Object().IsActive()) return;
    const PlayerEvent event = playerEvents.front();
    playerEvents.pop_front();
    const MatchPlayer* player = launch.GetMatch()->PlayerByIndex(event.player);
    const char* icon = nullptr;
    switch (event.kind) {
    case PlayerEventKind::YellowCard: icon = "ui://Common/icon-card-yellow"; break;
    case PlayerEventKind::RedCard:
    case PlayerEventKind::YellowToRed: icon = "ui://Common/icon-card-red"; break;
    case PlayerEventKind::MinorInjury:
    case PlayerEventKind::SeriousInjury: icon = "ui://Common/icon-injury"; break;
    case PlayerEventKind::SwitchPlayer: icon = "ui://Common/icon-substitution"; break;
    default: break;
    }
    if (!icon || !player) return;
    SetPicture(*panel, "Event/Icon", icon);
    SetText(*panel, "Event/Name", player->GetPlayerData().LastName);
    SetText(*panel, "Event/Minute", fmt::format("{}'", event.shownClock * GameDefines::kMatchTimeSpeed / 60000));
    playerEvent->Show(3);
}

void MatchPanelView::OnMessage(const engine::Message& message)
{
    const int* value = std::any_cast<int>(&message.body);
    if (!value) return;
    if (message.name == "ShowWaitRival") return ShowPart(*panel, "Waiting", *value > 0);
    ShowTip(*value == 1 ? "基本设置_文本2" : "基本设置_文本1");
}

void MatchPanelView::ShowTip(const std::string& textKey)
{
    SetTextOf(*panel, "Tip/Text", textKey);
    tip->Show(5);
}

// Frames

void MatchPanelView::OnFrame()
{
    if (launch.IsOver()) return ShowResult();
    SetText(*panel, "Scoreboard/Clock", shown.time);
    ShowPlayerEvent();
    ShowState();
    ShowPlayer();
    if (std::exchange(hadRival, launch.HasRival()) && !launch.HasRival()) ShowTip("Rival_Gone");
    if (!launch.Options().isWatched) ReadKeys();
}

void MatchPanelView::ShowState()
{
    const char* text = launch.IsShowingReplay() ? "State_Replay"
                       : !shown.isManual        ? "State_Computer"
                       : shown.hasRestart       ? "State_Restart"
                                                : nullptr;
    ShowPart(*panel, "State", text && !launch.Options().isWatched);
    if (text) SetTextOf(*panel, "State/Text", text);
}

void MatchPanelView::ShowPlayer()
{
    const MatchPlayer* player = launch.GetMatch()->PlayerByIndex(shown.player);
    ShowPart(*panel, "Player", player && !launch.IsShowingReplay());
    if (!player) return;
    constexpr float kWidth = 156, kLeast = 8;
    SetText(*panel, "Player/Number", player->GetPlayerData().Number);
    SetText(*panel, "Player/Name", player->GetPlayerData().LastName);
    SetWidth(*panel, "Player/Stamina", std::max(kLeast, kWidth * shown.stamina));
}

void MatchPanelView::ReadKeys()
{
    const engine::Input& input = GetEngine().input;
    const bool hasLostFocus = std::exchange(hadFocus, input.hasFocus) && !input.hasFocus;
    const bool wantsMenu = input.WasPressed("Escape") || input.WasPressed("Pad start");
    if (menu->IsActive()) {
        if (wantsMenu || input.WasPressed("Pad b")) CloseMenu();
        return;
    }
    if (wantsMenu || (hasLostFocus && !launch.HasRival()) || launch.IsPaused()) return OpenMenu();

    SceneObject& keys = *panel->Find("Keys");
    if (input.WasPressed("F1"))
        keys.SetActive(!keys.IsActiveSelf());
    else if (KeyboardInputDevice().IsTouched(input) || GamepadInputDevice().IsTouched(input) || input.WasPressed("Tab"))
        keys.SetActive(false);
    if (input.WasPressed("Tab")) launch.ModeSwitched(!shown.isManual);
}

/// With a rival the match goes on behind it.
void MatchPanelView::OpenMenu()
{
    launch.Pause(true);
    SceneObject& window = *menu->Find("Window");
    ShowTeams(window, launch.GetMatch()->data);
    SetText(window, "Clock", shown.time);
    SetTextOf(window, "Title", launch.HasRival() ? "Menu_LeaveOnline" : "Menu_Paused");
    menu->SetActive(true);
}

void MatchPanelView::CloseMenu()
{
    menu->SetActive(false);
    launch.Pause(false);
}

void MatchPanelView::ShowResult()
{
    if (result->IsActive() || launch.Options().isWatched) return;
    constexpr double kMoment = 1.5; // seconds for the whistle
    const double now = GetEngine().clock.UnscaledTime();
    if (!overSince) {
        overSince = now;
        Announce(LTLocalization::GetText("Result_Title"), kMoment);
    }
    if (now - *overSince < kMoment) return;
    menu->SetActive(false);
    panel->SetActive(false);
    const auto figures = getFigures ? getFigures() : std::vector<std::string>();
    FillResult(*result, launch.GetMatch()->data, figures);
    ShowPart(*result, "NewMatch", !launch.GetMatch()->constants.isOnline);
    result->SetActive(true);
}

} // namespace drevan
