/*
 * Registers C++ classes as Lua tables and carries the calls of scripts to C++. ClassBuilder sets
 * up the tables and metatables of a class, then fills them as functions, properties and constants
 * are added. What a script calls is a closure of CallCpp() with a FunctionInfo as its upvalue.
 * CallCpp() chooses an overload, runs it and turns a C++ exception into a Lua error. Tables are
 * kept in the Lua registry and passed around as reference numbers.
 */
#include "script/Class.h"

#include "engine/Log.h"
#include "script/Machine.h"
#include "script/State.h"

#include <fmt/format.h>

namespace drevan::script {

namespace detail {

/// A function as scripts see it, with all of its C++ overloads.
struct FunctionInfo {
    Machine& machine;
    std::string name; ///< including the class
    bool ofObject;    ///< needs an object: scripts call it with ":"
    std::vector<Overload> overloads;
};

namespace {

std::string Describe(lua_State* L, int index)
{
    if (lua_type(L, index) == LUA_TNUMBER) return NumberText(lua_tonumber(L, index));
    const Object* object = ToObject(L, index);
    if (!object) return luaL_typename(L, index);
    return object->IsAlive() ? object->type->name : object->type->name + " that no longer exists";
}

const Overload& Choose(lua_State* L, const FunctionInfo& function)
{
    // A single overload is returned unchecked: reading its arguments then fails with a message
    // that names the wrong one. With several, the first that fits wins, so their order of
    // registration matters.
    if (function.overloads.size() == 1) return function.overloads.front();
    // Only the "New" that the constructor of ClassBuilder adds can be without overloads, until
    // AddConstructor() is used.
    if (function.overloads.empty()) throw Error(function.name + ": scripts can't create objects of this class");
    const int count = lua_gettop(L);
    for (const Overload& overload : function.overloads)
        if (overload.minArguments <= count && count <= overload.maxArguments && overload.accepts(L)) return overload;
    throw Error("invalid arguments to method: " + function.name);
}

/// The entry point of all calls from scripts to C++. An error is passed on to the script only after all C++ objects of
/// the call have been destroyed.
int CallCpp(lua_State* L)
{
    const auto& function = *static_cast<const FunctionInfo*>(lua_touserdata(L, lua_upvalueindex(1)));
    {
        NativeScope scope(function.machine, L);
        try {
            const Overload& overload = Choose(L, function);
            return overload.invoke(L, overload);
        } catch (const std::exception& error) {
            // Level 1 is the caller, so the message begins with the script's position, if that is
            // known.
            luaL_where(L, 1);
            lua_pushstring(L, error.what());
            lua_concat(L, 2);
        }
    }
    // lua_error doesn't return and may jump past destructors, so it has to stay outside the block.
    // By now the message is a Lua string and no longer needs the exception.
    return lua_error(L);
}

int FreeValue(lua_State* L)
{
    if (Object* object = ToObject(L, 1)) {
        NativeScope scope(Machine::Of(L), L);
        Free(*object);
    }
    return 0;
}

int TextOfValue(lua_State* L)
{
    NativeScope scope(Machine::Of(L), L);
    const std::string text = fmt::format("{}: {}", Describe(L, 1), lua_topointer(L, 1));
    lua_pushlstring(L, text.data(), text.size());
    return 1;
}

int NewTable(lua_State* L)
{
    lua_newtable(L);
    return luaL_ref(L, LUA_REGISTRYINDEX);
}

/// Makes reads of entries that `derived` doesn't have continue in `base`.
void Inherit(lua_State* L, int derived, int base)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, derived);
    lua_newtable(L);
    lua_rawgeti(L, LUA_REGISTRYINDEX, base);
    // The search goes on through the metatable of `base`, so more distant bases are found, too, as
    // are entries added to `base` later.
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
    lua_pop(L, 1);
}

/// Creates a metatable from the two functions on top of the stack, which read and write members.
int NewMetatable(lua_State* L, bool owns)
{
    lua_newtable(L);
    // Copies are stored, so both functions stay on the stack for the next call; the caller pops
    // them.
    lua_pushvalue(L, -3);
    lua_setfield(L, -2, "__index");
    lua_pushvalue(L, -2);
    lua_setfield(L, -2, "__newindex");
    // With this, getmetatable() gives scripts false instead of the metatable.
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    lua_pushcfunction(L, TextOfValue);
    lua_setfield(L, -2, "__tostring");
    if (owns) {
        lua_pushcfunction(L, FreeValue);
        lua_setfield(L, -2, "__gc");
    }
    return luaL_ref(L, LUA_REGISTRYINDEX);
}

ClassInfo& GetClass(lua_State* L, int typeIndex)
{
    Machine& machine = Machine::Of(L);
    // Growing the vector moves only the pointers, so references to a ClassInfo stay valid.
    if (machine.classes.size() <= static_cast<size_t>(typeIndex)) machine.classes.resize(typeIndex + 1);
    auto& info = machine.classes[typeIndex];
    if (info) return *info;

    info = std::make_unique<ClassInfo>();
    info->typeIndex = typeIndex;
    info->members = NewTable(L);
    info->getters = NewTable(L);
    info->setters = NewTable(L);

    // The values of this table are weak: being listed here doesn't keep them from being collected.
    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    info->objects = luaL_ref(L, LUA_REGISTRYINDEX);
    return *info;
}

/// Pops a value from the stack and stores it under a global name, which may contain dots.
void SetGlobal(lua_State* L, std::string_view name)
{
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    // For "Config.Table", Config takes the place of the globals on the stack and "Table" is left
    // as the name. A name without dots goes straight into the globals.
    for (size_t dot; (dot = name.find('.')) != name.npos; name.remove_prefix(dot + 1)) {
        lua_pushlstring(L, name.data(), dot);
        lua_rawget(L, -2);
        // Creates a missing table on the way. Any other value under that name is replaced.
        if (!lua_istable(L, -1)) {
            lua_pop(L, 1);
            lua_newtable(L);
            lua_pushlstring(L, name.data(), dot);
            lua_pushvalue(L, -2);
            lua_rawset(L, -4);
        }
        lua_remove(L, -2);
    }
    lua_pushlstring(L, name.data(), name.size());
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 2);
}

} // namespace

