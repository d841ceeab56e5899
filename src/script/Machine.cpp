#include "script/Machine.h"

#include "engine/Log.h"

#include <pthread.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <utility>

namespace drevan::script::detail {

namespace {

void* Allocate(void* owner, void* block, size_t oldSize, size_t newSize)
{
    auto& machine = *static_cast<Machine*>(owner);
    if (newSize == 0) {
        std::free(block);
    } else {
        const size_t used = machine.memoryUsed - oldSize + newSize;
        if (machine.limitMemory && newSize > oldSize && used > machine.memoryLimit) {
            machine.lacksMemory = true;
            return nullptr;
        }
        block = std::realloc(block, newSize);
        if (!block) return nullptr;
    }
    machine.memoryUsed += newSize - oldSize;
    return block;
}

/// Called between two lines of a script, after every half second of processor time.
void Watch(void* watched, lua_State* L, int, int) { static_cast<Machine*>(watched)->WatchCall(L); }

pthread_t scriptThread;
void (*profilerHandler)(int) = nullptr; ///< the interpreter's own handler of the profiling signal

/// The profiling signal can arrive on any busy thread, but only the scripts' thread may interrupt the interpreter.
void OnProfilingSignal(int signal)
{
    if (pthread_equal(pthread_self(), scriptThread))
        profilerHandler(signal);
    else
        pthread_kill(scriptThread, signal);
}

} // namespace

void Machine::WatchCall(lua_State* L)
{
    const auto now = std::chrono::steady_clock::now();
    if (watchedCall != calls) {
        watchedCall = calls;
        watchedSince = now;
    } else if (now - watchedSince >= maxCallTime) {
        watchedSince = now;
        size_t size = 0;
        const char* lines = luaJIT_profile_dumpstack(L, "\n\tpl", 10, &size);
        engine::Log::Error("a script is taking too long; it is at{}", std::string_view(lines, size));
    }
}

void Machine::Open()
{
    pthread_attr_t attributes;
    void* lowest = nullptr;
    size_t size = 0;
    pthread_getattr_np(pthread_self(), &attributes);
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    // The reserve is for the work that the deepest call does.
    const size_t reserve = std::min(size / 2, size_t(512) << 10);
    stackEnd = static_cast<char*>(lowest) + reserve;
    stackRoom = size - reserve;

    main = current = lua_newstate(Allocate, this);

    // Ignores the signal by default, because one may still arrive after profiling has ended. Done only once, before
    // profiling starts for the first time.
    [[maybe_unused]] static const auto previous = std::signal(SIGPROF, SIG_IGN);
    luaJIT_profile_start(main, "li500", Watch, this);
    struct sigaction action;
    sigaction(SIGPROF, nullptr, &action);
    if (action.sa_handler == OnProfilingSignal) return; // another interpreter is being watched
    scriptThread = pthread_self();
    profilerHandler = std::exchange(action.sa_handler, OnProfilingSignal);
    sigaction(SIGPROF, &action, nullptr);
}

void Machine::Close()
{
    loader = nullptr;
    if (main) luaJIT_profile_stop(main); // the next interpreter may need the profiler before this one ends
    if (depth > 0) {
        closing = shared_from_this();
        return;
    }
    lua_State* L = std::exchange(main, nullptr);
    current = nullptr;
    if (L) lua_close(L);
    classes.clear();
    functionData.clear();
    {
        std::lock_guard lock(mutex);
        isOpen = false;
    }
    TakeTasks();
}

void Machine::FreeReleased(lua_State* L)
{
    std::vector<int> free;
    {
        std::lock_guard lock(mutex);
        free.swap(released);
    }
    for (int reference : free)
        luaL_unref(L, LUA_REGISTRYINDEX, reference);
}

void Machine::AddTask(std::function<void()> task)
{
    std::lock_guard lock(mutex);
    if (isOpen) tasks.push_back(std::move(task));
}

std::vector<std::function<void()>> Machine::TakeTasks()
{
    std::lock_guard lock(mutex);
    return std::exchange(tasks, {});
}

} // namespace drevan::script::detail
