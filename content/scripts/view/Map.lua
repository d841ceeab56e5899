-- Two ways lead to the stadium, and the user chooses one.

local Map = Panels.New("Map", "Map", "Menu")

-- The ways, and what the token does at the end of each: the finish type for MapView.GoOutside.
local ways = {Station = "1", Harbour = "2"}
-- The way that the token has already gone when the map opens.
local start = {{-444, -200}, {-284, -110}, {-170, -160}, {-40, -80}}

function Map:Start()
    self:SetHeader("Map_Title")
    self:OnClick("League", "Map_League", function() Panels.Open("League") end)
    self.view = self:Get("View", "MapView")
    self.token, self.sheet = self.view.player, "View/Sheet/"
    self.view:Init(self:Get(self.sheet .. "Ways").transform)
    for _, name in ipairs {"Home", "Stadium", "Station", "Harbour"} do
        local plate = self.sheet .. "Names/" .. name
        self:SetText(plate .. "/title", "Map_" .. name)
        self:Get(plate, "Widget").size = Vector2.New(self:Get(plate .. "/title", "Label").textSize.x + 32, 64)
    end
    for way, finish in pairs(ways) do
        local function walk() self:Walk(way, finish) end
        self:OnClick(self.sheet .. "Names/" .. way, nil, walk)
        local points = self:Get(self.sheet .. "Ways/" .. way)
        for stop = 1, 2 do points:GetChild(stop):GetComponent("TouchArea"):OnClick(walk) end
    end
end

function Map:Walk(way, finish)
    if self.way then return end
    self.way = self:Get(self.sheet .. "Ways/" .. way)
    for other in pairs(ways) do
        if other ~= way then self:Get(self.sheet .. "Lines/" .. other, "Widget").alpha = 0.4 end
    end
    self.view:HideNpc(self:Get(self.sheet .. "People/" .. way)) -- joins the token
    self.view:GoOutside(way, finish, function()
        self:SetText("End", "Map_Arrived")
        Routine.Start(function()
            Routine.WaitSeconds(2)
            if Panels.Find("Map") == self then Panels.Close("Map") end
        end)
    end)
end

-- Draws the line behind the token.
function Map:Update()
    if not self.token then return end
    local points = {}
    local function add(x, y) points[#points + 1] = Vector2.New(x, y) end
    for _, place in ipairs(start) do add(unpack(place)) end
    for index = 0, self.way and self.way.childCount - 1 or -1 do
        local point = self.way:GetChild(index)
        if not point.active then add(point.transform.localPosition.x, point.transform.localPosition.y) end
    end
    add(self.token.localPosition.x, self.token.localPosition.y)
    for _, line in ipairs {"Edge", "Walked"} do self:Get(self.sheet .. "Lines/" .. line, "Shape").points = points end
end

return Map
