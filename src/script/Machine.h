#pragma once

#include "script/Object.h"

#include <chrono>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>
#include <vector>

namespace drevan::engine {
class Component;
}

namespace drevan::script::detail {

/// The interpreter of a State, with everything that C++ needs to know about it. The interpreter is closed with the
/// State, but this object lives for as long as C++ holds any script values.
struct Machine : std::enable_shared_from_this<Machine> {
    static Machine& Of(lua_State* L)
    {
        void* machine = nullptr;
        lua_getallocf(L, &machine);
        return *static_cast<Machine*>(machine);
    }

    void Open();
    /// Closes the interpreter. If C++ is still working with script values, it is closed as soon as that has ended.
    void Close();

    /// Frees the script values that C++ no longer holds.
    void FreeReleased(lua_State* L);

    /// Adds a task for the next frame. Any thread may do so.
    void AddTask(std::function<void()> task);
    std::vector<std::function<void()>> TakeTasks();

    /// Logs the current position of a script if its call is taking too long.
    void WatchCall(lua_State* L);

    /// True if this is the scripts' thread and its native stack has room for further calls to scripts and back.
    bool HasStack() const
    {
        return static_cast<size_t>(static_cast<char*>(__builtin_frame_address(0)) - stackEnd) < stackRoom;
    }

    lua_State* main = nullptr;
    lua_State* current = nullptr; ///< the stack that C++ and scripts are sharing now; null once closed
    int depth = 0;                ///< number of nested StackScopes
    bool atBottom = true;         ///< no script has called C++, so the traceback function is at index 1 of the stack

    size_t memoryUsed = 0;
    size_t memoryLimit = size_t(1) << 30;
    bool limitMemory = false; ///< true only while a script runs: C++ code mustn't run out of memory
    bool lacksMemory = false; ///< a script has reached the limit since the last garbage collection

    uint64_t calls = 0;       ///< calls from C++ to scripts, except those within a call from a script
    uint64_t watchedCall = 0; ///< the call that WatchCall last found running
    std::chrono::steady_clock::time_point watchedSince;
    std::chrono::milliseconds maxCallTime{5000}; ///< how long a call may run before WatchCall logs it

    const std::thread::id thread = std::this_thread::get_id();
    const char* stackEnd = nullptr; ///< the lowest address to which the native stack may grow
    size_t stackRoom = 0;           ///< number of bytes above that address

    std::function<std::optional<std::string>(const std::string&)> loader; ///< see State::SetLoader

    engine::Handle<engine::Component> routineHost; ///< see State::RunRoutinesOn

    // References into the registry.
    int traceback = 0;
    int get = 0, set = 0;                   ///< functions that read and write an entry of a table with its metamethods
    int accessors = 0, staticAccessors = 0; ///< functions that make the accessors of classes

    std::vector<std::unique_ptr<ClassInfo>> classes; ///< by type index; null if not registered
    std::unordered_map<const std::type_info*, const ClassInfo*> classesByType;
    std::vector<std::shared_ptr<const void>> functionData; ///< data that the C++ functions need when scripts call them

    std::mutex mutex; ///< protects the following fields
    std::vector<int> released;
    std::vector<std::function<void()>> tasks;
    bool isOpen = true;

private:
    std::shared_ptr<Machine> closing; ///< this object, while it is waiting to be closed
    friend class StackScope;
};

/// Exists while C++ code runs that a script has called.
class NativeScope {
public:
    NativeScope(Machine& machine, lua_State* L)
        : machine(machine), outer(machine.current), atBottom(machine.atBottom), limited(machine.limitMemory)
    {
        machine.current = L;
        machine.atBottom = machine.limitMemory = false;
    }
    ~NativeScope()
    {
        machine.current = outer;
        machine.atBottom = atBottom;
        machine.limitMemory = limited;
    }
    NativeScope(const NativeScope&) = delete;

private:
    Machine& machine;
    lua_State* const outer;
    const bool atBottom, limited;
};

/// Replaces the table on top of the stack with one of its entries, or with nil if it isn't a table.
void ReplaceWithEntry(lua_State* L, std::string_view key);

} // namespace drevan::script::detail
