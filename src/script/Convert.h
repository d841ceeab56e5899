#pragma once

#include "script/Object.h"
#include "script/Value.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <limits>
#include <map>
#include <unordered_map>

namespace drevan::script {

// Each Convert<T> has
//   Held                    the type that Read fills in; has a default constructor
//   Is(L, index)            returns whether the value's type fits a T; used to choose between overloads
//   Read(L, index, held)    reads a value; returns false if it isn't a T
//   Get(held)               returns the T to pass to a function
//   Push(L, value)          pushes one value onto the stack
//   Name(L)                 returns the name of T in scripts

namespace detail {

/// Base class for conversions that read a T directly.
template <class T>
struct ByValue {
    using Held = T;
    static T&& Get(T& held) { return std::move(held); }
};

/// Rounds to the nearest integer, halves to the even one. Returns false if the number doesn't fit.
template <std::integral T>
bool ToInteger(double number, T& value)
{
    constexpr double kFirst = static_cast<double>(std::numeric_limits<T>::min());
    constexpr double kEnd = static_cast<double>(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (!(number >= kFirst - 0.5 && number < kEnd)) return false;
    value = static_cast<T>(number);
    if (static_cast<double>(value) == number) return true;
    number = std::nearbyint(number);
    if (number == kEnd) return false;
    value = static_cast<T>(number);
    return true;
}
/// True if a script number can hold the integer exactly.
constexpr bool IsExact(std::integral auto number)
{
    constexpr int64_t kEnd = int64_t(1) << 53;
    return std::cmp_less_equal(number, kEnd) && std::cmp_greater_equal(number, -kEnd);
}
/// Parses a decimal integer. Returns false if the text isn't one, or if the number doesn't fit.
template <std::integral T>
bool ToInteger(std::string_view text, T& value)
{
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    return error == std::errc() && stop == end;
}

inline std::string_view ReadText(lua_State* L, int index)
{
    size_t size = 0;
    const char* text = lua_tolstring(L, index, &size);
    return {text, size};
}
/// Formats a number as scripts do.
std::string NumberText(double number);
/// Returns the name of a class in scripts, or its C++ name if it isn't registered.
std::string ClassName(lua_State* L, int typeIndex);
/// Logs that an entry of a table doesn't have the requested type.
void ReportEntry(lua_State* L, int index, std::string_view key, const std::string& expected);

} // namespace detail

/// Converts objects of a class that is registered with script::Class.
template <class T>
struct Convert {
    static_assert(std::is_class_v<T>, "scripts have no such type");
    static constexpr bool kObject = true;

    using Held = T*;
    static bool Is(lua_State* L, int index) { return detail::ReadObject<T>(L, index) != nullptr; }
    static bool Read(lua_State* L, int index, T*& held) { return (held = detail::ReadObject<T>(L, index)) != nullptr; }
    static T& Get(T* held) { return *held; }
    static std::string Name(lua_State* L) { return detail::ClassName(L, detail::kTypeIndex<T>); }

