#include "hud/MatchPanelView.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "hud/MatchResult.h"
#include "match/Match.h"
#include "stage/screen/ButtonMenu.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "ui/LTLocalization.h"
#include "ui/Notice.h"
#include "ui/ScreenParts.h"
#include "ui/Util.h"

#include <cctype>
#include <deque>
#include <span>

namespace drevan {

using engine::SceneObject;
using stage::Button;
using stage::Image;
using stage::Label;
using stage::Widget;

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

/// A card, an injury or a substitution.
struct ShownEvent {
    const char* icon;
    std::string name, minute;
};

const char* IconOf(PlayerEventKind kind)
{
    switch (kind) {
    case PlayerEventKind::YellowCard: return "ui://Common/icon-card-yellow";
    case PlayerEventKind::RedCard:
    case PlayerEventKind::YellowToRed: return "ui://Common/icon-card-red";
    case PlayerEventKind::MinorInjury:
    case PlayerEventKind::SeriousInjury: return "ui://Common/icon-injury";
    case PlayerEventKind::SwitchPlayer: return "ui://Common/icon-substitution";
    default: return nullptr;
    }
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
    return Util::FormatMatchTime(match.ShownClock());
}

} // namespace

struct MatchPanelView::MatchPanel : Layout {
    explicit MatchPanel(SceneObject& screen) : Layout(screen, "ui://Match/MatchPanel") {}
    Notice& MakeNotice(const char* part) { return Get<Widget>(part).Object().AddComponent<Notice>(); }

    std::array<Label*, 2> names = GetRow<Label, 2>("Scoreboard/Name");
    std::array<Image*, 2> bars = GetRow<Image, 2>("Scoreboard/Bar");
    Label &score = Get<Label>("Scoreboard/Score"), &clock = Get<Label>("Scoreboard/Clock");

    Notice& announcement = MakeNotice("Announcement");
    Label& announced = Get<Label>("Announcement/Text");
    Notice& tip = MakeNotice("Tip");
    Label& tipText = Get<Label>("Tip/Text");

    Notice& event = MakeNotice("Event");
    Image& eventIcon = Get<Image>("Event/Icon");
    Label &eventName = Get<Label>("Event/Name"), &eventMinute = Get<Label>("Event/Minute");
    std::deque<ShownEvent> events; ///< wait until the one before has gone

    Notice& goal = MakeNotice("Goal");
    Image& goalSide = Get<Image>("Goal/Side");
    Label &goalWord = Get<Label>("Goal/Word"), &scorer = Get<Label>("Goal/Scorer"), &minute = Get<Label>("Goal/Minute");
    std::array<Image*, 2> crests = GetRow<Image, 2>("Goal/Crest");
    Label& goalScore = Get<Label>("Goal/Score");

    SceneObject& player = Get<Widget>("Player").Object();
    Label &number = Get<Label>("Player/Number"), &name = Get<Label>("Player/Name");
    Widget& stamina = Get<Widget>("Player/Stamina");

    SceneObject& state = Get<Widget>("State").Object();
    Label& stateText = Get<Label>("State/Text");
    Label& waiting = Get<Label>("Waiting");
    Widget& keys = Get<Widget>("Keys");
};

struct MatchPanelView::PauseMenu : Layout {
    explicit PauseMenu(SceneObject& screen) : Layout(screen, "ui://Match/PauseMenu") {}

    Widget& window = Get<Widget>("Window");
    Label &title = Get<Label>("Window/Title"), &score = Get<Label>("Window/Score"), &clock = Get<Label>("Window/Clock");
    std::array<Image*, 2> crests = GetRow<Image, 2>("Window/Crest");
    Button &goOn = Get<Button>("Window/GoOn"), &newMatch = Get<Button>("Window/NewMatch"),
           &leave = Get<Button>("Window/Leave");
};

MatchPanelView::MatchPanelView(Launch& launch) : MatchWatcher(launch) {}
MatchPanelView::~MatchPanelView() = default;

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
    panel = std::make_unique<MatchPanel>(Object());
    result = std::make_unique<MatchResult>(Object());
    menu = std::make_unique<PauseMenu>(Object());
    panel->goalWord.text = LTLocalization::GetText("Goal");
    panel->waiting.text = LTLocalization::GetText("ConnectTips8");
    if (!launch->Options().isWatched) panel->names[launch->Options().mySide]->colour = kYouColour;
    MakeKeyHelp();
    MakeMenus();

    On<GoalScored>([this](const GoalScored& goal, Match& match) { ShowGoal(goal, match.data); });
    On<PlayerEvent>([this](const PlayerEvent& event, Match& match) {
        const char* icon = IconOf(event.kind);
        const MatchPlayer* player = match.PlayerByIndex(event.player);
        const uint64_t minute = event.shownClock * GameDefines::kMatchTimeSpeed / 60000;
        if (icon && player)
            panel->events.push_back({icon, player->GetPlayerData().LastName, fmt::format("{}'", minute)});
    });
    On<Announcement>([this](const Announcement& said) { Announce(std::string(said.text), said.first); });
    On<AdvantageShown>([this](const AdvantageShown&) { Announce("Advantage", 3); });
    On<PhaseShown>([this](const PhaseShown& shown) { Hear(shown); });
    On<ReplayWanted>([this](const ReplayWanted&) { panel->goal.Hide(); });
    Watch();
    GetEngine().facade->controller.RegisterViewCommand(*this, {"ShowWaitRival", "ShowSettingTips"});
}

