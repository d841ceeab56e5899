-- Opens and closes the menus and knows the way back. A menu is a table in content/scripts/view with a prefab of its
-- name; docs/scripts.md shows one.

local Login = require "view/Login"
local getText = LTLocalization.GetText

Panels = {}

-- The colours of the screens that scripts paint with: azure is the user's side, rose the other one, sun what he has chosen.
Panels.colours = {azure = Colour.New(0.36, 0.72, 1), rose = Colour.New(0.93, 0.49, 0.65), sun = Colour.New(1, 0.82, 0.25),
    chalk = Colour.New(0.96, 0.95, 0.91), mist = Colour.New(0.71, 0.78, 0.78)}

local kOrder = 100 -- of the first menu; the next ones lie above it
local kCoverOrder = 200
local kDoubleClick = 0.3 -- seconds in which the second click of a double one is still meant for the menu behind

local way = {} -- the open menus, from the first to the one in front

-- What every menu can do. A place is the path of an object below "UI" in its prefab; a key is one of content/texts.
local Panel = {}

-- The prefab lies in the first of these UI packages; without any in "Menu". All of them are there while the menu is open.
function Panels.New(name, ...)
    return setmetatable({name = name, packages = ... and {...} or {"Menu", "Match"}}, {__index = Panel})
end

-- The object at a place, or its component of that class.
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

-- Sets what the prefab "Header" shows. With tabs the menu has a page for each of them.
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

-- The next row of a place.
local function addRow(panel, prefab, place, key)
    local rows = panel:Get(place)
    local index = rows.childCount
    local row = panel:Add(prefab, place, key)
    row.transform.localPosition = Vector3.New(0, -index * row:GetComponent("Widget").size.y, 0)
    row:Find("Text"):GetComponent("Label").text = getText(key)
    row:Find("Line"):SetActive(index > 0) -- between two of them
    return row
end

-- A row with a switch. The action gets whether it is on.
function Panel:AddSwitch(place, key, isOn, action)
    local row = addRow(self, "SwitchRow", place, key)
    local toggle = row:Find("Value"):GetComponent("Button")
    toggle.isOn = isOn
    toggle:OnSwitch(action)
    row:GetComponent("TouchArea"):OnClick(function() toggle:Click() end)
end

-- A row with several options, each a value and its text. The action gets the value.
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

local function find(name)
    for place, panel in ipairs(way) do
        if panel.name == name then return place end
    end
end

-- Behind a window the menu before it is still seen.
local function showFront()
    for place, panel in ipairs(way) do panel.canvas.enabled = place == #way or way[place + 1].isWindow == true end
end

-- Makes the panel of a menu. `place` gets it before its functions Start and Show are called, but all of that happens at
-- once: who opens a menu may hold a match for it to read.
local function create(name, arguments, place)
    local good, menu = pcall(require, "view/" .. name)
    if not good then return Util.LogError(menu) end

    local atlases = LuaHelper.GetAtalsManager()
    for _, package in ipairs(menu.packages) do atlases:AddPackage(package, "canvas_" .. package:lower(), name) end
    local panel = setmetatable({}, {__index = menu}) -- nothing of the last time stays
    panel.Start = showFront -- with the next frame, when keys and fingers find it ready
    local function fill(_, canvas)
        panel.canvas, panel.ui = canvas, canvas.gameObject:Find(name .. "/UI")
        place(panel)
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

-- The menu's function Start gets what else is given; Show is called then and whenever the menu is in front again. A menu
-- is open once: when it is asked for again, its function Renew gets that, if it has one.
function Panels.Open(name, ...)
    local open = Panels.Find(name)
    if open then return open.Renew and open:Renew(...) end
    create(name, {...}, function(panel)
        panel.canvas.order = kOrder + #way
        way[#way + 1] = panel
    end)
end

-- The menu of that name, if it is open.
function Panels.Find(name)
    return way[find(name)]
end

-- Shows something over all menus that is no stop on the way back, and gives it. Only Panels.Remove takes it away.
function Panels.Cover(name)
    local cover
    create(name, {}, function(panel)
        cover = panel
        panel.canvas.order, panel.canvas.enabled = kCoverOrder, true
    end)
    return cover
end
Panels.Remove = remove

local function close(place)
    remove(table.remove(way, place))
    Settings.Save() -- what has been changed there outlasts even a crash
end

function Panels.Close(name)
    local place = find(name)
    if not place then return end
    close(place)
    local front = way[#way]
    if front and front.Show then front:Show() end
    showFront()
end

function Panels.CloseAll()
    while #way > 0 do close(#way) end
end

-- Closes the menu in front. False when there is none behind it. One with a function Back does what that says instead.
function Panels.Back()
    local front = way[#way]
    if front and front.Back then return true, front:Back() end
    if #way < 2 then return false end
    Panels.Close(way[#way].name)
    return true
end

-- The back key closes what is in front, whoever has opened it. A match has keys of its own: a shot closes no menu that
-- comes up over it, for so many seconds as the menu's `rest` says.
FrameEvent:Add(function(seconds)
    local front = way[#way]
    if not front and not Login.IsOpen() then return end
    if front then
        front.age = (front.age or 0) + seconds
        front.ui:GetComponent("Widget").touchable = #way == 1 or front.age > kDoubleClick
    end
    local isShot = front and front.age < (front.rest or 0)
    if Input.WasPressed("Escape") or Input.WasPressed("Pad b") and not isShot then
        LuaHelper.GetGameSDKManager():OnExit()
    end
end)
