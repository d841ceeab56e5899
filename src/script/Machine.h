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

/// The interpreter behind a State, and all that C++ has to know of it. Stays as long as C++ holds a script value.
struct Machine : std::enable_shared_from_this<Machine> {
    static Machine& Of(lua_State* L)
    {
        void* machine = nullptr;
        lua_getallocf(L, &machine);
        return *static_cast<Machine*>(machine);
    }

    void Open();
    /// Ends the interpreter; while C++ is at work with the scripts, as soon as that is over.
    void Close();

    /// Lets go what C++ no longer holds.
    void FreeReleased(lua_State* L);

    /// Any thread may add tasks. They are for the next frame.
    void AddTask(std::function<void()> task);
    std::vector<std::function<void()>> TakeTasks();

    /// Tells where a call stands that takes too long.
    void WatchCall(lua_State* L);

    /// Whether this is the scripts' thread and its stack has room for more calls into the scripts and back.
    bool HasStack() const
    {
        return static_cast<size_t>(static_cast<char*>(__builtin_frame_address(0)) - stackEnd) < stackRoom;
    }

    lua_State* main = nullptr;
    lua_State* current = nullptr; ///< where C++ and scripts exchange values now; null once closed
    int depth = 0;                ///< how often C++ is at work with the scripts, one time inside another
    bool atBottom = true;         ///< no script has called C++: the traceback function is the first on the stack

    size_t memoryUsed = 0;
    size_t memoryLimit = size_t(1) << 30;
    bool limitMemory = false; ///< only while a script runs: it must not fail in the middle of C++
    bool lacksMemory = false; ///< a script wanted more since the last collection of garbage

    uint64_t calls = 0; ///< from C++, but for those that scripts have made it do
    uint64_t watchedCall = 0;
    std::chrono::steady_clock::time_point watchedSince;
    std::chrono::milliseconds patience{5000};

    const std::thread::id thread = std::this_thread::get_id();
    const char* stackEnd = nullptr;
    size_t stackRoom = 0;

    std::function<std::optional<std::string>(const std::string&)> loader; ///< see State::SetLoader

    engine::Handle<engine::Component> routineHost; ///< see State::RunRoutinesOn

    // References into the registry.
    int traceback = 0;
    int get = 0, set = 0;                   ///< read and write an entry of a table, with its metatable's say
    int accessors = 0, staticAccessors = 0; ///< make the metatables of classes

    std::vector<std::unique_ptr<ClassInfo>> classes; ///< by type index; null for those unknown
    std::unordered_map<const std::type_info*, const ClassInfo*> classesByType;
    std::vector<std::shared_ptr<const void>> belongings; ///< what the functions of C++ that scripts see stand on

    std::mutex mutex; ///< over what follows
    std::vector<int> released;
    std::vector<std::function<void()>> tasks;
    bool isOpen = true;

private:
    std::shared_ptr<Machine> closing; ///< itself, while it waits for its end
    friend class StackScope;
};

/// While C++ code runs that a script has called.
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

/// Puts the entry of the table on top of the stack in its place; nil when that is no table.
void ReplaceWithEntry(lua_State* L, std::string_view key);

} // namespace drevan::script::detail
