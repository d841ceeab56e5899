-- What the application tells and asks the scripts on the way from scene to scene.

local Account = require "logic/Account"
local Loading = require "logic/Loading"
local Login = require "view/Login"

local isMatchReady = false

-- News for whoever has something to do with them, by their names.
local listeners = {
    ChangeLoadingValue = Loading.Show,
    Login_Close = function()
        Login.Close()
        Loading.CloseSoon()
    end,
    PlaySound = function(path) LuaHelper.GetSoundManager():PlaySoundEffect(path, true) end, -- of guides
}

function Game.EventBrocast(event, ...)
    local listen = listeners[event]
    if listen then listen(...) end
end

function Game.ShowLoadingPanel()
    Loading.Open()
end

function Game.GetLoadProgressBar()
    return Loading.Bar()
end

function Game.CloseLoading()
    Loading.Close()
end

-- The main scene is nearly there. Without a server nobody answers a login.
function Game.EnterSceneMainPre()
    if not Network.HasServer() then LuaHelper.GetMainManager():SetWaitLoginMsg(false) end
end

-- 0 when no story waits for its user; negative as long as the server hasn't said so.
function Game.CanLoadStoryAsset()
    return 0
end

-- The packages of the story that waits.
function Game.GetStoryAssetList()
    return {"canvas_dialogue", "canvas_appearance5", "canvas_arrival"}
end

-- The server has a newer version of the game.
function Game.ShowVersionUpdateWindow()
    LuaHelper.SendMessageCommand("ShowUpdateWindow")
end

function Game.SceneMainReconnect()
end

function Game.LeaveSceneMain()
    LuaHelper.GetSoundManager():CloseBacksound()
    require("view/Guide").Leave()
    Panels.CloseAll()
end

-- The connection is lost, or didn't come, while a match is loaded, or a story is told.

function Game.PauseMatchLoading()
    Network.isJoining = false
end

function Game.DestroyConversation()
end

function Game.ClosePanel(name)
    if name == "MatchLoading" then Loading.Close() else Panels.Close(name) end
end

-- The user logs in again.
function Game.ReloadModule()
    isMatchReady = false
    Account.Forget()
end

function Game.LeaveSceneBattle()
    Network.LeaveSide()
    Panels.CloseAll()
    Game.FinishMatch()
    isMatchReady = false
    Loading.Close()
end

-- All that a match needs is there. It begins when its bar is full, or nobody would see the kick-off.
function Game.EnterSceneBattle()
    isMatchReady = true
    Loading.ShowMatch(100)
end

-- So much of a match is loaded, in percent. With a rival the server is told so, too.
function Network.CSMatchLoading(side, percent)
    Loading.ShowMatch(percent)
    if percent < 100 or not isMatchReady then return end
    LuaHelper.GetMainManager():EnterSceneBattle()
    Routine.Start(function() -- its first tick puts all where they begin
        Routine.WaitSeconds(0.1)
        if isMatchReady then Loading.Close() end
    end)
end
