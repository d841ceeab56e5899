-- The scripts' end of the connection to the servers.

local Squads = require "logic/Squads"

Network = {}

local messages = {connected = 101, authToGame = 202}

function Network.Start()
end

-- The user's team has to be fetched again. Without a server it is always the same.
function Network.OnCSGetTeamData()
    LuaHelper.GetMainManager():DispatchTeamData(Squads.Home(), false)
end

function Network.CSSendEmoji(side, kind, text)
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
    end
end

-- What a match tells the server. This one keeps no accounts of it.
for _, name in ipairs {"MatchEventNotify", "MatchGoalNotify", "MatchPauseRequest", "SwitchTeamPlayerRequest"} do
    Network[name] = function() end
end

-- A match is over.
function Network.OnCSGameResult(hasLeft, kind)
    MatchModule.SetKind("IsFirstMatch", false)
end
