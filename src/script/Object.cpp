#include "script/Object.h"

#include "engine/Log.h"
#include "script/Convert.h"
#include "script/Machine.h"

#include <new>

namespace drevan::script::detail {

const char Object::kMark = 0;

namespace {

/// All types that this program makes available to scripts, by type index.
std::vector<const std::type_info*>& Types()
{
    static std::vector<const std::type_info*> types;
    return types;
}

/// Returns null if the class isn't registered.
const ClassInfo* FindClass(const Machine& machine, int typeIndex)
{
    if (static_cast<size_t>(typeIndex) >= machine.classes.size()) return nullptr;
    const ClassInfo* info = machine.classes[typeIndex].get();
    return info && !info->name.empty() ? info : nullptr;
}

/// Pushes a script value whose first bytes are an Object.
template <class T>
T* NewObject(lua_State* L, const ClassInfo& info, size_t size, int metatable, Object::Hold hold, void* address)
{
    auto* object = new (lua_newuserdata(L, size)) T();
    object->mark = &Object::kMark;
    object->type = &info;
    object->address = address;
    object->hold = hold;
    lua_rawgeti(L, LUA_REGISTRYINDEX, metatable);
    lua_setmetatable(L, -2);
    return object;
}

/// Registers the value on top of the stack as the one that stands for the object at that address.
void Remember(lua_State* L, const ClassInfo& info, void* address)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, info.objects);
    lua_pushlightuserdata(L, address);
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

/// Pushes the existing script value for the target, or has `make` push a new one.
template <class Make>
void PushOnce(lua_State* L, const Target& target, const Make& make)
{
    const Machine& machine = Machine::Of(L);
    const ClassInfo* info = FindClass(machine, target.typeIndex);
    void* address = target.address;
    if (target.ownType && target.ownType != &TypeAt(target.typeIndex)) {
        const auto own = machine.classesByType.find(target.ownType);
        if (own != machine.classesByType.end()) {
            info = own->second;
            address = target.ownAddress;
        }
    }
    if (!info) {
        engine::Log::Error("can't pass an object of class {} to scripts: the class isn't registered",
                           ClassName(L, target.typeIndex));
        lua_pushnil(L);
        return;
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, info->objects);
    lua_pushlightuserdata(L, address);
    lua_rawget(L, -2);
    lua_remove(L, -2);
    // The known value may stand for an earlier object at the same address.
    const Object* known = ToObject(L, -1);
    if (known && known->IsAlive()) return;
    lua_pop(L, 1);
    make(*info, address);
    Remember(L, *info, address);
}

} // namespace

int AddType(const std::type_info& type)
{
    Types().push_back(&type);
    return static_cast<int>(Types().size()) - 1;
}

const std::type_info& TypeAt(int typeIndex) { return *Types()[typeIndex]; }

bool Object::IsAlive() const { return hold != Hold::Tracked || static_cast<const TrackedObject*>(this)->target; }

void* CastObject(const Object* object, int typeIndex)
{
    if (!object || !object->IsAlive()) return nullptr;
    void* address = object->address;
    for (const ClassInfo* info = object->type; info; info = info->base) {
        if (info->typeIndex == typeIndex) return address;
        if (info->base) address = info->toBase(address);
    }
    return nullptr;
}

std::shared_ptr<void> ShareObject(lua_State* L, int index, int typeIndex)
{
    Object* object = ToObject(L, index);
    if (!CastObject(object, typeIndex) || object->hold == Object::Hold::Tracked) return nullptr;
    if (object->hold == Object::Hold::Copy) {
        // PushCopy has left room for the owner.
        const ClassInfo& info = *object->type;
        std::shared_ptr<void> owner = info.share(object->address);
        object->hold = Object::Hold::Shared;
        object->address = owner.get();
        new (&static_cast<SharedObject*>(object)->owner) std::shared_ptr<void>(std::move(owner));
        lua_pushvalue(L, index);
        lua_rawgeti(L, LUA_REGISTRYINDEX, info.ownerMetatable);
        lua_setmetatable(L, -2);
        Remember(L, info, object->address);
        lua_pop(L, 1);
    }
    return {static_cast<SharedObject*>(object)->owner, CastObject(object, typeIndex)};
}

void PushShared(lua_State* L, const Target& target, std::shared_ptr<void> owner)
{
    PushOnce(L, target, [&](const ClassInfo& info, void* address) {
        NewObject<SharedObject>(L, info, sizeof(SharedObject), info.ownerMetatable, Object::Hold::Shared, address)
            ->owner = std::move(owner);
    });
}

void PushTracked(lua_State* L, const Target& target, engine::Handle<const engine::Tracked> tracked)
{
    PushOnce(L, target, [&](const ClassInfo& info, void* address) {
        NewObject<TrackedObject>(L, info, sizeof(TrackedObject), info.ownerMetatable, Object::Hold::Tracked, address)
            ->target = std::move(tracked);
    });
}

void* PushCopy(lua_State* L, int typeIndex, size_t size)
{
    const ClassInfo* info = FindClass(Machine::Of(L), typeIndex);
    if (!info) {
        engine::Log::Error("can't pass a {} to scripts: the class isn't registered", ClassName(L, typeIndex));
        lua_pushnil(L);
        return nullptr;
    }
    // Leaves room for the owner that ShareObject may add. The copy itself stays where it is, because a running call may
    // still use it by its old address.
    size += sizeof(SharedObject);
    auto* object = NewObject<Object>(L, *info, size, info->metatable, Object::Hold::Copy, nullptr);
    return object->address = reinterpret_cast<std::byte*>(object) + sizeof(SharedObject);
}

std::string ClassName(lua_State* L, int typeIndex)
{
    if (const ClassInfo* info = FindClass(Machine::Of(L), typeIndex)) return info->name;
    return engine::TypeName(TypeAt(typeIndex));
}

void Free(Object& object)
{
    if (object.hold == Object::Hold::Shared) static_cast<SharedObject&>(object).owner.~shared_ptr();
    if (object.hold == Object::Hold::Tracked) static_cast<TrackedObject&>(object).target.~Handle();
    object.mark = nullptr;
}

} // namespace drevan::script::detail
