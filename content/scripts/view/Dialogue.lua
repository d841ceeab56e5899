-- Tells a story. The story's stage is the prefab "Stage" of its UI package, its logic the script of the same name in
-- "logic".

local Dialogue = Panels.New("Dialogue", "Dialogue", "Match", "Appearance5", "Arrival")

function Dialogue:Start()
    self.stage = Prefab.Load("ui://Arrival/Stage"):Instantiate()
    self.stage:Find("SceneFaderCanvas"):GetComponent("Canvas").order = self.canvas.order
    -- A new table, so that nothing is left from the last time.
    self.story = setmetatable({}, {__index = require "logic/Arrival"})
    self.stage:GetComponent("DialogueHelper"):Init(self.story, nil)
end

function Dialogue:Back()
    if not self.story:Back() then Panels.Close("Dialogue") end
end

function Dialogue:OnDestroy()
    self.story:CloseOptions()
    if not IsNull(self.stage) then self.stage:Destroy() end -- it no longer exists if the game is ending
end

return Dialogue
