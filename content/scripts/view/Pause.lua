-- The menu of a match.

local Pause = Panels.New("Pause")
Pause.rest = 0.5 -- seconds in which the controller's back button is ignored; the same as in the prefab's ButtonMenu

-- `isRunning` is true if the match continues behind the menu, because only a time-out can stop it.
function Pause:Start(isRunning)
    local data = LuaHelper.GetMatchDataManager().MatchData
    self.mayTakeTimeout = isRunning and data:GetTeamData(Game.GetUserSide()):GetPauseApplyType(false) == 1
    self:Renew(isRunning)
    for side = 0, 1 do
        self:Get("Window/Crest" .. side, "Image").sprite = Sprite.Load(data:GetTeamData(side):GetTeamLogo())
    end
    self:OnClick("Window/GoOn", "Menu_GoOn", function() self:Back() end)
    if self.mayTakeTimeout then
        self:Get("Window", "Widget").size = Vector2.New(480, 548)
        self:OnClick("Window/TimeOut", "TimeOut", function()
            LuaHelper.SendMessageCommand("MatchPauseApply")
            self:Back()
        end)
    end
    self:OnClick("Window/Settings", "Main_Settings", function() Panels.Open("Settings") end)
    self:OnClick("Window/Leave", "Menu_Leave", function()
        local root = LuaHelper.GetMainManager()
        if root.isWatched then root:LeaveMatch() else Panels.Open("Leave", true) end -- spectators have nothing to lose
    end)
end

-- Called again when a goal is scored, or when a time-out begins or ends.
function Pause:Renew(isRunning)
    local data = LuaHelper.GetMatchDataManager().MatchData
    if not data then return end -- there is no match
    self:SetText("Window/Title", isRunning and "Menu_GoesOn" or "Menu_Paused")
    self:Get("Window/TimeOut"):SetActive(isRunning and self.mayTakeTimeout or false)
    self:Get("Window/Score", "Label").text = data:GetGoalCount(0) .. " – " .. data:GetGoalCount(1)
end

function Pause:Update()
    self:Get("Window/Clock", "Label").text = LuaHelper.GetMatchDataManager():GetFormatMatchTimeMs()
end

function Pause:Back()
    Panels.Close("Pause")
    LuaHelper.SendMessageCommand("MatchContinue")
end

return Pause
