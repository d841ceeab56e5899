#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

struct lua_State;

namespace drevan::script {

namespace detail {
struct Machine;
class StackScope;
} // namespace detail

/// Thrown by a C++ function that a script has called, to make the call fail with this message. All other exceptions do
/// the same.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Converts values of type T between C++ and scripts; see Convert.h.
template <class T>
struct Convert;

/// Keeps a script value alive for C++. Any thread may copy or destroy a reference, but only the scripts' thread may use
/// its value.
class Reference {
public:
    Reference() = default;
    /// Pops the value on top of the stack and refers to it from now on.
    explicit Reference(lua_State* L);

    /// Pushes the value onto the stack that C++ and scripts are sharing now, and returns the stack. If this is empty or
    /// the interpreter is closed, pushes nothing and returns null.
    lua_State* Push() const;
    /// Pushes the value onto the given stack, or nil if this is empty or belongs to another interpreter.
    void PushTo(lua_State* L) const;
    explicit operator bool() const { return entry != nullptr; }
    bool operator==(const Reference& other) const;

    /// True on the scripts' thread. Other threads can pass a task to that thread with RunNextFrame.
    bool OnScriptThread() const;
    void RunNextFrame(std::function<void()> task) const;

private:
    friend class detail::StackScope;
    struct Entry;
    std::shared_ptr<const Entry> entry;
};

namespace detail {

/// Exists while C++ works with script values. Restores the stack at the end, and keeps the interpreter alive until
/// then, even if a script closes it in the meantime.
class StackScope {
public:
    explicit StackScope(Machine& machine);
    /// Pushes the value.
    explicit StackScope(const Reference& value);
    ~StackScope();
    StackScope(const StackScope&) = delete;
    explicit operator bool() const { return L != nullptr; }

    lua_State* L = nullptr; ///< null if the interpreter or the value isn't available

protected:
    Machine* machine;
    int base; ///< height of the stack at the start

private:
    void Begin(Machine* owner);
};

} // namespace detail

/// A table in a script. A default-constructed one can be read like a table without entries.
class Table {
public:
    Table() = default;
    explicit Table(Reference reference) : reference(std::move(reference)) {}

    /// Returns the entry with the given key, or `fallback` if there is none. An entry of another type is logged as an
    /// error and treated as missing. Numbers are rounded to the nearest integer, halves to the even one.
    template <class T>
    T Get(std::string_view key, T fallback = {}) const
    {
        const detail::StackScope scope(reference);
        return FetchEntry(scope.L, key) ? ReadEntry(scope.L, key, std::move(fallback)) : fallback;
    }
    /// Returns an entry of a list, counted from 1.
    template <class T>
    T Get(int index, T fallback = {}) const
    {
        const detail::StackScope scope(reference);
        return FetchEntry(scope.L, index) ? ReadEntry(scope.L, {}, std::move(fallback)) : fallback;
    }
    template <class T>
    void Set(std::string_view key, T&& value) const
    {
        const detail::StackScope scope(reference);
        if (!scope) return;
        Convert<std::decay_t<T>>::Push(scope.L, std::forward<T>(value));
        StoreEntry(scope.L, key);
    }
    template <class T>
    void Set(int index, T&& value) const
    {
        const detail::StackScope scope(reference);
        if (!scope) return;
        Convert<std::decay_t<T>>::Push(scope.L, std::forward<T>(value));
        StoreEntry(scope.L, index);
    }
    bool Has(std::string_view key) const;
    /// Returns the length of a list.
    int Length() const;

    explicit operator bool() const { return bool(reference); }
    bool operator==(const Table&) const = default;
    const Reference& GetReference() const { return reference; }

private:
    // These expect the table on the stack. FetchEntry replaces it with the entry; false if that is nil or L is null.
    static bool FetchEntry(lua_State* L, std::string_view key);
    static bool FetchEntry(lua_State* L, int index);
    template <class T>
    static T ReadEntry(lua_State* L, std::string_view key, T fallback);
    static void StoreEntry(lua_State* L, std::string_view key);
    static void StoreEntry(lua_State* L, int index);

    Reference reference;
};

class Value;

namespace detail {

template <class R>
struct ResultOf {
    using Type = std::optional<R>;
};
template <>
struct ResultOf<void> {
    using Type = bool;
};

/// A call of a script function. The function is either passed to the constructor or pushed afterwards.
class ScriptCall : public StackScope {
public:
    using StackScope::StackScope;

    template <class R, class... Args>
    typename ResultOf<R>::Type Run(Args&&... arguments);

private:
    /// Makes the call. Returns the stack index of the first result, or 0 if the call has failed.
    int Finish(int arguments, int results) const;
};

} // namespace detail

/// A function in a script. Calling a default-constructed one does nothing.
class Function {
public:
    Function() = default;
    explicit Function(Reference reference) : reference(std::move(reference)) {}

    /// `Call<int>(...)` returns the first result and `Call<std::vector<Value>>(...)` all of them, or nothing if the
    /// function fails or returns another type. Plain `Call(...)` returns whether it succeeded. Errors are logged.
    template <class R = void, class... Args>
    typename detail::ResultOf<R>::Type Call(Args&&... arguments) const
    {
        return detail::ScriptCall(reference).Run<R>(std::forward<Args>(arguments)...);
    }

    explicit operator bool() const { return bool(reference); }
    bool operator==(const Function&) const = default;
    const Reference& GetReference() const { return reference; }

private:
    Reference reference;
};

/// A value of any type, from a script or for one.
class Value {
public:
    Value() = default;
    Value(std::same_as<bool> auto value) : content(value) {}
    template <class N>
    requires(std::is_arithmetic_v<N> && !std::same_as<N, bool>) Value(N number);
    Value(std::string text) : content(std::move(text)) {}
    Value(std::string_view text) : content(std::string(text)) {}
    Value(const char* text) : content(std::string(text)) {}
    Value(const Table& table) : Value(table.GetReference()) {}
    Value(const Function& function) : Value(function.GetReference()) {}
    /// Reads a value from the stack.
    Value(lua_State* L, int index);

    bool IsNil() const { return content.index() == 0; }
    /// Returns the value as a T, or `fallback` if it is of another type.
    template <class T>
    T As(T fallback = {}) const;

    void Push(lua_State* L) const;
    bool operator==(const Value&) const = default;

private:
    explicit Value(const Reference& reference)
    {
        if (reference) content = reference;
    }

    std::variant<std::monostate, bool, double, std::string, Reference> content;
};

} // namespace drevan::script

#include "script/Convert.h"
