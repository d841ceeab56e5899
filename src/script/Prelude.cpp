#include "script/Prelude.h"

const char drevan::script::detail::kPrelude[] = R"lua(
local logError, traceback, checkStack = ...
local unpack, type, ipairs = unpack, type, ipairs

-- An error in one action is logged and hurts no other.
local function try(action, ...)
    local good, text = xpcall(action, traceback, ...)
    if not good then logError(text) end
end

-- What reaches beneath the language is not for scripts: a slip with it ends the program.

local _ = 1LL -- a number like this brings in the library ffi, once, and the interpreter needs that to the end
debug.getregistry().ffi = package.loaded.ffi
for _, name in ipairs {"ffi", "string.buffer"} do
    package.preload[name], package.loaded[name] = nil, nil
end
package.loadlib, debug.getregistry, debug.setupvalue = nil, nil, nil

os.exit = nil -- the program has things to do before its end

-- Compiled scripts do so too, so only texts are scripts.

local load, loadfile = load, loadfile

function _G.load(script, name, _, environment)
    return load(script, name, "t", environment)
end
loadstring = _G.load

function _G.loadfile(path, _, environment)
    return loadfile(path, "t", environment)
end

function dofile(path)
    return assert(_G.loadfile(path))()
end

-- The collector may come in the middle of anything, so what scripts want to do then waits for the next frame.

local newproxy = newproxy
local collected = {}

function _G.newproxy(from)
    local proxy = newproxy(from)
    if from == true then
        setmetatable(getmetatable(proxy), {__newindex = function(meta, key, value)
            if key == "__gc" then
                local finish = value
                value = function(object) collected[#collected + 1] = {finish = finish, object = object} end
            end
            rawset(meta, key, value)
        end})
    end
    return proxy
end

local function finishCollected()
    local all = collected
    collected = {}
    for _, entry in ipairs(all) do try(entry.finish, entry.object) end
end

-- Whatever calls back into a script from native code needs native stack, which a deep recursion would exhaust.

local resume, wrap, gsub = coroutine.resume, coroutine.wrap, string.gsub

function coroutine.resume(thread, ...)
    checkStack()
    return resume(thread, ...)
end

function coroutine.wrap(body)
    local continue = wrap(body)
    return function(...)
        checkStack()
        return continue(...)
    end
end

function string.gsub(text, pattern, replacement, count)
    if type(replacement) ~= "string" then checkStack() end
    return gsub(text, pattern, replacement, count)
end

local function guardMatch(lpeg)
    local match = lpeg.match
    function lpeg.match(...)
        checkStack()
        return match(...)
    end
end

-- Events: `FrameEvent:Add(action, owner)` calls action(owner, ...) from the next time on, or action(...) without owner.

local Event = {}
Event.__index = Event

function Event:Add(action, owner)
    local handlers = {unpack(self.handlers)}
    handlers[#handlers + 1] = {action = action, owner = owner}
    self.handlers = handlers
end

function Event:Remove(action, owner)
    local handlers = {}
    for _, handler in ipairs(self.handlers) do
        if not handler.removed and handler.action == action and handler.owner == owner then
            handler.removed = true
        else
            handlers[#handlers + 1] = handler
        end
    end
    self.handlers = handlers
end

local function raise(event, ...)
    for _, handler in ipairs(event.handlers) do
        if handler.removed then -- by one before it
        elseif handler.owner ~= nil then
            try(handler.action, handler.owner, ...)
        else
            try(handler.action, ...)
        end
    end
end

FrameEvent = setmetatable({handlers = {}}, Event)
LateFrameEvent = setmetatable({handlers = {}}, Event)
FixedStepEvent = setmetatable({handlers = {}}, Event)

-- Routines: functions that spread over frames. Inside of one, the functions Wait... return when the wait is over.

Routine = {}

local yield = coroutine.yield
local running = {}
local frame, time = 0, 0
local atFrameEnd = false -- where this frame stands

local function continue(routine, ...)
    local good, wait = resume(routine.thread, ...)
    if not good then logError(traceback(wait, routine.thread)) end
    routine.ended = routine.ended or coroutine.status(routine.thread) == "dead"
    routine.atFrameEnd = wait == "end"
    routine.due = (routine.atFrameEnd and not atFrameEnd) and frame or frame + 1
end

local function continueAll()
    local all, still = running, {}
    running = still
    for _, routine in ipairs(all) do
        if not routine.ended and routine.due <= frame and routine.atFrameEnd == atFrameEnd then continue(routine) end
        if not routine.ended then still[#still + 1] = routine end
    end
end

--- Runs body(...) to its first wait, then frame by frame. Its field `ended` tells when it is over.
function Routine.Start(body, ...)
    local routine = {thread = coroutine.create(body), ended = false}
    running[#running + 1] = routine
    continue(routine, ...)
    return routine
end

function Routine.Stop(routine)
    routine.ended = true
end

function Routine.WaitFrame()
    yield()
end

--- After everything else of this frame; at the end of a frame: of the next one.
function Routine.WaitFrameEnd()
    yield("end")
end

function Routine.WaitSeconds(seconds)
    local due = time + seconds - 1e-6
    repeat yield() until time >= due
end

function Routine.WaitUntil(condition)
    while not condition() do yield() end
end

--- Waits for another routine, of the scripts or of the engine.
function Routine.WaitFor(routine)
    while not routine.ended do yield() end
end

-- The members of a C++ class: functions and constants in `members`, the rest behind getters and setters.

local function accessors(name, members, getters, setters)
    local function index(object, key)
        local member = members[key]
        if member ~= nil then return member end
        local get = getters[key]
        if get then return get(object) end
        error(name .. " has no member '" .. tostring(key) .. "'", 2)
    end
    local function newindex(object, key, value)
        local set = setters[key]
        if set then return set(object, value) end
        local known = getters[key] and "' can't be changed" or "' doesn't exist"
        error("member '" .. name .. "." .. tostring(key) .. known, 2)
    end
    return index, newindex
end

-- The same for what belongs to the class itself.
local function staticAccessors(members, getters, setters)
    local meta = getmetatable(members) or {}
    local base = meta.__index
    function meta.__index(_, key)
        local get = getters[key]
        if get then return get() end
        return base and base[key]
    end
    function meta.__newindex(_, key, value)
        local set = setters[key]
        if set then return set(value) end
        rawset(members, key, value)
    end
    setmetatable(members, meta)
end

return {
    get = function(container, key) return container[key] end,
    set = function(container, key, value) container[key] = value end,
    guardMatch = guardMatch,
    accessors = accessors,
    staticAccessors = staticAccessors,
    frame = function(seconds)
        frame, time, atFrameEnd = frame + 1, time + seconds, false
        finishCollected()
        raise(FrameEvent, seconds)
        continueAll()
    end,
    lateFrame = function()
        raise(LateFrameEvent)
        atFrameEnd = true
        continueAll()
    end,
    fixedStep = function(seconds) raise(FixedStepEvent, seconds) end,
}
)lua";
