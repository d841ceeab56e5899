#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

namespace drevan {

/// The panels that are written in C++; all others belong to scripts. Each shows the UI package of the same name.
enum class UiPanelKind { MessageBox, Login, CmWait, Loading, Match, HeadBar, Notice };
constexpr auto NamesOf(UiPanelKind)
{
    return std::array<std::string_view, 7>{"MessageBox", "Login", "CmWait", "Loading", "Match", "HeadBar", "Notice"};
}

/// The kind of a panel. Those that are named after a scene are closed when it ends.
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
    /// For a UI package that is part of the asset package named after the type.
    UIPanelInfo(PanelType type, bool fitProfiledScreen) : UIPanelInfo(type, NameOf(type), fitProfiledScreen) {}
    UIPanelInfo(PanelType type, std::string bundleName, bool fitProfiledScreen)
        : panelType(type), bundleName(std::move(bundleName)), fitProfiledScreen(fitProfiledScreen)
    {
    }

    PanelType panelType = PanelType::None;
    std::string bundleName = "None"; ///< the asset package
    bool fitProfiledScreen = false;  ///< leave room for a notch
};

/// The properties of the panels that are written in C++.
struct PanelData {
    static void RegisterPanels();
    /// Returns null if the kind isn't registered.
    static const UIPanelInfo* GetPanelInfo(UiPanelKind kind);

    static inline std::map<UiPanelKind, UIPanelInfo> rows;
};

} // namespace drevan
