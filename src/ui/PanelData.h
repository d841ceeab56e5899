#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

namespace drevan {

/// The panels that the game itself has. All others belong to the scripts. A panel shows the UI package of its name.
enum class UiPanelKind { MessageBox, Login, CmWait, Loading, Match, HeadBar, Notice };
constexpr auto NamesOf(UiPanelKind)
{
    return std::array<std::string_view, 7>{"MessageBox", "Login", "CmWait", "Loading", "Match", "HeadBar", "Notice"};
}

/// How long a panel stays: the scene of that name closes it when it ends.
enum class PanelType { None, Resident, Login, TreeView, SceneMian, SceneBattle };
constexpr auto NamesOf(PanelType)
{
    return std::array<std::string_view, 6>{"None", "Resident", "Login", "TreeView", "SceneMian", "SceneBattle"};
}

template <class T>
std::string NameOf(T value)
{
    return std::string(NamesOf(value)[size_t(value)]);
}

struct UIPanelInfo {
    UIPanelInfo() = default;
    /// Its UI package lies in the asset package with the name of the type.
    UIPanelInfo(PanelType type, bool fitProfiledScreen) : UIPanelInfo(type, NameOf(type), fitProfiledScreen) {}
    UIPanelInfo(PanelType type, std::string bundleName, bool fitProfiledScreen)
        : panelType(type), bundleName(std::move(bundleName)), fitProfiledScreen(fitProfiledScreen)
    {
    }

    PanelType panelType = PanelType::None;
    std::string bundleName = "None"; ///< the asset package
    bool fitProfiledScreen = false;  ///< leaves room for a notch
};

/// What is known of the game's own panels.
struct PanelData {
    static void RegisterPanels();
    /// Null for a kind that nobody has registered.
    static const UIPanelInfo* GetPanelInfo(UiPanelKind kind);

    static inline std::map<UiPanelKind, UIPanelInfo> rows;
};

} // namespace drevan
