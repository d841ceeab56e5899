-- The story of the evening before the season: the user decides from where to shoot, and who comes to training.

local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local kShirt, kCrest, kCaptain = 1, 2, 1006
-- The user's two decisions: their seconds on the timeline and their lines in the conversation.
local kShotDecision, kNewcomerDecision = {time = 8, line = 3}, {time = 16, line = 7}

local Arrival = {}

local function dress(actor, player, isCaptain)
    local body, look = actor:Find("Body"):GetComponent("PlayerHumanoidInfo"), PlayerModelInfo.New()
    body:Init()
    look.humanoidInfo, look.headModel = body, actor:Find("Head/head").transform
    LuaHelper.GetPlayerModelManager():ShowPlayerModel(look, player, "", kShirt, kCrest, isCaptain)
    body.gameObject:GetComponent("Animation"):Play("idle")
end

-- Returns the configuration of a player who can be introduced: one whom a user has made, or one who comes with the
-- game.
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
        -- The numbers say how shiny the head, the body and the shirt are.
        self.story:BindingActor(actor, actor:Find("Head"), actor:Find("Body"), 0.3, 0.2, 0.1)
    end
    self.director:Play()
end

function Arrival:Actor(name)
    return self.gameObject:Find("ActorPlayer/" .. name)
end

-- Lets the user go on after the given number of seconds. Earlier clicks may still have been meant for the menu.
function Arrival:Unblock(seconds)
    Routine.Start(function()
        Routine.WaitSeconds(tonumber(seconds))
        if not IsNull(self.story) then self.story:SetContinueBlock(true) end
    end)
end

-- Jumps to a line of the conversation, and to its time on the timeline.
function Arrival:GoTo(point)
    self.story:TimeTravel(point.time, point.line)
end

-- Skips everything up to the user's next decision.
function Arrival:SkipToNextNode()
    self:GoTo(kShotDecision)
end

function Arrival:HideSkip()
    self.story.bindingItems.skipButton:SetActive(false)
end

-- Fills the card on which the user chooses a player.
function Arrival:ShowOptions()
    local models = LuaHelper.GetPlayerModelManager()
    self.card, self.portraits = self.gameObject:Find("SceneFaderCanvas/DialogRoot/Choice(Clone)"), {}
    for id = 1, 3 do
        local npc = ConfigMgr.GetLineForCS(id, "RPNPC")
        local player = playerOf(npc)
        local option = self.card:Find("UI/Option" .. id - 1)
        local function write(path, text) option:Find(path):GetComponent("Label").text = text end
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
        self:GoTo(kNewcomerDecision)
    end)
end

-- The back key returns from the card. Returns false if no card is open.
function Arrival:Back()
    if not self.portraits then return false end
    self.card:Find("UI/Return"):GetComponent("Button"):Click()
    return true
end

function Arrival:CloseOptions()
    for _, portrait in ipairs(self.portraits or {}) do LuaHelper.GetPlayerModelManager():RecylePlayerModel(portrait) end
    self.portraits = nil
end

-- Continues after the user's choice, with the line of the chosen player.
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

-- Called when the last line has been read.
function Arrival:CheckClose()
    Panels.Close("Dialogue")
end
Arrival.Close = Arrival.CheckClose

-- Called when the stage is destroyed, without `self`.
function Arrival.OnDestroy()
end

return Arrival
