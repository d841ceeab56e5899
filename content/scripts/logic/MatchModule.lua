-- What kind of match is played: a friendly one between the two squads.

local types = {IsFriendMatch = true}

MatchModule = setmetatable({}, {__index = function(_, name)
    return function() return types[name] == true end
end})

function MatchModule.SetKind(name, on)
    types[name] = on
end

-- A match is over at that shown minute. What would have happened in the rest of it is up to the scripts: nothing here.
function MatchModule.SimGameDataEx(minute, skipType)
end
