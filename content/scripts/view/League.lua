-- The cities of the league. A finger moves the map, and a tap lets the ball roll there.

local getText = LTLocalization.GetText

local League = Panels.New("League", "Map", "Menu")

local cities = {
    {name = "Aldermoor", x = -2.6, z = -0.6, teams = 3, isHome = true},
    {name = "Velmont", x = 2.5, z = -0.5, teams = 2, isRivals = true},
    {name = "Harrowby", x = 1.3, z = 1.9, teams = 1},
    {name = "Tarn", x = -3.2, z = 1.8, teams = 1},
}

function League:Start()
    self:SetHeader("League_Title")
    self.stage = Prefab.Load("ui://Map/LeagueStage"):Instantiate()
    self.map, self.figures = self.stage:GetComponent("LeagueBattle"), self.stage:GetComponent("LeagueMap")
    self.map.citys = self:AddCities()
    self.map.onClick = function(place, object) self.place, self.object = place, object end
    self.figures.onClick = function(place) self:Roll(place) end
    local area = self:Get("Map", "TouchArea")
    area:OnPress(function(_, pixel) self.held, self.isMoved = self:Look(pixel), false end)
    area:OnMove(function(_, pixel) self:Move(pixel) end)
    area:OnClick(function(_, pixel) if not self.isMoved then self:Tap(pixel) end end)
    self:Get("City/Name", "Selector"):OnChange(function(index)
        local city = cities[index + 1]
        self.map:SetMapPosition(-city.x, -city.z)
        self:ShowCity(index)
    end)
    self.map:SetMapPosition(0, -0.75)
    self:ShowCity(0)
end

function League:AddCities()
    local objects, names = {}, {}
    for index, city in ipairs(cities) do
        local object = Prefab.Load("ui://Map/City"):Instantiate(self.stage:Find("Map/Cities"))
        object.name, object.transform.localPosition = city.name, Vector3.New(city.x, 0, city.z)
        local parts = object:GetComponent("LeagueBattleCity")
        parts.leagueName.text, parts.leagueNum.text = city.name, tostring(city.teams)
        parts.rally:SetActive(city.isHome or false)
        parts.enemy:SetActive(city.isRivals or false)
        objects[index], names[index] = object, city.name
    end
    self:Get("City/Name", "Selector").options = names
    return objects
end

-- Returns the place on the map under a finger and the object there, or nil beside the map.
function League:Look(pixel)
    self.place, self.object = nil, nil
    self.map:ClickMap(pixel)
    return self.place, self.object
end

-- Moves the map along with the finger.
function League:Move(pixel)
    local place = self.held and self:Look(pixel)
    if not place then return end
    local x, z = place.x - self.held.x, place.z - self.held.z
    self.isMoved = self.isMoved or math.abs(x) + math.abs(z) > 0.1
    if not self.isMoved then return end
    self.map:MoveMap(x, z)
    self.held = place
end

function League:Tap(pixel)
    self.figures:MovePlayer(pixel)
    local _, object = self:Look(pixel)
    for index, city in ipairs(cities) do
        if object and object.name == city.name then self:ShowCity(index - 1) end
    end
end

function League:ShowCity(index)
    self:Get("City/Name", "Selector").selected = index
    self:Get("City/Text", "Label").text = getText("League_Teams"):gsub("{0}", cities[index + 1].teams)
end

function League:Roll(place)
    local ball = self.figures.player.transform
    local to = self.map.map.transform:ToLocal(Vector3.New(place.x, place.y, place.z))
    TweenUtils.TweenVector3(ball.localPosition, Vector3.New(to.x, ball.localPosition.y, to.z), 0.8, function(at)
        if not IsNull(ball) then ball.localPosition = at end
    end)
end

function League:OnDestroy()
    if not IsNull(self.stage) then self.stage:Destroy() end -- it no longer exists if the game is ending
end

return League
