#pragma once

#include "engine/Handle.h"

#include <lua.hpp>

#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>

// How C++ objects stand in the interpreter. For Convert.h and Class.h.
namespace drevan::script::detail {

struct ClassInfo;

int AddType(const std::type_info& type);
/// The place of T's ClassInfo in every Machine.
template <class T>
inline const int kTypeIndex = AddType(typeid(T));
const std::type_info& TypeAt(int typeIndex);

/// Small plain values (SFix, vectors, colours) are copied into the script value. Everything else is shared.
template <class T>
inline constexpr bool kCopied = std::is_trivially_copyable_v<T> && sizeof(T) <= 64 && alignof(T) <= 8;

template <class T>
concept Tracked = std::is_base_of_v<engine::Tracked, T>;
template <class T>
concept KnowsOwner = requires(T& object)
{
    object.weak_from_this();
};

/// The start of each script value that stands for a C++ object.
struct Object {
    enum class Hold { Copy, Shared, Tracked };

    bool IsAlive() const;

    const void* mark;      ///< tells these from the script values of other libraries
    const ClassInfo* type; ///< of which `address` points to an object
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

/// A class as one interpreter knows it. The numbers are references into its registry.
struct ClassInfo {
    int typeIndex;
    std::string name; ///< as the scripts call it

    const ClassInfo* base = nullptr;
    void* (*toBase)(void*) = nullptr;

    std::shared_ptr<void> (*share)(const void*) = nullptr; ///< moves a copied object out of its script value

    int members = 0; ///< the table that scripts see under the class's name: functions and constants
    int getters = 0, setters = 0;
    int staticGetters = 0, staticSetters = 0; ///< made when needed
    int metatable = 0;                        ///< of copied objects
    int ownerMetatable = 0;                   ///< of all others: they have something to let go
    int objects = 0;                          ///< the script values of living objects by address
};

/// Null when the value is no C++ object.
inline Object* ToObject(lua_State* L, int index)
{
    auto* object = static_cast<Object*>(lua_touserdata(L, index));
    return object && lua_objlen(L, index) >= sizeof(Object) && object->mark == &Object::kMark ? object : nullptr;
}

/// The object as one of that class, which may be a base of its own. Null when it is none, or doesn't live any more.
void* CastObject(const Object* object, int typeIndex);

template <class T>
T* ReadObject(lua_State* L, int index)
{
    const Object* object = ToObject(L, index);
    if (object && object->hold != Object::Hold::Tracked && object->type->typeIndex == kTypeIndex<T>)
        return static_cast<T*>(object->address);
    return static_cast<T*>(CastObject(object, kTypeIndex<T>));
}

/// Shares the object with the scripts. A copied value moves out of its script value for that. Empty when the object is
/// none of that class or has another owner.
std::shared_ptr<void> ShareObject(lua_State* L, int index, int typeIndex);

/// An object on its way to the scripts. When its own class is registered they see it as that.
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
/// Frees what the script value holds; it is of no use afterwards.
void Free(Object& object);
/// Pushes a value of that class and returns the place for its `size` bytes; pushes nil and returns null when scripts
/// don't know the class.
void* PushCopy(lua_State* L, int typeIndex, size_t size);

} // namespace drevan::script::detail
