/*
 * Fills two trees with what is loaded: the left one groups packages by name and lists their
 * holders, the right one only lists names. `Init` finds the trees and hides the view, so `UIPanel`
 * must be set before it is called. The contents are a snapshot which `Show` takes anew each time.
 * A debug button and the Space key switch between `Show` and `Hide`.
 */
#include "developer/TreePanelView.h"

#include "engine/Engine.h"
#include "services/AtlasManager.h"
#include "services/ResourceManager.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/DebugScreen.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/UiPackages.h"
#include "ui/Layout.h"
#include "ui/ScreenParts.h"

#include <fmt/core.h>

namespace drevan {

using Node = stage::Tree::Node;

namespace {

constexpr int kTop = 2000; ///< order of the canvas while the view is shown

/// Returns a tree with a folder for each package, which lists its holders and how often each of them holds it.
Node HoldersOf(const char* name, const AtlasManager::Packages& packages)
{
    // The top folder starts open, so its packages are visible at once. It also keeps the folder
    // icon if there are none.
    Node all{name, {}, true};
    for (const auto& [package, holders] : packages) {
        // The reference is only valid until the next `emplace_back`, so it must not outlive this
        // pass of the loop.
        Node& folder = all.nodes.emplace_back(Node{package, {}});
        for (const auto& [holder, count] : holders)
            folder.nodes.push_back({fmt::format("{}:{}", holder, count), {}});
    }
    return all;
}

} // namespace

void TreePanelView::Init(PanelType panelType)
{
    View::Init(panelType);
    leftTree = &MakeTree("tree");
    rightTree = &MakeTree("tree1");
    auto& button = Layout(Main()).Get<stage::Button>("n3");
    button.onClick = [this] { Toggle(); };
    button.Object().SetActive(false);
    Hide();
}

stage::Tree& TreePanelView::MakeTree(const char* list) const
{
    auto& tree = Layout(Main()).Get<stage::Tree>(std::string(list) + "/content");
    // Runs for each row that the tree shows and sets both text and icon, so nothing is left from
    // another node.
    tree.onShow = [](const Node& node, engine::SceneObject& row) {
        Layout item(row);
        item.Get<stage::Label>("text").text = node.text;
        // Empty folders are always open, so a closed node without children is a file.
        const char* icon = node.isOpen ? "folder_opened" : node.nodes.empty() ? "file" : "folder_closed";
        SetPicture(item.Get<stage::Image>("icon"), std::string("ui://TreeView/") + icon);
    };
    return tree;
}

void TreePanelView::Show()
{
    // Without an atlas manager the tree is then empty instead of showing old contents.
    leftTree->nodes.clear();
    if (const auto* atlases = AtlasManager())
        leftTree->nodes = {HoldersOf("Assetbundle", atlases->AssetBundles()),
                           HoldersOf("Package", atlases->GetPackages())};
    Node assets{"AllAssetbundle", {}, true}, packages{"AllPackages", {}, true};
    if (const auto* resources = ResManager())
        for (const auto& [name, package] : resources->Bundles())
            assets.nodes.push_back({name, {}});
    for (const std::string& name : GetEngine().Get<stage::UiPackages>().Names())
        packages.nodes.push_back({name, {}});
    rightTree->nodes = {std::move(assets), std::move(packages)};
    // The trees are redrawn only after both have their new nodes.
    leftTree->Refresh();
    rightTree->Refresh();
    shown = true;
    // Raises the canvas above the others; `Hide` puts it back to 0.
    UIPanel->order = kTop;
    Main().SetActive(true);
}

void TreePanelView::Hide()
{
    shown = false;
    UIPanel->order = 0;
    Main().SetActive(false);
}

void TreePanelView::OnFrame()
{
    const int width = GetEngine().Get<stage::Graphics>().ScreenWidth();
    // Grows with the screen: at a width of 1920 the button reaches from (850, 10) to (1042, 106).
    const stage::Rect area{{850, 10}, {float(850 + width / 10), float(10 + width / 20)}};
    const bool isClicked = GetEngine().Get<stage::DebugScreen>().Button(area, "Debug-Tree");
    // In menus, Space clicks the button with the focus.
    const bool isForButton = !shown && GetEngine().Get<stage::Pointer>().Selected();
    // While the view is shown, Space always closes it. While it's hidden, Space opens it only if
    // no button has the focus, as one key press would otherwise do two things.
    if (isClicked || (GetEngine().input.WasPressed("Space") && !isForButton)) Toggle();
}

} // namespace drevan
