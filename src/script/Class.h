#pragma once

#include "engine/Handle.h"
#include "script/Convert.h"

#include <tuple>

// Makes C++ classes available to scripts. Meant for the files <Class>Script.cpp; docs/scripts.md has an example.
namespace drevan::engine {
class Routine;
}

namespace drevan::script {

class State;

/// Starts a routine that C++ passes to a script; see State::RunRoutinesOn. Scripts wait for it with `Routine.WaitFor`.
template <>
struct Convert<engine::Routine> {
    static void Push(lua_State* L, engine::Routine&& routine);
};

/// Converts a handle to the object that it refers to, or to nil.
template <class T>
struct Convert<engine::Handle<T>> : detail::ByValue<engine::Handle<T>> {
    static bool Is(lua_State* L, int index) { return Convert<T*>::Is(L, index); }
    static bool Read(lua_State* L, int index, engine::Handle<T>& held)
    {
        T* target = nullptr;
        const bool isRead = Convert<T*>::Read(L, index, target);
        held = target;
        return isRead;
    }
    static std::string Name(lua_State* L) { return Convert<T*>::Name(L); }
    static void Push(lua_State* L, const engine::Handle<T>& handle) { Convert<T*>::Push(L, handle.Get()); }
};

/// An object of any registered class, for generic code.
struct AnyObject {
    AnyObject() = default;
    template <class T>
    AnyObject(const std::shared_ptr<T>& object) : pointer(object)
    {
        if (object) target = detail::TargetOf(object.get());
    }

    std::shared_ptr<void> pointer;
    detail::Target target{};
};
template <>
struct Convert<AnyObject> : detail::ByValue<AnyObject> {
    static bool Is(lua_State* L, int index) { return lua_isnoneornil(L, index) || detail::ToObject(L, index); }
    static bool Read(lua_State* L, int index, AnyObject& held)
    {
        if (const detail::Object* object = detail::ToObject(L, index)) {
            const int type = object->type->typeIndex;
            held.pointer = detail::ShareObject(L, index, type);
            held.target = {type, held.pointer.get()};
        }
        return held.pointer || lua_isnoneornil(L, index);
    }
    static std::string Name(lua_State*) { return "object"; }
    static void Push(lua_State* L, const AnyObject& object)
    {
        if (object.pointer)
            detail::PushShared(L, object.target, object.pointer);
        else
            lua_pushnil(L);
    }
};

namespace detail {

struct FunctionInfo;

/// One of the C++ functions that scripts can call under the same name.
struct Overload {
    using Invoke = int(lua_State* L, const Overload& overload);

    Invoke* invoke = nullptr;
    bool (*accepts)(lua_State* L) = nullptr; ///< checks the types of the arguments
    int minArguments = 0, maxArguments = 0;
    /// The function to call, as bytes: a pointer, a lambda that captures at most two pointers, or the Place of a field.
    alignas(void*) std::byte callable[2 * sizeof(void*)] = {};
    const FunctionInfo* function = nullptr;

    template <class F>
    void Store(const F& value)
    {
        static_assert(std::is_trivially_copyable_v<F> && sizeof(F) <= sizeof callable, "capture less");
        std::memcpy(callable, &value, sizeof value);
    }
    template <class F>
    const F& Load() const
    {
        return *reinterpret_cast<const F*>(callable);
    }
};

/// Throws an error that names the function and the argument.
[[noreturn]] void FailArgument(lua_State* L, int index, const std::string& expected, const Overload& overload);

/// Reads the argument at a position of the stack in the form that the function expects.
template <int Index, class P>
struct Argument {
    using Conversion = Convert<std::decay_t<P>>;

    Argument(lua_State* L, const Overload& overload)
    {
        if (!Conversion::Read(L, Index, held)) [[unlikely]]
            FailArgument(L, Index, Conversion::Name(L), overload);
    }
    decltype(auto) Get() { return Conversion::Get(held); }
    static bool Accepts(lua_State* L) { return Conversion::Is(L, Index); }

    typename Conversion::Held held{};
};
/// Reads all remaining arguments.
template <int Index, class P>
requires kSpread<P>
struct Argument<Index, P> {
    Argument(lua_State* L, const Overload&) : held(ReadAll(L, Index)) {}
    std::vector<Value>&& Get() { return std::move(held); }
    static bool Accepts(lua_State*) { return true; }

    std::vector<Value> held;
};

template <class P>
inline constexpr bool kOptional = false;
template <class P>
inline constexpr bool kOptional<std::optional<P>> = true;

template <class R>
int PushResults(lua_State* L, R&& result)
{
    return PushAll(L, std::forward<R>(result));
}
template <class... R>
int PushResults(lua_State* L, std::tuple<R...>&& results)
{
    std::apply([L](auto&... result) { (PushAll(L, std::move(result)), ...); }, results);
    return sizeof...(R);
}

/// All arguments of a call, read from the stack in order.
template <class Places, class... P>
struct Arguments;
template <size_t... I, class... P>
struct Arguments<std::index_sequence<I...>, P...> : Argument<I + 1, P>... {
    Arguments([[maybe_unused]] lua_State* L, [[maybe_unused]] const Overload& overload)
        : Argument<I + 1, P>(L, overload)...
    {
    }