void MatchPanelView::MakeKeyHelp()
{
    constexpr float kTop = 16, kRow = 40;
    const bool hasPad = !GetEngine().input.controllers.empty();
    const std::span<const KeyHelp> help = hasPad ? std::span<const KeyHelp>(kPadButtons) : kKeys;
    for (size_t i = 0; i < help.size(); ++i) {
        Layout row(panel->keys.Object(), "ui://Match/KeyRow");
        row.Object().transform.SetLocalPosition({0, -kTop - kRow * static_cast<float>(i), 0});
        row.Get<Label>("Key").text = help[i].first;
        row.Get<Label>("Text").text = LTLocalization::GetText(help[i].second);
    }
    panel->keys.size.y = 2 * kTop + kRow * static_cast<float>(help.size());
    panel->keys.Object().SetActive(!launch->Options().isWatched);
}

void MatchPanelView::MakeMenus()
{
    const auto make = [](Button& button, const char* text, std::function<void()> action) {
        button.title = LTLocalization::GetText(text);
        button.onClick = std::move(action);
    };
    const auto newMatch = [this] {
        if (onNewMatch) onNewMatch();
    };
    const auto leave = [this] {
        if (onLeave) onLeave();
    };
    make(menu->goOn, "Menu_GoOn", [this] { CloseMenu(); });
    make(menu->newMatch, "Menu_NewMatch", newMatch);
    make(menu->leave, "Menu_Leave", leave);
    make(result->newMatch, "Menu_NewMatch", newMatch);
    make(result->leave, "Menu_End", leave);
    if (MatchSetting::Instance().IsOnline) { // nobody is there for another match, and the last button moves up
        SceneObject &gone = menu->newMatch.Object(), &last = menu->leave.Object();
        const engine::Vector3 place = gone.transform.LocalPosition();
        menu->window.size.y -= place.y - last.transform.LocalPosition().y;
        last.transform.SetLocalPosition(place);
        gone.SetActive(false);
        result->newMatch.Object().SetActive(false);
    }
    menu->window.Object().AddComponent<stage::ButtonMenu>();
    result->Object().AddComponent<stage::ButtonMenu>();
}

// At a hand-over

void MatchPanelView::OnMatch(Match& match)
{
    for (const int32_t side : {0, 1}) {
        const TeamData& team = *match.data.GetTeamData(side);
        panel->names[side]->text = ShortName(team.Name);
        panel->bars[side]->colour = team.ShirtColor;
    }
    ShowTeams(match.data);
    panel->events.clear();
    announcedPhase = MatchPhase::PreMatch;
}

void MatchPanelView::OnHandOver(Match& match)
{
    panel->clock.text = menu->clock.text = ClockText(match);
    isManual = match.UserTeam().HasUserControl();
    ShowState(match);
    ShowPlayer(match.UserTeam().CurrentUserPlayer());
    if (launch->IsOver()) result->Fill(match.data, getFigures ? getFigures() : std::vector<std::string>());
}

/// When the regular time is up the match may be over: only the next kick-off tells.
void MatchPanelView::Hear(const PhaseShown& shown)
{
    const bool isHalfTime = shown.phase == MatchPhase::SecondHalf && shown.ends;
    const bool isExtraTime = shown.phase == MatchPhase::FirstExtraTime && !shown.ends;
    if (!(isHalfTime || isExtraTime) || std::exchange(announcedPhase, shown.phase) == shown.phase) return;
    Announce(isHalfTime ? "Phase_HalfTime" : "Phase_ExtraTime", 3);
}

void MatchPanelView::ShowGoal(const GoalScored& goal, const MatchData& data)
{
    const TeamData& team = *data.GetTeamData(goal.side);
    if (!team.GoalTime.empty()) {
        panel->scorer.text = team.GoalPlayName.back();
        panel->minute.text = MinuteOf(team, team.GoalTime.size() - 1);
    }
    panel->goalSide.colour = team.ShirtColor;
    ShowTeams(data);
    panel->goal.Show(4);
}

