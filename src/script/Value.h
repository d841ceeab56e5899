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

/// Thrown by a C++ function that a script has called: an error of that call, with this text. Other exceptions do the
/// same.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// How values of type T pass between C++ and scripts; see Convert.h.
template <class T>
struct Convert;

/// Keeps one script value alive for C++. Any thread may copy it and let it go; it is used on the scripts' thread.
class Reference {
public:
    Reference() = default;
    /// Takes the value on top of the stack.
    explicit Reference(lua_State* L);

    /// Puts the value on the stack that C++ and scripts share now and returns that. Null, and nothing pushed, when this
    /// is empty or the scripts are closed.
    lua_State* Push() const;
    /// Puts the value on that stack; nil when this is empty or of other scripts.
    void PushTo(lua_State* L) const;
    explicit operator bool() const { return entry != nullptr; }
    bool operator==(const Reference& other) const;

    /// Whether this is the thread of the scripts. From all others RunNextFrame hands them a task.
    bool OnScriptThread() const;
    void RunNextFrame(std::function<void()> task) const;

private:
    friend class detail::StackScope;
    struct Entry;
    std::shared_ptr<const Entry> entry;
};

namespace detail {

/// While C++ works with values of the scripts. Leaves their stack as it found it; until then the scripts don't end,
/// even when what they do meanwhile closes them.
class StackScope {
public:
    explicit StackScope(Machine& machine);
    /// Pushes the value.
    explicit StackScope(const Reference& value);
    ~StackScope();
    StackScope(const StackScope&) = delete;
    explicit operator bool() const { return L != nullptr; }

    lua_State* L = nullptr; ///< null when there is nothing to work with

protected:
    Machine* machine;
    int base; ///< how much is on the stack beneath

private:
    void Begin(Machine* owner);
};

} // namespace detail

/// A table of the scripts. An empty one reads as a table without entries.
class Table {
public:
    Table() = default;
    explicit Table(Reference reference) : reference(std::move(reference)) {}

    /// The entry under the key, or `otherwise` when there is none. An entry of another type is reported and counts as
    /// none. Numbers become integers by rounding to the nearest, halves to even.
    template <class T>
    T Get(std::string_view key, T otherwise = {}) const
    {
        const detail::StackScope scope(reference);
        return FetchEntry(scope.L, key) ? ReadEntry(scope.L, key, std::move(otherwise)) : otherwise;
    }
    /// Entries of a list count from 1.
    template <class T>
    T Get(int index, T otherwise = {}) const
    {
        const detail::StackScope scope(reference);
        return FetchEntry(scope.L, index) ? ReadEntry(scope.L, {}, std::move(otherwise)) : otherwise;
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
    /// How many entries the list has.
    int Length() const;

    explicit operator bool() const { return bool(reference); }
    bool operator==(const Table&) const = default;
    const Reference& GetReference() const { return reference; }

private:
    // These find the table on the stack. FetchEntry puts the entry in its place; false when that is nil or L is null.
    static bool FetchEntry(lua_State* L, std::string_view key);
    static bool FetchEntry(lua_State* L, int index);
    template <class T>
    static T ReadEntry(lua_State* L, std::string_view key, T otherwise);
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

/// One call into the scripts. Made from the function, or by pushing it.
class ScriptCall : public StackScope {
public:
    using StackScope::StackScope;

    template <class R, class... Args>
    typename ResultOf<R>::Type Run(Args&&... arguments);

private:
    /// Tells where the results are; 0 when it failed.
    int Finish(int arguments, int results) const;
};

} // namespace detail

/// A function of the scripts. Calling an empty one does nothing.
class Function {
public:
    Function() = default;
    explicit Function(Reference reference) : reference(std::move(reference)) {}

    /// `Call<int>(...)` gives the first result, `Call<std::vector<Value>>(...)` all of them, and nothing when the
    /// function failed or gave something else; plain `Call(...)` tells whether it ran. Its errors are logged.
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

/// Any value of the scripts, or one on its way to them.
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
    /// The value on the stack.
    Value(lua_State* L, int index);

    bool IsNil() const { return content.index() == 0; }
    /// The value as a T, or `otherwise` when it is something else.
    template <class T>
    T As(T otherwise = {}) const;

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
