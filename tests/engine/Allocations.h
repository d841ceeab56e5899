#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

namespace drevan {

/// The number of memory allocations in the whole program; always 0 under the address sanitizer, which has an allocator
/// of its own. Only one source of a test program can include this header.
inline std::atomic<size_t> allocations = 0;

} // namespace drevan

#ifndef __SANITIZE_ADDRESS__
// Not inline, or g++ warns that the two don't match.
[[gnu::noinline]] void* operator new(size_t size)
{
    ++drevan::allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif
