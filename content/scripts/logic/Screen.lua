-- Shows a prefab above everything else, even while the scene changes.

local Screen = {}
Screen.__index = Screen

-- Screens with a higher order cover those with a lower one.
function Screen.Open(prefab, order)
    local object = SceneObject.Create(prefab:match("[^/]*$"))
    object:SurviveLoads()
    local canvas = Canvas.AddTo(object)
    canvas.order = order
    canvas.camera = SceneObject.FindInScene("GuiCamera/Stage Camera"):GetComponent("Camera") -- the camera of all panels
    return setmetatable({object = object, top = Prefab.Load(prefab):Instantiate(object)}, Screen)
end

function Screen:Get(part, component)
    return self.top:Find(part):GetComponent(component)
end

function Screen:SetText(part, key)
    self:Get(part, "Label").text = LTLocalization.GetText(key)
end

function Screen:Close()
    self.object:Destroy()
end

return Screen
