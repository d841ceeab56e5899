/*
 * Builds the match screen and runs it until the result opens. OnCreate makes the roots, subscribes
 * to messages and then adds the regions. OnHandOver decides from the state of the match which
 * roots are visible and which parts should be faint, and OnFrame lets the regions update, moves
 * the alphas and arranges the columns. Once the match is over, OnFrame only calls ShowResult,
 * which waits a moment before it hides the roots and opens the result.
 */
#include "hud/MatchPanelView.h"

#include "data/AppConst.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/InputFrame.h"
#include "driver/Launch.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "hud/ActionButtons.h"
#include "hud/CoachMode.h"
#include "hud/EmojiChat.h"
#include "hud/GuideLayer.h"
#include "hud/HeadBars.h"
#include "hud/KeyHelp.h"
#include "hud/MatchNotices.h"
#include "hud/MatchPause.h"
#include "hud/PlayerCard.h"
#include "hud/PlayerHubMgr.h"
#include "hud/Radar.h"
#include "hud/ReplayPage.h"
#include "hud/RoutineWidgets.h"
#include "hud/ScoreBoard.h"
#include "hud/StoryTasks.h"
#include "hud/StrategyNotices.h"
#include "hud/TouchControls.h"
#include "hud/TutorialHints.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "services/LTLocalization.h"
#include "services/SceneBattleResManager.h"
#include "services/Util.h"
#include "stage/Camera.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/UiPackages.h"
#include "ui/panels/CmWaitView.h"
#include "ui/ScreenOrder.h"
#include "ui/ScreenParts.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;

// The numbers run in opposite directions: 1 gives the key that ends in 2, and any other value
// gives the one that ends in 1.
const char* LowerQualityText(int32_t quality) { return quality == 1 ? "基本设置_文本2" : "基本设置_文本1"; }

MatchPanelView::MatchPanelView(Launch& launch, MatchView* matchView) : MatchWatcher(launch), matchView(matchView) {}
// Defined here because the regions are held by unique_ptr and the header only declares
// MatchRegion; deleting them needs the complete type.
MatchPanelView::~MatchPanelView() = default;

MatchPanelView* MatchPanelView::Create(engine::Scene& scene, Launch& launch, MatchView* matchView)
{
    // Checked before anything is created, so a missing package leaves no object behind in the
    // scene.
    const auto& packages = scene.GetEngine().Get<stage::UiPackages>();
    if (packages.Has("Common") && packages.Has("Match"))
        return &scene.Create("MatchPanelView").AddComponent<MatchPanelView>(launch, matchView);
    engine::Log::Error("The match has no screen: the UI package \"Common\" or \"Match\" is missing");
    return nullptr;
}

