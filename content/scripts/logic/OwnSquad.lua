-- The user's line-up, stored on this device.

local Squads = require "logic/Squads"

local kFile = "squad"
-- The first lines of the file; the eleven players follow.
local kParts = {"formation", "tactic", "captain", "penalties", "freeKicks", "corners"}

local OwnSquad = {plan = Squads.NewPlan()}

function OwnSquad.Save()
    local lines = {}
    for index, part in ipairs(kParts) do lines[index] = OwnSquad.plan[part] end
    for _, id in ipairs(OwnSquad.plan.order) do lines[#lines + 1] = id end
    TeamdataFileMgr.WriteOnFile(kFile, lines)
end

local function read(lines)
    local plan = {order = {}}
    for index, part in ipairs(kParts) do plan[part] = tonumber(lines[index]) or lines[index] end
    for index = #kParts + 1, #lines do plan.order[#plan.order + 1] = tonumber(lines[index]) end
    return plan
end

local lines = TeamdataFileMgr.ReadFromFile(kFile)
if lines then
    local plan = read(lines)
    if Squads.IsPlan(plan) then
        OwnSquad.plan = plan
    else
        Util.LogError("The stored line-up is damaged; using the default one")
    end
end

return OwnSquad
