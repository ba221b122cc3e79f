#include "base/cell.h"

#include "engine/core/deferred_free.h"

namespace tolvi::detail {

using engine::BigInt;
using engine::DeferredFree;

BigInt BigIntCell::LoadLarge() const {
    DeferredFree::Hold();
    const Large* large = large_.load(std::memory_order_acquire);
    return large ? large->value : BigInt(small_.load(std::memory_order_relaxed));
}

void BigIntCell::StoreLarge(const BigInt& value) {
    const Large* large = nullptr;
    if (value.FitsLong()) {
        // Stored before `large_` is cleared: other threads that find no large value read this one.
        small_.store(value.ToLong(), std::memory_order_relaxed);
    } else {
        large = new Large(value);
    }
    if (const Large* old = large_.exchange(large, std::memory_order_acq_rel)) DeferredFree::Free(old);
}

}  // namespace tolvi::detail