void MatchPanelView::OnCreate()
{
    mInstance = this;
    // Must come before the first region is added: until then the entries of roots are null, and
    // Root() dereferences them unchecked.
    MakeRoots();
    for (const char* message : {"MatchEnd", "MatchEndMainThread"})
        On<int>(message, [this](int type) {
            const auto end = static_cast<MatchEndType>(type);
            // The message carries a plain int, so numbers outside the range of known endings are
            // ignored.
            if (end >= MatchEndType::MatchEnd && end <= MatchEndType::MatchOppoLoseEnd) launch->EndMatch(end);
        });
    On("MatchEndWithoutResult", [this] { LeaveWithoutResult(); });
    // Scripts may send these messages instead of the match.
    On("Role_Play_Fail", [](Match& match) { match.outbox.Send(StoryProgress{StoryProgress::Kind::Failed}); });
    On("PreShowStrategyEvent", [](Match& match) { match.outbox.Send(StrategyNoticesAllowed{}); });
    On("ResetCameraPos", [](Match& match) { match.outbox.Send(CameraReset{}); });
    On<StoryProgress>([this](const StoryProgress& story) {
        // Read when the message arrives, not when the screen is created, so a later change of the
        // setting still counts.
        const bool showsResult = MatchSetting::Instance().IsShowFinishOnRolePlayEnd;
        if (story.kind == StoryProgress::Kind::Over && !showsResult) LeaveWithoutResult();
    });
    Watch();
    // The head bars and the player hub are components of scene objects, not entries of regions, so
    // the loop in OnFrame doesn't reach them.
    Root(MatchRoot::Bars).AddComponent<HeadBars>(*this);
    if (matchView) Object().GetScene().Create("PlayerHub", &Object()).AddComponent<PlayerHubMgr>(*launch, *matchView);
    // On the same root, later regions cover earlier ones; in a shared column, they come below them.
    const MatchSetting& setting = MatchSetting::Instance();
    Add<TouchControls>();
    Add<ActionButtons>();
    Add<Radar>();
    Add<PlayerCard>();
    Add<CoachMode>();
    Add<MatchPause>();
    Add<RoutineWidgets>();
    if (setting.IfHaveMatchTask && !setting.IsTraining && !setting.links.tutorialDebug()) Add<StoryTasks>();
    Add<ScoreBoard>();
    Add<StrategyNotices>();
    Add<MatchNotices>();
    Add<KeyHelp>();
    Add<ReplayPage>();
    if ((setting.IsOnlineSync || setting.IsChampionShip) && !launch->Options().isWatched) Add<EmojiChat>();
    // The guide has to exist before the hints, which take a reference to it. TutorialEnable alone
    // fulfils this condition, so guide is set wherever the hints are added.
    if (setting.RecorderEnable || setting.TutorialEnable || setting.links.tutorialDebug()) guide = &Add<GuideLayer>();
    // Hints stop the match and release the user's keys, which a rival's machine wouldn't know.
    if (setting.TutorialEnable && !setting.IsOnlineSync) hints = &Add<TutorialHints>(*guide);
}

void MatchPanelView::OnDestroy()
{
    // A newer screen may have registered itself in the meantime, and its pointer must survive the
    // end of this one.
    if (mInstance == this) mInstance = nullptr;
}

SceneObject& MatchPanelView::TakeSceneObject(const char* name)
{
    SceneObject* object = SceneBattleResManager::inst ? SceneBattleResManager::inst->GetObj(name) : nullptr;
    if (!object) return Object().GetScene().Create(name, &Object());
    object->SetParent(&Object());
    return *object;
}

std::optional<engine::Vector2> MatchPanelView::Locate(engine::Vector3 place, const SceneObject& part) const
{
    // Without a view there is no camera to project with. CoversPlay then finds nothing covered.
    if (!matchView) return {};
    const engine::Vector3 seen = matchView->GetCamera().WorldToScreen(place);
    if (seen.z <= 0) return {};
    return GetEngine().Get<stage::Pointer>().Locate({seen.x, seen.y}, part);
}

bool MatchPanelView::CoversPlay(const stage::Widget& part, const Match& match) const
{
    // Widens the area on each side, so a part fades shortly before the ball reaches it: one from
    // (100, 100) to (200, 150) counts as (68, 68) to (232, 182).
    constexpr engine::Vector2 kAround{32, 32};
    const stage::Rect area{part.Area().from - kAround, part.Area().to + kAround};
    const auto covers = [&](const IntVector3& place) {
        const auto seen = Locate(place.ToEngineVector(), part.Object());
        return seen && area.Contains(*seen);
    };
    // May be null when the user has no current player; then only the ball counts.
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    return covers(match.ball.CurrentPos()) || (player && covers(player->Position()));
}

void MatchPanelView::FadeParts()
{
    constexpr float kFaint = 0.35f; // alpha, reached after a second
    // The whole way from 1 to 0.35 takes one second: a frame of 0.02 s moves alpha by 0.013. A
    // part that changes direction halfway continues from its present alpha.
    const float step = (1 - kFaint) * GetEngine().clock.UnscaledFrameTime();
    for (auto& [part, isFaint] : fadingParts)
        part->alpha = std::clamp(part->alpha + (isFaint ? -step : step), kFaint, 1.0f);
}

