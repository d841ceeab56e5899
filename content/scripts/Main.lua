-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/MatchModule"
require "logic/Network"

-- A match begins at once: there are no menus yet.
function Main()
    local root = LuaHelper.GetMainManager()
    if root.hasRival then Network.Join(root.IP, root.port) end
    root:LoadSceneBattle(root.mySide, 50, true, root.matchSeed)
end
