-- The main menu.

local Guide = require "view/Guide"
local MatchKinds = require "logic/MatchKinds"
local OwnSquad = require "logic/OwnSquad"
local Squads = require "logic/Squads"

local Main = Panels.New("Main")

-- The entries of the menu: each has a name (also for ./play --show), a text key, an icon and a function `open`. Without
-- that function the entry opens the menu of its name.
Main.entries = {
    Entries = { -- the column
        {name = "Play", text = "Main_Play", icon = "icon-goal", open = function() Game.PlayNext() end},
        {name = "Squad", text = "Main_Squad", icon = "icon-shirt"},
        {name = "Notice", text = "Main_Notices", icon = "icon-notice",
            open = function() LuaHelper.GetPanelManager():OpenNoticeView() end},
        {name = "Settings", text = "Main_Settings", icon = "icon-settings"},
        {name = "Leave", text = "Main_Leave", icon = "icon-leave"},
    },
    More = { -- the row below
        {name = "Guide", text = "Main_Guide", icon = "icon-coach", open = function() Guide.Begin(1) end},
        {name = "Map", text = "Main_Map", icon = "icon-map"},
        {name = "Cards", text = "Main_Cards", icon = "icon-switch"},
        {name = "Films", text = "Main_Films", icon = "icon-replay"},
        {name = "Dialogue", text = "Main_Dialogue", icon = "icon-chat"},
    },
    Next = {{name = "Match"}}, -- a button in the part about the next match
}

function Main.Find(name)
    local names = {}
    for _, entries in pairs(Main.entries) do
        for _, entry in ipairs(entries) do
            if entry.name == name then return entry end
            names[#names + 1] = entry.name
        end
    end
    table.sort(names)
    error(("The main menu has no entry %s. It has %s"):format(name, table.concat(names, ", ")), 0)
end

-- Does the same as a click on the entry.
function Main.Enter(name)
    local entry = Main.Find(name)
    if entry.open then entry.open() else Panels.Open(name) end
end

function Main:Start()
    for index, entry in ipairs(Main.entries.Entries) do
        local object = self:AddEntry(index == 1 and "MainEntry" or "Entry", "Entries", entry)
        object.transform.localPosition = Vector3.New(0, -80 * (index - 1), 0)
    end
    local more = Main.entries.More
    for index, entry in ipairs(more) do
        local widget = self:AddEntry("LowEntry", "More", entry):GetComponent("Widget")
        widget.anchor, widget.anchorTo = Vector2.New((index - 1) / #more, 0.5), Vector2.New(index / #more, 0.5)
    end
    self:AddPlayer()
    self:SetText("Motto", "Main_Motto")
    self:SetText("Next/Title", "Main_Next")
    self:SetText("Next/Against", "Main_Against")
    self:OnClick("Next/Choose", "Main_Choose", function() Main.Enter("Match") end)
end

function Main:AddEntry(prefab, place, entry)
    local object = self:Add(prefab, place, entry.name)
    object:Find("sign"):GetComponent("Image").sprite = Sprite.Load("ui://Common/" .. entry.icon)
    self:OnClick(place .. "/" .. entry.name, entry.text, function() Main.Enter(entry.name) end)
    return object
end

-- Shows the best of the user's players.
function Main:AddPlayer()
    local models = LuaHelper.GetPlayerModelManager()
    self.model = models:GetPlayerModel(0, 0)
    models:ShowPlayerModel(self.model, TeamData.New(Squads.Home(OwnSquad.plan)))
    self.model.image.gameObject:SetParent(self:Get("Player"), false)
    self.model.rollGO.localPosition = Vector3.New(0, -0.9, 7.9) -- far enough away to show all of him
end

function Main:OnDestroy()
    LuaHelper.GetPlayerModelManager():RecylePlayerModel(self.model)
end

function Main:Back()
    Panels.Open("Leave")
end

-- The next match may have changed since the menu was last in front.
function Main:Show()
    for _, squad in ipairs {Game.MakeSquads()} do
        self:Get("Next/Name" .. squad.Side, "Label").text = squad.Name
        self:Get("Next/Crest" .. squad.Side, "Image").sprite = Sprite.Load(LuaHelper.GetMatchDataManager():GetTeamLogoUrl(squad.Icon))
    end
    self:SetText("Next/Kind", MatchKinds[Game.match.kind].title)
end

return Main
