#include "engine/core/pool.h"

#include <memory_resource>

namespace engine {

namespace {

std::pmr::memory_resource& Places() {
#if defined(__SANITIZE_ADDRESS__)
    // It has to see when each thing ends.
    return *std::pmr::new_delete_resource();
#else
    // Never destroyed: threads may outlive main().
    static auto* const places = new std::pmr::synchronized_pool_resource(
        {.max_blocks_per_chunk = 0, .largest_required_pool_block = 1 << 20});
    return *places;
#endif
}

}  // namespace

void* Pool::Take(size_t size) {
    return Places().allocate(size);
}

void Pool::Return(void* memory, size_t size) noexcept {
    Places().deallocate(memory, size);
}

}  // namespace engine
