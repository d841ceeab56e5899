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

-- Any of these steps may fail if the file is damaged.
local isGood = pcall(function()
    local lines = TeamdataFileMgr.ReadFromFile(kFile)
    if not lines then return end
    local plan = read(lines)
    assert(Squads.IsPlan(plan))
    OwnSquad.plan = plan
end)
if not isGood then Util.LogError("The stored line-up is damaged; using the default one") end

return OwnSquad
