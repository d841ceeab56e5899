-- What the application tells the scripts.

local Squads = require "logic/Squads"

Game = {}

function Game.OnDestroy()
end

function Game.ResumeMatchLoading()
end

function Game.OpenPanel(name)
end

-- Whether the user has unlocked a function of the game.
function Game.CheckClubTitleActive(id)
    return true
end

-- The computer's team with that id, for that side.
function Game.CreateNPCTeamData(id, side)
    for _, squad in ipairs {Squads.Home(), Squads.Away()} do
        if squad.DatabaseID == id then
            squad.Side = side
            return squad
        end
    end
end

-- The user has changed his team.
function Game.ChangeTeamData(team)
    local manager = LuaHelper.GetMatchDataManager()
    manager.MatchData:SetTeamData(manager:GetMySideID(), TeamData.New(team))
end

-- At the first start; the user may choose something else later. His first match finds out what his machine can do.
function Game.SetDefaultGraphics(deviceModel)
    MatchSetting.Instance:SetQualitySettings(1)
    MatchSetting.Instance:SetFrameRate(60)
    MatchModule.SetKind("IsFirstMatch", true)
end

-- Prepares a friendly match between the two squads: against the computer, or against who comes across the network.
function Game.InitMatchTeamData()
    local root, setting, manager = LuaHelper.GetMainManager(), MatchSetting.Instance, LuaHelper.GetMatchDataManager()
    setting:SetCheckGameController(true)
    MatchModule.SetKind("IsOnline", root.hasRival)
    setting:SetMatchDefine(1)
    setting:SetOnlineSync(root.hasRival or root.isWatched)

    local home, away = Squads.Home(), Squads.Away()
    home.Side, away.Side = 0, 1
    if root.mySide == 0 then
        manager:InitMatchTeamData(home, away)
    else
        manager:InitMatchTeamData(away, home)
    end
    manager:InitTeamColor()
end

-- All that a match needs is there.
function Game.EnterSceneBattle()
    LuaHelper.GetMainManager():EnterSceneBattle()
end
