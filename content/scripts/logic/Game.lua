-- What the application tells the scripts.

require "logic/MatchModule"
local Account = require "logic/Account"
local Login = require "view/Login"
local MatchKinds = require "logic/MatchKinds"
local OwnSquad = require "logic/OwnSquad"
local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local kPatience = 10 -- seconds for a server to answer

-- `match` is the one that is played or comes next; `side` is what its user has chosen. A seed of 0 stands for any.
-- `hasOwnSquad` says whether he plays with his own line-up; a certain match is always played with the same one.
Game = {match = {kind = "friendly", side = 0, difficulty = 70, seed = 0, isOnline = false, hasOwnSquad = false}}

-- In percent, by the user's MatchDifficulty.
Game.difficulties = {55, 70, 85, 100}

-- Where the program begins: in the "menu", with one of its entries ("show/Settings") or in a match ("match/friendly").
function Game.GoTo(destination)
    local root = LuaHelper.GetMainManager()
    local kind, entry = destination:match("^match/(.*)"), destination:match("^show/(.*)")
    if entry then require "view/Main".Find(entry) end -- an error when there is none
    if not kind then
        Game.ShowLoadingPanel() -- at once, or the screen is empty for a moment
        return root:BackToSceneMain() -- from wherever he is, also from the start
    end
    if not MatchKinds[kind] then
        local names = {}
        for i, known in ipairs(MatchKinds) do names[i] = known.name end
        error(("No kind of match is named %s. There are %s"):format(kind, table.concat(names, ", ")), 0)
    end
    if root.hasRival and MatchKinds[kind].side then
        error(("A match of the kind %s has no place for a rival"):format(kind), 0)
    end
    Game.match.side, Game.match.isOnline = root.mySide, root.hasRival
    if root.hasRival then Network.Join(root.IP, root.port) end
    local isEven = root.hasRival or root.isWatched
    Game.Play {kind = kind, difficulty = isEven and 50 or nil, seed = root.matchSeed}
end

-- While the user plays with a rival: his side and kind of match against the computer.
local ownChoice = {}

-- Who is new here finds the match that teaches him as his next one, until he has played it or left it.
local kTaught = "FirstMatch"
local function chooseNext()
    Game.match.isOnline = false -- the rival of the match before has gone
    for key, value in pairs(ownChoice) do Game.match[key] = value end
    ownChoice = {}
    if Settings.GetInt(kTaught) == 0 then Game.match.kind = "first"
    elseif Game.match.kind == "first" then Game.match.kind = "friendly"
    end
end

-- The first match on a machine finds out what it can do; its result asks what shall become of that.
local kMeasured = "Measured"
MatchModule.SetKind("IsFirstMatch", Settings.GetInt(kMeasured) == 0)
function Game.FinishFirstMatch()
    MatchModule.SetKind("IsFirstMatch", false)
    Settings.SetInt(kMeasured, 1)
end

-- A match has been played or left.
function Game.FinishMatch()
    if Game.match.kind == "first" then Settings.SetInt(kTaught, 1) end
    Settings.Save()
end

-- Some matches leave the user no choice. Developers may try those from the other side.
function Game.GetUserSide()
    local side, root = MatchKinds[Game.match.kind].side, LuaHelper.GetMainManager()
    return side and root.tutorialDebug and root.debugSideID or side or Game.match.side
end

-- Begins a match. What `changes` doesn't say is as in the match before.
function Game.Play(changes)
    local match = Game.match
    for key, value in pairs(changes) do match[key] = value end
    local kind = MatchKinds[match.kind]
    MatchSetting.Instance:SetMatchDefine(kind.define) -- the scene is that of its ground
    LuaHelper.GetMainManager():LoadSceneBattle(Game.GetUserSide(), match.difficulty, true, match.seed)
end

-- Begins the match that the user has chosen in the menus, against the computer.
function Game.PlayNext()
    Game.Play {difficulty = Game.difficulties[MatchSetting.Instance.MatchDifficulty], seed = 0, isOnline = false,
        hasOwnSquad = true}
end

