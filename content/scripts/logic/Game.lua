-- What the application tells the scripts.

Game = {}

function Game.OnDestroy()
end

function Game.ResumeMatchLoading()
end

-- At the first start; the user may choose something else later.
function Game.SetDefaultGraphics(deviceModel)
    MatchSetting.Instance:SetQualitySettings(1)
end
