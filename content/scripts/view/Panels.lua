-- Opens and closes the menus, and leads back from each to the one before it. A menu is a table in content/scripts/view
-- and a prefab of the same name; docs/scripts.md shows one.

local Login = require "view/Login"
local getText = LTLocalization.GetText

Panels = {}

-- Colours for what scripts draw: azure is the user's side, rose the other one, sun is what the user has chosen.
Panels.colours = {azure = Colour.New(0.36, 0.72, 1), rose = Colour.New(0.93, 0.49, 0.65), sun = Colour.New(1, 0.82, 0.25),
    chalk = Colour.New(0.96, 0.95, 0.91), mist = Colour.New(0.71, 0.78, 0.78)}

local kOrder = 100 -- of the first menu; the next ones lie above it
local kCoverOrder = 200
local kDoubleClick = 0.3 -- seconds in which a second click is still meant for the menu behind

local stack = {} -- the open menus, from the first to the one in front

-- The functions of every menu. A place is the path of an object below "UI" in the menu's prefab; a key is one of
-- content/texts.
local Panel = {}

-- Makes the table of a menu. Its UI packages follow the name, "Menu" and "Match" if there are none; the prefab is in
-- the first one. All of them stay loaded while the menu is open.
function Panels.New(name, ...)
    return setmetatable({name = name, packages = ... and {...} or {"Menu", "Match"}}, {__index = Panel})
end

-- Returns the object at a place, or its component of the given class.
function Panel:Get(place, class)
    local object = self.ui:Find(place) or error("The menu " .. self.name .. " has no " .. place, 2)
    return class and object:GetComponent(class) or object
end

function Panel:SetText(place, key)
    self:Get(place, "Label").text = getText(key)
end

function Panel:OnClick(place, key, action)
    local button = self:Get(place, "Button")
    if key then button.title = getText(key) end
    button:OnClick(action)
end

-- Copies a prefab of the package "Menu" to a place.
function Panel:Add(prefab, place, name)
    local object = Prefab.Load("ui://Menu/" .. prefab):Instantiate(self:Get(place))
    object.name = name or prefab
    return object
end

