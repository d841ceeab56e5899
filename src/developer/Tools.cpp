/*
 * Builds the developers' menu from a table in which each row pairs a title with a function. A
 * click on a row closes the menu and then runs the function, which mostly calls back into `Tools`.
 * The toggling methods share one pattern: a handle tells whether the tool is open, so a second
 * call destroys what the first one created. Tools that work on a match check for one first and log
 * an error without it. `Register` has to run before a prefab or scene that it names is used.
 */
#include "developer/Tools.h"

#include "app/account/ChannelSdk.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "data/MatchSetting.h"
#include "developer/AnimationViewer.h"
#include "developer/AnimatorStart.h"
#include "developer/DebugMgr.h"
#include "developer/DeveloperWindows.h"
#include "developer/MatchMarks.h"
#include "developer/RecordingSkillsVideoTool.h"
#include "developer/SceneBattleDebug.h"
#include "developer/TreePanelView.h"
#include "developer/ViewerCameras.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/InputOPTTool.h"
#include "hud/MatchPanelView.h"
#include "hud/TouchJoystick.h"
#include "hud/UiEmoji.h"
#include "match/Match.h"
#include "services/AtlasManager.h"
#include "services/Util.h"
#include "stage/ComponentNames.h"
#include "stage/Prefab.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"
#include "ui/PanelManager.h"
#include "ui/panels/CmWaitView.h"
#include "ui/ScreenOrder.h"

