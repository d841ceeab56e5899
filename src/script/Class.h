#pragma once

#include "engine/Handle.h"
#include "script/Convert.h"

#include <tuple>

// How C++ classes are shown to scripts. Only the files <Class>Script.cpp include this; docs/scripts.md has an example.
namespace drevan::engine {
class Routine;
}

namespace drevan::script {

class State;

/// A routine that C++ hands to a script starts at once; see State::RunRoutinesOn. The script gets what
/// `Routine.WaitFor` takes.
template <>
struct Convert<engine::Routine> {
    static void Push(lua_State* L, engine::Routine&& routine);
};

/// What the handle leads to, or nil.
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

/// An object of any class that the scripts know, for code that treats several classes alike.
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

/// One C++ function behind a name that scripts call.
struct Overload {
    using Invoke = int(lua_State* L, const Overload& overload);

    Invoke* invoke = nullptr;
    bool (*accepts)(lua_State* L) = nullptr; ///< by the types of the arguments
    int fewest = 0, most = 0;                ///< arguments
    /// What to call, as bytes: a pointer, a lambda that captures no more than two pointers, or the place of a field.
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

/// Throws the error that names the function and the argument.
[[noreturn]] void FailArgument(lua_State* L, int index, const std::string& expected, const Overload& overload);

/// The argument at that place of a call, as the function takes it.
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
/// All the remaining arguments.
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
        overload.most = sizeof...(P);
        int place = 0;
        ((++place, overload.fewest = kOptional<std::decay_t<P>> || kSpread<P> ? overload.fewest : place), ...);
        if ((kSpread<P> || ...)) overload.most = std::numeric_limits<int>::max();
        overload.Store(function);
        return overload;
    }
};

/// A member function of T or of a base of T as a function of an object.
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

/// Where a field lies in its object. One getter and one setter serve all fields of a type.
struct Place {
    int typeIndex;
    std::ptrdiff_t offset;
};
void* FindField(lua_State* L, const Overload& overload);
/// Pushes a part of the object that is the first argument. It lives as long as that.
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

/// The part of a registration that is the same for all classes.
class ClassBuilder {
protected:
    ClassBuilder(State& state, std::string_view name, int typeIndex);

    void AddBase(int typeIndex, void* (*toBase)(void*));
    void AddConstructor(Overload overload) { AddFunction("New", overload, false); }
    void AddFunction(std::string_view name, Overload overload, bool ofObject);
    enum class Access { Get, Set, StaticGet, StaticSet };
    void AddAccess(std::string_view name, Overload overload, Access access);
    void AddField(std::string_view name, std::ptrdiff_t offset, Overload::Invoke* get, Overload::Invoke* set);
    /// Takes the value from the stack.
    void AddConstant(std::string_view name);

    lua_State* const L;
    ClassInfo& info;

private:
    FunctionInfo& PushNewFunction(std::string_view name, bool ofObject);
    /// Moves the value from the stack into that table.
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

/// Shows T to the scripts under that name, which may be dotted ("Config.Table"). Name the base first.
template <class T>
class Class : detail::ClassBuilder {
public:
    Class(State& state, std::string_view name) : ClassBuilder(state, name, detail::kTypeIndex<T>)
    {
        if constexpr (detail::kCopied<T>)
            info.share = [](const void* object) -> std::shared_ptr<void> {
                return std::make_shared<T>(*static_cast<const T*>(object));
            };
        // Two script values for one shared object are the same anyway.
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
    /// `New(...)` for scripts. The same again with other arguments adds an overload.
    template <class... Args>
    Class& Constructor()
    {
        AddConstructor(detail::MakeOverload<T>(&detail::New<T, Args...>));
        return *this;
    }
    /// A member function, or one whose first parameter is the object. The same name again adds an overload: scripts
    /// choose by the number of arguments, then by their types, then by the order in which they stand here.
    template <class F>
    Class& Function(std::string_view name, F function)
    {
        AddFunction(name, detail::MakeOverload<T>(function), true);
        return *this;
    }
    /// A function without an object. One named like a metamethod ("__add") becomes that.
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
    /// Like Property, but of the class itself: `AppConst.DebugMode`.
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

    /// A static variable.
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
        std::memcpy(&offset, &own, sizeof offset); // that is what a pointer to a field holds
        return offset;
    }
};

/// A table of named numbers.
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