    /// Passes a copy to scripts, or moves the value if it is temporary.
    template <class V>
    static void Push(lua_State* L, V&& value)
    {
        if constexpr (detail::kCopied<T>) {
            if (void* place = detail::PushCopy(L, detail::kTypeIndex<T>, sizeof(T)))
                std::memcpy(place, &value, sizeof(T));
        } else {
            auto shared = std::make_shared<T>(std::forward<V>(value));
            const detail::Target target = detail::TargetOf(shared.get());
            detail::PushShared(L, target, std::move(shared));
        }
    }
};

/// Converts pointers; null becomes nil. Objects derived from engine::Tracked are owned by C++ alone, and scripts notice
/// when one is destroyed. All others are shared.
template <class T>
struct Convert<T*> : detail::ByValue<T*> {
    using Class = std::remove_const_t<T>;
    static bool Is(lua_State* L, int index) { return lua_isnoneornil(L, index) || detail::ReadObject<Class>(L, index); }
    static bool Read(lua_State* L, int index, T*& held)
    {
        held = detail::ReadObject<Class>(L, index);
        return held || lua_isnoneornil(L, index);
    }
    static std::string Name(lua_State* L) { return Convert<Class>::Name(L); }
    static void Push(lua_State* L, T* pointer)
    {
        static_assert(detail::Tracked<T> || detail::KnowsOwner<T>,
                      "return a std::shared_ptr, or derive the class from engine::Tracked");
        auto* object = const_cast<Class*>(pointer);
        if (!object)
            lua_pushnil(L);
        else if constexpr (detail::Tracked<T>)
            detail::PushTracked(L, detail::TargetOf(object), object);
        else
            detail::PushShared(L, detail::TargetOf(object), object->shared_from_this());
    }
};

template <class T>
struct Convert<std::shared_ptr<T>> : detail::ByValue<std::shared_ptr<T>> {
    using Class = std::remove_const_t<T>;
    static bool Is(lua_State* L, int index) { return Convert<T*>::Is(L, index); }
    static bool Read(lua_State* L, int index, std::shared_ptr<T>& held)
    {
        held = std::static_pointer_cast<T>(detail::ShareObject(L, index, detail::kTypeIndex<Class>));
        return held || lua_isnoneornil(L, index);
    }
    static std::string Name(lua_State* L) { return Convert<Class>::Name(L); }
    static void Push(lua_State* L, const std::shared_ptr<T>& pointer)
    {
        auto shared = std::const_pointer_cast<Class>(pointer);
        if (shared)
            detail::PushShared(L, detail::TargetOf(shared.get()), shared);
        else
            lua_pushnil(L);
    }
};

template <>
struct Convert<bool> : detail::ByValue<bool> {
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TBOOLEAN; }
    static bool Read(lua_State* L, int index, bool& held)
    {
        held = lua_toboolean(L, index);
        return Is(L, index);
    }
    static std::string Name(lua_State*) { return "boolean"; }
    static void Push(lua_State* L, bool value) { lua_pushboolean(L, value); }
};

template <std::floating_point T>
struct Convert<T> : detail::ByValue<T> {
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TNUMBER; }
    static bool Read(lua_State* L, int index, T& held)
    {
        held = static_cast<T>(lua_tonumber(L, index));
        return Is(L, index);
    }
    static std::string Name(lua_State*) { return "number"; }
    static void Push(lua_State* L, T value) { lua_pushnumber(L, value); }
};

/// Converts integers. Those that a script number can't hold exactly become decimal texts.
template <std::integral T>
struct Convert<T> : detail::ByValue<T> {
    static constexpr bool kLong = sizeof(T) == 8;

    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TNUMBER; }
    static bool Read(lua_State* L, int index, T& held)
    {
        if (Is(L, index)) return detail::ToInteger(lua_tonumber(L, index), held);
        return kLong && lua_type(L, index) == LUA_TSTRING && detail::ToInteger(detail::ReadText(L, index), held);
    }
    static std::string Name(lua_State*) { return kLong ? "whole number" : "32-bit number"; }
    static void Push(lua_State* L, T value)
    {
        if constexpr (kLong) {
            if (!detail::IsExact(value)) {
                const std::string text = std::to_string(value);
                lua_pushlstring(L, text.data(), text.size());
                return;
            }
        }
        lua_pushnumber(L, static_cast<lua_Number>(value));
    }
};

template <class T>
requires std::is_enum_v<T>
struct Convert<T> : detail::ByValue<T> {
    using Number = Convert<std::underlying_type_t<T>>;
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TNUMBER; }
    static bool Read(lua_State* L, int index, T& held)
    {
        typename Number::Held number{};
        if (!Number::Read(L, index, number)) return false;
        held = static_cast<T>(number);
        return true;
    }
    static std::string Name(lua_State* L) { return Number::Name(L); }
    static void Push(lua_State* L, T value) { Number::Push(L, static_cast<std::underlying_type_t<T>>(value)); }
};

