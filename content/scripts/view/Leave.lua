-- Asks whether the user wants to leave the game.

local Leave = Panels.New("Leave")
Leave.isWindow = true

function Leave:Start()
    self:SetText("Window/Title", "Main_LeaveAsked")
    self:SetText("Window/Text", "Main_LeaveText")
    self:OnClick("Window/Stay", "Main_Stay", Panels.Back)
    self:OnClick("Window/Leave", "Main_Leave", function() LuaHelper.GetGameSDKManager():ChannelSdkExit() end)
end

return Leave
