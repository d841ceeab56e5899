/*
 * Holds the Lua chunk that prepares an interpreter for scripts. It takes three host functions as
 * arguments, puts guarded versions in place of some library functions, defines the globals for
 * events and routines, and returns a table of functions for the host. There, `frame` advances the
 * counter and the time, runs the finalisers put off earlier, raises FrameEvent and then continues
 * the routines that are due. `lateFrame` raises LateFrameEvent before it continues those waiting
 * for the frame's end. Both work on the shared locals `frame`, `time` and `atFrameEnd`, so their
 * order within a frame matters.
 */
#include "script/Prelude.h"

// Originals are saved in locals before their globals are replaced, and getregistry is used before
// it is removed. Add and Remove build a new handler list, so an event in progress keeps walking
// its old one: added handlers wait for the next event, while `removed` stops removed ones at once.
// A routine that calls WaitFrame in frame 7 is due in frame 8; WaitFrameEnd makes it due in 7, or
// in 8 once lateFrame has set atFrameEnd. continueAll replaces `running` first, so routines
// started meanwhile join the new list. WaitSeconds allows 1e-6 for rounding: ten steps of 0.1 add
// up to slightly less than 1.
const char drevan::script::detail::kPrelude[] = R"lua(
local logError, traceback, checkStack = ...
local unpack, type, ipairs = unpack, type, ipairs

-- Runs an action. An error in it is logged and doesn't affect any other action.
local function try(action, ...)
    local good, text = xpcall(action, traceback, ...)
    if not good then logError(text) end
end

-- Disables libraries and functions with which a mistake in a script could crash the program.

local _ = 1LL -- loads the library ffi, which the interpreter needs until it is closed
debug.getregistry().ffi = package.loaded.ffi
for _, name in ipairs {"ffi", "string.buffer"} do
    package.preload[name], package.loaded[name] = nil, nil
end
package.loadlib, debug.getregistry, debug.setupvalue = nil, nil, nil

os.exit = nil -- the program has to shut down properly

-- Precompiled scripts could crash the program as well, so only source text is accepted.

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

-- Garbage can be collected at any time, even in the middle of C++ code, so finalisers of scripts run in the next frame.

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

-- Functions that call back into scripts from native code need native stack. They check it first, so that a deep
-- recursion ends with an error and not with a crash.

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

-- Events. After `FrameEvent:Add(action, owner)` each further event calls action(owner, ...), or action(...) if there is
-- no owner.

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
        if handler.removed then -- by an earlier handler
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

-- Routines: functions that run over several frames. In a routine, the functions Wait... return when the wait is over.

Routine = {}

local yield = coroutine.yield
local running = {}
local frame, time = 0, 0
local atFrameEnd = false -- whether the end of this frame has been reached

local function continue(routine, ...)
    local good, wait = resume(routine.thread, ...)
    if not good then logError(traceback(wait, routine.thread)) end
    routine.ended = routine.ended or coroutine.status(routine.thread) == "dead"
    routine.atFrameEnd = wait == "end"
    routine.due = (routine.atFrameEnd and not atFrameEnd) and frame or frame + 1
end

local function continueAll()
    local all, remaining = running, {}
    running = remaining
    for _, routine in ipairs(all) do
        if not routine.ended and routine.due <= frame and routine.atFrameEnd == atFrameEnd then continue(routine) end
        if not routine.ended then remaining[#remaining + 1] = routine end
    end
end

--- Runs body(...) up to its first wait, and continues it in later frames. Returns the routine, whose field `ended`
--- tells whether it is over.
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

--- Waits for the end of this frame or, if that has been reached, of the next one.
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

--- Waits for another routine, which may have been started by a script or by C++.
function Routine.WaitFor(routine)
    while not routine.ended do yield() end
end

-- Returns the functions that read and write members of a C++ class. `members` contains functions and constants; all
-- other members have getters and setters.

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
        local problem = getters[key] and "' can't be changed" or "' doesn't exist"
        error("member '" .. name .. "." .. tostring(key) .. problem, 2)
    end
    return index, newindex
end

-- Gives the class itself getters and setters, for its static members.
local function staticAccessors(name, members, getters, setters)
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
        if getters[key] then error("member '" .. name .. "." .. key .. "' can't be changed", 2) end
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
