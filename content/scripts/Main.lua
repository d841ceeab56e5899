-- The scripts' entry point: the application runs this file, then calls Main.

require "logic/ConfigMgr"
require "logic/Game"
require "logic/MatchModule"
require "logic/Network"
require "logic/Scenes"
require "view/Panels"
require "view/Guide"
require "view/Main" -- so that an update with a faulty main menu isn't kept

-- The UI packages that every scene needs, loaded behind the first progress bar. All others are loaded with their
-- panels.
local kAtlases = {
    Common = "canvas_common", Match = "canvas_match", Menu = "canvas_menu", Start = "canvas_start",
    CrestAtlasAl = "canvas_crestatlasal",
}

function Main()
    LuaHelper.GetMainManager():InitAtals({EnterLoginLoad = {"Common", "Match", "Menu", "Start", "CrestAtlasAl"}}, kAtlases)
    LTLocalization.UiFileName = "ui" .. LTLocalization.languageName .. ".xml"
    LTLocalization.Init()
end
