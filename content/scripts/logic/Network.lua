-- The scripts' side of the connection to the servers.

local Account = require "logic/Account"
local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

Network = {HasServer = Account.HasServer}

local messages = {connected = 101, reconnected = 111, authToGame = 202, refused = 1000, emoji = 1001, gaveUp = 1003}

-- The server's reasons not to let two users play with each other.
local refusals = {"Match_SideTaken", "Match_OtherMatch"}

-- Sends a message to both users of a match, with a side and two more numbers. The server passes on all messages
-- with numbers from 1001.
local function sendToBoth(id, ...)
    local message = Quorvel.ByteBuffer.New()
    message:WriteShort(id)
    for _, number in ipairs {...} do message:WriteInt(number) end
    LuaHelper.GetNetManager():SendMessage(message)
end

-- Handlers for the messages that both users get, by their ids.
local handlers = {
    [messages.emoji] = function(side, kind, id)
        LuaHelper.SendMessageCommand("MatchEmoji", {sideID = side, type = kind, emoji = tostring(id)})
    end,
    [messages.gaveUp] = function(side)
        -- MatchEndType: 2 if the user has given up, 3 if the rival has
        LuaHelper.SendMessageCommand("MatchEnd", side == Game.match.side and 2 or 3)
    end,
}

function Network.Start()
end

-- The application's requests to the game server. Without a server the team is always the same, and nobody has to log
-- out.

function Network.OnCSServerInfo(channelType)
    if Account.HasServer() and not Account.IsInGame() then Account.Connect() end
end

-- A user who has lost the connection in a match gets into the menus all the same, and gets the server's answer later.
function Network.OnCSGetTeamData()
    local root = LuaHelper.GetMainManager()
    if Account.IsInGame() and (Account.isOnMatchServer or root.ConnectGameServerSuc) then
        return Account.AskForTeam()
    end
    root:DispatchTeamData(Squads.Home(), false)
end

function Network.OnReRequestLoginMsg()
    if Account.IsInGame() then Account.AskForTeam() end
end

function Network.OnCSSyncTime()
    if Account.IsInGame() and not Account.isOnMatchServer then Account.AskForTime() end
end

function Network.OnCSLogout()
    if Account.IsInGame() and not Account.isOnMatchServer then return Account.Logout() end
    LuaHelper.GetGameSDKManager():OnServerLogOutCallBack()
end

function Network.CSSendEmoji(side, kind, id)
    if Game.match.isOnline then sendToBoth(messages.emoji, side, kind, tonumber(id)) end
end

-- Grants every time-out. The match itself passes it on to both users, so that it begins at the same moment for them.
function Network.MatchPauseRequest()
    local time = LuaHelper.GetMatchDataManager():GetMatchActualTimeMs()
    LuaHelper.SendMessageCommand("MatchPauseApplySuc", {Game.match.side, time, 1}) -- 1: granted
end

-- Called for events of a match. Only the final whistle and giving up matter here.
function Network.MatchEventNotify(event)
    local kMatchOver, kGaveUp = 6, 7
    if event == kMatchOver then return LuaHelper.SendMessageCommand("MatchEnd", 1) end
    if event == kGaveUp and Game.match.isOnline then sendToBoth(messages.gaveUp, Game.match.side, 0, 0) end
end

function Network.Unload()
end

-- Takes a side on the match server, or none with 255: a user who stays connected after a match leaves the side to
-- others.
local function takeSide(side)
    local message = Quorvel.ByteBuffer.New()
    message:WriteShort(messages.authToGame)
    message:WriteByte(side)
    LuaHelper.GetNetManager():SendMessage(message)
end

function Network.LeaveSide()
    if not (Game.match.isOnline and Account.isOnMatchServer) then return end
    local net = LuaHelper.GetNetManager()
    if net:IsConnected() then takeSide(255) end
    net.Logout = not Account.IsInGame() -- without an account, no connection is needed any more
    if Account.IsInGame() then Account.Reconnect(true) end
end

-- Connects to the server that brings two users together.
function Network.Join(host, port)
    Network.isRefused = false
    Network.isJoining = true -- until the connection has been made or has failed
    Account.isOnMatchServer = true
    local net = LuaHelper.GetNetManager()
    net.Logout = false
    net:SendConnectTo(host, port, false)
end

-- Called when the user wants to try the login again.
function Network.OnSendConnectLogin()
    Account.TryAgain()
end

-- These restore a lost connection, the first one while the user waits and the second one in the background. During the
-- login it's the user who tries again; otherwise a server that always hangs up would keep them waiting forever.
function Network.OnReconnectBlock()
    if not Account.IsInGame() then return end
    LuaHelper.GetPanelManager():ShowWait("OnReconnect")
    Account.Reconnect(false)
end

function Network.OnReconnectBG()
    Account.Reconnect(true)
end

-- Called for each message from a server.
function Network.OnSocket(id, buffer)
    if handlers[id] then -- may come from two other users who play on the same server
        return Game.match.isOnline and handlers[id](buffer:ReadInt(), buffer:ReadInt(), buffer:ReadInt())
    end
    if id == messages.refused then
        Network.isJoining, Network.isRefused = false, true
        local texts = {getText("Match_Join"), getText(refusals[buffer:ReadInt()])}
        return LuaHelper.SendMessageCommand("LoginShowTips", texts)
    end
    if id ~= messages.connected and id ~= messages.reconnected then
        -- On a match server any other message comes from the rival, who could otherwise log the user out.
        return not Account.isOnMatchServer and Account.OnMessage(id, buffer)
    end
    LuaHelper.GetPanelManager():CloseWait("OnReconnect")
    if not Account.isOnMatchServer then return Account.OnConnected() end
    takeSide(Game.match.isOnline and Game.match.side or 255) -- no side if the user has gone back in the meantime
end

-- Reports of a match, which this server doesn't need.
for _, name in ipairs {"MatchGoalNotify", "SwitchTeamPlayerRequest"} do
    Network[name] = function() end
end

-- Called when a match is over.
function Network.OnCSGameResult(hasLeft, kind)
    Game.FinishMatch() -- now, because the user may close the program while the result is shown
end
