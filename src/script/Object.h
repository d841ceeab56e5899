#pragma once

#include "engine/Handle.h"

#include <lua.hpp>

#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>

// How the interpreter represents C++ objects. For Convert.h and Class.h.
namespace drevan::script::detail {

struct ClassInfo;

int AddType(const std::type_info& type);
/// The index of T's ClassInfo in every Machine.
template <class T>
inline const int kTypeIndex = AddType(typeid(T));
const std::type_info& TypeAt(int typeIndex);

/// True for small plain types (SFix, vectors, colours), which are copied into the script value. All others are shared.
template <class T>
inline constexpr bool kCopied = std::is_trivially_copyable_v<T> && sizeof(T) <= 64 && alignof(T) <= 8;

template <class T>
concept Tracked = std::is_base_of_v<engine::Tracked, T>;
template <class T>
concept KnowsOwner = requires(T& object)
{
    object.weak_from_this();
};

/// The header of each script value that stands for a C++ object.
struct Object {
    enum class Hold { Copy, Shared, Tracked };

    bool IsAlive() const;

    const void* mark;      ///< distinguishes our objects from the script values of other libraries
    const ClassInfo* type; ///< the class of the object at `address`
    void* address;
    Hold hold;

    static const char kMark;
};
struct SharedObject : Object {
    std::shared_ptr<void> owner;
};
struct TrackedObject : Object {
    engine::Handle<const engine::Tracked> target;
};

/// A class as it is registered in one interpreter. Members from `members` on are references into its registry.
struct ClassInfo {
    int typeIndex;
    std::string name; ///< name in scripts

    const ClassInfo* base = nullptr;
    void* (*toBase)(void*) = nullptr;

    std::shared_ptr<void> (*share)(const void*) = nullptr; ///< makes a shared copy of an object

    int members = 0; ///< the table that has the class's name in scripts, with functions and constants
    int getters = 0, setters = 0;
    int staticGetters = 0, staticSetters = 0; ///< created on demand
    int metatable = 0;                        ///< of copied objects
    int ownerMetatable = 0;                   ///< of all others, whose destructor has to be called
    int objects = 0;                          ///< the script values of existing objects, by address
};

/// Returns null if the value isn't a C++ object.
inline Object* ToObject(lua_State* L, int index)
{
    auto* object = static_cast<Object*>(lua_touserdata(L, index));
    return object && lua_objlen(L, index) >= sizeof(Object) && object->mark == &Object::kMark ? object : nullptr;
}

/// Converts an object to its class or to a base class. Returns null if it is of another class or has been destroyed.
void* CastObject(const Object* object, int typeIndex);

template <class T>
T* ReadObject(lua_State* L, int index)
{
    const Object* object = ToObject(L, index);
    if (object && object->hold != Object::Hold::Tracked && object->type->typeIndex == kTypeIndex<T>)
        return static_cast<T*>(object->address);
    return static_cast<T*>(CastObject(object, kTypeIndex<T>));
}

/// Returns an object for shared use by C++ and scripts. If the script value contains a copy, a shared object takes its
/// place first. Returns null if the object is of another class, or if C++ alone owns it.
std::shared_ptr<void> ShareObject(lua_State* L, int index, int typeIndex);

/// An object to be passed to scripts. They see it as its dynamic type if that is registered.
struct Target {
    int typeIndex;
    void* address;
    const std::type_info* ownType = nullptr;
    void* ownAddress = nullptr;
};
template <class T>
Target TargetOf(T* object)
{
    Target target{kTypeIndex<T>, object};
    if constexpr (std::is_polymorphic_v<T>) {
        target.ownType = &typeid(*object);
        target.ownAddress = dynamic_cast<void*>(object);
    }
    return target;
}

void PushShared(lua_State* L, const Target& target, std::shared_ptr<void> owner);
void PushTracked(lua_State* L, const Target& target, engine::Handle<const engine::Tracked> tracked);
/// Releases the object that a script value holds. The value can't be used afterwards.
void Free(Object& object);
/// Pushes an object of that class and returns the memory for its `size` bytes, or pushes nil and returns null if the
/// class isn't registered.
void* PushCopy(lua_State* L, int typeIndex, size_t size);

} // namespace drevan::script::detail
