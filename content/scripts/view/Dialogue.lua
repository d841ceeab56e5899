-- Tells a story. Its stage is the prefab "Stage" of its UI package, its table the script of the same name in "logic".

local Dialogue = Panels.New("Dialogue", "Dialogue", "Match", "Appearance5", "Arrival")

function Dialogue:Start()
    self.stage = Prefab.Load("ui://Arrival/Stage"):Instantiate()
    self.stage:Find("SceneFaderCanvas"):GetComponent("Canvas").order = self.canvas.order
    self.story = setmetatable({}, {__index = require "logic/Arrival"}) -- nothing of the last time stays
    self.stage:GetComponent("DialogueHelper"):Init(self.story, nil)
end

function Dialogue:Back()
    if not self.story:Back() then Panels.Close("Dialogue") end
end

function Dialogue:OnDestroy()
    self.story:CloseOptions()
    if not IsNull(self.stage) then self.stage:Destroy() end -- the game may end
end

return Dialogue
