-- Plays films. Most of them are shown inside the menu, but the film of a card draw covers it.

local Films = Panels.New("Films")

-- The film from the server is only listed if there is a server.
local films = {
    {name = "Opening", play = function(panel) panel.guide:Play("LoadVideo_cn.mp4", not MatchSetting.Instance.MusicMode, false) end},
    {name = "Television", play = function(panel)
        panel.television.gameObject:SetActive(true)
        panel.television:Play("Intro1.mp4")
    end},
    {name = "Lights", play = function(panel) panel:DrawCard("Intro2.mp4") end},
    {name = "Server", isAvailable = function() return Quorvel.AppConst.WebUrl ~= "" end, play = function(panel)
        panel.guide:PlayForURL("Guide.mp4", Quorvel.AppConst.WebUrl .. "Guide.mp4", not MatchSetting.Instance.MusicMode, false)
    end},
}

function Films:Start()
    self:SetHeader("Films_Title")
    self:SetText("Frame/Hint", "Films_Hint")
    self.guide, self.television = self:Get("Frame/Screen", "GuideVideo"), self:Get("Frame/Television", "TvVideo")
    for _, player in ipairs {self.guide, self.television} do player.finishCallback = function() self:Stop() end end
    local row = 0
    for _, film in ipairs(films) do
        if not film.isAvailable or film.isAvailable() then
            local button = self:Add("Entry", "List", film.name)
            button.transform.localPosition = Vector3.New(0, -80 * row, 0)
            button:GetComponent("Widget").size = Vector2.New(288, 64)
            button:Find("sign"):GetComponent("Image").sprite = Sprite.Load("ui://Common/icon-play")
            self:OnClick("List/" .. film.name, "Films_" .. film.name, function()
                self:Stop() -- ends the last film
                film.play(self)
            end)
            row = row + 1
        end
    end
end

function Films:Stop()
    self.guide:Stop()
    self.guide.videoBG:SetActive(false)
    self.television.gameObject:SetActive(false)
end

function Films:DrawCard(name)
    if self.drawing then return end
    local object = Prefab.Load("ui://Menu/CardFilm"):Instantiate(self.ui.parent)
    self.drawing = object:GetComponent("DrawCardVideo")
    self.drawing.finishCallback = function() self.drawing = nil end
    object:GetComponent("TouchArea"):OnClick(function() if self.drawing then self.drawing:NextItem() end end)
    self.drawing:Play(name, false)
end

return Films
