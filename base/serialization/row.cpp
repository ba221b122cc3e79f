#include "base/serialization/row.h"

namespace tolvi {

void RowOwner::Release() noexcept {
    if (made_->owners.fetch_sub(1, std::memory_order_acq_rel) == 1) made_->destroy(made_);
}

}  // namespace tolvi