/// Converts texts and raw bytes. Numbers are accepted as texts, as everywhere in scripts.
template <class T>
requires(std::same_as<T, std::string> || std::same_as<T, std::string_view>) struct Convert<T> : detail::ByValue<T> {
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TSTRING; }
    static bool Read(lua_State* L, int index, T& held)
    {
        if (!lua_isstring(L, index)) return false;
        held = detail::ReadText(L, index);
        return true;
    }
    static std::string Name(lua_State*) { return "string"; }
    static void Push(lua_State* L, std::string_view value) { lua_pushlstring(L, value.data(), value.size()); }
};
/// Converts raw bytes, which are strings in scripts.
template <>
struct Convert<std::vector<uint8_t>> : detail::ByValue<std::vector<uint8_t>> {
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TSTRING; }
    static bool Read(lua_State* L, int index, std::vector<uint8_t>& held)
    {
        if (!lua_isstring(L, index)) return false;
        const std::string_view bytes = detail::ReadText(L, index);
        held.assign(bytes.begin(), bytes.end());
        return true;
    }
    static std::string Name(lua_State*) { return "string"; }
    static void Push(lua_State* L, const std::vector<uint8_t>& value)
    {
        lua_pushlstring(L, reinterpret_cast<const char*>(value.data()), value.size());
    }
};
template <>
struct Convert<const char*> {
    static void Push(lua_State* L, const char* value) { lua_pushstring(L, value); }
};

template <>
struct Convert<Value> : detail::ByValue<Value> {
    static bool Is(lua_State*, int) { return true; }
    static bool Read(lua_State* L, int index, Value& held)
    {
        held = Value(L, index);
        return true;
    }
    static std::string Name(lua_State*) { return "value"; }
    static void Push(lua_State* L, const Value& value) { value.Push(L); }
};

template <class T>
requires(std::same_as<T, Table> || std::same_as<T, Function>) struct Convert<T> : detail::ByValue<T> {
    static constexpr int kType = std::same_as<T, Table> ? LUA_TTABLE : LUA_TFUNCTION;
    static bool Is(lua_State* L, int index) { return lua_type(L, index) == kType || lua_isnoneornil(L, index); }
    static bool Read(lua_State* L, int index, T& held)
    {
        if (lua_type(L, index) != kType) return lua_isnoneornil(L, index);
        lua_pushvalue(L, index);
        held = T(Reference(L));
        return true;
    }
    static std::string Name(lua_State*) { return kType == LUA_TTABLE ? "table" : "function"; }
    static void Push(lua_State* L, const T& value) { value.GetReference().PushTo(L); }
};

/// Converts a value that may be nil, such as an argument that scripts may leave out.
template <class T>
struct Convert<std::optional<T>> : detail::ByValue<std::optional<T>> {
    static bool Is(lua_State* L, int index) { return lua_isnoneornil(L, index) || Convert<T>::Is(L, index); }
    static bool Read(lua_State* L, int index, std::optional<T>& held)
    {
        if (lua_isnoneornil(L, index)) return true;
        typename Convert<T>::Held value{};
        if (!Convert<T>::Read(L, index, value)) return false;
        held.emplace(Convert<T>::Get(value));
        return true;
    }
    static std::string Name(lua_State* L) { return Convert<T>::Name(L); }
    static void Push(lua_State* L, const std::optional<T>& value)
    {
        if (value)
            Convert<T>::Push(L, *value);
        else
            lua_pushnil(L);
    }
};

namespace detail {

/// Converts lists to tables and back, by copying.
template <class List>
struct AsList : ByValue<List> {
    using Entry = typename List::value_type;

    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TTABLE; }
    static bool Read(lua_State* L, int index, List& held)
    {
        if (!Is(L, index)) return false;
        // A list with holes may report any length, so memory is only allocated entry by entry.
        for (size_t i = 0, length = lua_objlen(L, index); i < length; ++i) {
            if constexpr (requires { held.emplace_back(); })
                held.emplace_back();
            else if (i == held.size())
                return false;
            lua_rawgeti(L, index, static_cast<int>(i) + 1);
            typename Convert<Entry>::Held entry{};
            const bool good = Convert<Entry>::Read(L, lua_gettop(L), entry);
            if (good) held[i] = Convert<Entry>::Get(entry);
            lua_pop(L, 1);
            if (!good) return false;
        }
        return true;
    }
    static std::string Name(lua_State* L) { return "list<" + Convert<Entry>::Name(L) + ">"; }
    static void Push(lua_State* L, const List& value)
    {
        lua_createtable(L, static_cast<int>(value.size()), 0);
        int index = 0;
        for (const auto& entry : value) {
            Convert<Entry>::Push(L, entry);
            lua_rawseti(L, -2, ++index);
        }
    }
};

