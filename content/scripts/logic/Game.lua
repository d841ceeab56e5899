-- What the application tells the scripts.

local Login = require "view/Login"
local MatchKinds = require "logic/MatchKinds"
local Squads = require "logic/Squads"

-- `match` is the one that is played or comes next. A seed of 0 stands for any.
Game = {match = {kind = "friendly", side = 0, difficulty = 60, seed = 0, isOnline = false}}

-- Where the program begins: in the "menu", with one of its entries ("show/Settings") or in a match ("match/friendly").
function Game.GoTo(destination)
    local root = LuaHelper.GetMainManager()
    local kind = destination:match("^match/(.*)")
    if kind and not MatchKinds[kind] then error("There is no kind of match named " .. kind, 0) end
    if root.hasRival then Network.Join(root.IP, root.port) end
    local isEven = root.hasRival or root.isWatched
    Game.Play {kind = kind, side = root.mySide, difficulty = isEven and 50 or nil, seed = root.matchSeed,
        isOnline = root.hasRival}
end

-- Begins a match. What `changes` doesn't say is as in the match before.
function Game.Play(changes)
    local match = Game.match
    for key, value in pairs(changes) do match[key] = value end
    LuaHelper.GetMainManager():LoadSceneBattle(match.side, match.difficulty, true, match.seed)
end

-- The application has started. Who knows what he wants, or plays without a server, needs no account.
function Game.ShowLoginPanel()
    local root = LuaHelper.GetMainManager()
    local destination = root.destination
    root:HideResLoadView()
    if destination == "menu" and Network.HasServer() then Login.Open() else Game.GoTo(destination) end
end

function Game.OnDestroy()
end

function Game.ResumeMatchLoading()
end

function Game.OpenPanel(name)
end

-- The connection is lost: nothing that waits for the server goes on.
function Game.PauseMatchLoading()
end

function Game.DestroyConversation()
end

-- Whether what lies behind a window is hardly seen.
function Game.IsTipsShowDeepBlock()
    return false
end

function Game.OnRestartAndroidAPP()
end

-- Who greets the user in the menus; see SecretaryImage.
function Game.GetSecretaryImageName()
    return "Anna"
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
    if manager.MatchData then manager.MatchData:SetTeamData(manager:GetMySideID(), TeamData.New(team)) end
end

-- At the first start; the user may choose something else later. His first match finds out what his machine can do.
function Game.SetDefaultGraphics(deviceModel)
    MatchSetting.Instance:SetQualitySettings(1)
    MatchSetting.Instance:SetFrameRate(60)
    MatchSetting.Instance:SetAutoModeFlag(false) -- or the computer would play for him from each of his kick-offs on
    MatchModule.SetKind("IsFirstMatch", true)
end

-- Prepares Game.match: both squads, and what holds for the kind of match.
function Game.InitMatchTeamData()
    local match, setting, manager = Game.match, MatchSetting.Instance, LuaHelper.GetMatchDataManager()
    local kind = MatchKinds[match.kind]
    MatchModule.SetKinds(kind.types)
    MatchModule.SetKind("IsOnline", match.isOnline)
    setting:SetMatchDefine(0) -- nothing of the match before stays
    setting:SetMatchDefine(kind.define)
    setting:SetCheckGameController(true)
    setting:SetOnlineSync(match.isOnline or LuaHelper.GetMainManager().isWatched)
    if kind.prepare then kind.prepare(setting) end

    local squads = {[0] = (kind.home or Squads.Home)(), (kind.away or Squads.Away)()}
    squads[0].Side, squads[1].Side = 0, 1
    manager:InitMatchTeamData(squads[match.side], squads[1 - match.side])
    manager:InitTeamColor()
end
