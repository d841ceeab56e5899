-- The functions that the application calls when it changes the scene.

local Account = require "logic/Account"
local Loading = require "logic/Loading"
local Login = require "view/Login"

local isMatchReady = false

-- Handlers of the application's events, by name.
local listeners = {
    ChangeLoadingValue = Loading.Show,
    Login_Close = function()
        Login.Close()
        Loading.CloseWhenFull()
    end,
    PlaySound = function(path) LuaHelper.GetSoundManager():PlaySoundEffect(path, true) end, -- from guides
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

-- Called when the main scene is nearly loaded. Without a server, nothing answers the login that the application waits
-- for.
function Game.EnterSceneMainPre()
    if not Network.HasServer() then LuaHelper.GetMainManager():SetWaitLoginMsg(false) end
end

-- Returns 0 if no story waits for the user, or a negative number until the server has said so.
function Game.CanLoadStoryAsset()
    return 0
end

-- Returns the packages of the story that waits.
function Game.GetStoryAssetList()
    return {"canvas_dialogue", "canvas_appearance5", "canvas_arrival"}
end

-- Called when the server has a newer version of the game.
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

-- Called when the connection is lost or can't be made while a match is loaded or a story is told.

function Game.PauseMatchLoading()
    Network.isJoining = false
end

function Game.DestroyConversation()
end

function Game.ClosePanel(name)
    if name == "MatchLoading" then Loading.Close() else Panels.Close(name) end
end

-- Called when the user logs in again.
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

-- Called when everything that a match needs is loaded. The match begins when the bar is full, so that the user sees the
-- kick-off.
function Game.EnterSceneBattle()
    isMatchReady = true
    Loading.ShowMatch(100)
end

-- Called when more of a match has been loaded, in per cent.
function Network.CSMatchLoading(side, percent)
    Loading.ShowMatch(percent)
    if percent < 100 or not isMatchReady then return end
    LuaHelper.GetMainManager():EnterSceneBattle()
    Routine.Start(function() -- waits until the first tick has put everybody in place
        Routine.WaitSeconds(0.1)
        if isMatchReady then Loading.Close() end
    end)
end