/// Converts maps to tables and back, by copying.
template <class Map>
struct AsMap : ByValue<Map> {
    using Key = typename Map::key_type;
    using Entry = typename Map::mapped_type;

    static bool Is(lua_State* L, int index) { return lua_type(L, index) == LUA_TTABLE; }
    static bool Read(lua_State* L, int index, Map& held)
    {
        if (!Is(L, index)) return false;
        lua_pushnil(L);
        while (lua_next(L, index)) {
            const int top = lua_gettop(L);
            typename Convert<Key>::Held key{};
            typename Convert<Entry>::Held entry{};
            // lua_next continues from the key, so a copy is read: reading a number as a text changes it in place.
            lua_pushvalue(L, top - 1);
            const bool good = Convert<Key>::Read(L, top + 1, key) && Convert<Entry>::Read(L, top, entry);
            if (good) held.insert_or_assign(Convert<Key>::Get(key), Convert<Entry>::Get(entry));
            lua_settop(L, good ? top - 1 : top - 2);
            if (!good) return false;
        }
        return true;
    }
    static std::string Name(lua_State* L)
    {
        return "table<" + Convert<Key>::Name(L) + ", " + Convert<Entry>::Name(L) + ">";
    }
    static void Push(lua_State* L, const Map& value)
    {
        lua_createtable(L, 0, static_cast<int>(value.size()));
        for (const auto& [key, entry] : value) {
            Convert<Key>::Push(L, key);
            Convert<Entry>::Push(L, entry);
            lua_rawset(L, -3);
        }
    }
};

} // namespace detail

template <class T>
struct Convert<std::vector<T>> : detail::AsList<std::vector<T>> {
};
template <class T, size_t N>
struct Convert<std::array<T, N>> : detail::AsList<std::array<T, N>> {
};
template <class K, class V>
struct Convert<std::map<K, V>> : detail::AsMap<std::map<K, V>> {
};
template <class K, class V>
struct Convert<std::unordered_map<K, V>> : detail::AsMap<std::unordered_map<K, V>> {
};

/// Converts a variant to the value that it holds, or to nil if it is empty.
template <class... T>
struct Convert<std::variant<std::monostate, T...>> {
    static void Push(lua_State* L, const std::variant<std::monostate, T...>& value)
    {
        if (value.index() == 0) return lua_pushnil(L);
        std::visit(
            [L](const auto& held) {
                if constexpr (!std::same_as<std::decay_t<decltype(held)>, std::monostate>)
                    Convert<std::decay_t<decltype(held)>>::Push(L, held);
            },
            value);
    }
};

/// Converts a script function to a C++ callback. Other threads may call it, too: the function then runs on the scripts'
/// thread, in the next frame.
template <class R, class... Args>
struct Convert<std::function<R(Args...)>> : detail::ByValue<std::function<R(Args...)>> {
    using Callback = std::function<R(Args...)>;

    static bool Is(lua_State* L, int index) { return Convert<Function>::Is(L, index); }
    static bool Read(lua_State* L, int index, Callback& held)
    {
        Function function;
        if (!Convert<Function>::Read(L, index, function)) return false;
        if (function)
            held = [function](Args... arguments) -> R { return Call(function, std::forward<Args>(arguments)...); };
        return true;
    }
    static std::string Name(lua_State*) { return "function"; }

private:
    static R Call(const Function& function, Args... arguments)
    {
        if constexpr (!std::is_void_v<R>) {
            return function.Call<R>(std::forward<Args>(arguments)...).value_or(R());
        } else if (function.GetReference().OnScriptThread()) {
            function.Call(std::forward<Args>(arguments)...);
        } else {
            function.GetReference().RunNextFrame(
                [function, ... kept = std::decay_t<Args>(std::forward<Args>(arguments))] { function.Call(kept...); });
        }
    }
};

