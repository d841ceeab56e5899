-- Shows players as cards. The user drags three of them into the team; a click puts a card into the next free slot.

local Squads = require "logic/Squads"
local getText = LTLocalization.GetText

local Cards = Panels.New("Cards")

local kHand, kSlots, kWidth = 5, 3, 184

function Cards:Start()
    self:SetHeader("Cards_Title")
    self:SetText("Team/Hint", "Cards_Hint")
    self.players, self.team = Squads.Home().PlayerData, {}
    for slot = 1, kSlots do
        self:Get("Team/Slot" .. slot, "TouchArea"):OnDrop(function(index) self:Fill(slot, index) end)
    end
    for index = 1, kHand do
        local card = self:AddCard("Hand", index)
        card.transform.localPosition = Vector3.New(kWidth * (index - (kHand + 1) / 2), 0, 0)
        card:GetComponent("TouchArea"):OnPress(function(touch) self:Lift(index, touch) end)
        card:GetComponent("Button"):OnClick(function() self:Fill(self:FindSlot(), index) end)
    end
end

function Cards:AddCard(place, index)
    local player, card = self.players[#self.players - index + 1], self:Add("Card", place, "Card" .. index)
    local function label(part) return card:Find(part):GetComponent("Label") end
    label("Shirt/Number").text = player.Number
    label("Name").text = player.LastName:match("%S+$")
    label("Role").text = getText("Role_" .. player.CurroleName)
    label("Rating").text = tostring(player.BaseStat)
    return card
end

-- Lets a copy of the card follow the finger. The card itself stays until the copy is dropped on a slot.
function Cards:Lift(index, touch)
    local drag = LuaHelper.GetCardDragDropManagerInst()
    if drag.dragging then return end
    self.lifted = self:AddCard("Hand", index)
    self.lifted.name = "Lifted"
    drag:StartDrag(self.lifted, index, touch)
end

function Cards:Update()
    if not self.lifted or LuaHelper.GetCardDragDropManagerInst().dragging then return end
    self.lifted:Destroy() -- the user has let go of it
    self.lifted = nil
end

-- Returns the first empty slot, or slot 1 if none is empty.
function Cards:FindSlot()
    for slot = 1, kSlots do
        if not self.team[slot] then return slot end
    end
    return 1
end

-- Puts a card into a slot. The card that was there returns to the hand.
function Cards:Fill(slot, index)
    local before = self.team[slot]
    if before then
        before.card:Destroy()
        self:Get("Hand/Card" .. before.index):SetActive(true)
    end
    self.team[slot] = {index = index, card = self:AddCard("Team/Slot" .. slot, index)}
    self.team[slot].card:GetComponent("Widget").touchable = false
    self.team[slot].card:GetComponent("Button").isUsable = false
    self:Get("Hand/Card" .. index):SetActive(false)
    local count = 0
    for _ in pairs(self.team) do count = count + 1 end
    self:SetText("Team/Hint", count == kSlots and "Cards_Done" or "Cards_Hint")
end

function Cards:OnDestroy()
    LuaHelper.GetCardDragDropManagerInst():Cancel()
end

return Cards
