-- Answers the match's questions about its kind, such as MatchModule.IsFriendMatch().

local types = {IsFriendMatch = true}

MatchModule = setmetatable({}, {__index = function(_, name)
    return function() return types[name] == true end
end})

-- Replaces everything that is true of the kind of match. IsFirstMatch stays, because it depends on the machine.
function MatchModule.SetKinds(names)
    types = {IsFirstMatch = types.IsFirstMatch}
    for _, name in ipairs(names) do types[name] = true end
end

function MatchModule.SetKind(name, on)
    types[name] = on
end

-- Called when a match ends, with the shown minute. If minutes are left, scripts may make up what would have happened.
function MatchModule.SimGameDataEx(minute, skipType)
end
