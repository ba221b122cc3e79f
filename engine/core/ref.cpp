#include "engine/core/ref.h"

#include <deque>
#include <mutex>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/type_name.h"

namespace engine {

namespace {

// Never destroyed: objects and references may outlive main().
struct LifeTable {
    std::mutex mutex;
    std::deque<LifeSlot> slots;
    LifeSlot* free = nullptr;
};

LifeTable& Table() {
    static LifeTable& table = *new LifeTable;
    return table;
}

}  // namespace

Referable::Referable() {
    LifeTable& table = Table();
    const std::lock_guard lock(table.mutex);
    LifeSlot* slot = table.free;
    if (slot) {
        table.free = slot->next_free;
    } else {
        slot = &table.slots.emplace_back();
    }
    life_.slot_ = slot;
    life_.generation_ = slot->generation.load(std::memory_order_relaxed);
}

void Referable::EndLife() noexcept {
    if (!life_.Alive()) return;
    LifeTable& table = Table();
    const std::lock_guard lock(table.mutex);
    const uint32_t next = life_.generation_ + 1;
    life_.slot_->generation.store(next, std::memory_order_release);
    // A slot whose numbers are used up rests for ever, so that no old reference can mean a new object.
    if (next == UINT32_MAX) return;
    life_.slot_->next_free = table.free;
    table.free = life_.slot_;
}

void ThrowNullReference(const std::type_info& type) {
    Throw(ErrorKind::NullReference, Concat("used an absent or destroyed ", TypeName(type)));
}

}  // namespace engine
