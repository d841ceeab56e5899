-- The squads of the demonstration, in the form that all teams have: tables for TeamData.New.

local Squads = {}

-- Positions with their ids and lines: 1 keeper, 2 defence, 3 midfield, 4 attack.
local roles = {
    GK = {id = 1, line = 1}, CB = {id = 2, line = 2}, LB = {id = 3, line = 2}, RB = {id = 4, line = 2},
    DM = {id = 5, line = 3}, LM = {id = 6, line = 3}, RM = {id = 7, line = 3}, CM = {id = 8, line = 3},
    AM = {id = 9, line = 3}, LWF = {id = 10, line = 4}, RWF = {id = 11, line = 4}, CF = {id = 12, line = 4},
    ST = {id = 13, line = 4},
}

-- Where each player stands, in hundredths: from the back of the formation to its front, and across it.
local formations = {
    ["4-3-3"] = {
        {"GK", -100, 0}, {"LB", -60, 75}, {"CB", -75, 28}, {"CB", -75, -28}, {"RB", -60, -75},
        {"DM", -25, 0}, {"CM", 5, 40}, {"CM", 5, -40},
        {"LWF", 70, 70}, {"CF", 95, 0}, {"RWF", 70, -70},
    },
    ["4-4-2"] = {
        {"GK", -100, 0}, {"LB", -60, 75}, {"CB", -75, 28}, {"CB", -75, -28}, {"RB", -60, -75},
        {"LM", 10, 80}, {"CM", -15, 28}, {"CM", 0, -28}, {"RM", 10, -80},
        {"CF", 90, 30}, {"ST", 75, -30},
    },
    ["4-2-3-1"] = {
        {"GK", -100, 0}, {"LB", -60, 75}, {"CB", -75, 28}, {"CB", -75, -28}, {"RB", -60, -75},
        {"DM", -30, 25}, {"DM", -30, -25}, {"AM", 35, 0},
        {"LWF", 50, 75}, {"CF", 95, 0}, {"RWF", 50, -75},
    },
}

-- The names of the formations, in the order in which menus list them.
Squads.formationNames = {"4-3-3", "4-4-2", "4-2-3-1"}

-- Returns the place and role of each player in a formation.
function Squads.GetSpots(formation)
    local spots = {}
    for order, spot in ipairs(formations[formation]) do
        spots[order] = {role = spot[1], along = spot[2], across = spot[3]}
    end
    return spots
end

-- Attributes that go together (PlayerStat), and how much better or worse players are at them, in hundredths, by the
-- line in which they usually play.
local groups = {
    passing = {1, 2, 3, 35}, shooting = {4, 5, 6, 7, 8, 10}, dribbling = {24, 25, 26}, heading = {14, 20},
    defending = {16, 17, 18, 19, 36}, attacking = {9, 37}, strength = {12, 13}, pace = {21, 22},
    keeping = {28, 29, 30, 31, 32},
}
local talents = {
    {passing = -15, shooting = -25, dribbling = -25, defending = -20, attacking = -25, pace = -15, keeping = 6},
    {passing = 5, shooting = -14, dribbling = -10, heading = 4, defending = 8, attacking = -15, strength = 5, keeping = -40},
    {passing = 11, shooting = 4, heading = -8, defending = -3, strength = -3, keeping = -40},
    {passing = 4, shooting = 14, dribbling = 5, defending = -25, attacking = 7, pace = 5, keeping = -40},
}
local groupOf = {}
for group, members in pairs(groups) do
    for _, attribute in ipairs(members) do groupOf[attribute] = group end
end

local function clamp(value, least, most)
    return math.max(least, math.min(most, value))
end

-- Returns up to four hundredths more or less, so that no two players are alike. The same player and attribute always
-- get the same result.
local function variation(player, attribute)
    return (player.id * 7 + attribute * 13) % 9 - 4
end

