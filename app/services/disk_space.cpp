#include "app/services/disk_space.h"

#include "engine/io/files.h"

namespace game {

bool HasRoomFor(int64_t bytes) {
    constexpr int64_t for_records = 8 << 20;
    const std::optional<int64_t> free = engine::FreeSpace(engine::PersistentFolder());
    return !free || *free - for_records >= bytes;
}

}  // namespace game
