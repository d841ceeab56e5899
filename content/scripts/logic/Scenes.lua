-- What the application tells and asks the scripts on the way from scene to scene.

local Loading = require "logic/Loading"

local isMatchReady = false

-- News for whoever has something to do with them, by their names.
local listeners = {
    ChangeLoadingValue = Loading.Show,
    Login_Close = Loading.CloseSoon,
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

-- The main scene is nearly there.
function Game.EnterSceneMainPre()
end

-- 0 when no story waits for its user; negative as long as the server hasn't said so.
function Game.CanLoadStoryAsset()
    return 0
end

function Game.GetStoryAssetList()
    return {}
end

function Game.LeaveSceneMain()
end

function Game.LeaveSceneBattle()
    isMatchReady = false
    Loading.Close()
end

-- All that a match needs is there. It begins when its bar is full, or nobody would see the kick-off.
function Game.EnterSceneBattle()
    isMatchReady = true
end

-- So much of a match is loaded, in percent. With a rival the server is told so, too.
function Network.CSMatchLoading(side, percent)
    Loading.OpenMatch(percent)
    if percent < 100 or not isMatchReady then return end
    Loading.Close()
    LuaHelper.GetMainManager():EnterSceneBattle()
end
