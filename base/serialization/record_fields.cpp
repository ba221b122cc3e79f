/*
 * Shows a row as a list of one record or none, so that code for lists can read, make or drop it.
 */
#include "base/serialization/record_fields.h"

namespace tolvi::detail {

ValueType::Items ItemsOfRow(const void* row) {
    const void* const record = static_cast<const AnyRow*>(row)->Find();
    return {record, record ? size_t{1} : size_t{0}};
}

void* ResizeRow(void* row, size_t count, const AnyRow::Type& type) {
    auto& any = *static_cast<AnyRow*>(row);
    // Any count above 0 makes one new record in place of the old one.
    if (count > 0) return any.Create(type);
    any = AnyRow();
    return nullptr;
}

}  // namespace tolvi::detail