void MatchPanelView::MakeRoots()
{
    engine::Scene& scene = Object().GetScene();
    const auto canvas = [&](const char* name, int order) {
        SceneObject& object = TakeSceneObject(name);
        auto& screen = object.AddComponent<stage::Canvas>();
        screen.order = order;
        screen.camera = Util::StageCamera(scene);
        return &object;
    };
    // Anchored to both corners of its canvas with no extra size, a part fills it.
    // LeaveRoomForNotch later changes that size.
    const auto part = [&](const char* name, SceneObject* screen) {
        SceneObject& object = scene.Create(name, screen);
        auto& widget = object.AddComponent<stage::Widget>(engine::Vector2{0, 0});
        widget.anchor = {0, 0};
        widget.anchorTo = {1, 1};
        return &object;
    };
    SceneObject* masks = canvas("MatchMask", ScreenOrder::kEffects);
    SceneObject* bars = part("Bars", canvas("MatchCanvas", ScreenOrder::kBars));
    SceneObject* shade = part("Shade", canvas("MatchShade", ScreenOrder::kMatch - 1));
    SceneObject* controls = part("Controls", canvas("TouchControlsCanvas", ScreenOrder::kMatch));
    // Three roots share this canvas, so each can be hidden on its own without touching the canvas.
    SceneObject* screen = canvas("MatchScreen", ScreenOrder::kMatch + 1);
    SceneObject* panels = canvas("MatchWindows", ScreenOrder::kPanels);
    SceneObject* guides = part("Guide", canvas("Canvas_Guide", ScreenOrder::kGuide));
    // Must follow the order of MatchRoot, which Root() uses as the index. The order of creation
    // above is different: the panels are made before the guide.
    roots = {masks,  bars,  shade, controls, part("Play", screen), part("Always", screen), part("Replay", screen),
             guides, panels};
}

bool MatchPanelView::HasGuidePage() const { return hints && hints->HasPage(); }

bool MatchPanelView::IsSteered(const Match& match) const
{
    // A tutorial record that highlights no button only demonstrates something.
    const bool isDemonstration = match.inputs.IsRecorderPlaying() && !(guide && guide->HighlightsButton());
    // All three conditions are needed: a user in control, no spectator, and no record that merely
    // demonstrates.
    return match.UserTeam().HasUserControl() && !launch->Options().isWatched && !isDemonstration;
}

bool MatchPanelView::OpenAutoMode(const Match& match) const { return !MustUserPlay(match) && !HasGuidePage(); }

// Takes effect at the next hand-over. A second call replaces the first even if it ends sooner: 5
// seconds followed at once by 1 hides for 1.
void MatchPanelView::HideFor(double seconds) { hiddenUntil = GetEngine().clock.UnscaledTime() + seconds; }

void MatchPanelView::OnHandOver(Match& match)
{
    const bool isReplay = launch->IsShowingReplay(), isSeen = !isHidden && !isCovered;
    // Only the roots of play obey hiddenUntil; Always and Guide stay visible during HideFor.
    // Masks, Shade and Panels aren't switched here at all.
    const bool isPlay = match.IsBallInPlay() && !isReplay && isSeen && GetEngine().clock.UnscaledTime() >= hiddenUntil;
    for (const MatchRoot root : {MatchRoot::Bars, MatchRoot::Controls, MatchRoot::Play})
        Root(root).SetActive(isPlay);
    Root(MatchRoot::Always).SetActive(!isReplay && isSeen);
    Root(MatchRoot::Replay).SetActive(isReplay && isSeen);
    Root(MatchRoot::Guide).SetActive(!isReplay && isSeen);
    // Only sets the direction of the fade; FadeParts changes the alpha frame by frame.
    for (FadingPart& part : fadingParts)
        part.isFaint = CoversPlay(*part.widget, match) || (guide && guide->HighlightsButton());
}