void MatchPanelView::ShowTeams(const MatchData& data)
{
    ShowScore(panel->crests, panel->goalScore, data);
    ShowScore(menu->crests, menu->score, data);
    panel->score.text = menu->score.text;
}

void MatchPanelView::ShowState(const Match& match)
{
    const RefereeState& restart = match.referee.State();
    const bool hasRestart = restart.active && restart.side == match.UserSide() && match.IsBallInPlay();
    const char* text = launch->IsShowingReplay() ? "State_Replay"
                       : !isManual               ? "State_Computer"
                       : hasRestart              ? "State_Restart"
                                                 : nullptr;
    panel->state.SetActive(text && !launch->Options().isWatched);
    if (text) panel->stateText.text = LTLocalization::GetText(text);
}

void MatchPanelView::ShowPlayer(const MatchPlayer* player)
{
    panel->player.SetActive(player && !launch->IsShowingReplay());
    if (!player) return;
    constexpr float kWidth = 156, kLeast = 8;
    panel->number.text = player->GetPlayerData().Number;
    panel->name.text = player->GetPlayerData().LastName;
    panel->stamina.size.x = std::max(kLeast, kWidth * SFix::ToFloat(player->Stamina()));
}

void MatchPanelView::Announce(const std::string& textKey, double seconds)
{
    panel->announced.text = LTLocalization::GetText(textKey);
    panel->announcement.Show(seconds);
}

void MatchPanelView::ShowTip(const std::string& textKey)
{
    panel->tipText.text = LTLocalization::GetText(textKey);
    panel->tip.Show(5);
}

void MatchPanelView::OnMessage(const engine::Message& message)
{
    const int* value = std::any_cast<int>(&message.body);
    if (!value) return;
    if (message.name == "ShowWaitRival") return panel->waiting.Object().SetActive(*value > 0);
    ShowTip(*value == 1 ? "基本设置_文本2" : "基本设置_文本1");
}

// Frames

void MatchPanelView::OnFrame()
{
    if (launch->IsOver()) return ShowResult();
    ShowPlayerEvent();
    if (std::exchange(hadRival, launch->HasRival()) && !launch->HasRival()) ShowTip("Rival_Gone");
    if (!launch->Options().isWatched) ReadKeys();
}

/// Cards and injuries, one after the other.
void MatchPanelView::ShowPlayerEvent()
{
    if (panel->events.empty() || panel->event.Object().IsActive()) return;
    const ShownEvent& event = panel->events.front();
    SetPicture(panel->eventIcon, event.icon);
    panel->eventName.text = event.name;
    panel->eventMinute.text = event.minute;
    panel->events.pop_front();
    panel->event.Show(3);
}

void MatchPanelView::ReadKeys()
{
    const engine::Input& input = GetEngine().input;
    const bool hasLostFocus = std::exchange(hadFocus, input.hasFocus) && !input.hasFocus;
    const bool wantsMenu = input.WasPressed("Escape") || input.WasPressed("Pad start");
    if (menu->Object().IsActive()) {
        if (wantsMenu || input.WasPressed("Pad b")) CloseMenu();
        return;
    }
    if (wantsMenu || (hasLostFocus && !launch->HasRival()) || launch->IsPaused()) return OpenMenu();

    SceneObject& keys = panel->keys.Object();
    if (input.WasPressed("F1"))
        keys.SetActive(!keys.IsActiveSelf());
    else if (KeyboardInputDevice().IsTouched(input) || GamepadInputDevice().IsTouched(input) || input.WasPressed("Tab"))
        keys.SetActive(false);
    if (input.WasPressed("Tab")) launch->hands.ModeSwitched(!isManual);
}

/// With a rival the match goes on behind it.
void MatchPanelView::OpenMenu()
{
    launch->Pause(true);
    menu->title.text = LTLocalization::GetText(launch->HasRival() ? "Menu_LeaveOnline" : "Menu_Paused");
    menu->Object().SetActive(true);
}

void MatchPanelView::CloseMenu()
{
    menu->Object().SetActive(false);
    launch->Pause(false);
}

void MatchPanelView::ShowResult()
{
    if (result->Object().IsActive() || launch->Options().isWatched) return;
    constexpr double kMoment = 1.5; // seconds for the whistle
    const double now = GetEngine().clock.UnscaledTime();
    if (!overSince) {
        overSince = now;
        Announce("Result_Title", kMoment);
    }
    if (now - *overSince < kMoment) return;
    menu->Object().SetActive(false);
    panel->Object().SetActive(false);
    result->Object().SetActive(true);
}

} // namespace drevan
