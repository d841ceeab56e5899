-- The scripts' end of the connection to the servers.

local Squads = require "logic/Squads"

Network = {}

local messages = {connected = 101, authToGame = 202, emoji = 1001, timeOut = 1002, gaveUp = 1003}

-- The server brings those from 1001 on to both users of a match: a side and two more numbers.
local function tellBoth(id, ...)
    local message = Quorvel.ByteBuffer.New()
    message:WriteShort(id)
    for _, number in ipairs {...} do message:WriteInt(number) end
    LuaHelper.GetNetManager():SendMessage(message)
end

local toBoth = {
    [messages.emoji] = function(side, kind, id)
        LuaHelper.SendMessageCommand("MatchEmoji", {sideID = side, type = kind, emoji = tostring(id)})
    end,
    [messages.timeOut] = function(side, time) LuaHelper.SendMessageCommand("MatchPauseApplySuc", {side, time, 1}) end,
    [messages.gaveUp] = function(side)
        LuaHelper.SendMessageCommand("MatchEnd", side == Game.match.side and 2 or 3)
    end,
}

function Network.Start()
end

-- The user's team has to be fetched again. Without a server it is always the same.
function Network.OnCSGetTeamData()
    LuaHelper.GetMainManager():DispatchTeamData(Squads.Home(), false)
end

function Network.CSSendEmoji(side, kind, id)
    if Game.match.isOnline then tellBoth(messages.emoji, side, kind, tonumber(id)) end
end

-- A time-out begins at the same moment for both, so it has to be ahead.
function Network.MatchPauseRequest()
    local time = LuaHelper.GetMatchDataManager():GetMatchActualTimeMs() + 2000
    tellBoth(messages.timeOut, Game.match.side, time, 0)
end

-- What happens in a match. This one only minds who gives up.
function Network.MatchEventNotify(event)
    if event ~= 7 then return end
    if Game.match.isOnline then return tellBoth(messages.gaveUp, Game.match.side, 0, 0) end
    LuaHelper.SendMessageCommand("MatchEnd", 2)
end

function Network.Unload()
end

-- Goes to the server that brings two users together.
function Network.Join(host, port)
    LuaHelper.GetNetManager():SendConnectTo(host, port, false)
end

-- The user asks for his login or the list of servers once more.
function Network.OnSendConnectLogin()
end

function Network.OnCSServerInfo(channelType)
end

-- The connection is made anew, while the user waits or without his noticing.
function Network.OnReconnectBlock()
    LuaHelper.GetPanelManager():ShowWait("OnReconnect")
end

function Network.OnReconnectBG()
end

-- A message of the server has come.
function Network.OnSocket(id, buffer)
    if id == messages.connected then
        local answer = Quorvel.ByteBuffer.New()
        answer:WriteShort(messages.authToGame)
        answer:WriteByte(LuaHelper.GetMainManager().mySide)
        LuaHelper.GetNetManager():SendMessage(answer)
    elseif toBoth[id] then
        toBoth[id](buffer:ReadInt(), buffer:ReadInt(), buffer:ReadInt())
    end
end

-- What a match tells the server. This one keeps no accounts of it.
for _, name in ipairs {"MatchGoalNotify", "SwitchTeamPlayerRequest"} do
    Network[name] = function() end
end

-- A match is over.
function Network.OnCSGameResult(hasLeft, kind)
    MatchModule.SetKind("IsFirstMatch", false)
end
