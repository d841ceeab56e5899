-- The panel that covers a change of the scene, with its loading bar. Before a match it shows who plays.

local Loading = {}

local uiPackages = {Common = "canvas_common", Match = "canvas_match", Start = "canvas_start"} -- until they are loaded
local kStages = {30, 60, 80, 99} -- at each the next step begins
local kTips = 6

local panel -- what is shown now

local function child(name, component)
    return panel.screen:Find(name):GetComponent(component)
end

local function show(value)
    value = math.min(value, 100)
    local step = 1
    for _, stage in ipairs(kStages) do
        if value >= stage then step = step + 1 end
    end
    panel.bar:Set(value)
    child("Step", "Label").text = LTLocalization.GetText("Loading_Step" .. step)
    child("Percent", "Label").text = math.floor(value) .. " %"
end

-- The server hears of a match in stages; the bar goes on between them.
local function followStages(seconds)
    if not panel or not panel.target then return end
    show(panel.bar.value + (panel.target - panel.bar.value) * math.min(4 * seconds, 1))
end

function Loading.Open()
    if panel then return end
    local atlases = LuaHelper.GetAtalsManager()
    for name, assets in pairs(uiPackages) do atlases:AddPackage(name, assets, "Loading") end
    uiPackages = {}
    local object = SceneObject.Create("LoadingPanel")
    object:SurviveLoads()
    Canvas.AddTo(object).order = 4000
    panel = {object = object, screen = Prefab.Load("ui://Start/Loading"):Instantiate(object)}
    panel.bar = child("Bar", "Slider")
    child("Tip", "Label").text = LTLocalization.GetText("Loading_Tip" .. Util.Random(1, kTips + 1))
    show(0)
end

-- The server has been told how far the match is.
function Loading.OpenMatch(stage)
    if not panel then
        Loading.Open()
        local data = LuaHelper.GetMatchDataManager().MatchData
        panel.screen:Find("Match"):SetActive(true)
        child("Match/Kind", "Label").text = LTLocalization.GetText("Match_Friendly")
        for side = 0, 1 do
            local team = data:GetTeamData(side)
            child("Match/Name" .. side, "Label").text = team.Name
            child("Match/Crest" .. side, "Image").sprite = Sprite.Load("ui://Match/crest-" .. team.Icon)
        end
        FrameEvent:Add(followStages)
    end
    panel.target = stage
end

function Loading.Show(value)
    if panel then show(value) end
    if panel and panel.mayClose and value > 99 then Loading.Close() end
end

-- What comes next is there: the panel goes as soon as its bar is full.
function Loading.CloseSoon()
    if not panel then return end
    panel.mayClose = true
    if panel.bar.value > 99 then Loading.Close() end
end

function Loading.Close()
    if not panel then return end
    FrameEvent:Remove(followStages)
    panel.object:Destroy()
    panel = nil
end

function Loading.Bar()
    return panel and panel.bar
end

return Loading
