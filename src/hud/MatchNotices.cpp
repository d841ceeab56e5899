#include "hud/MatchNotices.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Text.h"
#include "match/Match.h"
#include "presentation/MatchView.h"
#include "presentation/PlayerModelManager.h"
#include "script/Value.h"
#include "services/LTLocalization.h"
#include "stage/Camera.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr const char* kIcons[] = {"ui://Common/icon-whistle", "ui://Common/icon-whistle", "ui://Common/icon-clock",
                                  "ui://Common/icon-advantage"};

/// True if the computer takes over when the user's team kicks off: because the user's settings say so, or because the
/// match has no button for switching.
bool ComputerTakesOver(const MatchSetting& setting)
{
    const bool isAgainstUser = setting.IsOnline || setting.IsChampionShip;
    return (isAgainstUser ? setting.AutoModeFlagPVP : setting.AutoModeFlag) || !setting.ShowCoachModeBtn;
}

/// Replaces the crest with a newer one if an update has brought one.
void ShowNewestCrest(stage::Image& crest, const TeamData& team)
{
    const auto* models = crest.GetEngine().facade->GetManager<PlayerModelManager>("PlayerModelManager");
    if (!models) return;
    const std::string address = team.GetTeamLogo(), name = address.substr(address.rfind('/') + 1);
    const auto newest = models->GetTeamShirtorLogo<stage::Sprite>("PlayerModel/Logo/" + name, name + ".png");
    if (newest) crest.sprite = newest;
}

} // namespace

MatchNotices::MatchNotices(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Always, "ui://Match/MatchNotices"),
      mask(view.Root(MatchRoot::Masks), "ui://Match/MatchMask"), board(view.TakeSceneObject("Logo"), "ui://Match/Logo"),
      waiting(view.Root(MatchRoot::Panels), "ui://Match/WaitRival")
{
    waiting.Get<stage::Label>("Window/text1").text = LTLocalization::GetText("ConnectTips8");
    waiting.Get<stage::Label>("Window/Seconds").text = LTLocalization::GetText("Wait_Seconds");

    On<Announcement>([this](const Announcement& announced, Match& match) {
        Announce(LTLocalization::GetText(std::string(announced.text)), announced.seconds, announced.icon);
        if (announced.own) BeginKickOff(match);
    });
    On<std::vector<std::string>>("MatchEventNotify", [this](const auto& notice) { Announce(notice); });
    On<script::Table>("MatchEventNotify", [this](const script::Table& notice) {
        Announce({notice.Get<std::string>(1), notice.Get<std::string>(2), notice.Get<std::string>(3)});
    });
    const auto showAdvantage = [this](int ms) {
        Announce(LTLocalization::GetText("Advantage"), ms / 1000.0, Advantage);
    };
    On<AdvantageShown>([=](const AdvantageShown&) { showAdvantage(3000); });
    On<int>("MatchAdvantageEvent", showAdvantage);
    On<GoalScored>([this](const GoalScored&) { banner.Hide(); }); // the advantage is over
    On<PhaseShown>([this](const PhaseShown& shown) { Show(shown); });
    On<TeamLogosShown>(
        [this](const TeamLogosShown& shown, Match& match) { shown.on ? ShowTeamLogo(match) : HideTeamLogo(); });
    On<RestartMask>([this](const RestartMask& shown) {
        ShowMask(shown.kind != SetPieceType::KickOff ? "ScreenMask"
                 : shown.isAfterReplay               ? "MaskTransOut_2"
                                                     : "MaskTransOut");
    });
    On<int>("ShowWaitRival", [this](int seconds) { OpenWaitRival(seconds); });
    On<int>("ShowSettingTips", [this](int quality) { ShowTip(LowerQualityText(quality)); });
    Watch();
}

void MatchNotices::OnMatch(Match& match)
{
    announcedPhase = MatchPhase::PreMatch;
    const TeamData& rival = match.OtherTeam().GetTeamData();
    SetPicture(waiting.Get<stage::Image>("Window/Crest"), rival.GetTeamLogo());
    waiting.Get<stage::Label>("Window/Title").text = TextWith("Wait_Title", rival.Name);
}

void MatchNotices::OnHandOver(Match&)
{
    maskAnim.speed = launch->IsHeld() ? 0.0f : 1.0f; // the match behind the mask is paused, too
    view.showsBanner = banner.Object().IsActiveSelf();
    if (std::exchange(hadRival, launch->HasRival()) && !launch->HasRival()) ShowTip("Rival_Gone");
    if (launch->IsOver()) Announce(LTLocalization::GetText("Result_Title"), 2, Whistle);
    if (!arrow.IsPlaying()) arrow.Object().SetActive(false);
    if (pendingBannerSeconds > 0 && !view.hasBoard) banner.Show(std::exchange(pendingBannerSeconds, 0));
}

// The banner

void MatchNotices::Announce(const std::string& text, double seconds, int32_t iconIndex)
{
    constexpr float kGap = 12;
    title.text = text;
    SetPicture(icon, kIcons[std::clamp<int32_t>(iconIndex, 0, std::size(kIcons) - 1)]);
    const float left = title.Object().transform.LocalPosition().x - title.TextSize().x / 2;
    icon.Object().transform.SetLocalPosition({left - kGap - 16, 0, 0});
    pendingBannerSeconds = seconds;
}

/// Shows an announcement from scripts or other managers: its text, its seconds and the number of its icon.
void MatchNotices::Announce(const std::vector<std::string>& notice)
{
    double seconds = 0;
    int32_t iconIndex = 0;
    if (notice.size() >= 3 && engine::ParseNumber(notice[1], seconds) && engine::ParseNumber(notice[2], iconIndex))
        Announce(notice[0], seconds, iconIndex);
}

