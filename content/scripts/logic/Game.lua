-- The functions that the application calls; Scenes.lua has those for changes of scene.

require "logic/MatchModule"
local Account = require "logic/Account"
local Login = require "view/Login"
local MatchKinds = require "logic/MatchKinds"
local OwnSquad = require "logic/OwnSquad"
local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local kServerTimeout = 10 -- in seconds

-- `match` is the current or next match, `side` the one that the user has chosen. A seed of 0 makes every match
-- different. `hasOwnSquad` is true if the user's own line-up plays; matches with a fixed seed always have the same one.
Game = {match = {kind = "friendly", side = 0, difficulty = 70, seed = 0, isOnline = false, hasOwnSquad = false}}

-- In per cent, by the user's MatchDifficulty.
Game.difficulties = {55, 70, 85, 100}

-- Goes to where the program should begin: to the "menu", to one of its entries ("show/Settings") or into a match
-- ("match/friendly").
function Game.GoTo(destination)
    local root = LuaHelper.GetMainManager()
    local kind, entry = destination:match("^match/(.*)"), destination:match("^show/(.*)")
    if entry then require "view/Main".Find(entry) end -- raises an error if there is none
    if not kind then
        Game.ShowLoadingPanel() -- at once, or the screen would be empty for a moment
        return root:BackToSceneMain() -- works from every scene, including the first
    end
    if not MatchKinds[kind] then
        local names = {}
        for i, known in ipairs(MatchKinds) do names[i] = known.name end
        error(("Unknown kind of match: %s. Known are %s"):format(kind, table.concat(names, ", ")), 0)
    end
    if root.hasRival and MatchKinds[kind].side then
        error(("Matches of the kind %s can't be played with a rival"):format(kind), 0)
    end
    Game.match.side, Game.match.isOnline = root.mySide, root.hasRival
    if root.hasRival then Network.Join(root.IP, root.port) end
    local isEven = root.hasRival or root.isWatched
    Game.Play {kind = kind, difficulty = isEven and 50 or nil, seed = root.matchSeed}
end

-- The user's side and kind of match against the computer, kept here during a match with a rival.
local ownChoice = {}

-- New users are offered the tutorial match until they have played or left it.
local kTutorialDone = "FirstMatch"
local function chooseNext()
    Game.match.isOnline = false -- the rival of the last match has gone
    for key, value in pairs(ownChoice) do Game.match[key] = value end
    ownChoice = {}
    if Settings.GetInt(kTutorialDone) == 0 then Game.match.kind = "first"
    elseif Game.match.kind == "first" then Game.match.kind = "friendly"
    end
end

-- During its first match, a machine's frame rate is measured.
local kMeasured = "Measured"
MatchModule.SetKind("IsFirstMatch", Settings.GetInt(kMeasured) == 0)
function Game.MarkFrameRateMeasured()
    MatchModule.SetKind("IsFirstMatch", false)
    Settings.SetInt(kMeasured, 1)
end

-- Called when a match has been played or left.
function Game.FinishMatch()
    if Game.match.kind == "first" then Settings.SetInt(kTutorialDone, 1) end
    Settings.Save()
end

-- Returns the user's side. Some kinds of match allow only one; developers may play these from the other side.
function Game.GetUserSide()
    local side, root = MatchKinds[Game.match.kind].side, LuaHelper.GetMainManager()
    return side and root.tutorialDebug and root.debugSideID or side or Game.match.side
end

-- Begins a match. Everything that `changes` leaves out stays as in the last match.
function Game.Play(changes)
    local match = Game.match
    for key, value in pairs(changes) do match[key] = value end
    local kind = MatchKinds[match.kind]
    MatchSetting.Instance:SetMatchDefine(kind.define) -- decides which ground the scene shows
    LuaHelper.GetMainManager():LoadSceneBattle(Game.GetUserSide(), match.difficulty, true, match.seed)
end

-- Begins the match that the user has chosen in the menus, against the computer.
function Game.PlayNext()
    Game.Play {difficulty = Game.difficulties[MatchSetting.Instance.MatchDifficulty], seed = 0, isOnline = false,
        hasOwnSquad = true}
end

-- Joins a match with a rival on the given server. The fixed seed makes it the same match for both users.
function Game.Join(address, side)
    local panels, network = LuaHelper.GetPanelManager(), LuaHelper.GetNetManager()
    local host, port = address:match("^%s*(%S+):(%d+)%s*$")
    local function showMessage(key)
        LuaHelper.SendMessageCommand("LoginShowTips", {getText("Match_Join"), getText(key)})
    end
    if not host or tonumber(port) > 65535 then return showMessage("Match_BadAddress") end
    Routine.Start(function()
        local match, ownSide = Game.match, Game.match.side
        match.side, match.isOnline = side, true -- sent to the server on connecting
        Network.Join(host, tonumber(port))
        local isWanted -- false once the user has left the menu
        -- How long the connection has lasted, in tenths of a second. In the first second the server may still refuse
        -- the user because the side is taken.
        local connected = 0
        for _ = 1, 10 * kServerTimeout do
            panels:ShowWait("Join")
            Routine.WaitSeconds(0.1)
            panels:CloseWait("Join")
            isWanted = Panels.Find("Match") ~= nil
            if network:IsConnected() then connected = connected + 1 end
            if connected >= 10 or not (Network.isJoining and isWanted) then break end
        end
        local isAccepted = isWanted and Network.isJoining and network:IsConnected()
        Network.isJoining = false
        if not isAccepted then
            Network.LeaveSide()
            match.side, match.isOnline = ownSide, false -- back to the match against the computer
            local main = Panels.Find("Main")
            if main then main:Show() end -- shows the next match again
            return isWanted and not Network.isRefused and showMessage("Match_NoAnswer")
        end
        ownChoice = {side = ownSide, kind = match.kind}
        Game.Play {kind = "friendly", difficulty = 50, seed = 1, isOnline = true, hasOwnSquad = false}
    end)
