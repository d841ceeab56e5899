-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/MatchModule"
require "logic/Network"

function Main()
    Game.GoTo(LuaHelper.GetMainManager().destination)
end