template <class T>
T Table::ReadEntry(lua_State* L, std::string_view key, T fallback)
{
    const int index = lua_gettop(L);
    typename Convert<T>::Held held{};
    if (Convert<T>::Read(L, index, held)) return Convert<T>::Get(held);
    detail::ReportEntry(L, index, key, Convert<T>::Name(L));
    return fallback;
}

template <class N>
requires(std::is_arithmetic_v<N> && !std::same_as<N, bool>) Value::Value(N number)
    : content(static_cast<double>(number))
{
    if constexpr (std::is_integral_v<N> && sizeof(N) == 8)
        if (!detail::IsExact(number)) content = std::to_string(number);
}

template <class T>
T Value::As(T fallback) const
{
    if (const auto* reference = std::get_if<Reference>(&content)) {
        const detail::StackScope scope(*reference);
        typename Convert<T>::Held held{};
        if (scope && Convert<T>::Read(scope.L, lua_gettop(scope.L), held)) return Convert<T>::Get(held);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(As(static_cast<std::underlying_type_t<T>>(fallback)));
    } else if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (const auto* truth = std::get_if<bool>(&content)) return *truth;
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (const auto* text = std::get_if<std::string>(&content)) return *text;
        if (const auto* number = std::get_if<double>(&content)) return detail::NumberText(*number);
    } else if constexpr (std::is_arithmetic_v<T>) {
        const auto* number = std::get_if<double>(&content);
        if constexpr (std::is_floating_point_v<T>) {
            if (number) return static_cast<T>(*number);
        } else if (T whole{}; number ? detail::ToInteger(*number, whole)
                                     : sizeof(T) == 8 && std::holds_alternative<std::string>(content) &&
                                           detail::ToInteger(std::get<std::string>(content), whole))
        {
            return whole;
        }
    }
    return fallback;
}

namespace detail {

/// True if T, or the type that it refers to, is converted as an object of a registered class.
template <class T>
inline constexpr bool kObject = requires
{
    Convert<std::decay_t<T>>::kObject;
};

/// True for std::vector<Value>, which isn't converted to a table: it stands for all results or remaining arguments.
template <class T>
inline constexpr bool kSpread = std::is_same_v<std::decay_t<T>, std::vector<Value>>;

/// Makes room on the stack for `count` values. Returns false and logs an error if there are too many.
bool MakeRoom(lua_State* L, size_t count);

/// Returns all values on the stack from `first` on.
std::vector<Value> ReadAll(lua_State* L, int first);

/// Pushes a value, or several for a std::vector<Value>, and returns their number.
template <class T>
int PushAll(lua_State* L, T&& value)
{
    if constexpr (kSpread<T>) {
        if (!MakeRoom(L, value.size())) return 0;
        for (const Value& entry : value)
            entry.Push(L);
        return static_cast<int>(value.size());
    } else {
        Convert<std::decay_t<T>>::Push(L, std::forward<T>(value));
        return 1;
    }
}

template <class R, class... Args>
typename ResultOf<R>::Type ScriptCall::Run(Args&&... arguments)
{
    if (!L) return {};
    int count = 0;
    ((count += PushAll(L, std::forward<Args>(arguments))), ...);
    const int first = Finish(count, std::is_void_v<R> ? 0 : kSpread<R> ? LUA_MULTRET : 1);
    if (!first) return {};
    if constexpr (std::is_void_v<R>) {
        return true;
    } else if constexpr (kSpread<R>) {
        return ReadAll(L, first);
    } else {
        typename Convert<R>::Held held{};
        if (!Convert<R>::Read(L, first, held)) return {};
        return Convert<R>::Get(held);
    }
}

} // namespace detail
} // namespace drevan::script