    template <class F>
    decltype(auto) Call(const F& function)
    {
        return function(static_cast<Argument<I + 1, P>&>(*this).Get()...);
    }
    static bool Accept([[maybe_unused]] lua_State* L) { return (Argument<I + 1, P>::Accepts(L) && ...); }
};

/// Reads the arguments for a C++ function from the stack, calls it and pushes its result.
template <class F, class R, class... P>
struct Invoker {
    using All = Arguments<std::index_sequence_for<P...>, P...>;

    static int Invoke(lua_State* L, const Overload& overload)
    {
        All arguments(L, overload);
        if constexpr (std::is_void_v<R>) {
            arguments.Call(overload.Load<F>());
            return 0;
        } else if constexpr (std::is_lvalue_reference_v<R> && kObject<R>) {
            using T = std::remove_reference_t<R>;
            static_assert(std::is_const_v<T> || kCopied<T> || Tracked<T> || KnowsOwner<T>,
                          "scripts would get a copy; return a std::shared_ptr");
            if constexpr (Tracked<T> || KnowsOwner<T>)
                return PushAll(L, &arguments.Call(overload.Load<F>()));
            else
                return PushAll(L, arguments.Call(overload.Load<F>()));
        } else {
            return PushResults(L, arguments.Call(overload.Load<F>()));
        }
    }

    static Overload Make(const F& function)
    {
        Overload overload;
        overload.invoke = &Invoke;
        overload.accepts = &All::Accept;
        overload.maxArguments = sizeof...(P);
        int position = 0; // minArguments becomes the position of the last argument that can't be left out
        ((++position,
          overload.minArguments = kOptional<std::decay_t<P>> || kSpread<P> ? overload.minArguments : position),
         ...);
        if ((kSpread<P> || ...)) overload.maxArguments = std::numeric_limits<int>::max();
        overload.Store(function);
        return overload;
    }
};

/// Adapts a member function of T, or of a base of T, to a function whose first parameter is the object.
template <class T, class F>
struct Method {
    F function;
    template <class... Args>
    decltype(auto) operator()(T& object, Args&&... arguments) const
    {
        return (object.*function)(std::forward<Args>(arguments)...);
    }
};

template <class T, class F, class R, class... P>
Overload MakeLambda(const F& function, R (F::*)(P...) const)
{
    return Invoker<F, R, P...>::Make(function);
}
template <class T, class C, class R, class... P>
Overload MakeOverload(R (C::*function)(P...))
{
    return Invoker<Method<T, R (C::*)(P...)>, R, T&, P...>::Make({function});
}
template <class T, class C, class R, class... P>
Overload MakeOverload(R (C::*function)(P...) const)
{
    return Invoker<Method<T, R (C::*)(P...) const>, R, T&, P...>::Make({function});
}
template <class T, class R, class... P>
Overload MakeOverload(R (*function)(P...))
{
    return Invoker<R (*)(P...), R, P...>::Make(function);
}
template <class T, class F>
requires std::is_class_v<F> Overload MakeOverload(const F& function) { return MakeLambda<T>(function, &F::operator()); }

/// The position of a field in its object. All fields of a type share one getter and one setter.
struct Place {
    int typeIndex;
    std::ptrdiff_t offset;
};
/// Returns the address of a field in the object that is the first argument.
void* FindField(lua_State* L, const Overload& overload);
/// Pushes a part of the object that is the first argument. The part shares the lifetime of that object.
int PushPart(lua_State* L, const Target& part);

template <class V>
struct FieldAccess {
    static int Get(lua_State* L, const Overload& overload)
    {
        void* field = FindField(L, overload);
        if constexpr (kObject<V> && !kCopied<V>)
            return PushPart(L, TargetOf(static_cast<V*>(field)));
        else
            return PushAll(L, *static_cast<const V*>(field));
    }
    static int Set(lua_State* L, const Overload& overload)
    {
        void* field = FindField(L, overload);
        Argument<2, V> value(L, overload);
        *static_cast<V*>(field) = value.Get();
        return 0;
    }
};

/// The part of the registration that is the same for all classes.
class ClassBuilder {
protected:
    ClassBuilder(State& state, std::string_view name, int typeIndex);

    void AddBase(int typeIndex, void* (*toBase)(void*));
    void AddConstructor(Overload overload) { AddFunction("New", overload, false); }
    void AddFunction(std::string_view name, Overload overload, bool ofObject);
    enum class Access { Get, Set, StaticGet, StaticSet };
    void AddAccess(std::string_view name, Overload overload, Access access);
    void AddField(std::string_view name, std::ptrdiff_t offset, Overload::Invoke* get, Overload::Invoke* set);
    /// Pops the value of the constant from the stack.
    void AddConstant(std::string_view name);

