-- The menu for the next match: its kind, its difficulty, and the server for a match with a rival.

local MatchKinds = require "logic/MatchKinds"
local getText = LTLocalization.GetText

local Match = Panels.New("Match")

local kColumns = 3
local kServer = "MatchServer" -- the setting that keeps the last server's address

function Match:Start()
    self:SetHeader("Match_Title", {"Match_Computer", "Match_Online"})
    self:AddKinds()
    local match, setting = Game.match, MatchSetting.Instance
    local sides = {{0, getText("Match_Home")}, {1, getText("Match_Away")}}
    self:AddChoice("Computer/Choices", "Match_Side", sides, match.side, function(side) match.side = side end)
    local levels = {}
    for level in ipairs(Game.difficulties) do levels[level] = {level, getText("Match_Level" .. level)} end
    self:AddChoice("Computer/Choices", "Match_Difficulty", levels, setting.MatchDifficulty,
        function(level) setting:SetMatchDifficulty(level) end)
    self:OnClick("Computer/Play", "Main_Play", Game.PlayNext)

    self:SetText("Online/Help", "Match_OnlineHelp")
    self:SetText("Online/AddressName", "Match_Address")
    self:Get("Online/Address", "TextField").text = Settings.GetString(kServer)
    local side = 0
    self:AddChoice("Online/Choices", "Match_Side", sides, side, function(chosen) side = chosen end)
    self:OnClick("Online/Join", "Match_Join", function()
        local address = self:Get("Online/Address", "TextField").text
        Settings.SetString(kServer, address)
        Game.Join(address, side)
    end)
end

function Match:AddKinds()
    local buttons = {}
    local function choose(name)
        Game.match.kind = name
        for kind, button in pairs(buttons) do button.isOn = kind == name end
    end
    local place = "Computer/Kinds/content"
    for index, kind in ipairs(MatchKinds) do
        local column = (index - 1) % kColumns
        local object = self:Add("Kind", place, kind.name)
        object.transform.localPosition = Vector3.New(272 * column, -80 * (index - 1 - column) / kColumns, 0)
        buttons[kind.name] = object:GetComponent("Button")
        self:OnClick(place .. "/" .. kind.name, kind.title, function() choose(kind.name) end)
    end
    self:Get(place, "Widget").size = Vector2.New(800, 80 * math.ceil(#MatchKinds / kColumns) - 16)
    choose(Game.match.kind)
end

return Match
