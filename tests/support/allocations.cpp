#include "tests/support/allocations.h"

#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <new>

namespace {

thread_local int allocations = 0;
std::atomic<size_t> held{0};

}  // namespace

int test::Allocations() {
    return allocations;
}
size_t test::HeldMemory() {
    return held;
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

namespace {

void* Count(void* memory) {
    ++allocations;
    if (!memory) throw std::bad_alloc();
    held.fetch_add(malloc_usable_size(memory), std::memory_order_relaxed);
    return memory;
}
void Free(void* memory) {
    held.fetch_sub(malloc_usable_size(memory), std::memory_order_relaxed);
    std::free(memory);
}

}  // namespace

void* operator new(size_t size) {
    return Count(std::malloc(size));
}
void* operator new(size_t size, std::align_val_t alignment) {
    const size_t step = static_cast<size_t>(alignment);
    return Count(std::aligned_alloc(step, (size + step - 1) / step * step));
}
void operator delete(void* memory) noexcept {
    Free(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept {
    Free(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept {
    Free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    Free(memory);
}

#endif
