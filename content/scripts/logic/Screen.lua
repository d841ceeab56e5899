-- A prefab over all that is shown, also while scenes change.

local Screen = {}
Screen.__index = Screen

-- Higher orders cover lower ones.
function Screen.Open(prefab, order)
    local object = SceneObject.Create(prefab:match("[^/]*$"))
    object:SurviveLoads()
    local canvas = Canvas.AddTo(object)
    canvas.order = order
    canvas.camera = SceneObject.FindInScene("GuiCamera/Stage Camera"):GetComponent("Camera") -- that of all panels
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