/// Announces half-time and extra time. Full time isn't announced, since only the next kick-off tells whether the match
/// continues.
void MatchNotices::Show(const PhaseShown& shown)
{
    const bool isHalfTime = shown.phase == MatchPhase::SecondHalf && shown.ends;
    const bool isExtraTime = shown.phase == MatchPhase::FirstExtraTime && !shown.ends;
    if (!(isHalfTime || isExtraTime) || std::exchange(announcedPhase, shown.phase) == shown.phase) return;
    Announce(LTLocalization::GetText(isHalfTime ? "Phase_HalfTime" : "Phase_ExtraTime"), 3, Whistle);
}

void MatchNotices::BeginKickOff(const Match& match)
{
    constexpr double kArrowDelay = 2.5;
    if (launch->Options().isWatched) return;
    if (ComputerTakesOver(MatchSetting::Instance())) launch->userInput.ModeSwitched(false);
    const SetPieceType kind = match.referee.State().setPieceType;
    // "Play the second half the way you like"
    if (match.constants.isRecorded && match.Period() == MatchPhase::SecondHalf) ShowTip("Ui_1889");
    if (match.constants.isRecorded || kind == SetPieceType::Corner || kind == SetPieceType::Penalty) return;
    const bool attacksRight = match.UserTeam().AttackSide() > 0;
    showArrow = GetEngine().timers.After(kArrowDelay, [this, attacksRight] { ShowArrow(attacksRight); });
}

void MatchNotices::ShowArrow(bool attacksRight)
{
    const auto preferred = static_cast<CameraViewType>(MatchSetting::Instance().CameraMoveType);
    const bool isUp = preferred == CameraViewType::Verticalview || preferred == CameraViewType::follow;
    const float degrees = isUp ? 90 : attacksRight ? 0 : 180;
    SceneObject& object = arrow.Object();
    object.transform.SetLocalPosition({0, isUp ? -80.0f : 0, 0}); // an arrow that points up needs more room above
    object.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, 0, degrees}));
    object.SetActive(true);
    arrow.Play("play");
}

void MatchNotices::ShowTip(const std::string& textKey)
{
    tipText.text = LTLocalization::GetText(textKey);
    tip.Show(5);
}

// Board and masks

/// Each crest is on the side where its team defends.
void MatchNotices::ShowTeamLogo(const Match& match)
{
    constexpr double kTime = 8;
    const bool isTurned = match.Period() != MatchPhase::FirstHalf && match.Period() != MatchPhase::FirstExtraTime;
    const int32_t left = isTurned ? 1 : 0;
    ShowScore(logos, boardScore, match.data, left);
    ShowNewestCrest(*logos[0], match.TeamAt(left).GetTeamData());
    ShowNewestCrest(*logos[1], match.TeamAt(1 - left).GetTeamData());
    board.Object().SetActive(true);
    board.Get<stage::Animation>().Play("in");
    hideTeamLogo = GetEngine().timers.After(kTime, [this] { HideTeamLogo(); });
}

/// Places the board beyond the centre circle as seen from the camera, turns it to the camera and gives it the same size
/// on the screen at any distance.
void MatchNotices::TurnTeamLogo()
{
    constexpr float kDistance = 11, kHeight = 3.1f;
    constexpr float kViewHeight = 30; // height of the view in metres at which the board has its original size
    if (!board.Object().IsActiveSelf() || !view.GetMatchView()) return;
    const stage::Camera& camera = view.GetMatchView()->GetCamera();
    const engine::Transform& eye = camera.Object().transform;
    engine::Vector3 ahead = eye.Rotation() * engine::Vector3{0, 0, 1};
    ahead.y = 0;
    ahead = ahead.Normalized();
    const float distance = (eye.Position() - ahead * kDistance).Length();
    const float size = 2 * distance * std::tan(camera.fieldOfView / 2 / engine::kDegrees) / kViewHeight;
    board.Object().Parent()->transform.SetLocalScale({size, size, size}); // a clip animates the board's own scale
    board.Object().transform.SetPosition(ahead * kDistance + engine::Vector3{0, kHeight * size, 0});
    board.Object().transform.SetRotation(engine::Quaternion::LookRotation(ahead));
}

void MatchNotices::HideTeamLogo()
{
    hideTeamLogo.Stop();
    board.Object().SetActive(false);
}

void MatchNotices::ShowMask(const char* clip)
{
    SceneObject& object = mask.Object();
    object.SetActive(true);
    maskAnim.Play(clip, 1, 0, [&object] { object.SetActive(false); });
}

// The wait for a rival

void MatchNotices::OpenWaitRival(int32_t seconds)
{
    constexpr uint64_t kFirstSteps = 1000; ///< match time in ms that may pass before the rival is there
    waitRivalTime = seconds < 1 ? -1 : seconds;
    countDownStar = GetEngine().clock.UnscaledTime();
    waitRivalText.text = std::to_string(seconds);
    const bool hasBegun = launch->Clocks().simTime > kFirstSteps; // no countdown while the rival is still loading
    for (const char* part : {"Window/text2", "Window/Seconds"})
        waiting.Get<stage::Label>(part).Object().SetActive(hasBegun);
    waiting.Object().SetActive(seconds >= 1);
}

void MatchNotices::OnFrame()
{
    view.hasBoard ? HideTeamLogo() : TurnTeamLogo();
    const double now = GetEngine().clock.UnscaledTime();
    if (waitRivalTime <= 0 || now - countDownStar < 1) return;
    countDownStar = now;
    waitRivalText.text = std::to_string(--waitRivalTime);
    if (waitRivalTime == 0) GetEngine().facade->SendMessageCommand("ShowWaitRival", 0);
}

} // namespace drevan