-- Goes to the server where a rival comes too. Both play the same certain match.
function Game.Join(address, side)
    local panels, network = LuaHelper.GetPanelManager(), LuaHelper.GetNetManager()
    local host, port = address:match("^%s*(%S+):(%d+)%s*$")
    local function tell(key) LuaHelper.SendMessageCommand("LoginShowTips", {getText("Match_Join"), getText(key)}) end
    if not host or tonumber(port) > 65535 then return tell("Match_BadAddress") end
    Routine.Start(function()
        local match, ownSide = Game.match, Game.match.side
        match.side, match.isOnline = side, true -- for the server
        Network.Join(host, tonumber(port))
        local isWanted -- until the user goes back
        local connected = 0 -- for so many tenths of a second: the server may say that somebody else has that side
        for _ = 1, 10 * kPatience do
            panels:ShowWait("Join")
            Routine.WaitSeconds(0.1)
            panels:CloseWait("Join")
            isWanted = Panels.Find("Match") ~= nil
            if network:IsConnected() then connected = connected + 1 end
            if connected > 3 or not (Network.isJoining and isWanted) then break end
        end
        local isLetIn = isWanted and Network.isJoining and network:IsConnected()
        Network.isJoining = false
        if not isLetIn then
            Network.LeaveSide()
            match.side, match.isOnline = ownSide, false -- against the computer
            local main = Panels.Find("Main")
            if main then main:Show() end -- whose next match is that one again
            return isWanted and not Network.isRefused and tell("Match_NoAnswer")
        end
        ownChoice = {side = ownSide, kind = match.kind}
        Game.Play {kind = "friendly", difficulty = 50, seed = 1, isOnline = true, hasOwnSquad = false}
    end)
end

-- The squads of Game.match: the user's one and the other.
function Game.MakeSquads()
    local match = Game.match
    local kind = MatchKinds[match.kind]
    local own = kind.own and kind.own() or Squads.Home(match.hasOwnSquad and OwnSquad.plan or nil)
    local other = (kind.other or Squads.Away)()
    if match.isOnline and match.side == 1 then own, other = other, own end -- each user has one of them
    own.Side = Game.GetUserSide()
    other.Side = 1 - own.Side
    return own, other
end

function Game.StartMusic()
    LuaHelper.GetSoundManager():SwitchBacksound("Audio/UI/main_screen")
end

-- The main scene is there. A new account sees two films before the menu.
function Game.EnterSceneMain()
    if not (Account.IsFirstTime() and Prefab.Load("IntroVideo"):Instantiate()) then Game.PlayVideoFinish() end
end

-- The films are over.
function Game.PlayVideoFinish()
    Game.StartMusic()
    chooseNext()
    Panels.Open("Main")
    Game.CloseLoading() -- nobody has to see the bar's last steps
    local entry = LuaHelper.GetMainManager().destination:match("^show/(.*)")
    if entry and not Game.hasShown then require "view/Main".Enter(entry) end
    Game.hasShown = true
end

function Game.OpenPanel(name, ...)
    Panels.Open(name, ...)
end

function Game.ClearAllPage()
    Panels.CloseAll()
end

-- The back key. -1 when there is nothing to go back to.
function Game.OneKeyReturn()
    return (require("view/Guide").Leave() or Panels.Back()) and 0 or -1
end

-- The application has started. Who knows what he wants, or plays without a server, needs no account.
function Game.ShowLoginPanel()
    local root = LuaHelper.GetMainManager()
    local destination = root.destination
    if destination == "menu" and Network.HasServer() then Login.Open() else Game.GoTo(destination) end
    root:HideResLoadView()
end

function Game.OnDestroy()
end

function Game.ResumeMatchLoading()
end

-- Whether what lies behind a window is hardly seen.
function Game.IsTipsShowDeepBlock()
    return false
end

function Game.OnRestartAndroidAPP()
    LuaHelper.GetGameSDKManager():OnRestartAndroid()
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
    for _, squad in ipairs {Squads.Home(), Squads.Away(), Squads.Tutorial()} do
        if squad.DatabaseID == id then
            squad.Side = side
            return squad
        end
    end
end

-- The user has changed his team. A match plays on with the one that it has, whose scorers and ratings it counts.
function Game.ChangeTeamData(team)
    local manager = LuaHelper.GetMatchDataManager()
    if not manager.MatchData or MatchSetting.Instance.IsGameing then return end
    manager.MatchData:SetTeamData(manager:GetMySideID(), TeamData.New(team))
end

-- At the first start; the user may choose something else later.
function Game.SetDefaultGraphics(deviceModel)
    MatchSetting.Instance:SetQualitySettings(1)
    MatchSetting.Instance:SetFrameRate(60)
    MatchSetting.Instance:SetAutoModeFlag(false) -- or the computer would play for him from each of his kick-offs on
    MatchSetting.Instance:SetCheckGameController(true)
end

-- Prepares Game.match: both squads, and what holds for the kind of match.
function Game.InitMatchTeamData()
    local match, setting, manager = Game.match, MatchSetting.Instance, LuaHelper.GetMatchDataManager()
    local kind = MatchKinds[match.kind]
    MatchModule.SetKinds(kind.types)
    MatchModule.SetKind("IsOnline", match.isOnline)
    setting:SetMatchDefine(0) -- nothing of the match before stays
    setting:SetMatchDefine(kind.define)
    setting:SetOnlineSync(match.isOnline or LuaHelper.GetMainManager().isWatched)
    if kind.prepare then kind.prepare(setting) end

    manager:InitMatchTeamData(Game.MakeSquads())
    manager:InitTeamColor()
end
