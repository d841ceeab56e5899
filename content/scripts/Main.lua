-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/MatchModule"
require "logic/Network"
local Squads = require "logic/Squads"

-- Prepares a friendly match between the two squads.
function Main()
    local home, away = Squads.Home(), Squads.Away()
    home.Side, away.Side = 0, 1
    MatchSetting.Instance:SetMatchDefine(1)
    LuaHelper.GetMatchDataManager():InitMatchTeamData(home, away)
end
