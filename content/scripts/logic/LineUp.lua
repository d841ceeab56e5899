-- Prints teams as people read them: the players, and beside them the pitch with their numbers where they stand.

local LineUp = {}

local kWidth = 31

-- One line of text for each player; the side attacks upward.
local function drawPitch(team, lines)
    local pitch = {}
    for line = 1, lines do pitch[line] = string.rep(" ", kWidth) end
    for index = 0, team:GetPlayerNum() - 1 do
        local spot = team:GetFormationEntry(index).position
        local line = 1 + math.floor((1 - SFix.ToFloat(spot.x)) / 2 * (lines - 1) + 0.5)
        local column = 1 + math.floor((1 - SFix.ToFloat(spot.y)) / 2 * (kWidth - 2) + 0.5)
        local number = string.format("%2s", team:GetPlayerData(index).Number)
        pitch[line] = pitch[line]:sub(1, column - 1) .. number .. pitch[line]:sub(column + 2)
    end
    return pitch
end

function LineUp.Print(team)
    local function printRow(text, pitch) print(string.format("%-41s    %s", text, pitch)) end
    local players = team.PlayerData
    local pitch = drawPitch(team, #players)
    local edge = "+" .. string.rep("-", kWidth) .. "+"

    print(string.format("\n%s, strength %d\n", team.Name, team.TeamPower))
    printRow("  No  Name             Role Rating Height", edge)
    for index, player in ipairs(players) do
        local text = string.format("%4s  %-16s %-4s %4d   %s cm", player.Number, player.LastName, player.CurroleName,
            player.BaseStat, SFix.ToInt(player.Height))
        printRow(text, "|" .. pitch[index] .. "|")
    end
    printRow("", edge)
end

return LineUp
