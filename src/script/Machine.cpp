#include "script/Machine.h"

#include <pthread.h>

#include <algorithm>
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
        if (machine.limitMemory && newSize > oldSize && used > machine.memoryLimit) return nullptr;
        block = std::realloc(block, newSize);
        if (!block) return nullptr;
    }
    machine.memoryUsed += newSize - oldSize;
    return block;
}

/// Where calls from scripts into C++ and back have to stop, so that what they call still has room.
const char* StackEnd()
{
    constexpr size_t kReserve = 512 * 1024;
    pthread_attr_t attributes;
    void* lowest = nullptr;
    size_t size = 0;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0) return nullptr;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    return static_cast<char*>(lowest) + std::min(kReserve, size / 2);
}

} // namespace

void Machine::Open()
{
    stackEnd = StackEnd();
    main = current = lua_newstate(Allocate, this);
}

void Machine::Close()
{
    if (depth > 0) {
        closing = shared_from_this();
        return;
    }
    lua_State* L = std::exchange(main, nullptr);
    current = nullptr;
    if (L) lua_close(L);
    std::lock_guard lock(mutex);
    released.clear();
    tasks.clear();
}

void Machine::FreeReleased()
{
    std::vector<int> free;
    {
        std::lock_guard lock(mutex);
        free.swap(released);
    }
    for (int reference : free)
        luaL_unref(main, LUA_REGISTRYINDEX, reference);
}

std::vector<std::function<void()>> Machine::TakeTasks()
{
    std::lock_guard lock(mutex);
    return std::exchange(tasks, {});
}

} // namespace drevan::script::detail
