-- Tells a story. Its stage is the prefab "Stage" of its UI package, its table the script of the same name in "logic".

local Dialogue = Panels.New("Dialogue", "Dialogue", "Match", "Appearance5", "Arrival")

function Dialogue:Start()
    self.stage = Prefab.Load("ui://Arrival/Stage"):Instantiate()
    self.stage:Find("SceneFaderCanvas"):GetComponent("Canvas").order = self.canvas.order
    self.story = setmetatable({}, {__index = require "logic/Arrival"}) -- nothing of the last time stays
    self.stage:GetComponent("DialogueHelper"):Init(self.story, nil)
end

function Dialogue:OnDestroy()
    self.story:CloseOptions()
    self.stage:Destroy()
end

return Dialogue
