-- Tells the story of the given name, or "Arrival". Its stage is the prefab "Stage" of its UI package, its logic the
-- script of the same name in "logic".

local Dialogue = Panels.New("Dialogue", "Dialogue", "Match", "Appearance5")
Dialogue.story = {} -- remains if the story can't be loaded, so that the user can leave the menu

function Dialogue:Start(name)
    name = name or "Arrival"
    self.packages = {unpack(self.packages)} -- keeps the story's package loaded while the menu is open
    table.insert(self.packages, name)
    LuaHelper.GetAtalsManager():AddPackage(name, "canvas_" .. name:lower(), self.name)
    self.stage = Prefab.Load("ui://" .. name .. "/Stage"):Instantiate()
    self.stage:Find("SceneFaderCanvas"):GetComponent("Canvas").order = self.canvas.order
    -- A new table, so that nothing is left from the last time.
    self.story = setmetatable({}, {__index = require("logic/" .. name)})
    self.stage:GetComponent("DialogueHelper"):Init(self.story, nil)
end

function Dialogue:Back()
    if not (self.story.Back and self.story:Back()) then Panels.Close("Dialogue") end
end

function Dialogue:OnDestroy()
    if self.story.CloseOptions then self.story:CloseOptions() end
    if not IsNull(self.stage) then self.stage:Destroy() end -- it no longer exists if the game is ending
end

return Dialogue
