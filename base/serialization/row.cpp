/*
 * Keeps the record of a row in one block of memory, right behind a Made that counts its owners, so
 * `made_ + 1` is the record. Create starts a block with one owner, copies add to the count, and
 * the last Release destroys the record and frees the block.
 */
#include "base/serialization/row.h"

#include <algorithm>

namespace tolvi {

AnyRow::AnyRow(const AnyRow& other) noexcept : made_(other.made_) {
    // Relaxed is enough: `other` holds the block alive meanwhile.
    if (made_) made_->owners.fetch_add(1, std::memory_order_relaxed);
}

void* AnyRow::Create(const Type& type) {
    // Constructed before the old one goes, so that a failure changes nothing.
    void* memory = ::operator new(sizeof(Made) + type.size);
    Made* made = new (memory) Made;
    made->type = &type;
    try {
        type.construct(made + 1);
    } catch (...) {
        ::operator delete(memory);
        throw;
    }
    // Other owners of the old record keep it; this row merely leaves them.
    if (made_) Release();
    made_ = made;
    return made + 1;
}

void AnyRow::Release() noexcept {
    // fetch_sub answers the count before: 1 means that this was the last owner. The acquire half
    // lets it see what the others did before they let go.
    if (made_->owners.fetch_sub(1, std::memory_order_acq_rel) > 1) return;
    made_->type->destroy(made_ + 1);
    ::operator delete(made_);
}

bool AreEqual(const AnyRow& a, const AnyRow& b, bool (*equal)(const void*, const void*)) {
    if (a.Find() == b.Find()) return true;
    return a.Find() && b.Find() && equal(a.Find(), b.Find());
}

bool AreEqual(const AnyRows& a, const AnyRows& b, bool (*equal)(const void*, const void*)) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [&](const AnyRow& x, const AnyRow& y) { return AreEqual(x, y, equal); });
}

}  // namespace tolvi