-- Fills the prefab "Header". With tabs the menu has a page for each of them.
function Panel:SetHeader(key, tabs)
    self:SetText("Header/Title", key)
    self:OnClick("Header/Back", nil, Panels.Back)
    if not tabs then return end
    local pages, buttons, width = self.ui:GetComponent("Pages"), {}, 144
    local function choose(page)
        pages.selected = page - 1
        for index, button in ipairs(buttons) do button.isOn = index == page end
    end
    self:Get("Header/Line", "Widget").size = Vector2.New(#tabs * width, 2)
    self:Get("Header/Line"):SetActive(true)
    for page, tab in ipairs(tabs) do
        local object = Prefab.Load("ui://Common/Tab"):Instantiate(self:Get("Header/Tabs"))
        local widget = object:GetComponent("Widget")
        widget.size, widget.anchor = Vector2.New(width, 56), Vector2.New(1, 0.5)
        object.transform.localPosition = Vector3.New((page - #tabs) * width, 0, 0)
        buttons[page] = object:GetComponent("Button")
        buttons[page].title = getText(tab)
        buttons[page]:OnClick(function() choose(page) end)
    end
    choose(1)
end

-- Adds a row below the others at a place.
local function addRow(panel, prefab, place, key)
    local rows = panel:Get(place)
    local index = rows.childCount
    local row = panel:Add(prefab, place, key)
    row.transform.localPosition = Vector3.New(0, -index * row:GetComponent("Widget").size.y, 0)
    row:Find("Text"):GetComponent("Label").text = getText(key)
    row:Find("Line"):SetActive(index > 0) -- a line above each row but the first
    return row
end

-- Adds a row with a switch. The action gets true if the switch is on.
function Panel:AddSwitch(place, key, isOn, action)
    local row = addRow(self, "SwitchRow", place, key)
    local toggle = row:Find("Value"):GetComponent("Button")
    toggle.isOn = isOn
    toggle:OnSwitch(action)
    row:GetComponent("TouchArea"):OnClick(function() toggle:Click() end)
end

-- Adds a row with several options, each a value and its text. The action gets the chosen value.
function Panel:AddChoice(place, key, options, value, action)
    local selector = addRow(self, self.choiceRow or "SelectRow", place, key):Find("Value"):GetComponent("Selector")
    local texts = {}
    for index, option in ipairs(options) do
        texts[index] = option[2]
        if option[1] == value then selector.selected = index - 1 end
    end
    selector.options = texts
    selector:OnChange(function(index) action(options[index + 1][1]) end)
end

-- Returns the position of a menu in the stack, or nil if it isn't open.
local function find(name)
    for index, panel in ipairs(stack) do
        if panel.name == name then return index end
    end
end

-- Shows the menu in front. If that is a window, the menu behind it stays visible.
local function showFront()
    for index, panel in ipairs(stack) do panel.canvas.enabled = index == #stack or stack[index + 1].isWindow == true end
end

-- Creates the panel of a menu. `onCreate` gets the panel before its functions Start and Show are called. All of this
-- happens at once, because the caller may have stopped a match so that the menu can read it.
local function create(name, arguments, onCreate)
    local good, menu = pcall(require, "view/" .. name)
    if not good then return Util.LogError(menu) end

    local atlases = LuaHelper.GetAtalsManager()
    for _, package in ipairs(menu.packages) do atlases:AddPackage(package, "canvas_" .. package:lower(), name) end
    local panel = setmetatable({}, {__index = menu}) -- a new table, so that nothing is left from the last time
    panel.Start = showFront -- called in the next frame, when the panel is ready for keys and touches
    local function fill(_, canvas)
        panel.canvas, panel.ui = canvas, canvas.gameObject:Find(name .. "/UI")
        onCreate(panel)
        if menu.Start then menu.Start(panel, unpack(arguments)) end
        if panel.Show then panel:Show() end
    end
    LuaHelper.GetPanelManager():CreatePanel(menu.packages[1], name, name, panel, true, fill, 0)
end

local function remove(panel)
    LuaHelper.GetPanelManager():ClosePanel(panel.packages[1], panel.name)
    local atlases = LuaHelper.GetAtalsManager()
    for _, package in ipairs(panel.packages) do
        atlases:RemoveAltalsPackage(package, "canvas_" .. package:lower(), panel.name, true)
    end
end

-- Opens a menu. Its function Start gets the further arguments; Show is called then, and whenever the menu is in front
-- again. If the menu is already open, its function Renew gets the arguments instead, if it has one.
function Panels.Open(name, ...)
    local open = Panels.Find(name)
    if open then return open.Renew and open:Renew(...) end
    create(name, {...}, function(panel)
        panel.canvas.order = kOrder + #stack
        stack[#stack + 1] = panel
    end)
end

-- Returns the menu of that name, if it is open.
function Panels.Find(name)
    return stack[find(name)]
end

-- Shows a panel above all menus and returns it. The back key skips it; only Panels.Remove closes it.
function Panels.Cover(name)
    local cover
    create(name, {}, function(panel)
        cover = panel
        panel.canvas.order, panel.canvas.enabled = kCoverOrder, true
    end)
    return cover
end
Panels.Remove = remove

local function close(index)
    remove(table.remove(stack, index))
    Settings.Save() -- changes made in the menu survive even a crash
end

function Panels.Close(name)
    local index = find(name)
    if not index then return end
    close(index)
    local front = stack[#stack]
    if front and front.Show then front:Show() end
    showFront()
end

function Panels.CloseAll()
    while #stack > 0 do close(#stack) end
end

-- Closes the menu in front. Returns false if there is none behind it. If the menu has a function Back, calls that
-- instead.
function Panels.Back()
    local front = stack[#stack]
    if front and front.Back then return true, front:Back() end
    if #stack < 2 then return false end
    Panels.Close(stack[#stack].name)
    return true
end

-- The back key closes the menu in front, whoever has opened it. On controllers the same button shoots during a match,
-- so it doesn't close a menu that has just appeared. The menu's `rest` says for how many seconds.
FrameEvent:Add(function(seconds)
    local front = stack[#stack]
    if not front and not Login.IsOpen() then return end
    if front then
        front.age = (front.age or 0) + seconds
        front.ui:GetComponent("Widget").touchable = #stack == 1 or front.age > kDoubleClick
    end
    local isShot = front and front.age < (front.rest or 0)
    if Input.WasPressed("Escape") or Input.WasPressed("Pad b") and not isShot then
        LuaHelper.GetGameSDKManager():OnExit()
    end
end)