-- Attributes that don't follow from the rating, for keepers, defence, midfield and attack. Those from 49 on are special
-- ones, which abilities change.
local fixedValues = {
    [11] = {45},                  -- keepers have little stamina,
    [53] = {800, 100, 100, 100},  -- and each save costs them eight times as much as usual, so they let some in
    [30] = {15},                  -- how far keepers reach beyond their hands
    [49] = {100, 100, 100, 100},  -- shots go to the corners
    [56] = {0, -10, -10, 20},     -- attackers run at the defence, the others pass,
    [57] = {0, -50, 10, 70},      -- and attackers shoot from afar
    [61] = {-50, -50, -50, -50},  -- through balls only go to free players
    [62] = {-40, -40, -40, -40},  -- high balls as well
}

local force = {75, 85, 105, 115} -- of shots: attackers shoot hard, and sometimes over the bar

local function whiteStats(player)
    local stats = {}
    local line = roles[player.role].line
    for attribute = 1, 70 do
        local value = player.rating + variation(player, attribute)
        local talent = talents[player.line][groupOf[attribute]] or 0
        if fixedValues[attribute] and fixedValues[attribute][line] then value = fixedValues[attribute][line]
        elseif attribute == 8 then value = force[player.line]
        elseif attribute == 23 then value = clamp(value, 80, 90) -- agility
        elseif attribute == 42 then value = clamp(value - 45, 28, 38) -- nobody is safe from injuries
        elseif attribute > 48 then value = 0
        else value = clamp(value + talent, 45, 95)
        end
        stats[attribute] = SFix.FromRatio(value, 100)
    end
    return stats
end

-- Ratings for pass, shot, body, defence, dribble, save, assault and catch in hundredths, then the stamina. All others
-- are 0.
local function greenStats(player)
    local talent = talents[player.line]
    local kinds = {"passing", "shooting", "strength", "defending", "dribbling", "keeping", "keeping", "keeping"}
    local stats = {}
    for kind = 1, 79 do
        local value = 0
        if kinds[kind] then value = 6000 + (player.rating - 75) * 40 + (talent[kinds[kind]] or 0) * 20
        elseif kind == 9 then value = 100
        end
        stats[kind] = SFix.FromInt(value)
    end
    return stats
end

-- Keeps the attributes of each player in each role, because squads are made often and the attributes take by far the
-- longest.
local knownStats = {}
local function statsOf(player)
    local key = player.id .. player.role
    knownStats[key] = knownStats[key] or {white = whiteStats(player), green = greenStats(player)}
    return knownStats[key]
end

