-- The panel with the loading bar that covers a change of scene. Before a match it shows who plays.

local MatchKinds = require "logic/MatchKinds"
local Screen = require "logic/Screen"

local Loading = {}

local kStages = {30, 60, 80, 99} -- in per cent; at each of these the next step begins
local kTips = 6

-- nil if it isn't shown. Before a match, its field `stage` is how much of the match is loaded, in per cent.
local panel

local function stepAt(value)
    local step = 1
    for _, stage in ipairs(kStages) do
        if value >= stage then step = step + 1 end
    end
    return step
end

local function show(value)
    value = math.min(value, 100)
    panel.bar:Set(value)
    panel:SetText("Step", panel.stage and "Loading_Step" .. stepAt(value) or "Loading")
    panel:Get("Percent", "Label").text = math.floor(value) .. " %"
end

-- Moves the bar smoothly, because a match reports its progress only in stages.
local function followStages(seconds)
    show(panel.bar.value + (panel.stage - panel.bar.value) * math.min(4 * seconds, 1))
end

function Loading.Open()
    if panel then return end
    panel = Screen.Open("ui://Start/Loading", 4000)
    panel.bar = panel:Get("Bar", "Slider")
    panel:SetText("Tip", "Loading_Tip" .. Util.Random(1, kTips + 1))
    show(0)
end

-- Shows how much of a match is loaded, in per cent.
function Loading.ShowMatch(stage)
    if not panel then
        Loading.Open()
        panel.top:Find("Match"):SetActive(true)
        panel:SetText("Match/Kind", MatchKinds[Game.match.kind].title)
        panel:SetText("Match/Versus", "Main_Against")
        for side = 0, 1 do
            local team = LuaHelper.GetMatchDataManager().MatchData:GetTeamData(side)
            panel:Get("Match/Name" .. side, "Label").text = team.Name
            panel:Get("Match/Crest" .. side, "Image").sprite = Sprite.Load(team:GetTeamLogo())
        end
        FrameEvent:Add(followStages)
    end
    panel.stage = stage
end

function Loading.Show(value)
    if not panel then return end
    show(value)
    if panel.closesWhenFull and value > 99 then Loading.Close() end
end

-- Closes the panel as soon as its bar is full.
function Loading.CloseWhenFull()
    if not panel then return end
    panel.closesWhenFull = true
    if panel.bar.value > 99 then Loading.Close() end
end

function Loading.Close()
    if not panel then return end
    FrameEvent:Remove(followStages)
    panel:Close()
    panel = nil
end

function Loading.Bar()
    return panel and panel.bar
end

return Loading
