-- The user's eleven: who plays where, how, and who takes the set pieces.

local OwnSquad = require "logic/OwnSquad"
local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local Squad = Panels.New("Squad")
Squad.choiceRow = "ChoiceRow"

local colours, kFill = Panels.colours, Colour.New(0.36, 0.72, 1, 0.4)

function Squad:Start()
    self:SetHeader("Squad_Title", {"Squad_LineUp", "Squad_SetPieces"})
    local plan = OwnSquad.plan
    local function addChoice(place, part, options)
        self:AddChoice(place, "Squad_" .. part, options, plan[part], function(value)
            plan[part] = value
            self:Change()
        end)
    end
    local formations, tactics, players = {}, {}, {}
    for index, name in ipairs(Squads.formationNames) do formations[index] = {name, name} end
    for index, tactic in ipairs(LuaHelper.GetConfigManager():GetTable().TeamTactic) do
        tactics[index] = {tactic.ID, getText(tactic.FormationName)}
    end
    for index, player in ipairs(Squads.Home(plan).PlayerData) do players[index] = {player.DatabaseID, player.LastName} end
    addChoice("LineUp/Choices", "formation", formations)
    addChoice("LineUp/Choices", "tactic", tactics)
    for _, part in ipairs {"captain", "penalties", "freeKicks", "corners"} do
        addChoice("SetPieces/Choices", part, players)
    end

    for order = 1, #plan.order do
        self:Add("Man", "Pitch/Men", "Man" .. order)
        self:OnClick("Pitch/Men/Man" .. order, nil, function() self:Touch(order) end)
    end
    self.shown = 10 -- the centre forward, in most formations
    self:ShowMen()
end

function Squad:Change()
    OwnSquad.Save()
    self:ShowMen()
end

-- Touching two players one after the other makes them change places.
function Squad:Touch(order)
    local first, men = self.touched, OwnSquad.plan.order
    self.touched, self.shown = not first and order or nil, order
    if first and first ~= order then
        men[first], men[order] = men[order], men[first]
        OwnSquad.Save()
    end
    self:ShowMen()
end

function Squad:ShowMen()
    self.players = Squads.Home(OwnSquad.plan).PlayerData
    for order, spot in ipairs(Squads.GetSpots(OwnSquad.plan.formation)) do
        local man, player = self:Get("Pitch/Men/Man" .. order), self.players[order]
        local function label(place) return man:Find(place):GetComponent("Label") end
        local along = order == 1 and spot.along or 9 + 0.9 * spot.along -- clear of the keeper's name
        man.transform.localPosition = Vector3.New(3.1 * along, 2.7 * spot.across, 0)
        man:Find("Ring"):SetActive(order == self.touched)
        man:Find("Shirt"):GetComponent("Image").colour = order == 1 and colours.chalk or colours.azure
        label("Shirt/Number").text = player.Number
        label("Name").text = player.LastName:match("%S+$")
        label("Name").colour = order == self.shown and colours.sun or colours.chalk
        local below = order == self.touched and -44 or -34 -- clear of the ring
        man:Find("Name").transform.localPosition = Vector3.New(0, below, 0)
    end
    self:ShowPlayer(self.players[self.shown])
end

function Squad:ShowPlayer(player)
    self:Get("LineUp/Player/Name", "Label").text = player.LastName
    self:SetText("LineUp/Player/Role", "Role_" .. player.CurroleName)
    self:Get("LineUp/Player/Rating", "Label").text = tostring(player.BaseStat)

    -- The figures go round clockwise, the corners of the chart anticlockwise from the top.
    local corners = {}
    for index, figure in ipairs(Squads.GetFigures(player)) do
        local row = index % 3 == 1 and " " or "\n"
        self:Get("LineUp/Player/Chart/Figure" .. index, "Label").text =
            "[color=#bbd3da]" .. getText("Squad_" .. figure.name) .. "[/color]" .. row .. figure.value
        corners[(7 - index) % 6 + 1] = figure.value / 100
    end
    LuaHelper.DrawRegularPolygon(self:Get("LineUp/Player/Chart/Shape", "Shape"), 6, corners, 3, kFill,
        colours.azure, kFill, 90)
end

return Squad
