#include "engine/core/memory.h"

#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace engine {

void KeepLittleMemory() {
    constexpr int heaps = 4;  // by default eight for each core, each with holes of its own
    mallopt(M_ARENA_MAX, heaps);
}

void GiveBackMemory() {
    malloc_trim(0);
}

int64_t HeldMemory() {
    int64_t size = 0, resident = 0, shared = 0;  // pages
    std::ifstream("/proc/self/statm") >> size >> resident >> shared;
    return (resident - shared) * sysconf(_SC_PAGESIZE);
}

int64_t UsedMemory() {
    const struct mallinfo2 info = mallinfo2();
    return static_cast<int64_t>(info.uordblks + info.hblkhd);
}

}  // namespace engine