    lua_State* const L;
    ClassInfo& info;

private:
    FunctionInfo& PushNewFunction(std::string_view name, bool ofObject);
    /// Pops a value from the stack and stores it in the table.
    void AddTo(int table, std::string_view name);
};

template <class T, class... Args>
auto New(Args... arguments)
{
    if constexpr (!std::is_constructible_v<T, Args...>) // a plain struct
        return T{std::forward<Args>(arguments)...};
    else if constexpr (kCopied<T>)
        return T(std::forward<Args>(arguments)...);
    else
        return std::make_shared<T>(std::forward<Args>(arguments)...);
}

} // namespace detail

/// Registers T for scripts under the given name, which may contain dots ("Config.Table"). If T has a base, call Base()
/// before anything else.
template <class T>
class Class : detail::ClassBuilder {
public:
    Class(State& state, std::string_view name) : ClassBuilder(state, name, detail::kTypeIndex<T>)
    {
        if constexpr (detail::kCopied<T>)
            info.share = [](const void* object) -> std::shared_ptr<void> {
                return std::make_shared<T>(*static_cast<const T*>(object));
            };
        // Shared objects don't need this, because each has a single script value.
        if constexpr (detail::kCopied<T> && std::equality_comparable<T>)
            Static("__eq", [](const T& a, const T& b) { return a == b; });
        if constexpr (requires(const T& object) { std::string(object.ToString()); })
            Static("__tostring", [](const T& object) { return object.ToString(); });
    }

    template <class B>
    Class& Base()
    {
        static_assert(std::is_base_of_v<B, T>);
        AddBase(detail::kTypeIndex<B>, [](void* object) -> void* { return static_cast<B*>(static_cast<T*>(object)); });
        return *this;
    }
    /// Adds a constructor, which scripts call as `New(...)`. Further calls add overloads.
    template <class... Args>
    Class& Constructor()
    {
        AddConstructor(detail::MakeOverload<T>(&detail::New<T, Args...>));
        return *this;
    }
    /// Adds a member function, or a function whose first parameter is the object. Using the same name again adds an
    /// overload. Scripts call the first overload that fits the number of arguments and their types.
    template <class F>
    Class& Function(std::string_view name, F function)
    {
        AddFunction(name, detail::MakeOverload<T>(function), true);
        return *this;
    }
    /// Adds a function that is called without an object. A name such as "__add" makes it a metamethod, too.
    template <class F>
    Class& Static(std::string_view name, F function)
    {
        AddFunction(name, detail::MakeOverload<T>(function), false);
        return *this;
    }
    template <class G>
    Class& Property(std::string_view name, G getter)
    {
        AddAccess(name, detail::MakeOverload<T>(getter), Access::Get);
        return *this;
    }
    template <class G, class S>
    Class& Property(std::string_view name, G getter, S setter)
    {
        AddAccess(name, detail::MakeOverload<T>(setter), Access::Set);
        return Property(name, getter);
    }
    template <class V, class C>
    Class& Field(std::string_view name, V C::*field)
    {
        AddField(name, OffsetOf(field), &detail::FieldAccess<V>::Get, &detail::FieldAccess<V>::Set);
        return *this;
    }
    template <class V, class C>
    Class& ReadOnlyField(std::string_view name, V C::*field)
    {
        AddField(name, OffsetOf(field), &detail::FieldAccess<V>::Get, nullptr);
        return *this;
    }
    /// Adds a property of the class itself, such as `AppConst.DebugMode`.
    template <class G>
    Class& StaticProperty(std::string_view name, G getter)
    {
        AddAccess(name, detail::MakeOverload<T>(getter), Access::StaticGet);
        return *this;
    }
    template <class G, class S>
    Class& StaticProperty(std::string_view name, G getter, S setter)
    {
        AddAccess(name, detail::MakeOverload<T>(setter), Access::StaticSet);
        return StaticProperty(name, getter);
    }

    /// Makes a static variable available.
    template <class V>
    Class& StaticField(std::string_view name, V* variable)
    {
        return StaticProperty(
            name, [variable] { return *variable; }, [variable](V value) { *variable = std::move(value); });
    }
    template <class V>
    Class& ReadOnlyStaticField(std::string_view name, const V* variable)
    {
        return StaticProperty(name, [variable] { return *variable; });
    }
    template <class V>
    Class& Constant(std::string_view name, const V& value)
    {
        Convert<std::decay_t<V>>::Push(L, value);
        AddConstant(name);
        return *this;
    }

private:
    template <class V, class C>
    static std::ptrdiff_t OffsetOf(V C::*field)
    {
        V T::*own = field;
        std::ptrdiff_t offset;
        static_assert(sizeof own == sizeof offset);
        std::memcpy(&offset, &own, sizeof offset); // a pointer to a field contains its offset
        return offset;
    }
};

/// Registers an enum for scripts as a table of named numbers.
class Enum {
public:
    Enum(State& state, std::string_view name);

    template <class E>
    Enum& Value(std::string_view name, E value)
    {
        table.Set(name, static_cast<int64_t>(value));
        return *this;
    }

private:
    Table table;
};

} // namespace drevan::script
