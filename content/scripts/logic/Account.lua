-- The user's account on the servers. The password is never sent: each side proves that it knows the password, with a
-- digest of the password, the side's role and both sides' random numbers. A third such digest is the key that encrypts
-- everything after the login.

local crypt = require "crypt"

local Account = {
    isOnMatchServer = false, -- true while connected to a match server instead of the login or game server
}

-- The messages of the demonstration's servers.
local kServers, kHello, kChallenge, kProof, kWelcome, kRefused = 2001, 2002, 2003, 2004, 2005, 2006
local kTeam, kTime, kLogout = 2007, 2008, 2009

local user                 -- {name, password, nonce, challenge}; nil if nobody is logged in or logging in
local server               -- the user's game server, once the login server has accepted the user
local isInGame = false     -- whether the game server has accepted the user, too
local servers = {}
local waits = 0            -- how often waitForAnswer was called since the last answer
local notify = function() end -- called with (isGood, textKey) after each attempt to connect or log in

local function net()
    return LuaHelper.GetNetManager()
end

local function send(id, ...)
    local message = Quorvel.ByteBuffer.New()
    message:WriteShort(id)
    for _, text in ipairs {...} do message:WriteString(text) end
    net():SendMessage(message)
end

-- Returns the proof that this side knows the password.
local function proof(role)
    return crypt.hexencode(crypt.hmac_sha256(user.password, role .. user.nonce .. user.challenge))
end

-- Logs the user out on this side, so that the next user has to log in.
function Account.Forget()
    user, server, isInGame = nil, nil, false
    Quorvel.AppConst.UserId = ""
end

local function fail(textKey)
    Account.Forget()
    notify(false, textKey)
end

function Account.HasServer()
    return Quorvel.AppConst.LoginServerIP ~= ""
end

-- Shows a user who is logging in that the server has to answer. If it doesn't, the user can try again.
local function waitForAnswer()
    if isInGame then return end
    waits = waits + 1
    LuaHelper.GetPanelManager():ShowWait("OnSendConnect")
end

local function connect()
    if not Account.HasServer() then return end
    Account.isOnMatchServer = false
    waitForAnswer()
    net():SendConnectLoginServer(Quorvel.AppConst.LoginServerIP, Quorvel.AppConst.LoginServerPort)
end

-- Asks the login server for the game servers. `listener` gets the outcome of this and of each login.
function Account.Connect(listener)
    Account.Forget()
    net().Logout = false -- lost connections are restored from now on
    notify = listener or notify
    connect()
end

function Account.Servers()
    return servers
end

local function greet()
    user.nonce = crypt.hexencode(crypt.randomkey() .. crypt.randomkey())
    send(kHello, user.name, user.nonce)
end

-- Logs in at `chosen`, one of Account.Servers(). The connection is a new one, so that no answer to an earlier attempt
-- can arrive on it.
function Account.Login(name, password, chosen)
    user, server = {name = name, password = password, server = chosen}, nil
    connect()
end

-- Called when a connection has been made, for the first time or again.
function Account.OnConnected()
    if user then greet() else send(kServers) end
end

local function connectToGameServer(inBackground)
    waitForAnswer()
    net():SendConnectTo(server.host, server.port, inBackground)
end

local function goToGameServer()
    server = user.server
    local root = LuaHelper.GetMainManager()
    root.IP, root.port, root.ServerID, root.ServerName = server.host, server.port, server.id, server.name
    connectToGameServer(false)
end

-- Connects to the user's server again: the connection was lost, never made, or led to a match server.
function Account.Reconnect(inBackground)
    Account.isOnMatchServer = false
    if server then connectToGameServer(inBackground) else connect() end
end

-- Called when the user wants to try again because an answer hasn't come. If the game server is silent, the user can
-- choose another one.
function Account.TryAgain()
    waits = math.max(waits - 1, 0) -- that wait is over
    if server then Account.Connect() else connect() end
end

local function enterGame()
    local root = LuaHelper.GetMainManager()
    if isInGame then
        root:ReconnectGameServerSuccess(true)
    else
        isInGame, net().Logout = true, false
        Quorvel.AppConst.UserId = user.name -- for reports to the log service
        root:UpdateLogUserInfo {userName = user.name, userLevel = 1}
        root:LoginSuccess(true, user.name, user.password)
        root:ConnectGameServerSuccess(true)
    end
    root:StarHeartBeat()
    Account.AskForTeam()
end

-- Messages from the servers
local answers = {}

answers[kServers] = function(message)
    servers = {}
    for _ = 1, message:ReadByte() do
        local info = {id = message:ReadInt(), name = message:ReadString(), state = 1, partitionID = 1}
        info.host, info.port = message:ReadString(), message:ReadInt()
        servers[#servers + 1] = info
        LuaHelper.GetMainManager():AddServerInfo(info)
    end
    notify(true)
end

answers[kChallenge] = function(message)
    if not user then return end
    user.challenge = message:ReadString()
    waitForAnswer()
    send(kProof, proof("client"))
end

answers[kWelcome] = function(message)
    if not user or not user.challenge or message:ReadString() ~= proof("server") then return fail("Login_WrongServer") end
    local key = crypt.hmac_sha256(user.password, "key" .. user.nonce .. user.challenge)
    net():BeginEncrypt(key, #key)
    if server then enterGame() else goToGameServer() end
end

answers[kRefused] = function()
    LuaHelper.GetMainManager():LoginSuccess(false, "", "")
    fail("Login_WrongPassword")
end

answers[kTeam] = function(message)
    local root = LuaHelper.GetMainManager()
    local team = require("logic/Squads").Home()
    team.Name = message:ReadString()
    root:SetWaitLoginMsg(false)
    root:DispatchTeamData(team, false)
end

answers[kTime] = function(message)
    LuaHelper.GetMainManager():SyncTimeFunc(message:ReadString(), message:ReadString(), message:ReadInt())
end

answers[kLogout] = function()
    Account.Forget()
    net().Logout = true
    LuaHelper.GetGameSDKManager():OnServerLogOutCallBack()
end

function Account.OnMessage(id, message)
    local answer = answers[id]
    if not answer then return false end
    for _ = 1, waits do LuaHelper.GetPanelManager():CloseWait("OnSendConnect") end
    waits = 0
    answer(message)
    return true
end

function Account.IsInGame()
    return isInGame
end

-- True if the user has never played with this account on this machine. From then on the account counts as known.
function Account.IsFirstTime()
    local key = isInGame and "Known_" .. user.name
    if not key or Settings.GetInt(key) == 1 then return false end
    Settings.SetInt(key, 1)
    return true
end

function Account.AskForTeam()
    if Account.isOnMatchServer then return Account.Reconnect(true) end -- asks for the team, too
    send(kTeam)
end

function Account.AskForTime()
    send(kTime, string.format("%.0f", LuaHelper.GetMainManager():GetClientTimeStampms()))
end

function Account.Logout()
    send(kLogout)
end

return Account
