-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/MatchModule"
require "logic/Network"
local LineUp = require "logic/LineUp"
local Squads = require "logic/Squads"

function Main()
    LineUp.Print(TeamData.New(Squads.Home()))
    LineUp.Print(TeamData.New(Squads.Away()))
end
