-- Holds a match.

local Pause = Panels.New("Pause")

function Pause:Start()
    local manager = LuaHelper.GetMatchDataManager()
    local data = manager.MatchData
    self:SetText("Window/Title", Game.match.isOnline and "Menu_LeaveOnline" or "Menu_Paused")
    self:Get("Window/Score", "Label").text = data:GetGoalCount(0) .. " – " .. data:GetGoalCount(1)
    self:Get("Window/Clock", "Label").text = manager:GetFormatMatchTimeMs()
    for side = 0, 1 do
        self:Get("Window/Crest" .. side, "Image").sprite = Sprite.Load(data:GetTeamData(side):GetTeamLogo())
    end
    self:OnClick("Window/GoOn", "Menu_GoOn", function() self:Back() end)
    self:OnClick("Window/Settings", "Main_Settings", function() Panels.Open("Settings") end)
    self:OnClick("Window/Leave", "Menu_Leave", function() LuaHelper.GetMainManager():LeaveMatch() end)
end

function Pause:Back()
    Panels.Close("Pause")
    LuaHelper.SendMessageCommand("MatchContinue")
end

return Pause
