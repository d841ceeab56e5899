/*
 * Holds the panels' properties in a static table. RegisterPanels has to fill it before
 * GetPanelInfo can find a kind.
 */
#include "ui/PanelData.h"

namespace drevan {

void PanelData::RegisterPanels()
{
    rows = {
        {UiPanelKind::CmWait, {PanelType::Resident, "SceneAllAB", false}},
        {UiPanelKind::Match, {PanelType::SceneBattle, "Match", true}},
        {UiPanelKind::Notice, {PanelType::SceneBattle, "Notice", false}},
    };
}

const UIPanelInfo* PanelData::GetPanelInfo(UiPanelKind kind)
{
    const auto row = rows.find(kind);
    return row == rows.end() ? nullptr : &row->second;
}

} // namespace drevan