namespace drevan {

using engine::SceneObject;

namespace {

// Each name stands for a scene and also for its prefab in the Tools package. The buttons that open
// these scenes repeat the names in `kTools`, so a change must be made in all three places.
constexpr const char* kScenes[] = {"AnimationViewer", "AnimatorStart", "Cameras"};

// This and `Channel` look up their object at each use and need it to exist by the time a button is
// clicked.
CmWaitView& Wait() { return *CmWaitView::Instance(); }
ChannelSdk& Channel() { return *MainManager::Instance()->channel; }

// Shared by "Enter game", "New role" and "Change role", so that the channel gets the same role
// from all three.
const SdkRole kSampleRole{.serverName = "火星服务器",
                          .serverId = "1",
                          .name = "钱多多",
                          .id = "000001",
                          .balance = "0",
                          .level = "1",
                          .partyName = "同济会",
                          .createdTime = "roleCreateTime",
                          .power = "38",
                          .partyId = "1100"};

/// Records the match, beginning with the next set piece.
void RecordMatch()
{
    Launch* launch = Launch::Instance();
    if (!launch) return engine::Log::Error("There is no match to record");
    // Only sets a flag, and does so inside `Do`, which is how this code gets hold of the match.
    launch->Do([](Match& match) { match.inputs.recordsNextSetPiece = true; });
}

// `use` is a plain function pointer, so the lambdas in the table can't capture anything. They
// reach the menu's object through `tools`.
struct Tool {
    const char* name;
    void (*use)(Tools& tools);
};
// The order here is the order on the screen, column by column. A row that is inserted moves all
// later buttons.
const Tool kTools[] = {
    {"Packages", [](Tools& tools) { tools.TogglePackages(); }},
    {"Memory", [](Tools& tools) { tools.Toggle<MemoryProfile>(); }},
    {"Touched", [](Tools& tools) { tools.Toggle<UiTouchTarget>(); }},
    {"Film skills",
     [](Tools& tools) {
         // `Toggle` returns null if it has just removed the tool, so the switches are only set on
         // a new one. Both are false by default, and the bars and the stick would stay visible.
         if (auto* tool = tools.Toggle<RecordingSkillsVideoTool>()) tool->hidesBars = tool->hidesStick = true;
     }},
    {"Match marks", [](Tools& tools) { tools.ToggleMarks(); }},
    {"Match score", [](Tools& tools) { tools.ToggleScore(); }},
    {"Button log", [](Tools& tools) { tools.ToggleButtonLog(); }},
    {"Joystick", [](Tools& tools) { tools.ToggleJoystick(); }},
    {"Record", [](Tools&) { RecordMatch(); }},
    {"Wait", [](Tools&) { Wait().AddShowWait("Tools"); }},
    {"Wait no more", [](Tools&) { Wait().RemoveShowWait("Tools"); }},
    {"Reconnecting",
     [](Tools&) {
         // Uses the same key as "Wait", so "Wait no more" takes back this wait as well.
         Wait().AddShowWait("Tools"); // the window closes at once if there is nothing to wait for
         Wait().ShowReconnect();
     }},
    {"Light tip", [](Tools&) { Wait().ShowLightTips("This message disappears by itself"); }},
    {"Tip", [](Tools&) { Wait().OpenTips("A message", "It stays until it's closed."); }},
    {"Question", [](Tools&) { Wait().OpenWindow("A question", "Do you want to continue?", {}, {}); }},
    {"Count-down", [](Tools&) { Wait().OpenWindowWithCountTime("A question", "Quick!", 10, {}, {}, {}); }},
    {"Match ended", [](Tools&) { Wait().OpenSpecial(MatchEndType::MatchOppoForceEnd, {}); }},
    {"Poor line", [](Tools& tools) { tools.facade().SendMessageCommand("PoorConnection", 10); }},
    {"Lost line", [](Tools& tools) { tools.facade().SendMessageCommand("ReLoginMessage"); }},
    {"Update", [](Tools& tools) { tools.facade().SendMessageCommand("ShowUpdateWindow"); }},
    {"Restart", [](Tools& tools) { tools.facade().SendMessageCommand("ShowQuitGame"); }},
    {"Log in", [](Tools&) { Channel().Login(); }},
    {"Log out", [](Tools&) { Channel().Logout(); }},
    {"Enter game", [](Tools&) { Channel().EnterGame(kSampleRole); }},
    {"New role", [](Tools&) { Channel().CreateRole(kSampleRole); }},
    {"Change role", [](Tools&) { Channel().UpdateRole(kSampleRole); }},
    {"Exit", [](Tools&) { Channel().HasExitDialog() ? Channel().OpenExitDialog() : Channel().ExitGame(); }},
    {"Clips", [](Tools& tools) { tools.LoadScene("AnimationViewer"); }},
    {"One clip", [](Tools& tools) { tools.LoadScene("AnimatorStart"); }},
    {"Cameras", [](Tools& tools) { tools.LoadScene("Cameras"); }},
    {"Main menu",
     [](Tools& tools) {
         // The current scene is left first, since its menus would cover the main menu.
         tools.LeaveScene(EScene::SceneMain);
         tools.LevelManager()->LoadScene(EScene::SceneMain);
     }},
};

} // namespace

void Tools::Register(engine::Engine& engine)
{
    // Prefabs refer to components by these strings, so a class can be renamed freely but its
    // string can't.
    auto& names = engine.Get<stage::ComponentNames>();
    names.Add<AnimationViewer>("AnimationViewer");
    names.Add<AnimatorStart>("AnimatorStart");
    names.Add<CustomSlider>("CustomSlider");
    names.Add<DebugMgr>("DebugMgr");
    names.Add<DrawArea>("DrawArea");
    names.Add<FollowPlayer>("FollowPlayer");
    names.Add<FPS>("FPS");
    names.Add<MainCamera>("MainCamera");
    names.Add<MemoryProfile>("MemoryProfile");
    names.Add<RecordingSkillsVideoTool>("RecordingSkillsVideoTool");
    names.Add<SmoothFollowNative>("SmoothFollowNative");
    names.Add<SyncTargetParam>("SyncTargetParam");
    names.Add<Tools>("Tools");
    names.Add<UiTouchTarget>("UiTouchTarget");
    // The name is a `std::string` that the lambda copies, because the scene is built later, when
    // this loop is long over.
    for (const std::string name : kScenes) {
        engine.scene.Define(name, [name](engine::Scene& scene) {
            // If the prefab can't be loaded, the scene stays empty.
            if (const auto prefab =
                    scene.GetEngine().Get<stage::UiPackages>().Load<stage::Prefab>("ui://Tools/" + name))
                prefab->Instantiate().name = name;
        });
    }
}

void Tools::OnStart()
{
    // Loads the packages before the first layout needs them. The second argument is made from the
    // name: "TreeView" gives "canvas_treeview", which `TogglePackages` passes on as well.
    for (const std::string package : {"Common", "Tools", "TreeView"})
        AtlasManager()->AddPackage(package, "canvas_" + engine::ToLower(package), "Tools");
    AddCanvas(Object());
    Layout(Object(), "ui://Tools/MenuButton").Get<stage::Button>().onClick = [this] { ToggleMenu(); };
}

// Gives an object a canvas of its own in the tools' layer. The score panel needs one too, because
// it hangs below the match's object and not below this one.
void Tools::AddCanvas(SceneObject& object) const
{
    auto& canvas = object.AddComponent<stage::Canvas>();
    canvas.order = ScreenOrder::kTools;
    canvas.camera = Util::StageCamera(GetEngine().scene);
}

void Tools::ToggleMenu()
{
    // The handle is empty again once the menu is destroyed, whether here or by a click on one of
    // its rows, so the next call builds a new menu.
    if (menu) return menu->Destroy();
    constexpr size_t kRows = 10;
    constexpr float kWidth = 168, kHeight = 56;
    menu = &GetEngine().scene.Create("Menu", &Object());
    auto& area = menu->AddComponent<stage::Widget>(engine::Vector2{});
    area.anchor = {0, 1};
    for (size_t i = 0; i < std::size(kTools); ++i) {
        Layout row(*menu, "ui://Tools/MenuButton");
        engine::Transform& place = row.Object().transform; // starts at the button that opens the menu
        // Fills columns of ten rows from top to bottom. The `+ 1` keeps the first row below the
        // button that opens the menu. The button with index 12 is in column 1 and row 2, so it
        // moves by 168 to the right and by 3 * 56 = 168 down.
        place.SetLocalPosition(place.LocalPosition() +
                               engine::Vector3{kWidth * float(i / kRows), -kHeight * float(i % kRows + 1), 0});
        auto& button = row.Get<stage::Button>();
        button.title = kTools[i].name;
        // `i` must be captured by value, since the click comes after the loop has ended.
        button.onClick = [this, i] {
            menu->Destroy(); // otherwise it would cover whatever the tool opens
            kTools[i].use(*this);
        };
    }
}

void Tools::TogglePackages()
{
    if (packages) return packages->Destroy();
    packages = PanelManager()->CreateView("TreeView", "canvas_treeview", "TreeView", false);
    // The handle stays empty after a failure, so the next click tries again.
    if (!packages) return;
    auto& view = packages->AddComponent<TreePanelView>();
    // Must be set before `Init`, which ends by hiding the view and thereby writes to this canvas.
    view.UIPanel = packages->GetComponent<stage::Canvas>();
    view.Init(PanelType::TreeView);
    // `Init` leaves the view hidden.
    view.Show();
}

void Tools::ToggleScore()
{
    if (score) return score->Destroy();
    Launch* launch = Launch::Instance();
    if (!launch) return engine::Log::Error("There is no match to end");
    score = &GetEngine().scene.Create("Score", &launch->Object()); // is destroyed together with the match
    AddCanvas(*score);
    // The component goes on the object of the layout, not on `score`, because it looks up its
    // fields by paths relative to its own object. The layout has to be there first.
    Layout(*score, "ui://Tools/SceneBattleDebug").Object().AddComponent<SceneBattleDebug>();
}

void Tools::ToggleMarks()
{
    if (marks) return marks->Destroy();
    Launch* launch = Launch::Instance();
    if (!launch) return engine::Log::Error("There is no match to draw on");
    const auto prefab = GetEngine().Get<stage::UiPackages>().Load<stage::Prefab>("ui://Tools/MatchMarks");
    if (!prefab) return;
    // As a child of the match's object, the marks disappear together with the match.
    marks = &prefab->Instantiate(&launch->Object());
    marks->AddComponent<DebugTools>();
    marks->AddComponent<MatchMarks>(*launch);
}

void Tools::ToggleButtonLog()
{
    if (buttonLog) return buttonLog->Destroy();
    // Belongs to the menu's object and needs no match, so it can stay open from one match to the
    // next.
    buttonLog = &GetEngine().scene.Create("UiEmoji", &Object());
    buttonLog->AddComponent<UiEmoji>().Show();
}

void Tools::ToggleJoystick()
{
    if (joystick) return joystick->Destroy();
    const auto* screen = MatchPanelView::Instance();
    // A missing match screen and a screen without a joystick both give null and lead to the same
    // error.
    const SceneObject* stick = screen ? screen->Root(MatchRoot::Controls).FindBelow("New Joystick") : nullptr;
    if (!stick) return engine::Log::Error("There is no match with a joystick");
    joystick = &Layout(Object(), "ui://Tools/InputOPTTool").Object();
    // The tool works on the joystick of the running match, so the object found above must have a
    // `TouchJoystick`.
    joystick->AddComponent<InputOPTTool>().Init(*stick->GetComponent<TouchJoystick>());
}

void Tools::LoadScene(const char* name)
{
    // The developers' scenes are loaded by the names from `Register` and not through the level
    // manager, which is therefore told that an empty scene follows.
    LeaveScene(EScene::Empty);
    GetEngine().scene.Load(name);
}

void Tools::LeaveScene(EScene next)
{
    // The namespace is needed because, inside this class, `LevelManager` alone means the inherited
    // method.
    drevan::LevelManager& levels = *LevelManager();
    levels.UnLoadScene(levels.CurrentScene, next);
}

} // namespace drevan