void FailArgument(lua_State* L, int index, const std::string& expected, const Overload& overload)
{
    const FunctionInfo& function = *overload.function;
    if (function.ofObject && index == 1)
        throw Error(fmt::format("'{}' needs a {}, called with ':' (got {})", function.name, expected, Describe(L, 1)));
    // For a call with ":" the object is at index 1, so index 3 is reported as argument #2.
    throw Error(fmt::format("bad argument #{} to '{}' ({} expected, got {})", index - function.ofObject, function.name,
                            expected, Describe(L, index)));
}

void* FindField(lua_State* L, const Overload& overload)
{
    const auto place = overload.Load<Place>();
    // The offset counts from the start of the class that registered the field, so an object of a
    // derived class must be cast to that class first.
    void* object = CastObject(ToObject(L, 1), place.typeIndex);
    if (!object) FailArgument(L, 1, ClassName(L, place.typeIndex), overload);
    return static_cast<char*>(object) + place.offset;
}

int PushPart(lua_State* L, const Target& part)
{
    // Not null, because FieldAccess::Get has already found the field in this argument.
    const Object* whole = ToObject(L, 1);
    if (whole->hold == Object::Hold::Tracked)
        PushTracked(L, part, static_cast<const TrackedObject*>(whole)->target);
    else
        PushShared(L, part, {static_cast<const SharedObject*>(whole)->owner, part.address});
    return 1;
}

ClassBuilder::ClassBuilder(State& state, std::string_view name, int typeIndex)
    : L(state.GetMachine().current), info(GetClass(L, typeIndex))
{
    Machine& machine = state.GetMachine();
    info.name = name;
    machine.classesByType[&TypeAt(typeIndex)] = &info;
    lua_rawgeti(L, LUA_REGISTRYINDEX, machine.accessors);
    lua_pushlstring(L, name.data(), name.size());
    for (int table : {info.members, info.getters, info.setters})
        lua_rawgeti(L, LUA_REGISTRYINDEX, table);
    // Takes the name and the three tables, and returns the functions that read and write members.
    // Both metatables below use them.
    lua_call(L, 4, 2);
    info.metatable = NewMetatable(L, false);
    info.ownerMetatable = NewMetatable(L, true);
    lua_pop(L, 2);

    PushNewFunction("New", false); // hides the constructor of a base class
    AddTo(info.members, "New");
    // The global is the members table itself, so functions added later are visible to scripts at
    // once.
    lua_rawgeti(L, LUA_REGISTRYINDEX, info.members);
    SetGlobal(L, name);
}

