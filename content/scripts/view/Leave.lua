-- Asks whether the user wants to leave the game or the current match.

local Leave = Panels.New("Leave")
Leave.isWindow = true

function Leave:Start(isMatch)
    self:SetText("Window/Title", isMatch and "Menu_LeaveAsked" or "Main_LeaveAsked")
    self:SetText("Window/Text", isMatch and "Menu_LeaveText" or "Main_LeaveText")
    self:OnClick("Window/Stay", "Main_Stay", Panels.Back)
    self:OnClick("Window/Leave", isMatch and "Menu_Leave" or "Main_Leave", function()
        if isMatch then LuaHelper.GetMainManager():LeaveMatch() else LuaHelper.GetGameSDKManager():ChannelSdkExit() end
    end)
end

return Leave
