#include "script/Value.h"

#include "engine/Log.h"
#include "script/Machine.h"

#include <climits>

namespace drevan::script {

using detail::Machine;

struct Reference::Entry {
    std::shared_ptr<Machine> machine;
    int id;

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
    if (entry && entry->machine.get() == &Machine::Of(L))
        lua_rawgeti(L, LUA_REGISTRYINDEX, entry->id);
    else
        lua_pushnil(L);
}

bool Reference::operator==(const Reference& other) const
{
    if (entry == other.entry) return true;
    if (!entry || !other.entry || entry->machine != other.entry->machine) return false;
    lua_State* L = Push();
    if (!L) return false;
    other.Push();
    const bool equal = lua_rawequal(L, -1, -2);
    lua_pop(L, 2);
    return equal;
}

bool Reference::OnScriptThread() const { return std::this_thread::get_id() == entry->machine->thread; }

void Reference::RunNextFrame(std::function<void()> task) const { entry->machine->AddTask(std::move(task)); }

namespace {

/// Reads or writes an entry where the table's metatable has a say, which may fail. Takes the arguments from the stack.
bool Run(lua_State* L, int function, int arguments, int results)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, function);
    lua_insert(L, -1 - arguments);
    if (lua_pcall(L, arguments, results, 0) == 0) return true;
    engine::Log::Error("{}", detail::ReadText(L, lua_gettop(L)));
    lua_pop(L, 1);
    if (results) lua_pushnil(L);
    return false;
}

/// Stores the value on top of the stack under the key below, in the table below that, and takes all three away.
void Store(lua_State* L)
{
    if (lua_getmetatable(L, -3)) {
        lua_pop(L, 1);
        Run(L, Machine::Of(L).set, 3, 0);
    } else {
        lua_rawset(L, -3);
        lua_pop(L, 1);
    }
}

/// Puts the entry in the place of its table, which lies below the key on top of the stack.
void FetchEntry(lua_State* L)
{
    lua_pushvalue(L, -1);
    lua_rawget(L, -3);
    if (lua_isnil(L, -1) && lua_getmetatable(L, -3)) {
        lua_pop(L, 2);
        Run(L, Machine::Of(L).get, 2, 1);
    } else {
        lua_replace(L, -3);
        lua_pop(L, 1);
    }
}

} // namespace

namespace detail {

void ReplaceWithEntry(lua_State* L, std::string_view key)
{
    if (lua_istable(L, -1)) {
        lua_pushlstring(L, key.data(), key.size());
        FetchEntry(L);
    } else {
        lua_pop(L, 1);
        lua_pushnil(L);
    }
}

} // namespace detail

lua_State* Table::PushEntry(std::string_view key) const
{
    lua_State* L = reference.Push();
    if (L) detail::ReplaceWithEntry(L, key);
    return L;
}

lua_State* Table::PushEntry(int index) const
{
    lua_State* L = reference.Push();
    if (!L) return nullptr;
    lua_pushinteger(L, index);
    FetchEntry(L);
    return L;
}

void Table::SetEntry(lua_State* L, std::string_view key)
{
    lua_pushlstring(L, key.data(), key.size());
    lua_insert(L, -2);
    Store(L);
}

void Table::SetEntry(lua_State* L, int index)
{
    lua_pushinteger(L, index);
    lua_insert(L, -2);
    Store(L);
}

bool Table::Has(std::string_view key) const
{
    lua_State* L = PushEntry(key);
    if (!L) return false;
    const bool has = !lua_isnil(L, -1);
    lua_pop(L, 1);
    return has;
}

int Table::Length() const
{
    lua_State* L = reference.Push();
    if (!L) return 0;
    const auto length = static_cast<int>(lua_objlen(L, -1));
    lua_pop(L, 1);
    return length;
}

Value::Value(lua_State* L, int index)
{
    switch (lua_type(L, index)) {
    case LUA_TNIL:
    case LUA_TNONE: break;
    case LUA_TBOOLEAN: content = lua_toboolean(L, index) != 0; break;
    case LUA_TNUMBER: content = lua_tonumber(L, index); break;
    case LUA_TSTRING: content = std::string(detail::ReadText(L, index)); break;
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

std::string NumberText(double number) { return fmt::format("{:.14g}", number); }

void ReportEntry(lua_State* L, int index, std::string_view key, const std::string& expected)
{
    engine::Log::Error("a script table holds a {} where a {} belongs: {}", luaL_typename(L, index), expected,
                       key.empty() ? "an entry of a list" : key);
}

bool MakeRoom(lua_State* L, size_t count)
{
    if (count < INT_MAX && lua_checkstack(L, static_cast<int>(count))) return true;
    engine::Log::Error("{} are too many values for one script call", count);
    return false;
}

ScriptCall::ScriptCall(const Reference& function)
{
    if (function.entry && Begin(function.entry->machine.get())) lua_rawgeti(L, LUA_REGISTRYINDEX, function.entry->id);
}

ScriptCall::ScriptCall(Machine& machine) { Begin(&machine); }

inline bool ScriptCall::Begin(Machine* owner)
{
    machine = owner;
    lua_State* current = owner->current;
    if (!current) return false;
    if (!owner->HasStack()) {
        engine::Log::Error("a script function can't be called {}",
                           owner->thread == std::this_thread::get_id() ? "any deeper" : "from another thread");
        return false;
    }
    L = current;
    ++owner->depth;
    base = first = lua_gettop(L);
    if (!owner->atBottom) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, owner->traceback);
        ++first;
    }
    ++first;
    return true;
}

ScriptCall::~ScriptCall()
{
    if (!L) return;
    lua_settop(L, base);
    if (--machine->depth == 0 && machine->closing) {
        const std::shared_ptr<Machine> last = std::move(machine->closing);
        last->Close();
    }
}

bool ScriptCall::Finish(int arguments, int results)
{
    machine->limitMemory = true;
    const int status = lua_pcall(L, arguments, results, machine->atBottom ? 1 : base + 1);
    machine->limitMemory = false;
    if (status == 0) return true;
    engine::Log::Error("{}", ReadText(L, lua_gettop(L)));
    return false;
}

} // namespace detail
} // namespace drevan::script
