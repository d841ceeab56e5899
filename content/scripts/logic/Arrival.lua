-- The story of the evening before the season: the user decides how he will shoot, and who comes to training.

local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local kShirt, kCrest, kCaptain = 1, 2, 1006
local kQuestion, kPlace = {time = 8, line = 3}, {time = 16, line = 7} -- where the timeline and the conversation meet

local Arrival = {}

local function dress(actor, player, isCaptain)
    local body, look = actor:Find("Body"):GetComponent("PlayerHumanoidInfo"), PlayerModelInfo.New()
    body:Init()
    look.humanoidInfo, look.headModel = body, actor:Find("Head/head").transform
    LuaHelper.GetPlayerModelManager():ShowPlayerModel(look, player, "", kShirt, kCrest, isCaptain)
    body.gameObject:GetComponent("Animation"):Play("idle")
end

-- What he is like who can be introduced: one whom a user has made, or who comes with the game.
local function playerOf(npc)
    return ConfigMgr.GetLineForCS(npc.PlayerID, npc.PlayerID < 5000 and "PlayerDiy" or "PlayerBasic")
end

function Arrival:Start()
    self.story = self.gameObject:GetComponent("DialogueHelper")
    self.director = self.story:InitTimeLine(self.gameObject, "Arrival", "Evening", 0)
    for _, player in ipairs(Squads.Home().PlayerData) do
        local actor = self:Actor(player.LastName:match("^%S+"))
        if actor then dress(actor, player, player.DatabaseID == kCaptain) end
    end
    for _, name in ipairs {"Ansel", "Rasko"} do
        local actor = self:Actor(name)
        self.story:BindingActor(actor, actor:Find("Head"), actor:Find("Body"), 0.3, 0.2, 0.1)
    end
    self.director:Play()
end

function Arrival:Actor(name)
    return self.gameObject:Find("ActorPlayer/" .. name)
end

-- After a moment the user can go on: what he still clicks in the menu isn't meant for the story.
function Arrival:Unblock(seconds)
    Routine.Start(function()
        Routine.WaitSeconds(tonumber(seconds))
        if not IsNull(self.story) then self.story:SetContinueBlock(true) end
    end)
end

-- Leads to a line, and the timeline to what is said there.
function Arrival:GoTo(place)
    self.story:TimeTravel(place.time, place.line)
end

-- The user wants to hear no more before he has to decide something.
function Arrival:SkipToNextNode()
    self:GoTo(kQuestion)
end

function Arrival:HideSkip()
    self.story.bindingItems.skipButton:SetActive(false)
end

-- Fills the card on which he chooses.
function Arrival:ShowOptions()
    local models = LuaHelper.GetPlayerModelManager()
    self.card, self.portraits = self.gameObject:Find("SceneFaderCanvas/DialogRoot/Choice(Clone)"), {}
    for id = 1, 3 do
        local npc = ConfigMgr.GetLineForCS(id, "RPNPC")
        local player = playerOf(npc)
        local option = self.card:Find("UI/Option" .. id - 1)
        local function write(place, text) option:Find(place):GetComponent("Label").text = text end
        write("Name", npc.NPCName)
        write("Skill", npc.SkillName)
        write("Rating/Power", tostring(player.BaseStat))
        write("Position", getText(LuaHelper.GetConfigManager():GetTable():GetPlayerRoleByID(player.Role[1]).Role))
        local portrait = models:GetPlayerModel(0, 0)
        models:ShowPlayerModel(portrait, player, "", kShirt, kCrest)
        portrait.image.gameObject:SetParent(option:Find("Photo/Portrait"), false)
        self.portraits[id] = portrait
    end
    self.card:Find("UI/Title"):GetComponent("Label").text = getText("Arrival_Who")
    self.card:Find("UI/Title"):GetComponent("Button"):OnClick(function()
        self:CloseOptions()
        self.card:Destroy()
        self:GoTo(kPlace)
    end)
end

-- The back key leads back from the card. False when there is none.
function Arrival:Back()
    if not self.portraits then return false end
    self.card:Find("UI/Return"):GetComponent("Button"):Click()
    return true
end

function Arrival:CloseOptions()
    for _, portrait in ipairs(self.portraits or {}) do LuaHelper.GetPlayerModelManager():RecylePlayerModel(portrait) end
    self.portraits = nil
end

-- He has chosen. Each player has a line of his own.
function Arrival:UpdateStoryByID(line, player)
    self:CloseOptions()
    self:GoTo {time = 20.5, line = line}
end

function Arrival:Welcome(id)
    local actor = self:Actor("Newcomer")
    dress(actor, playerOf(ConfigMgr.GetLineForCS(tonumber(id), "RPNPC")))
    local movements = actor:GetComponent("ActorAnimatorController")
    movements:Init("Player", {"loosen"})
    movements:Play("loosen")
end

-- The last line has been read.
function Arrival:CheckClose()
    Panels.Close("Dialogue")
end
Arrival.Close = Arrival.CheckClose

-- Called without the table.
function Arrival.OnDestroy()
end

return Arrival