void ClassBuilder::AddBase(int typeIndex, void* (*toBase)(void*))
{
    // Creates the entry if the base isn't registered yet. Its tables can be filled later, as they
    // are linked by reference.
    const ClassInfo& base = GetClass(L, typeIndex);
    info.base = &base;
    info.toBase = toBase;
    Inherit(L, info.members, base.members);
    Inherit(L, info.getters, base.getters);
    Inherit(L, info.setters, base.setters);
}

FunctionInfo& ClassBuilder::PushNewFunction(std::string_view name, bool ofObject)
{
    Machine& machine = Machine::Of(L);
    auto function =
        std::make_shared<FunctionInfo>(FunctionInfo{machine, fmt::format("{}.{}", info.name, name), ofObject, {}});
    // The closure holds just a raw pointer, so the machine has to keep the function alive at a
    // fixed address.
    machine.functionData.push_back(function);
    lua_pushlightuserdata(L, function.get());
    lua_pushcclosure(L, CallCpp, 1);
    return *function;
}

void ClassBuilder::AddTo(int table, std::string_view name)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, table);
    lua_pushlstring(L, name.data(), name.size());
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 2);
}

void ClassBuilder::AddFunction(std::string_view name, Overload overload, bool ofObject)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, info.members);
    lua_pushlstring(L, name.data(), name.size());
    // The raw read ignores bases: a function with the name of an inherited one hides it instead of
    // adding an overload to it.
    lua_rawget(L, -2);
    FunctionInfo* function = nullptr;
    if (lua_tocfunction(L, -1) == CallCpp) {
        lua_getupvalue(L, -1, 1);
        function = static_cast<FunctionInfo*>(lua_touserdata(L, -1));
        lua_pop(L, 1);
    }
    lua_pop(L, 2);
    if (!function) {
        function = &PushNewFunction(name, ofObject);
        // Lua looks for metamethods in the metatable, not among the members. Later overloads reach
        // all copies, since these share one FunctionInfo.
        if (name.starts_with("__"))
            for (int metatable : {info.metatable, info.ownerMetatable}) {
                lua_pushvalue(L, -1);
                AddTo(metatable, name);
            }
        AddTo(info.members, name);
    }
    overload.function = function;
    function->overloads.push_back(overload);
}

void ClassBuilder::AddAccess(std::string_view name, Overload overload, Access access)
{
    const bool ofObject = access == Access::Get || access == Access::Set;
    // 0 means that the class has no static properties so far; the first one creates the tables and
    // connects them to the members.
    if (!ofObject && !info.staticGetters) {
        info.staticGetters = NewTable(L);
        info.staticSetters = NewTable(L);
        lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Of(L).staticAccessors);
        lua_pushlstring(L, info.name.data(), info.name.size());
        for (int table : {info.members, info.staticGetters, info.staticSetters})
            lua_rawgeti(L, LUA_REGISTRYINDEX, table);
        lua_call(L, 4, 0);
    }
    // Always a new function with one overload, so registering a property again replaces it.
    FunctionInfo& function = PushNewFunction(name, ofObject);
    overload.function = &function;
    function.overloads.push_back(overload);
    // In the order of the enum Access, whose value is the index.
    const int tables[] = {info.getters, info.setters, info.staticGetters, info.staticSetters};
    AddTo(tables[static_cast<int>(access)], name);
}

void ClassBuilder::AddField(std::string_view name, std::ptrdiff_t offset, Overload::Invoke* get, Overload::Invoke* set)
{
    Overload overload;
    // Getter and setter differ only in `invoke`. `accepts` can stay null, because Choose() doesn't
    // check a single overload.
    overload.Store(Place{info.typeIndex, offset});
    overload.invoke = get;
    AddAccess(name, overload, Access::Get);
    overload.invoke = set;
    if (set) AddAccess(name, overload, Access::Set);
}

void ClassBuilder::AddConstant(std::string_view name) { AddTo(info.members, name); }

} // namespace detail

Enum::Enum(State& state, std::string_view name)
{
    lua_State* L = state.GetMachine().current;
    lua_newtable(L);
    // One reference is for `table`, which Value() fills later, the other for SetGlobal(), which
    // pops it. Both mean the same Lua table.
    lua_pushvalue(L, -1);
    table = Table(Reference(L));
    detail::SetGlobal(L, name);
}

} // namespace drevan::script
