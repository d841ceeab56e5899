-- What the match asks about its kind, such as MatchModule.IsFriendMatch().

local types = {IsFriendMatch = true}

MatchModule = setmetatable({}, {__index = function(_, name)
    return function() return types[name] == true end
end})

-- From now on these hold, beside what is true of the user.
function MatchModule.SetKinds(names)
    types = {IsFirstMatch = types.IsFirstMatch}
    for _, name in ipairs(names) do types[name] = true end
end

function MatchModule.SetKind(name, on)
    types[name] = on
end

-- A match is over at that shown minute. What would have happened in the rest of it is up to the scripts: nothing here.
function MatchModule.SimGameDataEx(minute, skipType)
end
