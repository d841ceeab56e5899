-- Leads the user through the menus. The timeline of a guide (content/scenes/Guides) says what happens when: it passes
-- each step to the functions of Game below, then waits until the user has done what the step asks for.

local getText = LTLocalization.GetText

local Guide = Panels.New("Guide")

-- The guides in the order in which they are played. `tips` is the number of steps of a guide whose steps are all alike.
local guides = {{name = "FirstSteps"}, {name = "FeatureTips", tips = 3}}

-- The buttons that steps name by number: a menu, and the button's place in it.
local buttons = {
    {"Main", "Entries/Squad"}, {"Squad", "Header/Back"}, {"Main", "Next/Choose"}, {"Match", "Header/Back"},
}
local stories = {"Dialogue"} -- menus that tell stories, by the number that steps name
local pictures = {TipsImage = {"icon-coach", "icon-replay", "icon-chat"}}

local kNight, kClear = Colour.New(0.043, 0.114, 0.137, 0.78), Colour.New(0, 0, 0, 0)
local kClick, kStory, kTalk = 1, 3, 4 -- kinds of step

local panel                       -- nil if no guide is running
local isDone                      -- the user has done the step
local isReached                   -- the timeline has reached the pause after the step
local isLast                      -- it's the last step of the guide

function Guide.Begin(index)
    if LuaHelper.GetMainManager().skipGuide then return end -- a switch for developers
    local guide, manager = guides[index], LuaHelper.GetGuideManager()
    isDone, isReached, isLast = false, false, false
    panel = panel or Panels.Cover("Guide")
    manager:SetGuideIndex(tostring(index))
    if guide.tips then
        manager:StartFeatureTipsTimeLine(guide.name, 0, guide.tips)
    else
        manager:StartTimeLineByName(guide.name, 0)
    end
end

-- Continues the guide once both the user and the timeline are done with the step.
local function continueWhenReady()
    if not (isDone and isReached) then return end
    isDone, isReached = false, false
    local manager = LuaHelper.GetGuideManager()
    if not isLast then return manager:GuideContinue() end
    local following = manager.GuideIndex + 1
    if not guides[following] then return manager:CloseGuide() end
    manager:DestroyGuide()
    Guide.Begin(following)
end

local function finishStep()
    isDone = true
    continueWhenReady()
end

function Game.guideCallBack(step)
    isDone = false
    if not panel then return end
    panel.step = step
    panel:Show()
end

function Game.finishCallBack(finishNow)
    isLast, isDone = true, isDone or finishNow
end

function Game.nodeCallBack(node, step)
    LuaHelper.GetMainManager():SendGuideLog(LuaHelper.GetGuideManager().GuideIndex, step)
    isReached = true
    continueWhenReady()
end

-- Ends the guide. Returns false if no guide is running.
function Guide.Leave()
    if not panel then return false end
    LuaHelper.GetGuideManager():CloseGuide()
    return true
end

function Game.CloseGameGuide()
    if panel then Panels.Remove(panel) end
    panel = nil
end

-- Returns what a text such as "TipsText|2" names: the second entry of that list, or "TipsText2" without a list. Any
-- other text is returned unchanged.
local function pick(text, list)
    local name, number = text:match("^(.*)|(%d+)$")
    if not name then return text end
    return list and list[name][tonumber(number)] or name .. number
end

function Guide:Start()
    self.mask = self.ui.parent:Find("Mask")
    self.spot = self.mask:Find("Spot")
    self.spot:GetComponent("Button"):OnClick(function() self:Press() end)
    self.cover = self.ui.parent:Find("Cover")
    -- Before the pause is reached nobody has read the text, so a click is the second one of a double click.
    self.cover:GetComponent("Button"):OnClick(function() if isReached then finishStep() end end)
    self:OnClick("Skip", "Tour_Skip", Guide.Leave)
end

-- Shows the current step.
function Guide:Show()
    local step = self.step
    if not step then return end
    local isTalk = step.GuideType == kTalk
    local text = isTalk and step.TalkText or step.Desc or ""
    self.cover:SetActive(isTalk)
    self.mask:SetActive(step.GuideType == kClick)
    if step.GuideType == kStory then Panels.Open(stories[step.StoryId]) end
    self:Get("Talk"):SetActive(text ~= "")
    self:Get("Talk").transform.localPosition = Vector3.New(step.Skew.x, 48 + step.Skew.y, 0)
    self:Get("Talk/Text", "Label").text = getText(pick(text))
    self:Get("Talk/Hint"):SetActive(isTalk)
    self:Get("Talk/Voice"):SetActive(step.VoiceIcon)
    if isTalk then self:ShowSpeaker(step) end
end

function Guide:ShowSpeaker(step)
    local picture = step.Image ~= "" and "ui://Common/" .. pick(step.Image, pictures)
    self:Get("Talk/Name", "Label").text = getText(step.RoleName)
    self:Get("Talk/Portrait", "Image").sprite = Sprite.Load("ui://Common/" .. step.Role:gsub("^Img_", ""))
    self:Get("Talk/Picture"):SetActive(picture and true or false)
    if picture then self:Get("Talk/Picture/Icon", "Image").sprite = Sprite.Load(picture) end
end

-- Returns the button that the step asks for, once its menu is open.
function Guide:FindButton()
    local name, place = unpack(buttons[self.step.BtnIndex] or {})
    local menu = Panels.Find(name)
    local object = menu and menu.canvas.enabled and menu.ui:Find(place)
    return object and object.active and object or nil
end

-- Darkens everything except the button.
function Guide:UpdateMask()
    local target = self:FindButton()
    self.spot:SetActive(target ~= nil)
    local screen = self.mask:GetComponent("Widget")
    local right, top = screen.width / 2, screen.height / 2
    local x, y, width, height = 0, top, 0, 0
    if target then
        local widget, kAround = target:GetComponent("Widget"), 8
        local middle = widget.middle
        local place = self.mask.transform:ToLocal(target.transform:ToWorld(Vector3.New(middle.x, middle.y, 0)))
        x, y, width, height = place.x, place.y, widget.width / 2 + kAround, widget.height / 2 + kAround
    end
    self:PlacePart("Left", -right, -top, x - width, top)
    self:PlacePart("Right", x + width, -top, right, top)
    self:PlacePart("Below", x - width, -top, x + width, y - height)
    self:PlacePart("Above", x - width, y + height, x + width, top)
    self:PlacePart("Spot", x - width, y - height, x + width, y + height)
end

-- Lets a part of the mask fill a rectangle.
function Guide:PlacePart(name, left, bottom, right, top)
    local part, step = self.mask:Find(name), self.step
    local widget = part:GetComponent("Widget")
    widget.size = Vector2.New(math.max(right - left, 0), math.max(top - bottom, 0))
    widget.touchable = step.Block or name == "Spot"
    part:GetComponent("Image").colour = step.TransparentMask and kClear or kNight
    part.transform.localPosition = Vector3.New((left + right) / 2, (bottom + top) / 2, 0)
end

function Guide:Update()
    local step = self.step
    if not step then return end
    if step.GuideType == kClick then self:UpdateMask() end -- in each frame, because menus open and move
    if step.GuideType == kStory and not Panels.Find(stories[step.StoryId]) then -- the story is over
        self.step = nil
        finishStep()
    end
end

function Guide:Press()
    local target = self:FindButton()
    if target and not self.step.NoClick then target:GetComponent("Button"):Click() end
    finishStep()
end

return Guide