void MatchPanelView::OnFrame()
{
    if (launch->IsOver()) return ShowResult();
    LeaveRoomForNotch();
    for (const auto& region : regions)
        region->OnFrame();
    // Fading and arranging come after the regions, so they work with what the regions changed in
    // this frame.
    FadeParts();
    for (PartColumn* column : {&belowScore, &belowMenus})
        column->Arrange(GetEngine().clock.UnscaledFrameTime());
}

/// Keeps the parts at the edges of the screen clear of the notch.
void MatchPanelView::LeaveRoomForNotch()
{
    // A scale of 0.94 on a canvas 1000 wide gives a size of -60; without a notch it is 0. Since it
    // is set anew in each frame, it follows changes of the canvas width.
    const float share = AppConst::IsNotchInScreen ? AppConst::NotchScreenScaleX - 1 : 0;
    for (SceneObject* root : roots)
        if (auto* part = root->GetComponent<stage::Widget>())
            part->size.x = share * root->Parent()->GetComponent<stage::Canvas>()->Size().x;
}

void MatchPanelView::LeaveWithoutResult()
{
    launch->EndMatch(MatchEndType::MatchEnd);
    // Makes ShowResult return at once, so neither the result panel nor the question about quality
    // follows.
    hasShownResult = true;
    if (onLeave) onLeave();
}

void MatchPanelView::MatchEndEvent()
{
    // Called once per match, since ShowResult calls it only while endTime is empty. Without a
    // network manager, no lost connection is reported.
    const auto* network = GetEngine().facade->GetManager<NetworkManager>("NetworkManager");
    if (network && (!network->IsConnected() || !Util::NetAvailable()))
        NetworkManager::AddEvent(Protocal::Exception, {});
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(true);
    auto* wait = CmWaitView::Instance();
    const MatchSetting& setting = MatchSetting::Instance();
    // Closes only a confirmation, and only in a championship; anything else the window shows stays
    // open.
    if (setting.IsChampionShip && wait && wait->Shown() == CmWaitView::Mode::Confirm) wait->ShowNothing();
    if (setting.IsFirstMatch) engine::Log::Report("CloseMatch");
}

/// If a slow machine made the match lower the graphics quality, asks the user whether to keep it.
void MatchPanelView::ProposeQuality() const
{
    // Level 2 gives 1 and level 1 gives 2. From level 3 upwards the result is 0 or less, and there
    // is nothing to ask.
    const int32_t quality = 3 - GetEngine().quality.level;
    auto* wait = CmWaitView::Instance();
    if (!wait || quality <= 0 || quality == MatchSetting::Instance().QualitySettings) return;
    const std::string change = LTLocalization::GetText(LowerQualityText(quality));
    wait->OpenWindow(LTLocalization::GetText("Tips"), TextWith("QualitySettings", change),
                     [quality] { MatchSetting::Instance().SetQualitySettings(quality); }, {});
}

/// Opens the result after a moment for the final whistle.
void MatchPanelView::ShowResult()
{
    if (hasShownResult || launch->Options().isWatched) return;
    constexpr double kMoment = 1.5;
    const double now = GetEngine().clock.UnscaledTime();
    // The first call starts the wait and does the work of the match end. If that is at 100 s, the
    // result opens in the first frame from 101.5 s on.
    if (!endTime) {
        endTime = now;
        MatchEndEvent();
    }
    if (now - *endTime < kMoment) return;
    // Set before the panel opens, so later frames return at the top and don't open it again.
    hasShownResult = true;
    for (SceneObject* root : roots)
        root->SetActive(false);
    Util::CallMethod("Game", "OpenPanel", {"Finish"});
    ProposeQuality();
}

} // namespace drevan