-- Returns how good a player is in each group of attributes, in hundredths.
function Squads.GetFigures(player)
    local figures = {}
    for index, name in ipairs {"pace", "shooting", "passing", "dribbling", "defending", "strength"} do
        local sum = 0
        for _, attribute in ipairs(groups[name]) do sum = sum + SFix.ToFloat(player.whiteStats[attribute]) end
        figures[index] = {name = name, value = math.floor(100 * sum / #groups[name] + 0.5)}
    end
    return figures
end

local skins = {
    fair = Colour.New(0.95, 0.80, 0.69), olive = Colour.New(0.82, 0.63, 0.46),
    brown = Colour.New(0.55, 0.38, 0.26), dark = Colour.New(0.36, 0.24, 0.17),
}

local function playerTable(player, order, club)
    local role, stats = roles[player.role], statsOf(player)
    return {
        DatabaseID = player.id, LastName = player.name, Number = tostring(player.number), ClubID = club, Level = 10,
        PlayerGroup = 0, RPPlayerID = 0,
        whiteStats = stats.white, greenStats = stats.green, teamBuffStats = {},
        Height = SFix.FromInt(player.height), BodyType = player.height >= 188 and 2 or 1,
        SkinColor = skins[player.skin],
        Headnum = player.id % 12 + 1, HeadIcon = "head_" .. player.id % 12 + 1, HeadIconAtlas = "Match",
        CardBG = player.rating >= 84 and 3 or player.rating >= 78 and 2 or 1, BaseStat = player.rating,
        PlayerDSP = {player.rating, player.rating, player.rating}, PlayerStyle = role.line,
        FormationOrder = order, RoleList = {role.id}, Currole = role.id, CurroleName = player.role, AdaptValue = 100,
        Power = player.rating, BasicPower = player.rating,
        SkillID = player.skill or 0, SubSkillID = {}, InitTechID = player.tech or 0, RestrainTechID = 0,
        TechSlotInfos = {}, PreYellowCards = 0, InjuryState = 0,
    }
end

local function formationEntries(formation)
    local entries = {}
    for slot, spot in ipairs(formation) do
        local role = roles[spot[1]]
        local entry = FormationEntry.New()
        entry.role, entry.roleId, entry.roleDefine = role.id, role.id, role.line
        entry.position = SVector3.New(SFix.FromRatio(spot[2], 100), SFix.FromRatio(spot[3], 100), SFix.FromInt(0))
        entry.databasePosition = entry.position
        entries[slot] = entry
    end
    return entries
end

-- Returns a coach's routine that these two players can carry out perfectly.
local function coachRoutine(first, second)
    local routine = CoachTacticRoutineInfo.New()
    routine.PlayerIDs, routine.isActived, routine.IsPerfectActived = {first, second}, true, true
    return routine
end

-- Returns the table of a team. Abilities compare a side's strength with an opponent's attributes, so it has to be about
-- 6000 per player.
local function teamTable(team)
    local formation = formations[team.formation]
    local players, power = {}, 0
    for order, player in ipairs(team.players) do
        player.role = formation[order][1]
        players[order] = playerTable(player, order, team.club)
        power = power + player.rating * 75
    end
    return {
        Side = team.side, DatabaseID = team.id, Name = team.name, Icon = team.icon, TeamPower = power,
        TeamPowerServerInGame = power, PlayerData = players, Formation = formationEntries(formation),
        CoachData = {{DatabaseID = team.coach, SPTactic = 0}}, onlineCoach = {team.coach},
        CoachTacticRoutine = team.coachRoutines,
        TacticsType = {team.tactic, team.tactic}, perks = team.perks, ActivateClubTitle = team.titles,
        ShirtIDPool = team.shirts, wings = "Fx_wings",
        LeaderDatabaseID = team.captain, PenaltyPlayerDatabaseID = team.penalties,
        FreeKickPlayerDatabaseID = team.freeKicks, LeftCornerPlayerDatabaseID = team.corners,
        RightCornerPlayerDatabaseID = team.corners,
    }
end

-- Player 1000 is the hero of the story matches.
local aldermoor = {
    {id = 1001, number = 1, name = "Tavin Orsk", rating = 82, height = 193, skin = "fair", skill = 1006},
    {id = 1002, number = 3, name = "Ilko Farrant", rating = 77, height = 176, skin = "olive"},
    {id = 1003, number = 4, name = "Bram Odeyne", rating = 81, height = 190, skin = "dark", skill = 1004},
    {id = 1004, number = 5, name = "Corvin Hald", rating = 79, height = 187, skin = "fair"},
    {id = 1005, number = 2, name = "Desmo Quill", rating = 76, height = 174, skin = "brown"},
    {id = 1006, number = 6, name = "Ansel Marrow", rating = 84, height = 182, skin = "fair", skill = 1005, tech = 2003},
    {id = 1000, number = 8, name = "Nico Verrault", rating = 80, height = 178, skin = "olive", skill = 1002},
    {id = 1008, number = 10, name = "Juno Takri", rating = 87, height = 169, skin = "brown", skill = 1002, tech = 2002},
    {id = 1009, number = 11, name = "Eiden Sallow", rating = 83, height = 172, skin = "dark", skill = 1003},
    {id = 1010, number = 9, name = "Rasko Vennic", rating = 88, height = 185, skin = "fair", skill = 1001, tech = 2001},
    {id = 1011, number = 7, name = "Milo Ferrande", rating = 81, height = 171, skin = "olive"},
}

local velmont = {
    {id = 2001, number = 1, name = "Osric Pelham", rating = 85, height = 198, skin = "dark", skill = 1006},
    {id = 2002, number = 18, name = "Teodor Lusk", rating = 74, height = 179, skin = "fair"},
    {id = 2003, number = 15, name = "Gunnar Ebbe", rating = 83, height = 194, skin = "fair", skill = 1004, tech = 2003},
    {id = 2004, number = 23, name = "Amadi Rourke", rating = 80, height = 189, skin = "dark"},
    {id = 2005, number = 12, name = "Lorcan Tyde", rating = 78, height = 181, skin = "fair"},
    {id = 2006, number = 17, name = "Pavo Ilmaren", rating = 79, height = 173, skin = "olive", skill = 1003},
    {id = 2007, number = 14, name = "Sander Voight", rating = 77, height = 184, skin = "fair", skill = 1005},
    {id = 2008, number = 20, name = "Yorick Danso", rating = 81, height = 180, skin = "dark", skill = 1002},
    {id = 2009, number = 22, name = "Kit Halloran", rating = 82, height = 166, skin = "brown", tech = 2002},
    {id = 2010, number = 9, name = "Matthis Crane", rating = 86, height = 191, skin = "fair", skill = 1001},
    {id = 2011, number = 21, name = "Zeno Abara", rating = 84, height = 175, skin = "brown", skill = 1003, tech = 2001},
}

-- Players keep the talents of their usual line, wherever the user puts them.
for players, formation in pairs {[aldermoor] = formations["4-3-3"], [velmont] = formations["4-4-2"]} do
    for order, player in ipairs(players) do player.line = roles[formation[order][1]].line end
end

-- Returns the first squad's line-up before the user changes it. The players are in the order of the formation.
function Squads.NewPlan()
    local order = {}
    for index, player in ipairs(aldermoor) do order[index] = player.id end
    return {formation = "4-3-3", tactic = 2, captain = 1006, penalties = 1010, freeKicks = 1000, corners = 1008,
        order = order}
end

-- True if a plan names each of the squad's players exactly once, and everything else in it exists.
function Squads.IsPlan(plan)
    local places = {}
    for place, id in ipairs(plan.order) do places[id] = place end
    local tactics = LuaHelper.GetConfigManager():GetTable()
    local isWhole = #plan.order == #aldermoor and formations[plan.formation] and tactics:GetTeamTacticByID(plan.tactic)
    for _, player in ipairs(aldermoor) do isWhole = isWhole and places[player.id] end
    for _, part in ipairs {"captain", "penalties", "freeKicks", "corners"} do isWhole = isWhole and places[plan[part]] end
    return isWhole and true or false
end

function Squads.Home(plan)
    plan = plan or Squads.NewPlan()
    local players = {}
    for _, player in ipairs(aldermoor) do
        for place, id in ipairs(plan.order) do
            if id == player.id then players[place] = player end
        end
    end
    return teamTable {
        side = 0, id = 101, name = "Aldermoor Rovers", club = 1, icon = 2, formation = plan.formation,
        tactic = plan.tactic, coach = 1, perks = {1, 2, 3}, titles = {401}, shirts = {1, 3, 4},
        coachRoutines = {coachRoutine(1008, 1010)}, captain = plan.captain, penalties = plan.penalties,
        freeKicks = plan.freeKicks, corners = plan.corners, players = players,
    }
end

-- Returns the first squad without the user's changes and with an id of its own, for the records of tutorials.
function Squads.Tutorial()
    local team = Squads.Home()
    team.DatabaseID = 103
    return team
end

function Squads.Away()
    return teamTable {
        side = 1, id = 102, name = "Velmont Athletic", club = 5, icon = 1, formation = "4-4-2", tactic = 3, coach = 2,
        perks = {1, 3}, titles = {}, shirts = {2, 6, 5}, coachRoutines = {},
        captain = 2003, penalties = 2010, freeKicks = 2009, corners = 2006,
        players = velmont,
    }
end

return Squads
