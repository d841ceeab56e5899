/*
 * Connects C++ objects with values on the Lua stack. A Reference holds a registry id, a StackScope
 * makes the shared stack usable and restores it, and Table, Value and ScriptCall do their work
 * within such scopes. Plain tables are accessed raw; what may run script code goes through the
 * protected Call, which logs errors. References can die on any thread, so their ids are queued
 * under the machine's mutex and freed later on.
 */
#include "script/Value.h"

#include "engine/Log.h"
#include "script/Machine.h"

#include <climits>

namespace drevan::script {

using detail::Machine;

struct Reference::Entry {
    std::shared_ptr<Machine> machine;
    int id;

    // May run on any thread, so it only queues the id and leaves the Lua state alone. The shared
    // pointer keeps the mutex and the queue alive until the lock is released.
    ~Entry()
    {
        std::lock_guard lock(machine->mutex);
        machine->released.push_back(id);
    }
};

Reference::Reference(lua_State* L)
{
    Machine& machine = Machine::Of(L);
    machine.FreeReleased(L);
    // luaL_ref pops the value. For nil it returns LUA_REFNIL, which is -1, so a reference to nil
    // isn't empty but pushes nil.
    entry.reset(new Entry{machine.shared_from_this(), luaL_ref(L, LUA_REGISTRYINDEX)});
}

lua_State* Reference::Push() const
{
    lua_State* L = entry ? entry->machine->current : nullptr;
    if (L) lua_rawgeti(L, LUA_REGISTRYINDEX, entry->id);
    return L;
}

void Reference::PushTo(lua_State* L) const
{
    // An id means something only in its own registry; in another interpreter it could name an
    // unrelated value.
    if (entry && entry->machine.get() == &Machine::Of(L))
        lua_rawgeti(L, LUA_REGISTRYINDEX, entry->id);
    else
        lua_pushnil(L);
}

bool Reference::operator==(const Reference& other) const
{
    // Copies share an entry and need no access to Lua. Separately made references to one value
    // have different ids, so the values themselves are compared below.
    if (entry == other.entry) return true;
    if (!entry || !other.entry || entry->machine != other.entry->machine) return false;
    lua_State* L = Push();
    if (!L) return false;
    other.Push();
    const bool equal = lua_rawequal(L, -1, -2);
    lua_pop(L, 2);
    return equal;
}

// Like RunNextFrame, needs a reference that isn't empty, since the entry is dereferenced
// unchecked.
bool Reference::OnScriptThread() const { return std::this_thread::get_id() == entry->machine->thread; }

void Reference::RunNextFrame(std::function<void()> task) const { entry->machine->AddTask(std::move(task)); }

namespace detail {

namespace {

[[gnu::cold]] void LogUnreachable(const Machine& machine)
{
    engine::Log::Error("can't access the scripts {}", machine.thread == std::this_thread::get_id()
                                                          ? "because calls are nested too deeply"
                                                          : "from another thread");
}

/// Logs the error on top of the stack.
[[gnu::cold]] void LogError(lua_State* L) { engine::Log::Error("{}", ReadText(L, lua_gettop(L))); }

} // namespace

inline void StackScope::Begin(Machine* owner)
{
    // On either early return L stays null and depth unchanged, which tells the destructor to do
    // nothing.
    if (!owner->current) return;
    if (!owner->HasStack()) return LogUnreachable(*owner);
    machine = owner;
    L = owner->current;
    ++owner->depth;
    // Taken before the constructor pushes a referenced value, which therefore lies at base + 1 and
    // is removed at the end.
    base = lua_gettop(L);
}

StackScope::StackScope(Machine& machine) { Begin(&machine); }

StackScope::StackScope(const Reference& value)
{
    if (!value.entry) return;
    Begin(value.entry->machine.get());
    if (L) lua_rawgeti(L, LUA_REGISTRYINDEX, value.entry->id);
}

StackScope::~StackScope()
{
    if (!L) return;
    lua_settop(L, base);
    // Only the outermost scope closes the machine: with two nested scopes, the inner one lowers
    // depth to 1 and leaves it open. The local pointer keeps the machine alive until Close
    // returns.
    if (--machine->depth == 0 && machine->closing) {
        const std::shared_ptr<Machine> last = std::move(machine->closing);
        last->Close();
    }
}

namespace {

/// Calls the function at a stack index, with the arguments above it. Returns the index of the first result. If the call
/// fails, logs the error and returns 0.
int Call(Machine& machine, lua_State* L, int function, int arguments, int results)
{
    // With atBottom set, the handler that State's constructor left at index 1 is used. Otherwise
    // it is inserted below the function: a function at 5 moves to 6, and its results start at 6
    // too, above the handler.
    int traceback = 1;
    if (machine.atBottom) {
        ++machine.calls;
    } else {
        traceback = function++;
        lua_rawgeti(L, LUA_REGISTRYINDEX, machine.traceback);
        lua_insert(L, traceback);
    }
    // The limit applies only during the protected call, where running out of memory becomes a
    // status instead of a panic.
    machine.limitMemory = true;
    const int status = lua_pcall(L, arguments, results, traceback);
    machine.limitMemory = false;
    if (status) LogError(L);
    // Running out of memory doesn't trigger a garbage collection, so the next scripts would fail as well.
    if (std::exchange(machine.lacksMemory, false)) lua_gc(L, LUA_GCCOLLECT, 0);
    return status ? 0 : function;
}

/// Reads or writes an entry of a table that has a metatable, with the script function `function`. Replaces the
/// arguments on the stack with the result.
void Access(lua_State* L, int function, int arguments)
{
    Machine& machine = Machine::Of(L);
    // With the top at 7 and two arguments, first is 6, and the function goes there, below its
    // arguments.
    const int first = lua_gettop(L) - arguments + 1;
    lua_rawgeti(L, LUA_REGISTRYINDEX, function);
    lua_insert(L, first);
    if (!Call(machine, L, first, arguments, 1)) lua_pushnil(L);
    // If Call inserted a traceback handler, it occupies first and the result lies above it; after
    // a failure, the nil lies above the error message. Either way the top value moves down to
    // first and the rest is cut off.
    if (lua_gettop(L) > first) lua_replace(L, first);
    lua_settop(L, first);
}

/// Replaces a table and the key above it, on top of the stack, with the table's entry.
void Fetch(lua_State* L)
{
    lua_pushvalue(L, -1);
    lua_rawget(L, -3);
    // As in Lua, the metatable matters only if the raw entry is nil. Its metamethods may raise
    // errors, so the lookup is left to a protected script function, which gets the original table
    // and key.
    if (lua_isnil(L, -1) && lua_getmetatable(L, -3)) {
        lua_pop(L, 2);
        Access(L, Machine::Of(L).get, 2);
    } else {
        lua_replace(L, -3);
        lua_pop(L, 1);
    }
}

/// Stores a value in a table. The stack holds the table, the value and, on top, the key.
void Store(lua_State* L)
{
    // Swaps value and key into the order table, key, value, which both lua_rawset and the script
    // function take.
    lua_insert(L, -2);
    if (lua_getmetatable(L, -3)) {
        lua_pop(L, 1);
        Access(L, Machine::Of(L).set, 3);
    } else {
        lua_rawset(L, -3);
    }
}

} // namespace

void ReplaceWithEntry(lua_State* L, std::string_view key)
{
    // Steps of a dotted name may meet any value. Without Game, "Game.Show" gives nil for the first
    // step and nil again for the second.
    if (lua_istable(L, -1)) {
        lua_pushlstring(L, key.data(), key.size());
        Fetch(L);
    } else {
        lua_pop(L, 1);
        lua_pushnil(L);
    }
}

} // namespace detail

bool Table::FetchEntry(lua_State* L, std::string_view key)
{
    if (!L) return false;
    lua_pushlstring(L, key.data(), key.size());
    detail::Fetch(L);
    return !lua_isnil(L, -1);
}

bool Table::FetchEntry(lua_State* L, int index)
{
    if (!L) return false;
    lua_pushinteger(L, index);
    detail::Fetch(L);
    return !lua_isnil(L, -1);
}

void Table::StoreEntry(lua_State* L, std::string_view key)
{
    lua_pushlstring(L, key.data(), key.size());
    detail::Store(L);
}

void Table::StoreEntry(lua_State* L, int index)
{
    lua_pushinteger(L, index);
    detail::Store(L);
}

// The temporary scope lasts until the whole expression is evaluated, so the stack stays valid
// during the lookup. An entry that is false counts as present.
bool Table::Has(std::string_view key) const { return FetchEntry(detail::StackScope(reference).L, key); }

int Table::Length() const
{
    const detail::StackScope scope(reference);
    return scope ? static_cast<int>(lua_objlen(scope.L, -1)) : 0;
}

Value::Value(lua_State* L, int index)
{
    switch (lua_type(L, index)) {
    case LUA_TNIL:
    case LUA_TNONE: break;
    case LUA_TBOOLEAN: content = lua_toboolean(L, index) != 0; break;
    case LUA_TNUMBER: content = lua_tonumber(L, index); break;
    case LUA_TSTRING: content = std::string(detail::ReadText(L, index)); break;
    // Reference pops what it refers to, so it gets a copy and the value at index stays in place.
    default: lua_pushvalue(L, index); content = Reference(L);
    }
}

void Value::Push(lua_State* L) const
{
    if (const auto* reference = std::get_if<Reference>(&content)) {
        reference->PushTo(L);
    } else if (const auto* text = std::get_if<std::string>(&content)) {
        lua_pushlstring(L, text->data(), text->size());
    } else if (const auto* number = std::get_if<double>(&content)) {
        lua_pushnumber(L, *number);
    } else if (const auto* truth = std::get_if<bool>(&content)) {
        lua_pushboolean(L, *truth);
    } else {
        lua_pushnil(L);
    }
}

namespace detail {

// Uses 14 significant digits, so 3.0 becomes "3" and 0.1 stays "0.1".
std::string NumberText(double number) { return fmt::format("{:.14g}", number); }

void ReportEntry(lua_State* L, int index, std::string_view key, const std::string& expected)
{
    // An empty key stands for a list entry, because Table::Get passes one when it reads by index.
    engine::Log::Error("a script table contains a {} instead of a {}: {}", luaL_typename(L, index), expected,
                       key.empty() ? "an entry of a list" : key);
}

bool MakeRoom(lua_State* L, size_t count)
{
    // The range is checked before the cast, which could otherwise turn a huge count into a small
    // or negative one.
    if (count < INT_MAX && lua_checkstack(L, static_cast<int>(count))) return true;
    engine::Log::Error("too many values for one script call: {}", count);
    return false;
}

std::vector<Value> ReadAll(lua_State* L, int first)
{
    std::vector<Value> all;
    for (int i = first, last = lua_gettop(L); i <= last; ++i)
        all.emplace_back(L, i);
    return all;
}

// The function must be the first value above base, followed by exactly `arguments` values.
int ScriptCall::Finish(int arguments, int results) const { return Call(*machine, L, base + 1, arguments, results); }

} // namespace detail
} // namespace drevan::script