end

-- Returns the two squads of Game.match: the user's, and the other one.
function Game.MakeSquads()
    local match = Game.match
    local kind = MatchKinds[match.kind]
    local own = kind.own and kind.own() or Squads.Home(match.hasOwnSquad and OwnSquad.plan or nil)
    local other = (kind.other or Squads.Away)()
    if match.isOnline and match.side == 1 then own, other = other, own end -- both users play with the same two squads
    own.Side = Game.GetUserSide()
    other.Side = 1 - own.Side
    return own, other
end

function Game.StartMusic()
    LuaHelper.GetSoundManager():SwitchBacksound("Audio/UI/main_screen")
end

-- Called when the main scene has been loaded. With a new account, two films come before the menu.
function Game.EnterSceneMain()
    if not (Account.IsFirstTime() and Prefab.Load("IntroVideo"):Instantiate()) then Game.PlayVideoFinish() end
end

-- Called when the films are over.
function Game.PlayVideoFinish()
    Game.StartMusic()
    chooseNext()
    Panels.Open("Main")
    Game.CloseLoading() -- without waiting for the end of the bar
    local entry = LuaHelper.GetMainManager().destination:match("^show/(.*)")
    if entry and not Game.hasEnteredDestination then require "view/Main".Enter(entry) end
    Game.hasEnteredDestination = true
end

function Game.OpenPanel(name, ...)
    Panels.Open(name, ...)
end

function Game.ClearAllPage()
    Panels.CloseAll()
end

-- Called for the back key. Returns -1 if there is nothing to go back to.
function Game.OneKeyReturn()
    return (require("view/Guide").Leave() or Panels.Back()) and 0 or -1
end

-- Called when the application has started. The user has to log in only if there is a server and the program begins in
-- the menu.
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

-- Returns whether windows should darken what lies behind them more than usual.
function Game.IsTipsShowDeepBlock()
    return false
end

function Game.OnRestartAndroidAPP()
    LuaHelper.GetGameSDKManager():OnRestartAndroid()
end

-- Returns the name of the person who greets the user in the menus; see SecretaryImage.
function Game.GetSecretaryImageName()
    return "Anna"
end

-- Returns whether the user has unlocked a function of the game.
function Game.CheckClubTitleActive(id)
    return true
end

-- Returns the computer's team with the given id, for the given side.
function Game.CreateNPCTeamData(id, side)
    for _, squad in ipairs {Squads.Home(), Squads.Away(), Squads.Tutorial()} do
        if squad.DatabaseID == id then
            squad.Side = side
            return squad
        end
    end
end

-- Called when the user has changed the team. A running match keeps the old team and counts its goals and ratings.
function Game.ChangeTeamData(team)
    local manager = LuaHelper.GetMatchDataManager()
    if not manager.MatchData or MatchSetting.Instance.IsGameing then return end
    manager.MatchData:SetTeamData(manager:GetMySideID(), TeamData.New(team))
end

-- Called at the first start. The user can change all of this later.
function Game.SetDefaultGraphics(deviceModel)
    MatchSetting.Instance:SetQualitySettings(1)
    MatchSetting.Instance:SetFrameRate(60)
    -- Otherwise the computer would take over after each of the user's kick-offs.
    MatchSetting.Instance:SetAutoModeFlag(false)
    MatchSetting.Instance:SetCheckGameController(true)
end

-- Prepares Game.match: both squads, and the settings for its kind of match.
function Game.InitMatchTeamData()
    local match, setting, manager = Game.match, MatchSetting.Instance, LuaHelper.GetMatchDataManager()
    local kind = MatchKinds[match.kind]
    MatchModule.SetKinds(kind.types)
    MatchModule.SetKind("IsOnline", match.isOnline)
    setting:SetMatchDefine(0) -- clears what the last match has set
    setting:SetMatchDefine(kind.define)
    -- This also applies to watched matches, so that neither side gets a handicap.
    setting:SetOnlineSync(match.isOnline or LuaHelper.GetMainManager().isWatched)
    if kind.prepare then kind.prepare(setting) end

    manager:InitMatchTeamData(Game.MakeSquads())
    manager:InitTeamColor()
end
