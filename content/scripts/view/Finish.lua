-- The result of a match.

local getText = LTLocalization.GetText

local Finish = Panels.New("Finish")
Finish.rest = 1 -- seconds in which the controller's back button is ignored; the same as in the prefab's ButtonMenu

local kFigures = {"Figure_Possession", "Figure_Shots", "Figure_Fouls", "Figure_Corners", "Figure_FreeKicks", "Figure_Passes"}
local kEarlyEnds = {[2] = "UGiveUp", [3] = "RGiveUp"} -- text keys, by MatchEndType
local kRowHeight, kBarGap, kShortestBar = 58, 6, 8 -- in canvas units
local colours = Panels.colours

-- Returns the team's scorers, each with the minutes of all his goals.
local function scorersOf(team)
    local names, minutes = {}, {}
    for goal, name in ipairs(team.GoalPlayName) do
        if not minutes[name] then names[#names + 1] = name end
        minutes[name] = (minutes[name] and minutes[name] .. ", " or "") .. team.GoalTime[goal]:gsub('"', "'")
    end
    for index, name in ipairs(names) do names[index] = name .. " " .. minutes[name] end
    return table.concat(names, ", ")
end

function Finish:Start()
    local manager = LuaHelper.GetMatchDataManager()
    local data = manager.MatchData
    local earlyEnd = kEarlyEnds[MatchSetting.Instance.MatchEndType]
    self:SetText("Title", earlyEnd or "Result_Title")
    self:Get("Score", "Label").text = data:GetGoalCount(0) .. " – " .. data:GetGoalCount(1)
    for side = 0, 1 do
        local team = data:GetTeamData(side)
        self:Get("Name" .. side, "Label").text = team.Name
        -- If somebody gives up, the score is always the same, and the goals don't add up to it.
        self:Get("Scorers" .. side, "Label").text = earlyEnd and "" or scorersOf(team)
        self:Get("Crest" .. side, "Image").sprite = Sprite.Load(team:GetTeamLogo())
    end
    local texts = manager:GetMatchEndTeamStatistical()
    for index, key in ipairs(kFigures) do self:AddFigure(index, key, {[0] = texts[2 * index - 1], texts[2 * index]}) end

    self:OnClick("GoOn", "Result_GoOn", function() self:Back() end)
    self:OnClick("Again", "Result_Again", function() Game.Play {seed = 0} end)
    if not Game.match.isOnline then return Game.MarkFrameRateMeasured() end
    Network.LeaveSide() -- another user may want the side for the next match
    self:Get("Again"):SetActive(false) -- the rival isn't there for another match
    self:Get("GoOn").transform.localPosition = Vector3.New(0, -294, 0)
end

function Finish:Back()
    LuaHelper.GetMainManager():LeaveMatch()
end

-- Adds a row with the texts of both sides. Its bars are as long as the numbers at the beginning of the texts.
function Finish:AddFigure(index, key, texts)
    local row = self:Add("Figure", "Figures", key)
    row.transform.localPosition = Vector3.New(0, -28 - kRowHeight * (index - 1), 0)
    row:Find("Text"):GetComponent("Label").text = getText(key)
    local figures, all = {}, row:GetComponent("Widget").size.x - kBarGap
    for side = 0, 1 do figures[side] = tonumber(texts[side]:match("^%d+")) or 0 end
    for side = 0, 1 do
        local own, other = figures[side], figures[1 - side]
        local label = row:Find("Value" .. side):GetComponent("Label")
        label.text, label.font = texts[side]:gsub("%(", " ("), own > other and "Bold" or "Regular"
        label.colour = own < other and colours.mist or colours.chalk
        local bar = row:Find("Bar" .. side)
        local width = all * (own + other > 0 and own / (own + other) or 0.5)
        bar:GetComponent("Widget").size = Vector2.New(math.max(kShortestBar, math.min(width, all - kShortestBar)), 8)
        bar:GetComponent("Image").colour = side == Game.GetUserSide() and colours.azure or colours.rose
    end
end

return Finish
