-- What kind of match is played: a friendly one between the two squads.

local types = {IsFriendMatch = true}

MatchModule = setmetatable({}, {__index = function(_, name)
    return function() return types[name] == true end
end})

function MatchModule.SetKind(name, on)
    types[name] = on
end
